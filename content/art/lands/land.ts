// What a land consists of. `battlefield` lays its field out, `landView` its picture in windows.

import type { DefsBuilder } from '../svg';

/** A drawing around its foot, and where it stands. Light comes from the upper left: nothing is mirrored. */
export type PlacedDrawing = [drawing: string, x: number, y: number, scale?: number];

/** From the far end to the near one. */
type Tones = [far: string, middle: string, near: string];

export interface Land {
  /** Starts the random numbers that strew things over the ground and along the border. */
  seed: number;
  ground: Tones;
  /** Colour of the shade, at both sides and below the ledge. */
  shade: string;
  /** Flat things all over the ground. Whoever fights stands on them: the quieter, the better he is seen. */
  surface(random: () => number, paint: DefsBuilder): string;
  /** The enemy's end. */
  far: {
    ground: Tones;
    surface(random: () => number, paint: DefsBuilder): string;
    /**
     * The line between both sides: its heights, evenly spread. Straight lines join them if it is sharp, else curves.
     */
    line: number[];
    isSharp?: boolean;
    /** The ledge below this line: its light upper edge, and its front. */
    ledge: [edge: string, front: string];
    /** Colours of the place under the house: its rim, its ground, and what glows in the cracks around it. */
    site: [rim: string, ground: string, glow: string];
    /** Colours of what lies on the roofs of the house, and things that stand before its walls, which are 190 wide. */
    castle: { cover: [light: string, dark: string]; things: PlacedDrawing[] };
  };
  /** Colours of the place where the player's house stands: its rim, its ground, its stones. */
  yard: [rim: string, ground: string, stones: string];
  /**
   * What stands along both edges, in turn, every so many pixels. `inside` is its distance from the edge; lanes begin at
   * 27. The right edge can have a drawing of its own.
   */
  border: { things: [drawing: string, inside: number, right?: string][]; every: number };
  /** Large things by which one knows the land, above and below the lanes. */
  landmarks: PlacedDrawing[];
  /** The land as windows show it (`landView.ts`), 552 × 210 with the horizon at y 112: things far away come first. */
  view: { sky: [string, string]; sun: string; hills: [string, string]; things: PlacedDrawing[] };
}
