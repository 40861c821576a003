import type { ScriptNode } from '../core/timeline/actionBase';
import type { SnareData } from '../define/actions';
import type { XY } from '../define/geometry/mathUtil';
import { SceneObjectType } from '../define/info/sceneObjectInfo';
import type { SnareCallback, SnareRecord } from '../define/info/sceneSnareInfo';
import { BattleAction, getOffsetDirection, positionOf, scriptEnv } from './battleAction';
import { SelectTargetAction } from './selectTargetAction';

/** Adds a snare: an area of the field that repeatedly affects the roles in it. */
export class AddSnareAction extends BattleAction<SnareData> {
  constructor(node: ScriptNode<SnareData>) {
    super(node);
    this.initCfgExps(['followSource', 'followTarget', 'effectParam']);
    for (const key of ['offsetXY', 'scale', 'triggerParam', 'moveParam'] as const)
      this.initCfgArray(key, this.data[key]);
  }

  /** Adds nothing if an object that the script names doesn't exist. */
  override runLogic(): void {
    const { data } = this;
    // Keep the order of all expressions, also in `buildBaseInfo`, because they may draw random numbers.
    const anchor = this.getExpValue('followSource');
    const [offsetX, offsetY] = this.getXY('offsetXY', 0);
    const [scaleX, scaleY] = this.getXY('scale', 1);
    const start = positionOf(anchor);
    if (!start) return;
    const position = { x: start.x + offsetX * getOffsetDirection(anchor), y: start.y + offsetY };
    const moveTarget = data.followTarget ? positionOf(this.getExpValue('followTarget')) : undefined;
    if (data.followTarget && !moveTarget) return;
    const effectParam = this.getNumber('effectParam');
    const selectAction = this.getBindPlayer().getActionByTag(data.selectTargetTag);
    if (!(selectAction instanceof SelectTargetAction)) return;

    this.fire('BSE_addSnareByInfo', {
      snareInfo: {
        baseInfo: this.buildBaseInfo(position, moveTarget, effectParam),
        defineData: this.buildDefineData(),
      },
      scaleX,
      scaleY,
      skillInfo: this.skill,
      selectTargetThisObj: this,
      selectTargetFunc: (info) => (selectAction.hasDisposed() ? [] : selectAction.doSelectTarget([], info)),
      callback: this.buildCallbacks(),
    });
  }

  private buildBaseInfo(
    position: XY,
    moveTarget: XY | null | undefined,
    effectParam: number,
  ): SnareRecord['baseInfo'] {
    const { data } = this;
    const triggerParam = this.getExpArray<number>('triggerParam');
    const moveParam = this.getExpArray<number>('moveParam');
    const source = this.source.getInfo();
    return {
      id: -1, // Assigned when the snare is added.
      x: position.x,
      y: position.y,
      deepOffset: Number(data.offsetDeep) || 0,
      campId: source.campId,
      teamId: source.teamId,
      ownerId: source.id,
      moveType: Number(data.moveType),
      moveParam,
      triggerType: Number(data.triggerType),
      triggerParam,
      effectType: Number(data.effectType),
      effectParam: [effectParam],
      realDamageType: Number(data.realDamageType) || 0,
      skillInfo: this.skill, // For scripts. The handler of the snare uses the one in the request.
      moveTarget,
      // Always faces right. `position` already depends on the direction of the anchor.
      vx: 1,
      vy: 0,
    };
  }

  private buildDefineData(): SnareRecord['defineData'] {
    const { avatarType, avatarPath, animName } = this.data;
    return {
      defineId: -1,
      defineType: SceneObjectType.snare,
      height: 0,
      quality: 1,
      avatarType,
      avatarPath,
      animName,
      isSpecAtk: scriptEnv.isSpecAtk(this.getBindPlayer()),
    };
  }

  /** The parameters of the functions are named like the script variables that contain them. */
  private buildCallbacks(): SnareCallback | null {
    const { callAddedTag, callEffectTag } = this.data;
    return this.createCallbacks<SnareCallback>({
      onSnareAdded: [callAddedTag, (_sourceSnare_) => ({ _sourceSnare_ })],
      afterEffect: [
        callEffectTag,
        (_sourceSnare_) => ({
          _sourceSnare_,
          _snareAffectTargetList_: _sourceSnare_.getInfo().getSelectTarget(),
        }),
      ],
    });
  }
}
