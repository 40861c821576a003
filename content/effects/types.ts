import type { clip } from '../figures/clips';

/** A piece of an effect, drawn around its own point, in pixels of the field. */
export interface EffectPiece {
  slot: string;
  svg: string;
  x?: number;
  y?: number;
  /** Light, that is added to what lies below. */
  glow?: true;
  /** Shown only while a clip says so. */
  hidden?: true;
  /** Moves with this piece. */
  parent?: string;
}

/** An effect that is put together from moving pieces, with clips by name. */
export interface EffectDesign {
  /** Path of the avatar file below the resource root, without its ending. */
  path: string;
  pieces: EffectPiece[];
  clips: Record<string, ReturnType<typeof clip>>;
  scale?: number;
  /** Texture pixels for a pixel of the drawing, default 2. */
  density?: number;
}

/**
 * An effect on the battle field. Its light covers the ground instead of being added to it: on bright grass, that of a
 * few blows would burn out to white.
 */
export type FieldEffect = EffectDesign & { pieces: { glow?: never }[] };

/** An effect drawn frame by frame: what it looks like at a moment from 0 to 1. */
export interface FrameDesign {
  path: string;
  /** Room around the middle. */
  size: [number, number];
  frameRate?: number;
  blendMode?: 'add';
  clips: Record<string, { frames: number; at: (moment: number) => string }>;
}
