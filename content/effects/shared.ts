// Shared drawings and clips of effects.

import { draw, OUTLINE_COLOR } from '../art/svg';
import { clip } from '../characters/clips';
import type { AnimatedPart, EffectPart } from './types';

/** Distance from the origin of a role's effects down to its feet. */
export const FEET_Y = 24;
export const radialGlow = (color: string, radius: number): string =>
  draw((defs) => {
    const gradient = defs.radialGradient([
      [0, '#ffffff', 0.95],
      [0.35, color, 0.7],
      [1, color, 0],
    ]);
    return `<circle r="${radius}" fill="${gradient}"/>`;
  });
export const ring = (color: string, radius: number, width = 4): string =>
  `<circle r="${radius}" fill="none" stroke="${color}" stroke-width="${width}"/>`;
export const shard = (fill: string): string =>
  `<path d="M0 -9 L5 0 L1 9 L-5 2Z" fill="${fill}" stroke="${OUTLINE_COLOR}" stroke-width="1.6" stroke-linejoin="round"/>`;

/** Hides parts until a clip of `createPartsClip` shows them. */
export const hideParts = <Part extends EffectPart>(parts: Part[]) =>
  parts.map((part) => ({ ...part, hidden: true as const }));

/** Creates a clip that only shows the parts that it animates. */
export function createPartsClip(ms: number, keyframeTexts: Record<string, string>): ReturnType<typeof clip> {
  return clip(ms, keyframeTexts, {
    attachments: Object.fromEntries(Object.keys(keyframeTexts).map((slot) => [slot, [[0, slot]]])),
  });
}

/** Returns the keyframes by slot, for `createPartsClip`. */
export const keyframesOf = (parts: AnimatedPart[]): Record<string, string> =>
  Object.fromEntries(parts.map(([slot, , keyframes]) => [slot, keyframes]));

/**
 * Trail of air behind something that moves to the right. The opacity is 0 at the left end, `peak` at the position
 * `at`, and `end` at the right end.
 */
export const drawAirTrail = (shape: string, [at, peak, end]: [number, number, number]): string =>
  draw((defs) => {
    const stops: [number, string, number][] = [
      [0, '#ffffff', 0],
      [at, '#ffffff', peak],
      [1, '#ffffff', end],
    ];
    return `<g fill="${defs.horizontalGradient(stops)}">${shape}</g>`;
  });
