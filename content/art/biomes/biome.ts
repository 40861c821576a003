// Definition of a biome. `battlefield` draws its battlefield, and `biomeImage` its landscape in popups.

import type { DefsBuilder } from '../svg';

/** Drawing with the position of its base in px. Drawings can't be mirrored, because light comes from the top left. */
export type PlacedDrawing = [drawing: string, x: number, y: number, scale?: number];

/** Gradient from the far end to the near end. */
type GroundColors = [far: string, middle: string, near: string];

/** Object at the side of the battlefield. */
export interface SideObject {
  drawing: string;
  /** Drawing for the right side, if it differs. */
  rightDrawing?: string;
  /** Distance from the side in px. */
  inset: number;
}

export interface Biome {
  /** Seed for the random positions of objects on the ground and along the border. */
  seed: number;
  groundColors: GroundColors;
  /** Colour of shadows at both sides and below the ledge. */
  shadowColor: string;
  /** Flat details all over the ground. Keep them subtle, so that roles stand out. */
  surface(random: () => number, defs: DefsBuilder): string;
  /** Area at the far end, with the enemy's house. */
  enemyArea: {
    groundColors: GroundColors;
    surface(random: () => number, defs: DefsBuilder): string;
    /**
     * Heights in px of the border between the enemy's and the player's ground, at equal distances from left to right.
     * They are joined by straight lines if `isBorderSharp` is set, else by curves.
     */
    borderHeights: number[];
    isBorderSharp?: boolean;
    /** Ledge below the border: its light top edge, and its front. */
    ledgeColors: [edge: string, front: string];
    /** Colours of the ground under the enemy's house: edge, surface, and the glow in its cracks. */
    houseGroundColors: [edge: string, surface: string, glow: string];
    /** Enemy's house. The objects stand in front of its walls, which are 190 px wide. */
    house: { roofCoverColors: [light: string, dark: string]; objects: PlacedDrawing[] };
  };
  /** Colours of the ground under the player's house: edge, surface and stones. */
  houseGroundColors: [edge: string, surface: string, stones: string];
  /**
   * Objects along both sides of the battlefield, which repeat every `spacing` pixels. Their insets must be below 27,
   * where the lanes begin.
   */
  sideObjects: { drawings: SideObject[]; spacing: number };
  /** Trees, buildings and other objects above and below the lanes. */
  largeObjects: PlacedDrawing[];
  /** Landscape for popups (`biomeImage.ts`), 552 × 210 with the horizon at y = 112. Distant objects come first. */
  landscape: {
    skyColors: [string, string];
    sunColor: string;
    hillColors: [string, string];
    objects: PlacedDrawing[];
  };
}
