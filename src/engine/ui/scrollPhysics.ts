// Physics of scrolling after the pointer was released: deceleration, snapping, and the spring beyond the ends.

/** Motion of the content along one axis, in pixels and milliseconds. */
export interface AxisMotion {
  pos: number;
  speed: number;
  /** Target offset. Null: stops by deceleration. */
  targetOffset: number | null;
}

/** Time in which the speed falls to 37 %. */
const DECAY_MS = 325;
/** Time in which the distance to a target falls to 37 %. */
const SNAP_DECAY_MS = 110;
/** Strength of the spring beyond the ends, per ms. Critically damped, so it doesn't oscillate. */
const SPRING_STIFFNESS = 0.014;
/** Below this speed, in pixels per ms, the motion ends. */
const MIN_SPEED = 0.015;
/** The motion to a target ends at this distance. */
const MIN_SNAP_DISTANCE_PX = 0.5;
// The spring has returned when both its length and its speed are below these limits.
const MIN_OVERSCROLL_PX = 0.4;
const MIN_SPRING_SPEED = 0.05;
export const MAX_SPEED = 6;

/** Returns the offset at which a fling would stop, ignoring the ends. */
export function restPosition(pos: number, speed: number): number {
  return pos + speed * DECAY_MS;
}

/** Pulls content beyond an end back to `edge`. Returns false when it has arrived. */
function advanceSpring(axis: AxisMotion, edge: number, canBounce: boolean, ms: number): boolean {
  const overscroll = axis.pos - edge;
  // Exact position and speed of a critically damped spring after `ms`, independent of the frame rate.
  const springSpeed = axis.speed + SPRING_STIFFNESS * overscroll;
  const decay = Math.exp(-SPRING_STIFFNESS * ms);
  const nextOverscroll = (overscroll + springSpeed * ms) * decay;
  axis.speed = (axis.speed - SPRING_STIFFNESS * springSpeed * ms) * decay;
  axis.targetOffset = null;
  const hasPassedEdge = nextOverscroll * overscroll <= 0;
  const isAtRest = Math.abs(nextOverscroll) < MIN_OVERSCROLL_PX && Math.abs(axis.speed) < MIN_SPRING_SPEED;
  if (canBounce && !hasPassedEdge && !isAtRest) {
    axis.pos = edge + nextOverscroll;
    return true;
  }
  axis.pos = edge;
  axis.speed = 0;
  return false;
}

/** Advances the motion by `ms`. Returns false when it has stopped. Without `canBounce`, it stops at the ends. */
export function advanceMotion(axis: AxisMotion, max: number, canBounce: boolean, ms: number): boolean {
  if (axis.pos < 0) return advanceSpring(axis, /* edge */ 0, canBounce, ms);
  if (axis.pos > max) return advanceSpring(axis, /* edge */ max, canBounce, ms);
  const decayMs = axis.targetOffset === null ? DECAY_MS : SNAP_DECAY_MS;
  if (axis.targetOffset !== null) axis.speed = (axis.targetOffset - axis.pos) / decayMs;
  const decay = Math.exp(-ms / decayMs);
  axis.pos += axis.speed * decayMs * (1 - decay);
  axis.speed *= decay;
  const isMoving =
    axis.targetOffset === null
      ? Math.abs(axis.speed) > MIN_SPEED
      : Math.abs(axis.targetOffset - axis.pos) > MIN_SNAP_DISTANCE_PX;
  if (isMoving) return true;
  axis.pos = axis.targetOffset ?? axis.pos;
  axis.speed = 0;
  // Beyond an end, the spring takes over.
  return axis.pos < 0 || axis.pos > max;
}
