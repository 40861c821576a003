// Moves that scripts force on a role. Speeds are logic units a second, times ms, angles degrees.

import { Point } from '../../../base/point';
import { PointUtils } from '../../../base/pointUtils';
import { reportError } from '../../../base/report';
import type { BattleModel } from '../../core/scene/battleModel';
import { type OneOf, RoleMove } from '../../define/actions';
import { MathUtil, type XY } from '../../define/geometry/mathUtil';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BaseSceneObject } from '../../define/object/sceneObjects';

/** Moves the role on by a tick; true when the move is over. */
export type MoveStep = (dt: number) => boolean;
/** Reads the parameters, and returns what moves the role at each tick; null refuses the move. */
type MoveFactory = (role: BattleSceneRole, params: any[], model: BattleModel) => MoveStep | null;

const isPosition = (value: any): value is XY => Number.isFinite(value?.x) && Number.isFinite(value?.y);

/** Things on the field are followed wherever they go. */
function createPositionGetter(target: unknown): (() => XY) | null {
  if (target instanceof BaseSceneObject) {
    const position = target.getInfo().getPosition();
    return () => position;
  }
  return isPosition(target) ? () => target : null;
}

/** Reports the first parameter that can't be used. */
function validateParams(...tests: [usable: boolean, message: string, value: unknown][]): boolean {
  const fault = tests.find(([usable]) => !usable);
  if (fault) reportError(`${fault[1]}${String(fault[2])}`);
  return !fault;
}
const number = (value: unknown, message: string): [boolean, string, unknown] => [
  Number.isFinite(value),
  message,
  value,
];
const distanceTest = (value: unknown): [boolean, string, unknown] => [
  Number.isFinite(value) && (value as number) >= 0,
  'distance set error!',
  value,
];

/** A place outside of the field would never be reached. */
function clampToField(place: XY, model: BattleModel): XY {
  const { battleLogicWidth, battleLogicHeight } = model.getModel('infoModel').getSceneSizeInfo();
  place.x = Math.max(0, Math.min(place.x, battleLogicWidth));
  place.y = Math.max(0, Math.min(place.y, battleLogicHeight));
  return place;
}

/** At speed 0 a way is never done. */
const getTravelTime = (distance: number, speed: number): number =>
  distance === 0 ? 0 : 1000 * Math.abs(distance / speed);

const fixedDirection: MoveFactory = (role, [angle, speed, distance]) => {
  if (
    !validateParams(
      number(angle, 'arg set error!'),
      number(speed, 'speed set error!'),
      distanceTest(distance),
    )
  )
    return null;
  const info = role.getInfo();
  const facing = info.faceRight ? 1 : -1;
  const direction = PointUtils.rotate({ x: facing, y: 0 }, -facing * angle);
  let left = getTravelTime(distance, speed);
  return (dt) => {
    if (left <= 0) return true;
    const time = Math.min(dt, left);
    const step = speed * time * 0.001;
    const position = info.getPosition();
    position.setTo(position.x + direction.x * step, position.y + direction.y * step);
    left -= time;
    return left <= 0;
  };
};

const toTargetBack: MoveFactory = (role, [target, offsetX, offsetY]) => {
  const place = createPositionGetter(target);
  if (!validateParams([place !== null, 'moveToTarget set error!', target])) return null;
  if (!validateParams([Number.isFinite(offsetX + offsetY), 'offsetXY set error!', `${offsetX},${offsetY}`]))
    return null;
  return () => {
    const { x, y } = place!();
    const mirrored = target instanceof BaseSceneObject && !target.getInfo().faceRight;
    role
      .getInfo()
      .getPosition()
      .setTo(x + (mirrored ? -offsetX : offsetX), y + offsetY);
    return true;
  };
};

/** Pulls towards the target, or at a negative speed pushes away from it. */
const gravity: MoveFactory = (role, [target, speed, distance]) => {
  const place = createPositionGetter(target);
  if (!validateParams([place !== null, 'move param error! need scenePlayer or pt!', target])) return null;
  if (!validateParams(number(speed, 'speed set error!'), distanceTest(distance))) return null;
  const way = new Point();
  let left = getTravelTime(distance, speed);
  return (dt) => {
    if (left <= 0) return true;
    const time = Math.min(dt, left);
    const position = role.getInfo().getPosition();
    PointUtils.substract(place!(), position, way);
    let step = speed * time * 0.001;
    const { length } = way;
    if (length * length < step * step) step = step > 0 ? length : -length;
    position.add(way.normalize().mul(step));
    left -= time;
    return left <= 0;
  };
};

const ARRIVAL_RADIUS_SQUARED = 10;
const toPoint: MoveFactory = (role, [x, y, speed], model) => {
  if (!validateParams([Number.isFinite(x + y + speed), 'move to point set error!', `${x},${y},${speed}`]))
    return null;
  const aim = clampToField({ x, y }, model);
  return (dt) => {
    const position = role.getInfo().getPosition();
    PointUtils.moveToTarget(position, aim, speed * dt * 0.001);
    return PointUtils.distance2(position, aim) < ARRIVAL_RADIUS_SQUARED;
  };
};

const randomDirection: MoveFactory = (role, [speed, moveTime, bounces], model) => {
  const direction = PointUtils.rotate({ x: 1, y: 0 }, model.getAreaValue(model.random(), 360));
  const size = model.getModel('infoModel').getSceneSizeInfo();
  const info = role.getInfo();
  const timed = moveTime > 0;
  let left = timed ? moveTime : Number.POSITIVE_INFINITY;
  return (dt) => {
    const time = Math.min(dt, left);
    const step = (speed > 0 ? speed : info.maxSpeed) * time * 0.001;
    const position = info.getPosition();
    position.setTo(position.x + direction.x * step, position.y + direction.y * step);
    if (bounces > 0) {
      if (position.x <= 0 || position.x >= size.sceneLogicWidth) direction.x *= -1;
      if (position.y <= 0 || position.y >= size.sceneLogicHeight) direction.y *= -1;
    }
    left -= time;
    return left <= 0;
  };
};

/** Up to the target or through it; who arrives at an enemy goes for it. */
const roundTarget: MoveFactory = (role, [target, offset, checkVolume, speed], model) => {
  const place = createPositionGetter(target);
  const usable = validateParams(
    [place !== null, 'moveToTarget set error!', target],
    number(offset, 'offsetXY set error!'),
    number(checkVolume, 'checkVolume set error!'),
    number(speed, 'speed set error!'),
  );
  if (!usable) return null;
  const info = role.getInfo();
  const other = target instanceof BaseSceneObject ? target.getInfo() : null;
  const towards = new Point();
  return (dt) => {
    const position = info.getPosition();
    const centre = place!();
    const bodies = checkVolume >= 1 && other ? other.radius + info.radius : 0;
    const beyond = offset + (offset > 0 ? bodies : -bodies);
    const dx = centre.x - position.x;
    const dy = centre.y - position.y;
    // Once it has passed the target it goes on as it came, and does not turn back.
    if (dx * towards.x + dy * towards.y >= 0) {
      const radian = MathUtil.getPointRadian(dx, dy);
      towards.setTo(MathUtil.getPointX(radian, 1), MathUtil.getPointY(radian, 1));
    }
    const aim = clampToField({ x: centre.x + towards.x * beyond, y: centre.y + towards.y * beyond }, model);
    info.dirLookPos(aim);
    const arrived = PointUtils.moveToTarget(
      position,
      aim,
      speed > 0 ? speed * dt * 0.001 : Number.POSITIVE_INFINITY,
    );
    if (arrived && other && other.campId !== info.campId) info.lockCntlr.setSkillChooseTarget(other.id);
    return arrived;
  };
};

/** By `moveType`. */
export const ROLE_MOVES: Readonly<Record<number, MoveFactory>> = {
  [RoleMove.fixedDirection]: fixedDirection,
  [RoleMove.toTargetBack]: toTargetBack,
  [RoleMove.gravity]: gravity,
  [RoleMove.toPoint]: toPoint,
  [RoleMove.randomDirection]: randomDirection,
  [RoleMove.roundTarget]: roundTarget,
} satisfies Record<OneOf<typeof RoleMove>, MoveFactory>;
