// Wheel tracks and rails on the ground.

import { type Bezier, pointAlong } from './ground';

/** Returns the path of successive curves. Each must start where the previous one ends. */
export const curvesPath = (curves: Bezier[]): string =>
  `M${curves[0][0].join(' ')}${curves.map(([, control, end]) => `Q${control.join(' ')} ${end.join(' ')}`).join('')}`;

const POINTS_PER_CURVE = 16;
/** Returns the path of two parallel lines along successive curves. */
export function parallelLinesPath(curves: Bezier[], distance: number): string {
  const lineAt = (offset: number): string => {
    const points = curves.flatMap((curve) =>
      Array.from({ length: POINTS_PER_CURVE + 1 }, (_, i) => {
        const {
          position: [x, y],
          direction: [dx, dy],
        } = pointAlong(curve, i / POINTS_PER_CURVE);
        const fraction = offset / Math.hypot(dx, dy);
        return `${(x - dy * fraction).toFixed(1)} ${(y + dx * fraction).toFixed(1)}`;
      }),
    );
    return `M${points.join('L')}`;
  };
  return lineAt(-distance / 2) + lineAt(distance / 2);
}
