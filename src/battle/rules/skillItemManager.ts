import type { AppEvent } from '../../base/events';
import { type AvatarProxy, tryUpdateView } from '../define/avatar/avatarProxy';
import { buildFieldAvatar } from '../define/avatar/battleUIModel';
import type { SkillItem } from '../model/itemsModel';
import { BattlePluginModels } from './battlePluginModels';
import { ObjectLimit } from './limit';

interface ItemAppearance {
  avatarType?: string;
  avatarPath?: string;
  animName?: string;
  loop?: boolean;
}

/** Creates the avatars of one type of item, bullets or snares. Headless battles have none. */
export abstract class SkillItemManagerBase<T extends SkillItem> extends BattlePluginModels {
  protected abstract readonly _itemType: number;
  protected abstract getAppearance(
    item: T,
  ): { appearance: ItemAppearance; scaleX?: number; scaleY?: number } | null;

  private readonly _limit = new ObjectLimit(3000, 'bullets or snares');

  /** Returns true if no more items can be added. */
  protected isFull(): boolean {
    return this._limit.checkReached(this._itemModel.getItemByType(this._itemType)?.length ?? 0);
  }

  protected buildView(appearance: ItemAppearance, scaleX = 1, scaleY = 1): AvatarProxy | null {
    const { pathHandler } = this.getEnterParam();
    const avatar = buildFieldAvatar(this._uiModel, appearance, pathHandler, /* isExactPath */ true);
    // Errors of the view must not affect the rules.
    if (avatar) tryUpdateView(() => this.applyAppearance(avatar, appearance, scaleX, scaleY));
    return avatar;
  }
  private applyAppearance(
    avatar: AvatarProxy,
    appearance: ItemAppearance,
    scaleX: number,
    scaleY: number,
  ): void {
    const animator = avatar.getAnimator();
    const container = avatar.getContainer();
    if (animator) {
      animator.loop = appearance.loop !== false;
      if (appearance.animName) animator.resetAnim(appearance.animName);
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

  /** Removes all avatars when the battle enters the background, and creates them again when it returns. */
  protected onBackground({ data }: AppEvent<{ isBack: boolean }>): void {
    if (!this._uiModel) return;
    const isInBackground = data.isBack;
    for (const item of this._itemModel.getItemByType<T>(this._itemType) ?? []) {
      if (isInBackground) item.disposeAvatar();
      else if (!item.getAvatarProxy()) this.restoreAvatar(item);
    }
  }
  private restoreAvatar(item: T): void {
    const look = this.getAppearance(item);
    if (look) item.setupAvatar(this.buildView(look.appearance, look.scaleX, look.scaleY));
  }
}
