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
        // In one unit for all rays, so that each fades from the middle outwards.
        const light = paint.radial([
          [0, '#fff6c0', 0.95],
          [0.5, '#ffd04a', 0.4],
          [1, '#ffd04a', 0],
        ]);
        const one = Array.from(
          { length: 12 },
          (_, i) => `M0 0 ${point(i * 30 - 6.3)} ${point(i * 30 + 6.3)}Z`,
        );
        return `<path d="${one.join(' ')}" fill="${light}"/><circle r="180" fill="${light}"/>`;
      }),
      { from: [-400, -400], density: 1 },
    ),
  );
}

function point(degrees: number): string {
  const angle = (degrees * Math.PI) / 180;
  return `L${(Math.sin(angle) * 400).toFixed(1)} ${(-Math.cos(angle) * 400).toFixed(1)}`;
}
