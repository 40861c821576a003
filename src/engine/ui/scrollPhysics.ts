// How scrolled content runs on when the finger has left it, and comes back from beyond its ends.

/** How the content moves in one direction, in pixels and milliseconds. */
export interface AxisMotion {
  pos: number;
  speed: number;
  /** Where it is to end; null: wherever it comes to rest. */
  goal: number | null;
}

/** The speed falls to a third in this time … */
const DECAY_MS = 325;
/** … and faster on the way to a given place. */
const SNAP_DECAY_MS = 110;
/** Strength of the pull from beyond an end, per ms. It does not swing. */
const SPRING_STIFFNESS = 0.014;
const MIN_SPEED = 0.015;
export const MAX_SPEED = 6;

/** Where a throw would come to rest if nothing was in the way. */
export function restPosition(pos: number, speed: number): number {
  return pos + speed * DECAY_MS;
}

/** Goes on for some time; false when it has come to rest. Without `bounce` it stops at the ends. */
export function roll(axis: AxisMotion, max: number, bounce: boolean, ms: number): boolean {
  if (axis.pos < 0 || axis.pos > max) {
    const edge = axis.pos < 0 ? 0 : max;
    const beyond = axis.pos - edge;
    const push = axis.speed + SPRING_STIFFNESS * beyond;
    const left = Math.exp(-SPRING_STIFFNESS * ms);
    const next = (beyond + push * ms) * left;
    axis.speed = (axis.speed - SPRING_STIFFNESS * push * ms) * left;
    axis.goal = null;
    const back = !bounce || next * beyond <= 0 || (Math.abs(next) < 0.4 && Math.abs(axis.speed) < 0.05);
    axis.pos = back ? edge : edge + next;
    if (back) axis.speed = 0;
    return !back;
  }
  const time = axis.goal === null ? DECAY_MS : SNAP_DECAY_MS;
  if (axis.goal !== null) axis.speed = (axis.goal - axis.pos) / time;
  const left = Math.exp(-ms / time);
  axis.pos += axis.speed * time * (1 - left);
  axis.speed *= left;
  if (axis.goal === null ? Math.abs(axis.speed) > MIN_SPEED : Math.abs(axis.goal - axis.pos) > 0.5)
    return true;
  axis.pos = axis.goal ?? axis.pos;
  axis.speed = 0;
  return axis.pos < 0 || axis.pos > max;
}
