// Light that turns behind what is celebrated.

import type { Picture } from '#screen/elements';
import { once } from '../kit/shapes';
import { draw, picture } from './svg';

/** 800 × 800 around its middle. */
export function rays(): Picture {
  return once('rays', () =>
    picture(
      800,
      800,
      draw((paint) => {
        const light = paint.radial([
          [0, '#fff6c0', 0.95],
          [0.5, '#ffd04a', 0.4],
          [1, '#ffd04a', 0],
        ]);
        return `<g fill="${light}">${rayFan(400, 12)}</g><circle r="180" fill="${light}"/>`;
      }),
      { from: [-400, -400], density: 1 },
    ),
  );
}

/** One path, so that a paint lies over all rays together. */
export function rayFan(length: number, count: number): string {
  const point = (turns: number): string => {
    const angle = turns * 2 * Math.PI;
    return `L${(Math.sin(angle) * length).toFixed(1)} ${(-Math.cos(angle) * length).toFixed(1)}`;
  };
  const half = 0.21 / count;
  const path = Array.from(
    { length: count },
    (_, i) => `M0 0 ${point(i / count - half)} ${point(i / count + half)}Z`,
  );
  return `<path d="${path.join(' ')}"/>`;
}

/** A spot of light. */
export const flare = (color: string, radius: number, strength = 0.9): string =>
  draw((paint) => {
    const light = paint.radial([
      [0, '#ffffff', strength],
      [0.4, color, strength * 0.7],
      [1, color, 0],
    ]);
    return `<circle r="${radius}" fill="${light}"/>`;
  });
