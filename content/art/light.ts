// Rotating light behind rewards and titles.

import type { SvgImage } from '#screen/elements';
import { cacheImage } from '../uiKit/shapes';
import { draw, svgImage } from './svg';

/** 800 × 800, centred on the origin. */
export function rays(): SvgImage {
  return cacheImage('rays', () =>
    svgImage(
      800,
      800,
      draw((defs) => {
        const gradient = defs.radialGradient([
          [0, '#fff6c0', 0.95],
          [0.5, '#ffd04a', 0.4],
          [1, '#ffd04a', 0],
        ]);
        return `<g fill="${gradient}">${rayFan(400, 12)}</g><circle r="180" fill="${gradient}"/>`;
      }),
      { topLeft: [-400, -400], pixelRatio: 1 },
    ),
  );
}

/** Returns all rays as a single path, so that a gradient covers them together. */
export function rayFan(length: number, count: number): string {
  const point = (fraction: number): string => {
    const angle = fraction * 2 * Math.PI;
    return `L${(Math.sin(angle) * length).toFixed(1)} ${(-Math.cos(angle) * length).toFixed(1)}`;
  };
  const halfWidth = 0.21 / count;
  const path = Array.from(
    { length: count },
    (_, i) => `M0 0 ${point(i / count - halfWidth)} ${point(i / count + halfWidth)}Z`,
  );
  return `<path d="${path.join(' ')}"/>`;
}

/** Radial light that fades out. */
export const radialGlow = (color: string, radius: number, strength = 0.9): string =>
  draw((defs) => {
    const gradient = defs.radialGradient([
      [0, '#ffffff', strength],
      [0.4, color, strength * 0.7],
      [1, color, 0],
    ]);
    return `<circle r="${radius}" fill="${gradient}"/>`;
  });
