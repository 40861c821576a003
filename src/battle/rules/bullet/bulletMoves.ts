// How bullets move. Speeds are logic units a second.

import { cos, sin } from '../../../base/deterministicMath';
import { Point } from '../../../base/point';
import { PointUtils } from '../../../base/pointUtils';
import { BulletMove, type OneOf } from '../../define/actions';
import type { SceneBulletInfo } from '../../define/info/sceneBulletInfo';
import type { SceneBulletHandler } from './sceneBulletHandler';

/** What a flight remembers of one bullet. */
export interface FlightState {
  /** Where it was fired from. */
  start: Point;
  comingBack: boolean;
  fallen: boolean;
}

export interface BulletMoveRule {
  /** The bullet ends when it leaves the field. */
  endsOutside: boolean;
  /** Hits what it touches on the way. */
  collides: boolean;
  start?(handler: SceneBulletHandler): void;
  move(handler: SceneBulletHandler, dt: number): void;
}

const ARRIVAL_RADIUS_SQUARED = 25;
const RISE_TO = -500;
const FALL_FROM = -100;

const next = new Point();
const goal = new Point();

const stepOf = (info: SceneBulletInfo, dt: number): number => (info.maxSpeed * dt) / 1000;

/** The place after one step along the velocity. */
function nextPosition(info: SceneBulletInfo, dt: number): Point {
  const position = info.getPosition();
  const velocity = info.getVelocity();
  const length = velocity.length;
  if (length === 0) return next.copyFrom(position);
  const step = stepOf(info, dt);
  return next.setTo(position.x + (velocity.x / length) * step, position.y + (velocity.y / length) * step);
}

function moveStraight({ info }: SceneBulletHandler, dt: number): void {
  info.getPosition().copyFrom(nextPosition(info, dt));
}

/** Towards a place; the bullet ends when it is there. */
function flyTo(handler: SceneBulletHandler, aim: Point, step: number): void {
  const position = handler.info.getPosition();
  PointUtils.moveToTarget(position, aim, step);
  if (PointUtils.distance2(position, aim) < ARRIVAL_RADIUS_SQUARED) handler.markExpired();
}

const goalOf = (info: SceneBulletInfo): Point => goal.setTo(info.targetX, info.targetY);

function mirror(handler: SceneBulletHandler, dt: number): void {
  const { info } = handler;
  const place = nextPosition(info, dt);
  const outX = handler.isOutsideX(place.x);
  const outY = handler.isOutsideY(place.y);
  if (!outX && !outY) {
    info.getPosition().copyFrom(place);
    return;
  }
  const velocity = info.getVelocity();
  velocity.setTo(outX ? -velocity.x : velocity.x, outY ? -velocity.y : velocity.y);
  handler.turnAtEdge();
}

function outAndBack(handler: SceneBulletHandler, dt: number): void {
  const { info, flight } = handler;
  if (flight.comingBack) {
    flyTo(handler, flight.start, stepOf(info, dt));
    return;
  }
  const place = nextPosition(info, dt);
  if (!handler.isOutsideX(place.x) && !handler.isOutsideY(place.y)) {
    info.getPosition().copyFrom(place);
    return;
  }
  info.getVelocity().mul(-1);
  flight.comingBack = true;
  handler.turnAtEdge();
}

/** What a plain bullet does at the edge, by its first parameter: it flies on, ends, bounces, or comes back. */
const EDGE_MOVES = [moveStraight, moveStraight, mirror, outAndBack];
const ENDS_AT_EDGE = 1;

function homing(handler: SceneBulletHandler, dt: number): void {
  const { info } = handler;
  const target = handler.findRole(info.atkTargetId);
  if (target) PointUtils.substract(target.getInfo().getPosition(), info.getPosition(), info.getVelocity());
  moveStraight(handler, dt);
}

function thunder(handler: SceneBulletHandler, dt: number): void {
  const { info, flight } = handler;
  const [fallSpeed, fallTime] = info.moveParam;
  const position = info.getPosition();
  if (handler.time < fallTime) {
    if (position.y > RISE_TO) position.y = Math.max(RISE_TO, position.y - dt);
    return;
  }
  if (!flight.fallen) {
    flight.fallen = true;
    position.setTo(info.targetX, FALL_FROM);
  }
  flyTo(handler, goalOf(info), (fallSpeed * dt) / 1000);
}

function fallFromSky({ info }: SceneBulletHandler): void {
  const angle = (info.moveParam[0] * Math.PI) / 180;
  const velocity = info.getVelocity().setTo(sin(angle), cos(angle));
  // A level fall would begin out of reach.
  if (!(Math.abs(velocity.y) > 0.001)) velocity.setTo(0, 1);
  info.resetPos(info.targetX - ((info.targetY - FALL_FROM) * velocity.x) / velocity.y, FALL_FROM);
}

function curve(handler: SceneBulletHandler): void {
  const { info, flight } = handler;
  const [height, flightTime] = info.moveParam;
  const aim = goalOf(info);
  const { x, y } = flight.start;
  const control = next.setTo((x + aim.x) / 2, (y + aim.y - height) / 2);
  const part = flightTime > 0 ? Math.min(handler.time / flightTime, 1) : 1;
  const position = PointUtils.bezier2(flight.start, control, aim, part, info.getPosition());
  if (PointUtils.distance2(position, aim) < ARRIVAL_RADIUS_SQUARED) handler.markExpired();
}

function fixedAngle({ info }: SceneBulletHandler): void {
  const [degrees, absolute] = info.moveParam;
  const angle = (degrees * Math.PI) / 180 + (absolute === 1 ? 0 : info.initAngle);
  info.getVelocity().setTo(cos(angle), sin(angle));
}

/** By the bullet's `moveType`. */
export const BULLET_MOVES: Readonly<Record<number, BulletMoveRule>> = {
  [BulletMove.straight]: {
    endsOutside: false,
    collides: true,
    move(handler, dt) {
      const mode = handler.info.moveParam[0] ?? 0;
      (EDGE_MOVES[mode] ?? moveStraight)(handler, dt);
      if (mode === ENDS_AT_EDGE) handler.clipCheck();
    },
  },
  [BulletMove.homing]: { endsOutside: true, collides: true, move: homing },
  [BulletMove.thunder]: {
    endsOutside: false,
    collides: false,
    start: ({ info }) => void info.getVelocity().setTo(1, 0),
    move: thunder,
  },
  [BulletMove.outAndBack]: { endsOutside: false, collides: true, move: outAndBack },
  [BulletMove.fallFromSky]: {
    endsOutside: false,
    collides: false,
    start: fallFromSky,
    move: (handler, dt) => flyTo(handler, goalOf(handler.info), stepOf(handler.info, dt)),
  },
  [BulletMove.mirror]: { endsOutside: false, collides: true, move: mirror },
  [BulletMove.curve]: { endsOutside: false, collides: true, move: curve },
  [BulletMove.fixedAngle]: { endsOutside: true, collides: true, start: fixedAngle, move: moveStraight },
} satisfies Record<OneOf<typeof BulletMove>, BulletMoveRule>;
