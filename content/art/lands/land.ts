// What a land consists of. `battlefield` lays its field out, `landView` its picture in windows.

import type { Paints } from '../svg';

/** [drawing around its foot, x, y, scale]. Light comes from the upper left: nothing is mirrored. */
export type Placed = [drawing: string, x: number, y: number, scale?: number];

/** From the far end to the near one. */
type Tones = [far: string, middle: string, near: string];

export interface Land {
  /** Its border and its surface are strewn by this. */
  seed: number;
  ground: Tones;
  /** At both sides. */
  shade: string;
  /** Flat things all over the ground. Whoever fights stands on them: the quieter, the better he is seen. */
  surface(random: () => number, paint: Paints): string;
  /** The enemy's end. */
  far: {
    ground: Tones;
    surface(random: () => number, paint: Paints): string;
    /** Heights of the line between both sides, evenly spread; straight from one to the next when it is sharp. */
    line: number[];
    isSharp?: boolean;
    /** The ledge below this line: its light upper edge, and its front. */
    ledge: [edge: string, front: string];
    /** Under the house: its rim, its ground, and what glows in the cracks around it. */
    site: [rim: string, ground: string, glow: string];
    /** What lies on the roofs of the house, its light side and its dark one, and what stands before its walls, 190 wide. */
    castle: { cover: [light: string, dark: string]; things: Placed[] };
  };
  /** Where the player's house stands: its rim, its ground, what is strewn there. */
  yard: [rim: string, ground: string, stones: string];
  /** Stands along both edges in turn, so far inside; the right edge can have a drawing of its own. Lanes begin at 27. */
  border: { things: [drawing: string, inside: number, right?: string][]; every: number };
  /** What one knows it by, above and below the lanes. */
  landmarks: Placed[];
  /** Its picture in windows, 552 × 210 with the horizon at y 112: things far away come first. */
  view: { sky: [string, string]; sun: string; hills: [string, string]; things: Placed[] };
}
