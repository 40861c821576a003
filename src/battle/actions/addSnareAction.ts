import type { ScriptNode } from '../core/timeline/actionBase';
import type { SnareData } from '../define/actions';
import { SceneObjectType } from '../define/info/sceneObjectInfo';
import type { SceneSnareInfo, SnareCallback, SnareRecord } from '../define/info/sceneSnareInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';
import { isSceneObject } from '../define/object/sceneObjects';
import { BattleAction, positionOf } from './battleAction';
import { SelectTargetAction } from './selectTargetAction';

/** Adds a snare: an area of the field that repeatedly affects the roles in it. */
export class AddSnareAction extends BattleAction<SnareData> {
  constructor(node: ScriptNode<SnareData>) {
    super(node);
    this.initCfgExps(['followSource', 'followTarget', 'effectParam']);
    for (const key of ['offsetXY', 'scale', 'triggerParam', 'moveParam'] as const)
      this.initCfgArray(key, this.data[key]);
  }

  override runLogic(): void {
    const { data } = this;
    const anchor = this.getExpValue('followSource');
    const [offsetX, offsetY] = this.getXY('offsetXY', 0);
    const [scaleX, scaleY] = this.getXY('scale', 1);
    const position = positionOf(anchor);
    if (!position) return;
    // Offsets from objects that face left are mirrored.
    const facesLeft = isSceneObject(anchor) && !anchor.getInfo().faceRight;
    const directionX = facesLeft ? -1 : 1;
    const moveTarget = data.followTarget ? positionOf(this.getExpValue('followTarget')) : undefined;
    // The script names a target, but it doesn't exist.
    if (moveTarget === null) return;
    const effectParam = this.getNumber('effectParam');
    const selectAction = this.getBindPlayer().getActionByTag(data.selectTargetTag);
    if (!(selectAction instanceof SelectTargetAction)) return;
    const triggerParam = this.getExpArray<number>('triggerParam');
    const moveParam = this.getExpArray<number>('moveParam');
    const source = this.source.getInfo();
    const skillInfo = this.skill;
    const snareInfo: SnareRecord = {
      baseInfo: {
        id: -1, // Assigned when the snare is added.
        x: position.x + offsetX * directionX,
        y: position.y + offsetY,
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
        skillInfo, // For scripts. The handler of the snare uses the one in the request.
        moveTarget,
        // Faces right, because offsets from objects that face left are mirrored.
        vx: 1,
        vy: 0,
      },
      defineData: {
        defineId: -1,
        defineType: SceneObjectType.snare,
        height: 0,
        quality: 1,
        avatarType: data.avatarType,
        avatarPath: data.avatarPath,
        animName: data.animName,
        isSpecAtk: Boolean(this.getBindPlayer().getEnv('_isSpecSkillAttack_')),
      },
    };
    this.fire('BSE_addSnareByInfo', {
      snareInfo,
      scaleX,
      scaleY,
      skillInfo,
      selectTargetThisObj: this,
      selectTargetFunc: (info: SceneSnareInfo): BattleSceneRole[] =>
        selectAction.hasDisposed() ? [] : selectAction.doSelectTarget([], info),
      callback: this.createCallbacks<SnareCallback>({
        onSnareAdded: [data.callAddedTag, (_sourceSnare_) => ({ _sourceSnare_ })],
        afterEffect: [
          data.callEffectTag,
          (_sourceSnare_) => ({
            _sourceSnare_,
            _snareAffectTargetList_: _sourceSnare_.getInfo().getSelectTarget(),
          }),
        ],
      }),
    });
  }
}
