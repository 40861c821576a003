import type { clip } from '../characters/clips';

/** Part of an effect, drawn relative to its own origin, in battlefield pixels. */
export interface EffectPart {
  slot: string;
  svg: string;
  x?: number;
  y?: number;
  /** Blends additively with the pixels below. */
  additive?: true;
  /** Only visible while a clip shows it. */
  hidden?: true;
  /** Part that this one moves with. */
  parent?: string;
}

/** Drawing and its keyframes, a text such as "0.3: x 5 alpha 0", which `characters/clips.ts` explains. */
export type AnimatedPart = [slot: string, svg: string, keyframes: string];

/** Value of `attachments` that hides a part during the whole clip. */
export const HIDDEN_KEYFRAMES: [time: number, part: string][] = [[0, '']];

/** Effect that consists of animated parts. Code plays its clips by name. */
export interface EffectDefinition {
  /** Path of the avatar file below the resource root, without its extension. */
  path: string;
  parts: EffectPart[];
  clips: Record<string, ReturnType<typeof clip>>;
  scale?: number;
  /** Texture pixels per drawing pixel, 2 by default. */
  pixelRatio?: number;
}

/** Effect on the battlefield. It has no additive light, because several hits on bright grass would turn white. */
export type FieldEffect = EffectDefinition & { parts: { additive?: never }[] };

/** Effect that is drawn frame by frame. Each clip gets the time, from 0 to 1. */
export interface FrameAnimation {
  path: string;
  /** Width and height, centred on the origin. */
  size: [number, number];
  frameRate?: number;
  blendMode?: 'add';
  clips: Record<string, { frames: number; drawFrame: (progress: number) => string }>;
}
