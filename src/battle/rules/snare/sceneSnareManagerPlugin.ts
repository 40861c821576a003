import type { AppEvent } from '../../../base/events';
import { reportError } from '../../../base/report';
import { SceneObjectType } from '../../define/info/sceneObjectInfo';
import type { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import type {
  SnareCallback,
  SnareHandler,
  SnareRecord,
  SnareTargetSelector,
} from '../../define/info/sceneSnareInfo';
import { SceneItemDataFactory, SceneItemFactory } from '../../define/object/sceneItemFactory';
import type { BattleSceneSnare } from '../../define/object/sceneObjects';
import type { SkillItem } from '../../model/itemsModel';
import { SkillItemManagerBase } from '../skillItemManager';
import { SceneSnareHandler, validateSnare } from './sceneSnareHandler';

export interface SnareRequest {
  snareInfo: SnareRecord;
  scaleX?: number;
  scaleY?: number;
  callback?: SnareCallback | null;
  skillInfo?: SceneRoleSkillInfo | null;
  selectTargetFunc?: SnareTargetSelector | null;
  selectTargetThisObj?: unknown;
}

/** Adds, runs and removes snares: areas of the field that repeatedly affect the roles in them. */
export class SceneSnareManagerPlugin extends SkillItemManagerBase<BattleSceneSnare> {
  protected readonly _itemType = SceneObjectType.snare;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    dispatcher[method]('BSE_addSnareByInfo', this.onAddSnare, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
    dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    dispatcher[method]('IE_itemAdded', this.onItemAdded, this);
    dispatcher[method]('UE_enterBackground', this.onBackground, this);
  }

  private onAddSnare({ data }: AppEvent<SnareRequest>): void {
    const { snareInfo, scaleX, scaleY, callback, skillInfo, selectTargetFunc, selectTargetThisObj } = data;
    const invalidReason = validateSnare(snareInfo);
    if (invalidReason) {
      reportError(`a snare of skill ${skillInfo?.skillInfo.skillId} ${invalidReason}`);
      return;
    }
    if (this.isFull()) return;
    snareInfo.baseInfo.id = this._itemModel.getNewItemId();
    const info = SceneItemDataFactory.buildSnareInfo(snareInfo);
    const view = this.buildView(snareInfo.defineData, scaleX, scaleY);
    const snare = SceneItemFactory.buildSceneSnare(view, info);
    info.updateSelectTargetFunc(selectTargetFunc ?? null, selectTargetThisObj);
    info.handler = new SceneSnareHandler(this.model, snare, skillInfo ?? null);
    info.callback = callback ?? null;
    this._itemModel.addItem(snare);
  }
  private onItemAdded({ data }: AppEvent<{ item: SkillItem }>): void {
    if (data.item.getInfo().type !== SceneObjectType.snare) return;
    const snare = data.item as BattleSceneSnare;
    snare.getInfo().callback?.onSnareAdded?.(snare);
  }
  protected override getAppearance(snare: BattleSceneSnare) {
    const appearance = snare.getInfo().getDefineInfo();
    return appearance && { appearance };
  }

  private onTick(): void {
    const snares = this._itemModel.getItemByType<BattleSceneSnare>(this._itemType);
    if (!snares) return;
    const dt = this._clockModel.getDeltTime();
    // Backwards, because snares are removed in the loop. Those that are added in the loop start in the next tick.
    for (let i = snares.length - 1; i >= 0; i--) {
      const snare = snares[i];
      const handler = snare.getInfo().handler!;
      try {
        handler.tick(dt);
        if (handler.hasTakeEffect()) snare.getInfo().callback?.afterEffect?.(snare);
        if (!handler.isExpired()) continue;
        snare.getInfo().callback?.onDispose?.(snare);
      } catch (error) {
        reportError(`snare of role ${snare.getInfo().ownerId}`, error);
      }
      // The snare has expired, or an error ends it.
      this.endSnare(snare, handler);
    }
  }
  private endSnare(snare: BattleSceneSnare, handler: SnareHandler): void {
    const info = snare.getInfo();
    handler.dispose();
    info.handler = null;
    info.callback = null;
    this._itemModel.disposeItem(snare);
  }
}
