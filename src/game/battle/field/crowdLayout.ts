/** Somebody on the field, where the rules of the fight have him. */
export interface CrowdMember {
  x: number;
  y: number;
  large: boolean;
  /** Fights for the house at the lower edge. */
  fromBelow: boolean;
}
export interface DrawOffset {
  x: number;
  y: number;
}
/** Between these heights somebody may be shown at x. */
export type GroundBounds = (x: number, large: boolean) => readonly [top: number, bottom: number];

/** A figure needs this much ground; the field is seen from above at a slant. */
const FIGURE_WIDTH = 50;
const FIGURE_DEPTH = 38;
const LARGE_FACTOR = 2;
/** Between the ranks of two camps there is more room: nobody hides whom he fights. */
const ENEMY_SPACING = 1.5;
/** Nobody is drawn further from his place than this. */
const MAX_OFFSET = { x: 74, y: 150 };
/** Nor beyond the edges of the field. */
const FIELD_EDGES = { left: 12, right: 574 };
/** The share by which one step brings two figures apart that stand too near. */
const SEPARATION_RATE = 0.35;
/** The share of its way back that a figure goes in one step: less while others stand too near. */
const RETURN_RATE = { free: 0.02, pressed: 0.005 };

/** Height of a figure. Drawn as if it stood so much nearer, it covers all whose heads would hide it. */
const FIGURE_HEIGHT = 70;
/** Against so many times as many enemies a camp is drawn nearer by all of `FIGURE_HEIGHT`. */
const MAX_CAMP_RATIO = 3;

const clamp = (value: number, low: number, high: number): number => Math.max(low, Math.min(high, value));

/**
 * How much nearer than it stands a figure is drawn. In an uneven fight the smaller camp stays in sight so, and bosses.
 */
export function createDepthOffset(all: readonly CrowdMember[]): (one: CrowdMember) => number {
  const below = all.filter(({ fromBelow }) => fromBelow).length;
  const above = all.length - below;
  const times = Math.max(below, above) / Math.max(1, Math.min(below, above));
  const advance = FIGURE_HEIGHT * clamp((times - 1) / (MAX_CAMP_RATIO - 1), 0, 1);
  return ({ large, fromBelow }) => (large || fromBelow === below < above ? advance : 0);
}

/**
 * Who stands on the same spot is shown beside one another, and each camp on its own side, so that two ranks face each
 * other. The fight itself knows nothing of it.
 */
export class CrowdLayout<T extends object> {
  private readonly _shifts = new WeakMap<T, DrawOffset>();

  offsetOf(one: T): Readonly<DrawOffset> {
    return this._shifts.get(one) ?? { x: 0, y: 0 };
  }
  /** Brings figures one step further apart, or back to their places. */
  step(all: ReadonlyMap<T, CrowdMember>, ground: GroundBounds): void {
    const spots = [...all].map(([one, stander]) => {
      const shift = this._shifts.get(one) ?? { x: 0, y: 0 };
      this._shifts.set(one, shift);
      return { ...stander, shift, back: RETURN_RATE.free };
    });
    for (let i = 0; i < spots.length; i++) {
      const a = spots[i];
      for (let j = i + 1; j < spots.length; j++) {
        const b = spots[j];
        const size = a.large || b.large ? LARGE_FACTOR : 1;
        const wide = FIGURE_WIDTH * size;
        const deep = FIGURE_DEPTH * size * (a.fromBelow === b.fromBelow ? 1 : ENEMY_SPACING);
        let dx = (b.x + b.shift.x - a.x - a.shift.x) / wide;
        let dy = (b.y + b.shift.y - a.y - a.shift.y) / deep;
        const far = Math.hypot(dx, dy);
        if (far >= 1) continue;
        a.back = b.back = RETURN_RATE.pressed;
        if (a.fromBelow !== b.fromBelow) [dx, dy] = [dx / 2, b.fromBelow ? 1 : -1];
        // On the very same spot the order decides who goes where.
        else if (far < 0.05) [dx, dy] = [1, 0.3];
        const push = (SEPARATION_RATE * (1 - far)) / Math.hypot(dx, dy);
        const [x, y] = [dx * push * wide, dy * push * deep];
        if (!a.large) {
          a.shift.x -= x / 2;
          a.shift.y -= y / 2;
        }
        if (!b.large) {
          b.shift.x += x / 2;
          b.shift.y += y / 2;
        }
      }
    }
    for (const { x, y, large, shift, back } of spots) {
      shift.x *= 1 - back;
      shift.y *= 1 - back;
      shift.x = clamp(
        clamp(shift.x, -MAX_OFFSET.x, MAX_OFFSET.x),
        FIELD_EDGES.left - x,
        FIELD_EDGES.right - x,
      );
      const [top, bottom] = ground(x + shift.x, large);
      shift.y = clamp(clamp(shift.y, -MAX_OFFSET.y, MAX_OFFSET.y), top - y, bottom - y);
    }
  }
}
