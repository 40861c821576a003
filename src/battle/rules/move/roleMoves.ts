// Forced moves of roles. Speeds are in logic units per second, times in ms, angles in degrees.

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
/** Creates the move for a role. Returns null if the parameters are invalid. */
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

type ParamCheck = [isValid: boolean, message: string, value: unknown];
/** Reports the first invalid parameter. Returns true if all are valid. */
function validateParams(...checks: ParamCheck[]): boolean {
  const failedCheck = checks.find(([isValid]) => !isValid);
  if (failedCheck) reportError(`${failedCheck[1]}${String(failedCheck[2])}`);
  return !failedCheck;
}
const toNumberCheck = (value: unknown, message: string): ParamCheck => [
  Number.isFinite(value),
  message,
  value,
];
const toDistanceCheck = (value: unknown): ParamCheck => [
  Number.isFinite(value) && (value as number) >= 0,
  'distance set error!',
  value,
];

/** Limits a position to the field, because positions outside are never reached. */
function clampToField(position: XY, model: BattleModel): XY {
  const { battleLogicWidth, battleLogicHeight } = model.getModel('infoModel').getSceneSizeInfo();
  position.x = Math.max(0, Math.min(position.x, battleLogicWidth));
  position.y = Math.max(0, Math.min(position.y, battleLogicHeight));
  return position;
}

/** Returns the travel time in ms. At speed 0, the move never ends. */
const getTravelTime = (distance: number, speed: number): number =>
  distance === 0 ? 0 : 1000 * Math.abs(distance / speed);

/** Moves a distance at an angle to the direction that the role faces. Positive angles turn upwards. */
const fixedDirection: MoveFactory<[number, number, number]> = (role, [angle, speed, distance]) => {
  if (
    !validateParams(
      toNumberCheck(angle, 'arg set error!'),
      toNumberCheck(speed, 'speed set error!'),
      toDistanceCheck(distance),
    )
  )
    return null;
  const info = role.getInfo();
  const directionX = info.faceRight ? 1 : -1;
  const direction = PointUtils.rotate({ x: directionX, y: 0 }, -directionX * angle);
  let remainingTime = getTravelTime(distance, speed);
  return (dt) => {
    if (remainingTime <= 0) return true;
    const time = Math.min(dt, remainingTime);
    const step = speed * time * 0.001;
    const position = info.getPosition();
    position.setTo(position.x + direction.x * step, position.y + direction.y * step);
    remainingTime -= time;
    return remainingTime <= 0;
  };
};

/** Places the role at an offset from the target, mirrored if the target faces left. */
const offsetFromTarget: MoveFactory<[Target, number, number]> = (role, [target, offsetX, offsetY]) => {
  const getPosition = createPositionGetter(target);
  if (!validateParams([getPosition !== null, 'moveToTarget set error!', target])) return null;
  if (!validateParams([Number.isFinite(offsetX + offsetY), 'offsetXY set error!', `${offsetX},${offsetY}`]))
    return null;
  return () => {
    const { x, y } = getPosition!();
    const isMirrored = isSceneObject(target) && !target.getInfo().faceRight;
    role
      .getInfo()
      .getPosition()
      .setTo(x + (isMirrored ? -offsetX : offsetX), y + offsetY);
    return true;
  };
};

/** Pulls the role towards the target, or pushes it away at a negative speed. */
const towardsTarget: MoveFactory<[Target, number, number]> = (role, [target, speed, distance]) => {
  const getPosition = createPositionGetter(target);
  if (!validateParams([getPosition !== null, 'move param error! need scenePlayer or pt!', target]))
    return null;
  if (!validateParams(toNumberCheck(speed, 'speed set error!'), toDistanceCheck(distance))) return null;
  const offsetToTarget = new Point();
  let remainingTime = getTravelTime(distance, speed);
  return (dt) => {
    if (remainingTime <= 0) return true;
    const time = Math.min(dt, remainingTime);
    const position = role.getInfo().getPosition();
    PointUtils.substract(getPosition!(), position, offsetToTarget);
    let step = speed * time * 0.001;
    const { length } = offsetToTarget;
    // Pulls stop at the target instead of passing it. The limit also slows down pushes near the target.
    if (length * length < step * step) step = step > 0 ? length : -length;
    position.add(offsetToTarget.normalize().mul(step));
    remainingTime -= time;
    return remainingTime <= 0;
  };
};

const ARRIVAL_RADIUS_SQUARED = 10;
/** Moves to a position on the field. */
const toPoint: MoveFactory<[number, number, number]> = (role, [x, y, speed], model) => {
  if (!validateParams([Number.isFinite(x + y + speed), 'move to point set error!', `${x},${y},${speed}`]))
    return null;
  const destination = clampToField({ x, y }, model);
  return (dt) => {
    const position = role.getInfo().getPosition();
    PointUtils.moveToTarget(position, destination, speed * dt * 0.001);
    return PointUtils.distance2(position, destination) < ARRIVAL_RADIUS_SQUARED;
  };
};

/** Moves in a random direction for some time, and can bounce off the edges of the screen. */
const randomDirection: MoveFactory<[number, number, number]> = (
  role,
  [speed, moveTime, canBounce],
  model,
) => {
  const randomAngle = model.getAreaValue(model.random(), 360);
  const direction = PointUtils.rotate({ x: 1, y: 0 }, randomAngle);
  const size = model.getModel('infoModel').getSceneSizeInfo();
  const info = role.getInfo();
  const isTimed = moveTime > 0;
  let remainingTime = isTimed ? moveTime : Number.POSITIVE_INFINITY;
  return (dt) => {
    const time = Math.min(dt, remainingTime);
    const step = (speed > 0 ? speed : info.maxSpeed) * time * 0.001;
    const position = info.getPosition();
    position.setTo(position.x + direction.x * step, position.y + direction.y * step);
    // Each edge turns the role once, because `BattleRolePosLimitInScenePlugin` moves it back in the same tick.
    if (canBounce > 0) {
      if (position.x <= 0 || position.x >= size.sceneLogicWidth) direction.x *= -1;
      if (position.y <= 0 || position.y >= size.sceneLogicHeight) direction.y *= -1;
    }
    remainingTime -= time;
    return remainingTime <= 0;
  };
};

/** Moves up to a target or through it. If the target is an enemy, the role attacks it afterwards. */
const dashToTarget: MoveFactory<[Target, number, number, number]> = (
  role,
  [target, offset, addsBodySizes, speed],
  model,
) => {
  const getPosition = createPositionGetter(target);
  const isValid = validateParams(
    [getPosition !== null, 'moveToTarget set error!', target],
    toNumberCheck(offset, 'offsetXY set error!'),
    toNumberCheck(addsBodySizes, 'checkVolume set error!'),
    toNumberCheck(speed, 'speed set error!'),
  );
  if (!isValid) return null;
  const info = role.getInfo();
  const targetInfo = isSceneObject(target) ? target.getInfo() : null;
  const direction = new Point();
  return (dt) => {
    const position = info.getPosition();
    const targetPosition = getPosition!();
    // Despite its name, `radius` is the diameter.
    const bodyDiameters = addsBodySizes >= 1 && targetInfo ? targetInfo.radius + info.radius : 0;
    const overshoot = offset + (offset > 0 ? bodyDiameters : -bodyDiameters);
    const dx = targetPosition.x - position.x;
    const dy = targetPosition.y - position.y;
    // After passing the target, the role keeps its direction instead of turning back.
    if (dx * direction.x + dy * direction.y >= 0) {
      const radian = MathUtil.getPointRadian(dx, dy);
      direction.setTo(MathUtil.getPointX(radian, 1), MathUtil.getPointY(radian, 1));
    }
    const destination = clampToField(
      { x: targetPosition.x + direction.x * overshoot, y: targetPosition.y + direction.y * overshoot },
      model,
    );
    info.dirLookPos(destination);
    const hasArrived = PointUtils.moveToTarget(
      position,
      destination,
      speed > 0 ? speed * dt * 0.001 : Number.POSITIVE_INFINITY,
    );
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
