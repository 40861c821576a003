/** Somebody on the field, where the rules of the fight have him. */
export interface Stander {
  x: number;
  y: number;
  large: boolean;
}
export interface Shift {
  x: number;
  y: number;
}

/** A figure needs this much ground; the field is seen from above at a slant. */
const WIDE = 42;
const DEEP = 26;
const LARGE = 1.6;
/** Nobody is shown further from his place. */
const FARTHEST = 74;
/** Share of what is too near that is mended in one step, and of the shift that is given back. */
const PUSH = 0.35;
const RETURN = 0.04;

/** Who stands on the same spot is shown beside one another. The fight itself knows nothing of it. */
export class Crowd<T extends object> {
  private readonly _shifts = new WeakMap<T, Shift>();

  shiftOf(one: T): Readonly<Shift> {
    return this._shifts.get(one) ?? { x: 0, y: 0 };
  }
  /** One step further apart, or back. `highest` answers how far up somebody may stand at x. */
  settle(all: ReadonlyMap<T, Stander>, highest: (x: number) => number): void {
    const spots = [...all].map(([one, { x, y, large }]) => {
      const shift = this._shifts.get(one) ?? { x: 0, y: 0 };
      this._shifts.set(one, shift);
      shift.x *= 1 - RETURN;
      shift.y *= 1 - RETURN;
      return { x, y, large, shift };
    });
    for (let i = 0; i < spots.length; i++) {
      const a = spots[i];
      for (let j = i + 1; j < spots.length; j++) {
        const b = spots[j];
        const size = a.large || b.large ? LARGE : 1;
        let dx = (b.x + b.shift.x - a.x - a.shift.x) / (WIDE * size);
        let dy = (b.y + b.shift.y - a.y - a.shift.y) / (DEEP * size);
        const far = Math.hypot(dx, dy);
        if (far >= 1) continue;
        // On the very same spot the order decides who goes where.
        if (far < 0.05) [dx, dy] = [1, 0.3];
        const push = (PUSH * (1 - far)) / Math.hypot(dx, dy);
        const [x, y] = [dx * push * WIDE * size, dy * push * DEEP * size];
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
    for (const { x, y, shift } of spots) {
      shift.x = Math.min(FARTHEST, Math.max(-FARTHEST, shift.x));
      const top = highest(x + shift.x) - y;
      shift.y = Math.max(top, Math.min(FARTHEST, Math.max(-FARTHEST, shift.y)));
    }
  }
}
