// What several effects are made of.

import { draw, INK } from '../art/svg';
import { clip } from '../figures/clips';

/** How far a role's feet lie below the point around which its effects are drawn. */
export const FEET_Y = 24;
export const flare = (color: string, radius: number): string =>
  draw((paint) => {
    const light = paint.radial([
      [0, '#ffffff', 0.95],
      [0.35, color, 0.7],
      [1, color, 0],
    ]);
    return `<circle r="${radius}" fill="${light}"/>`;
  });
export const ring = (color: string, radius: number, width = 4): string =>
  `<circle r="${radius}" fill="none" stroke="${color}" stroke-width="${width}"/>`;
export const shard = (fill: string): string =>
  `<path d="M0 -9 L5 0 L1 9 L-5 2Z" fill="${fill}" stroke="${INK}" stroke-width="1.6" stroke-linejoin="round"/>`;

/** A clip that shows exactly the pieces it moves. */
export function soloClip(ms: number, channels: Record<string, string>): ReturnType<typeof clip> {
  return clip(ms, channels, {
    shows: Object.fromEntries(Object.keys(channels).map((slot) => [slot, [[0, slot]]])),
  });
}

/**
 * Air that something has moved to the right: unseen at its tail, `most` of it seen at `at`, `head` of it at its head.
 */
export const fadingGust = (shape: string, [at, most, head]: [number, number, number]): string =>
  draw((paint) => {
    const stops: [number, string, number][] = [
      [0, '#ffffff', 0],
      [at, '#ffffff', most],
      [1, '#ffffff', head],
    ];
    return `<g fill="${paint.linear(stops, 0, 0, 1, 0)}">${shape}</g>`;
  });
