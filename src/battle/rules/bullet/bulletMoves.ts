// Movements of bullets. Speeds are in logic units per second.

import { cos, sin } from '../../../base/deterministicMath';
import { Point } from '../../../base/point';
import { PointUtils } from '../../../base/pointUtils';
import { BulletMove, type OneOf } from '../../define/actions';
import type { SceneBulletInfo } from '../../define/info/sceneBulletInfo';
import type { SceneBulletHandler } from './sceneBulletHandler';

/** State of a bullet's movement. */
export interface FlightState {
  /** Position of the shot. */
  start: Point;
  /** True if the bullet returns to the position of the shot. */
  isReturning: boolean;
  /** True after the bullet was moved above its target, where it starts to fall. */
  isFalling: boolean;
}

export interface BulletMovement {
  /** True if the bullet ends when it leaves the field. */
  endsOutsideField: boolean;
  /** True if it hits roles on its way. */
  collides: boolean;
  start?(handler: SceneBulletHandler): void;
  move(handler: SceneBulletHandler, dt: number): void;
}

/** Bullets arrive at 5 logic units from their target. */
const ARRIVAL_RADIUS_SQUARED = 25;
// Negative, because the top edge of the field is at y = 0.
const RISE_TARGET_Y = -500;
const FALL_START_Y = -100;

// Reused to avoid allocations in every tick.
const tempPoint = new Point();
const targetPoint = new Point();

const getStepLength = (info: SceneBulletInfo, dt: number): number => (info.maxSpeed * dt) / 1000;

/** Returns the position after one step along the velocity. The point is reused by the next call. */
function nextPosition(info: SceneBulletInfo, dt: number): Point {
  const position = info.getPosition();
  const velocity = info.getVelocity();
  const length = velocity.length;
  if (length === 0) return tempPoint.copyFrom(position);
  const step = getStepLength(info, dt);
  return tempPoint.setTo(
    position.x + (velocity.x / length) * step,
    position.y + (velocity.y / length) * step,
  );
}

function moveStraight({ info }: SceneBulletHandler, dt: number): void {
  info.getPosition().copyFrom(nextPosition(info, dt));
}

/** Moves a bullet towards a position, and ends it there. */
function flyTo(handler: SceneBulletHandler, target: Point, step: number): void {
  const position = handler.info.getPosition();
  PointUtils.moveToTarget(position, target, step);
  if (PointUtils.distance2(position, target) < ARRIVAL_RADIUS_SQUARED) handler.markExpired();
}

const getTargetPoint = (info: SceneBulletInfo): Point => targetPoint.setTo(info.targetX, info.targetY);

/** Flies straight, and ends at the edge of the field. */
function endAtEdge(handler: SceneBulletHandler, dt: number): void {
  moveStraight(handler, dt);
  handler.clipCheck();
}

/** Flies straight, and bounces off the edges of the field. */
function bounceAtEdge(handler: SceneBulletHandler, dt: number): void {
  const { info } = handler;
  const newPosition = nextPosition(info, dt);
  const isOutsideX = handler.isOutsideX(newPosition.x);
  const isOutsideY = handler.isOutsideY(newPosition.y);
  if (!isOutsideX && !isOutsideY) {
    info.getPosition().copyFrom(newPosition);
    return;
  }
  const velocity = info.getVelocity();
  velocity.setTo(isOutsideX ? -velocity.x : velocity.x, isOutsideY ? -velocity.y : velocity.y);
  handler.onEdgeReached();
}

/** Flies to the edge of the field, and returns to the position of the shot. */
function returnAtEdge(handler: SceneBulletHandler, dt: number): void {
  const { info, flight } = handler;
  if (flight.isReturning) {
    flyTo(handler, flight.start, getStepLength(info, dt));
    return;
  }
  const newPosition = nextPosition(info, dt);
  if (!handler.isOutsideX(newPosition.x) && !handler.isOutsideY(newPosition.y)) {
    info.getPosition().copyFrom(newPosition);
    return;
  }
  info.getVelocity().mul(-1);
  flight.isReturning = true;
  handler.onEdgeReached();
}

/** What a `straight` bullet does at the edge of the field, by its first parameter, from 0 to 3. */
const EDGE_MOVES = [moveStraight, endAtEdge, bounceAtEdge, returnAtEdge];

/** Turns to its target in every tick. */
function homing(handler: SceneBulletHandler, dt: number): void {
  const { info } = handler;
  const target = handler.findRole(info.atkTargetId);
  // Writes the vector to the target into the velocity, of which only the direction matters.
  if (target) PointUtils.substract(target.getInfo().getPosition(), info.getPosition(), info.getVelocity());
  moveStraight(handler, dt);
}

/** Rises above the field, and falls on the target after `fallDelayMs`. */
function riseAndFall(handler: SceneBulletHandler, dt: number): void {
  const { info, flight } = handler;
  const [fallSpeed, fallDelayMs] = info.moveParam;
  const position = info.getPosition();
  if (handler.time < fallDelayMs) {
    // Rises by one unit per ms.
    if (position.y > RISE_TARGET_Y) position.y = Math.max(RISE_TARGET_Y, position.y - dt);
    return;
  }
  if (!flight.isFalling) {
    flight.isFalling = true;
    position.setTo(info.targetX, FALL_START_Y);
  }
  flyTo(handler, getTargetPoint(info), (fallSpeed * dt) / 1000);
}

/** Places the bullet above the field, so that it falls on the target at the given angle. */
function fallFromSky({ info }: SceneBulletHandler): void {
  const angle = (info.moveParam[0] * Math.PI) / 180;
  const velocity = info.getVelocity().setTo(sin(angle), cos(angle));
  // A horizontal fall would start infinitely far away. Also replaces NaN, if the angle is missing.
  if (!(Math.abs(velocity.y) > 0.001)) velocity.setTo(0, 1);
  const fallHeight = info.targetY - FALL_START_Y;
  const drift = (fallHeight * velocity.x) / velocity.y;
  info.resetPos(info.targetX - drift, FALL_START_Y);
}

/** Flies along an arc to the target. */
function curve(handler: SceneBulletHandler): void {
  const { info, flight } = handler;
  const [height, flightMs] = info.moveParam;
  const target = getTargetPoint(info);
  const { x, y } = flight.start;
  const controlPoint = tempPoint.setTo((x + target.x) / 2, (y + target.y - height) / 2);
  const progress = flightMs > 0 ? Math.min(handler.time / flightMs, 1) : 1;
  const position = PointUtils.bezier2(flight.start, controlPoint, target, progress, info.getPosition());
  if (PointUtils.distance2(position, target) < ARRIVAL_RADIUS_SQUARED) handler.markExpired();
}

/** Sets the direction, either absolute or relative to the shot. */
function fixedAngle({ info }: SceneBulletHandler): void {
  const [degrees, isAbsolute] = info.moveParam;
  const angle = (degrees * Math.PI) / 180 + (isAbsolute === 1 ? 0 : info.initAngle);
  info.getVelocity().setTo(cos(angle), sin(angle));
}

/** By `BulletMove`. */
export const BULLET_MOVES: Readonly<Record<number, BulletMovement>> = {
  [BulletMove.straight]: {
    endsOutsideField: false,
    collides: true,
    move(handler, dt) {
      const move = EDGE_MOVES[handler.info.moveParam[0] ?? 0] ?? moveStraight;
      move(handler, dt);
    },
  },
  [BulletMove.homing]: { endsOutsideField: true, collides: true, move: homing },
  [BulletMove.riseAndFall]: {
    endsOutsideField: false,
    collides: false,
    // The view rotates the image by the velocity. This one keeps it upright.
    start: ({ info }) => void info.getVelocity().setTo(1, 0),
    move: riseAndFall,
  },
  [BulletMove.outAndBack]: { endsOutsideField: false, collides: true, move: returnAtEdge },
  [BulletMove.fallFromSky]: {
    endsOutsideField: false,
    collides: false,
    start: fallFromSky,
    move: (handler, dt) => flyTo(handler, getTargetPoint(handler.info), getStepLength(handler.info, dt)),
  },
  [BulletMove.bounce]: { endsOutsideField: false, collides: true, move: bounceAtEdge },
  [BulletMove.curve]: { endsOutsideField: false, collides: true, move: curve },
  [BulletMove.fixedAngle]: { endsOutsideField: true, collides: true, start: fixedAngle, move: moveStraight },
} satisfies Record<OneOf<typeof BulletMove>, BulletMovement>;
