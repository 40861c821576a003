import type { AppEvent } from '../../../base/events';
import { reportError } from '../../../base/report';
import { SceneObjectType } from '../../define/info/sceneObjectInfo';
import type { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import type {
  AreaEffectCallback,
  AreaEffectHandler,
  AreaEffectRecord,
  AreaTargetSelector,
} from '../../define/info/sceneSnareInfo';
import { SceneItemDataFactory, SceneItemFactory } from '../../define/object/sceneItemFactory';
import type { BattleSceneSnare } from '../../define/object/sceneObjects';
import type { SkillObject } from '../../model/itemsModel';
import { SkillObjectManagerBase } from '../skillObjectManager';
import { SceneSnareHandler, validateAreaEffect } from './sceneSnareHandler';

export interface AreaEffectRequest {
  snareInfo: AreaEffectRecord;
  scaleX?: number;
  scaleY?: number;
  callback?: AreaEffectCallback | null;
  skillInfo?: SceneRoleSkillInfo | null;
  selectTargetFunc?: AreaTargetSelector | null;
  selectTargetThisObj?: unknown;
}

/** Manages area effects, areas on the field that affect the roles that their script selects. */
export class SceneSnareManagerPlugin extends SkillObjectManagerBase<BattleSceneSnare> {
  protected readonly _itemType = SceneObjectType.snare;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    dispatcher[method]('BSE_addSnareByInfo', this.onAddAreaEffect, this);
    dispatcher[method]('CE_tickEvent', this.onTick, this);
    dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
    dispatcher[method]('IE_itemAdded', this.onItemAdded, this);
    // No sender so far: only `BattleUIModel.switchBackground` fires it, which is unused.
    dispatcher[method]('UE_enterBackground', this.onBackground, this);
  }

  private onAddAreaEffect({ data }: AppEvent<AreaEffectRequest>): void {
    const { snareInfo, scaleX, scaleY, callback, skillInfo, selectTargetFunc, selectTargetThisObj } = data;
    const invalidReason = validateAreaEffect(snareInfo);
    if (invalidReason) {
      reportError(`an area effect of skill ${skillInfo?.skillInfo.skillId} ${invalidReason}`);
      return;
    }
    if (this.isFull()) return;
    snareInfo.baseInfo.id = this._itemModel.getNewItemId();
    const info = SceneItemDataFactory.buildSnareInfo(snareInfo);
    const areaEffect = SceneItemFactory.buildSceneSnare(
      this.buildView({ ...snareInfo.defineData, loop: true }, scaleX, scaleY),
      info,
    );
    info.updateSelectTargetFunc(selectTargetFunc ?? null, selectTargetThisObj);
    info.handler = new SceneSnareHandler(this.model, areaEffect, skillInfo ?? null);
    info.callback = callback ?? null;
    this._itemModel.addItem(areaEffect);
  }
  private onItemAdded({ data }: AppEvent<{ item: SkillObject }>): void {
    if (data.item.getInfo().type !== SceneObjectType.snare) return;
    const areaEffect = data.item as BattleSceneSnare;
    areaEffect.getInfo().callback?.onSnareAdded?.(areaEffect);
  }
  protected override getAppearance(areaEffect: BattleSceneSnare) {
    const appearance = areaEffect.getInfo().getDefineInfo();
    return appearance && { appearance: { ...appearance, loop: true } };
  }

  private onTick(): void {
    const areaEffects = this._itemModel.getItemByType<BattleSceneSnare>(this._itemType);
    if (!areaEffects) return;
    const dt = this._clockModel.getDeltTime();
    // Backwards, because area effects are removed in the loop. Area effects that are added in the loop start in the next tick.
    for (let i = areaEffects.length - 1; i >= 0; i--) {
      const areaEffect = areaEffects[i];
      const handler = areaEffect.getInfo().handler!;
      let isOver = false;
      try {
        handler.tick(dt);
        if (handler.hasTakeEffect()) areaEffect.getInfo().callback?.afterEffect?.(areaEffect);
        isOver = handler.isExpired();
        if (isOver) areaEffect.getInfo().callback?.onDispose?.(areaEffect);
      } catch (error) {
        reportError(`area effect of role ${areaEffect.getInfo().ownerId}`, error);
        isOver = true;
      }
      if (isOver) this.endAreaEffect(areaEffect, handler);
    }
  }
  private endAreaEffect(areaEffect: BattleSceneSnare, handler: AreaEffectHandler): void {
    const info = areaEffect.getInfo();
    handler.dispose();
    info.handler = null;
    info.callback = null;
    this._itemModel.disposeItem(areaEffect);
  }
}
