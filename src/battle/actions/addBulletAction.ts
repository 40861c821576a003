import { cos, sin } from '../../base/deterministicMath';
import type { ScriptNode } from '../core/timeline/actionBase';
import { type BulletData, BulletMove, BulletShape } from '../define/actions';
import { otherCamp } from '../define/camps';
import { MathUtil, type XY } from '../define/geometry/mathUtil';
import type { BulletCallback, BulletRecord } from '../define/info/sceneBulletInfo';
import { SceneObjectType } from '../define/info/sceneObjectInfo';
import type { SkillUseParam } from '../define/info/sceneRoleSkillInfo';
import { isSceneObject } from '../define/object/sceneObjects';
import { BattleAction, getOffsetDirection, positionOf, scriptEnv } from './battleAction';

/** Upper limit for the bullets of one shot. */
const MAX_BULLETS = 200;
/** Matches an `animName` that is used as it is. Any other one is an expression that returns the name. */
const PLAIN_NAME = /^[a-zA-Z_]\w*$/;

/** Fires one or more bullets, which fan out around the direction to the target. */
export class AddBulletAction extends BattleAction<BulletData> {
  constructor(node: ScriptNode<BulletData>) {
    super(node);
    this.initCfgExps([
      'targetName',
      'bulletEmitter',
      'effectParam',
      'maxSpeed',
      'burstRange',
      'reflectTimes',
      'reflectCount',
      'throughTimes',
      'bulletCount',
      'splitAngle',
      'lifeTime',
      'filterHouse',
    ]);
    const { animName } = this.data;
    if (animName && !PLAIN_NAME.test(animName)) this.initExpression('animName', animName);
    for (const key of ['moveParam', 'offsetXY', 'scale', 'shapeParam'] as const)
      this.initCfgArray(key, this.data[key]);
  }

  override runLogic(): void {
    const { data } = this;
    // Keep the order of all expressions, also in `evaluateShot`, because they may draw random numbers.
    const moveParam = this.getExpArray<number>('moveParam');
    const target = this.findTarget();
    if (!target) return;
    const { x: targetX, y: targetY } = target.position;
    const emitter = data.bulletEmitter ? this.getExpValue('bulletEmitter') : this.source;
    const start = positionOf(emitter);
    if (!start) {
      this.logError('a bullet has no start position ');
      return;
    }
    const directionX = getOffsetDirection(emitter);
    const [scaleX, scaleY] = this.getXY('scale', 1);
    const [offsetX, offsetY] = this.getXY('offsetXY', 0);
    const { count, splitRadians, effectParam, filterHouse, defineData } = this.evaluateShot();

    const x = start.x + offsetX * directionX;
    const y = start.y + offsetY;
    // Half of the fan is on each side of the target's direction.
    const firstAngle = MathUtil.getDisRadian(x, y, targetX, targetY) - (count - 1) * splitRadians * 0.5;
    const source = this.source.getInfo();
    const skillInfo = this.skill;
    const callback = this.buildCallbacks();
    for (let i = 0; i < count; i++) {
      const initAngle = firstAngle + splitRadians * i;
      const bulletInfo: BulletRecord = {
        baseInfo: {
          id: -1, // Assigned when the bullet is added.
          x,
          y,
          deepOffset: data.offsetDeep,
          campId: source.campId,
          teamId: source.teamId,
          damageRto: 100, // Percent.
          reflectTimes: 0, // Previous reflections. `defineData` has the remaining ones.
          ownerId: source.id,
          moveType: Number(data.moveType),
          moveParam,
          atkTargetId: target.id,
          effectType: Number(data.effectType),
          effectParam: [effectParam],
          realDamageType: Number(data.realDamageType) || 0,
          skillInfo,
          vx: cos(initAngle),
          vy: sin(initAngle),
          targetX,
          targetY,
          scaleX,
          scaleY,
          filterHouse,
          // Bullets of bewitched roles hit their own camp.
          differentCamp: source.getBuffState().bewitch.isLock(),
          initAngle,
          irresistible: Boolean(data.irresistible),
        },
        defineData: { ...defineData },
      };
      this.fire('BBE_addBulletByInfo', { bulletInfo, callback, skillInfo });
      // Callbacks of a bullet can end the script.
      if (this.hasDisposed()) return;
    }
  }

  /** Evaluates the values that all bullets of a shot share. */
  private evaluateShot() {
    const { data } = this;
    const { animName: nameOrExpression } = data;
    const effectParam = this.getNumber('effectParam');
    const maxSpeed = this.getExpValue<number>('maxSpeed')!;
    const burstRange = this.getExpValue<number>('burstRange') ?? 0;
    const shapeParam = this.getExpArray<number>('shapeParam');
    const reflectTimes = this.getExpValue<number>('reflectTimes');
    const throughTimes = this.getExpValue<number>('throughTimes');
    const reflectCount = this.getExpValue<number>('reflectCount');
    const count = Math.min(this.getExpValue<number>('bulletCount') ?? 0, MAX_BULLETS);
    const splitRadians = (this.getExpValue<number>('splitAngle') ?? 0) * (Math.PI / 180);
    const filterHouse = this.getExpValue<number | string>('filterHouse') ?? '0';
    const maxLifeTime = this.getExpValue<number>('lifeTime') ?? 0;
    const isExpression = nameOrExpression && !PLAIN_NAME.test(nameOrExpression);
    const animName = isExpression ? this.getExpValue<string>('animName') : nameOrExpression;

    // A width of 0 means a circle, whose diameter is the height.
    let height = 2 * burstRange;
    let width = 0;
    const shape = Number(data.shapeType);
    if (shape === BulletShape.rectangle) {
      [width = 0, height = 0] = shapeParam;
    } else if (shape === BulletShape.circle && shapeParam[0] > 0) {
      height = 2 * shapeParam[0];
    }
    const defineData: BulletRecord['defineData'] = {
      defineId: -1,
      defineType: SceneObjectType.bullet,
      avatarType: data.avatarType,
      avatarPath: data.avatarPath,
      animName,
      maxLifeTime,
      maxSpeed,
      throughTimes, // Number of roles that the bullet passes through.
      reflectTimes, // Number of successive reflections.
      reflectCount, // Number of bullets that each reflection creates.
      height,
      width,
      quality: 1,
      isSpecAtk: scriptEnv.isSpecAtk(this.getBindPlayer()),
      lifeTimeNotReset: Boolean(data.lifeTimeNotReset),
      loop: data.loop,
    };
    return { count, splitRadians, effectParam, filterHouse, defineData };
  }

  /**
   * Finds the target position: the player's choice, the script's target, or the role's target. `id` is the object that
   * homing bullets follow, or -1. They don't follow the player's choice, which is a position of the field.
   */
  private findTarget(): { position: XY; id: number } | null {
    const source = this.source.getInfo();
    const chosenPosition = this.findChosenPosition();
    if (chosenPosition) return { position: chosenPosition, id: -1 };
    if (this.data.targetName) {
      const target = this.getExpValue('targetName');
      const position = positionOf(target);
      const id = isSceneObject(target) ? target.getInfo().id : -1;
      if (position) return { position, id };
    }
    // Bullets with a fixed angle need a reference direction: without a target, that of the enemy's house.
    if (Number(this.data.moveType) === BulletMove.fixedAngle) {
      const house = this.model.getModel('roleModel').getHouseIgnoreAlive(otherCamp(source.campId));
      if (house) return { position: house.getInfo().getPosition(), id: -1 };
    }
    const id = source.lockTargetId;
    const position = this.findRolePosition(id);
    return position ? { position, id } : null;
  }
  /** Returns the position or the role that the player has chosen for the skill. */
  private findChosenPosition(): XY | undefined {
    const useParam: SkillUseParam | null = this.getBindPlayer().getEnv('_skillUseParam_');
    return useParam?.pos ?? this.findRolePosition(useParam?.targetId);
  }
  /** `id` is 0 or undefined if there is no role. */
  private findRolePosition(id: number | undefined): XY | undefined {
    if (!id) return undefined;
    return this.model.getModel('roleModel').getRoleByIdIgnoreAlive(id)?.getInfo().getPosition();
  }

  /** The parameters of the functions are named like the script variables that contain them. */
  private buildCallbacks(): BulletCallback | null {
    const { data } = this;
    return this.createCallbacks<BulletCallback>({
      onBulletAdded: [data.callAddedTag, (_sourceBullet_) => ({ _sourceBullet_ })],
      afterEffect: [
        data.callEffectTag,
        (_sourceBullet_, _bulletEffectTarget_, _bulletHandler_) => ({
          _sourceBullet_,
          _bulletEffectTarget_,
          _bulletHandler_,
          _targetMiss_: _bulletHandler_.lastMiss,
          _targetCrit_: _bulletHandler_.lastCrit,
          _targetDeltHp_: _bulletHandler_.lastDeltHp,
        }),
      ],
      beforeReflect: [
        data.callOnReflectTag,
        (_sourceBullet_, _newBulletData_) => ({ _sourceBullet_, _newBulletData_ }),
      ],
      reflectOnWall: [data.callOnReflectOnWallTag, (_sourceBullet_) => ({ _sourceBullet_ })],
      onDispose: [data.callOnDisposeTag, (_sourceBullet_) => ({ _sourceBullet_ })],
    });
  }
}
