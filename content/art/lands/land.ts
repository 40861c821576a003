// Definition of a land. `battlefield` draws its battlefield, and `landView` its landscape in popups.

import type { DefsBuilder } from '../svg';

/** Drawing with the position of its base. Drawings can't be mirrored, because light comes from the top left. */
export type PlacedDrawing = [drawing: string, x: number, y: number, scale?: number];

/** From the far end to the near end. */
type Tones = [far: string, middle: string, near: string];

export interface Land {
  /** Seed for the random positions of objects on the ground and along the border. */
  seed: number;
  ground: Tones;
  /** Colour of shadows at both sides and below the ledge. */
  shade: string;
  /** Flat details all over the ground. Keep them subtle, so that roles stand out. */
  surface(random: () => number, paint: DefsBuilder): string;
  /** Area of the enemy. */
  far: {
    ground: Tones;
    surface(random: () => number, paint: DefsBuilder): string;
    /**
     * Heights of the border between both sides, at equal distances. They are joined by straight lines if `isSharp` is
     * set, else by curves.
     */
    line: number[];
    isSharp?: boolean;
    /** Ledge below the border: its light top edge, and its front. */
    ledge: [edge: string, front: string];
    /** Colours of the ground under the enemy's house: rim, surface, and the glow in its cracks. */
    site: [rim: string, ground: string, glow: string];
    /** Enemy's house: colours of the cover on its roofs, and objects in front of its walls, which are 190 px wide. */
    castle: { cover: [light: string, dark: string]; objects: PlacedDrawing[] };
  };
  /** Colours of the ground under the player's house: rim, surface and stones. */
  yard: [rim: string, ground: string, stones: string];
  /**
   * Objects along both edges, in turn, one every `every` pixels. `inside` is the distance from the edge. Lanes begin
   * at 27. The right edge can have a different drawing.
   */
  border: { objects: [drawing: string, inside: number, right?: string][]; every: number };
  /** Large, characteristic objects above and below the lanes. */
  landmarks: PlacedDrawing[];
  /** Landscape for popups (`landView.ts`), 552 × 210 with the horizon at y = 112. Distant objects come first. */
  view: { sky: [string, string]; sun: string; hills: [string, string]; objects: PlacedDrawing[] };
}
