// Forced moves of roles. Speeds are in logic units per second, times in ms, angles in degrees.

import { cos, sin } from '../../../base/deterministicMath';
import { Point } from '../../../base/point';
import { PointUtils } from '../../../base/pointUtils';
import { reportError } from '../../../base/report';
import type { BattleModel } from '../../core/scene/battleModel';
import { type OneOf, RoleMove } from '../../define/actions';
import { MathUtil, type XY } from '../../define/geometry/mathUtil';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { isSceneObject } from '../../define/object/sceneObjects';

/** Moves the role for one tick. Returns true when the move has ended. */
export type MoveStep = (dt: number) => boolean;
/** Called when the move of a role starts. Returns its steps, or null if the parameters are invalid. */
type MoveFactory<Params extends unknown[]> = (
  role: BattleSceneRole,
  params: Params,
  model: BattleModel,
) => MoveStep | null;

/** Scripts can also pass invalid values. */
type Target = BattleSceneRole | XY | null | undefined;
/** Creates a getter for the target's position. Objects on the field are followed. */
function createPositionGetter(target: Target): (() => XY) | null {
  const position = isSceneObject(target) ? target.getInfo().getPosition() : target;
  return position && Number.isFinite(position.x) && Number.isFinite(position.y) ? () => position : null;
}

/** Reports an invalid parameter. Returns null instead of a move. */
function reject(message: string, value: unknown): null {
  reportError(`${message}${String(value)}`);
  return null;
}
const isDistance = (value: number): boolean => Number.isFinite(value) && value >= 0;

/** Returns the nearest position on the field, because positions outside are never reached. */
function clampToField(x: number, y: number, model: BattleModel): XY {
  const { battleLogicWidth, battleLogicHeight } = model.getModel('infoModel').getSceneSizeInfo();
  return {
    x: Math.max(0, Math.min(x, battleLogicWidth)),
    y: Math.max(0, Math.min(y, battleLogicHeight)),
  };
}

/** Returns the travel time in ms. At speed 0, the move never ends. */
const getTravelTime = (distance: number, speed: number): number =>
  distance === 0 ? 0 : 1000 * Math.abs(distance / speed);

/** Creates a move that lasts for `duration` ms. `move` gets the time that has passed since the last tick. */
function createTimedMove(duration: number, move: (time: number) => void): MoveStep {
  let remainingTime = duration;
  return (dt) => {
    if (remainingTime <= 0) return true;
    const time = Math.min(dt, remainingTime);
    move(time);
    remainingTime -= time;
    return remainingTime <= 0;
  };
}

/** Moves a distance at an angle to the direction that the role faces. Positive angles turn upwards. */
const fixedDirection: MoveFactory<[angle: number, speed: number, distance: number]> = (
  role,
  [angle, speed, distance],
) => {
  if (!Number.isFinite(angle)) return reject('arg set error!', angle);
  if (!Number.isFinite(speed)) return reject('speed set error!', speed);
  if (!isDistance(distance)) return reject('distance set error!', distance);
  const info = role.getInfo();
  // `rotate` turns clockwise: from the right downwards, and from the left upwards.
  const direction = info.faceRight
    ? PointUtils.rotate({ x: 1, y: 0 }, -angle)
    : PointUtils.rotate({ x: -1, y: 0 }, angle);
  return createTimedMove(getTravelTime(distance, speed), (time) => {
    const step = speed * time * 0.001;
    const position = info.getPosition();
    position.setTo(position.x + direction.x * step, position.y + direction.y * step);
  });
};

/** Places the role at an offset from the target, mirrored if the target faces left. */
const offsetFromTarget: MoveFactory<[target: Target, offsetX: number, offsetY: number]> = (
  role,
  [target, offsetX, offsetY],
) => {
  const getPosition = createPositionGetter(target);
  if (!getPosition) return reject('moveToTarget set error!', target);
  if (!Number.isFinite(offsetX + offsetY)) return reject('offsetXY set error!', `${offsetX},${offsetY}`);
  return () => {
    const { x, y } = getPosition();
    const isMirrored = isSceneObject(target) && !target.getInfo().faceRight;
    const position = role.getInfo().getPosition();
    position.setTo(x + (isMirrored ? -offsetX : offsetX), y + offsetY);
    return true;
  };
};

/** Pulls the role towards the target, or pushes it away at a negative speed. */
const towardsTarget: MoveFactory<[target: Target, speed: number, distance: number]> = (
  role,
  [target, speed, distance],
) => {
  const getPosition = createPositionGetter(target);
  if (!getPosition) return reject('move param error! need scenePlayer or pt!', target);
  if (!Number.isFinite(speed)) return reject('speed set error!', speed);
  if (!isDistance(distance)) return reject('distance set error!', distance);
  const offsetToTarget = new Point();
  return createTimedMove(getTravelTime(distance, speed), (time) => {
    const position = role.getInfo().getPosition();
    PointUtils.substract(getPosition(), position, offsetToTarget);
    const { length } = offsetToTarget;
    // Pulls stop at the target instead of passing it. Pushes have the same limit, so they start slowly near the target.
    const step = Math.max(-length, Math.min(length, speed * time * 0.001));
    position.add(offsetToTarget.normalize().mul(step));
  });
};

const ARRIVAL_RADIUS_SQUARED = 10;
/** Moves to a position on the field. */
const toPoint: MoveFactory<[x: number, y: number, speed: number]> = (role, [x, y, speed], model) => {
  if (!Number.isFinite(x + y + speed)) return reject('move to point set error!', `${x},${y},${speed}`);
  const destination = clampToField(x, y, model);
  return (dt) => {
    const position = role.getInfo().getPosition();
    PointUtils.moveToTarget(position, destination, speed * dt * 0.001);
    return PointUtils.distance2(position, destination) < ARRIVAL_RADIUS_SQUARED;
  };
};

/** Moves in a random direction for some time, and can bounce off the edges of the screen. */
const randomDirection: MoveFactory<[speed: number, moveTime: number, canBounce: number]> = (
  role,
  [speed, moveTime, canBounce],
  model,
) => {
  const randomAngle = model.getAreaValue(model.random(), 360);
  const direction = PointUtils.rotate({ x: 1, y: 0 }, randomAngle);
  const size = model.getModel('infoModel').getSceneSizeInfo();
  const info = role.getInfo();
  const duration = moveTime > 0 ? moveTime : Number.POSITIVE_INFINITY;
  return createTimedMove(duration, (time) => {
    const step = (speed > 0 ? speed : info.maxSpeed) * time * 0.001;
    const position = info.getPosition();
    position.setTo(position.x + direction.x * step, position.y + direction.y * step);
    // Each edge turns the role once, because `BattleRolePosLimitInScenePlugin` moves it back in the same tick.
    if (canBounce > 0) {
      if (position.x <= 0 || position.x >= size.sceneLogicWidth) direction.x *= -1;
      if (position.y <= 0 || position.y >= size.sceneLogicHeight) direction.y *= -1;
    }
  });
};

/** Moves up to a target or through it. If the target is an enemy, the role attacks it afterwards. */
const dashToTarget: MoveFactory<[target: Target, offset: number, addsBodySizes: number, speed: number]> = (
  role,
  [target, offset, addsBodySizes, speed],
  model,
) => {
  const getPosition = createPositionGetter(target);
  if (!getPosition) return reject('moveToTarget set error!', target);
  if (!Number.isFinite(offset)) return reject('offsetXY set error!', offset);
  if (!Number.isFinite(addsBodySizes)) return reject('checkVolume set error!', addsBodySizes);
  if (!Number.isFinite(speed)) return reject('speed set error!', speed);
  const info = role.getInfo();
  const targetInfo = isSceneObject(target) ? target.getInfo() : null;
  const direction = new Point();
  return (dt) => {
    const position = info.getPosition();
    const targetPosition = getPosition();
    // Despite its name, `radius` is the diameter.
    const bodyDiameters = addsBodySizes >= 1 && targetInfo ? targetInfo.radius + info.radius : 0;
    const overshoot = offset + (offset > 0 ? bodyDiameters : -bodyDiameters);
    const dx = targetPosition.x - position.x;
    const dy = targetPosition.y - position.y;
    // After passing the target, the role keeps its direction instead of turning back.
    if (dx * direction.x + dy * direction.y >= 0) {
      const radians = MathUtil.getPointRadian(dx, dy);
      direction.setTo(cos(radians), sin(radians));
    }
    const destination = clampToField(
      targetPosition.x + direction.x * overshoot,
      targetPosition.y + direction.y * overshoot,
      model,
    );
    info.dirLookPos(destination);
    const step = speed > 0 ? speed * dt * 0.001 : Number.POSITIVE_INFINITY;
    const hasArrived = PointUtils.moveToTarget(position, destination, step);
    if (hasArrived && targetInfo && targetInfo.campId !== info.campId)
      info.lockCntlr.setSkillChooseTarget(targetInfo.id);
    return hasArrived;
  };
};

/** By `RoleMove`. */
export const ROLE_MOVES: Readonly<Record<number, MoveFactory<never>>> = {
  [RoleMove.fixedDirection]: fixedDirection,
  [RoleMove.offsetFromTarget]: offsetFromTarget,
  [RoleMove.towardsTarget]: towardsTarget,
  [RoleMove.toPoint]: toPoint,
  [RoleMove.randomDirection]: randomDirection,
  [RoleMove.dashToTarget]: dashToTarget,
} satisfies Record<OneOf<typeof RoleMove>, MoveFactory<never>>;
