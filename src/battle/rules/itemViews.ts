import { type AvatarProxy, tryUpdateView } from '../define/avatar/avatarProxy';
import { buildFieldAvatar } from '../define/avatar/battleUIModel';
import type { SceneItem } from '../model/itemsModel';
import { BattlePluginModels } from './battlePluginModels';
import { Limit } from './limit';

interface ItemLook {
  avatarType?: string;
  avatarPath?: string;
  animName?: string;
  loop?: boolean;
}

/** Shows the things of one kind that fly over the field or lie on it. */
export abstract class SceneItemManagerBase<T extends SceneItem> extends BattlePluginModels {
  protected abstract readonly _itemType: number;
  protected abstract lookOf(item: T): { look: ItemLook; scaleX?: number; scaleY?: number } | null;

  private readonly _most = new Limit(3000, 'bullets or snares');
  protected isFull(): boolean {
    return this._most.isReached(this._itemModel.getItemByType(this._itemType)?.length ?? 0);
  }

  protected buildView(look: ItemLook, scaleX = 1, scaleY = 1): AvatarProxy | null {
    const avatar = buildFieldAvatar(this._uiModel, look, this.getEnterParam().pathHandler, true);
    if (avatar) tryUpdateView(() => this.applyLook(avatar, look, scaleX, scaleY));
    return avatar;
  }
  private applyLook(avatar: AvatarProxy, look: ItemLook, scaleX: number, scaleY: number): void {
    const animator = avatar.getAnimator();
    const container = avatar.getContainer();
    if (animator) {
      animator.loop = look.loop !== false;
      if (look.animName) animator.resetAnim(look.animName);
      animator.play();
    }
    if (container) {
      container.scaleX = scaleX;
      container.scaleY = scaleY;
    }
  }

  protected onViewTick(): void {
    if (!this._uiModel) return;
    const dt = this._clockModel.getViewDeltTime();
    for (const item of this._itemModel.getItemByType(this._itemType) ?? []) item.tick(dt);
  }

  protected onBackground({ data }: { data: { isBack: boolean } | null }): void {
    if (!this._uiModel) return;
    for (const item of this._itemModel.getItemByType<T>(this._itemType) ?? []) {
      if (data!.isBack) item.disposeAvatar();
      else if (!item.getAvatarProxy()) {
        const { look, scaleX, scaleY } = this.lookOf(item) ?? {};
        if (look) item.setupAvatar(this.buildView(look, scaleX, scaleY));
      }
    }
  }
}
