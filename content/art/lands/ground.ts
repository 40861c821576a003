// Flat shapes on the ground.

import { place } from '../svg';

export const ellipse = (x: number, y: number, rx: number, ry: number, fill: string, opacity = 1): string =>
  `<ellipse cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" rx="${rx.toFixed(1)}" ry="${ry.toFixed(1)}" fill="${fill}"${opacity < 1 ? ` opacity="${opacity}"` : ''}/>`;

export interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}
/** Ground below the enemy's area, including the parts that only tall screens show. */
export const GROUND_AREA: Area = { x: 0, y: 200, width: 640, height: 1104 };

/** Draws at least `count` objects, evenly distributed over an area. */
export function scatter<T>(
  random: () => number,
  count: number,
  { x, y, width, height }: Area,
  draw: (x: number, y: number) => T,
): T[] {
  const columns = Math.max(1, Math.round(Math.sqrt((count * width) / height)));
  const rows = Math.ceil(count / columns);
  return Array.from({ length: columns * rows }, (_, i) => {
    const [column, row] = [i % columns, Math.floor(i / columns)];
    const offset = row % 2 ? 0.25 : -0.25;
    return draw(
      x + ((column + 0.5 + offset + (random() - 0.5) * 0.5) * width) / columns,
      y + ((row + random()) * height) / rows,
    );
  });
}

export type Point = [number, number];
const path = (points: Point[]): string =>
  `M${points.map(([x, y]) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L')}Z`;

/** Returns hexagonal slabs that fill an area. `unevenness` moves their corners randomly, as a fraction of their size. */
export function slabs(
  random: () => number,
  { x, y, width, height }: Area,
  [slabWidth, slabHeight]: Point,
  gap: number,
  unevenness: number,
): string[] {
  const corners = new Map<string, Point>();
  // Neighbours share their corners. The key is a position on a grid of half columns and third rows.
  const corner = (column: number, thirdRow: number): Point => {
    const key = `${column} ${thirdRow}`;
    const existing = corners.get(key);
    if (existing) return existing;
    const created: Point = [
      x + (column * slabWidth) / 2 + (random() - 0.5) * unevenness * slabWidth,
      y + (thirdRow * slabHeight) / 3 + (random() - 0.5) * unevenness * slabHeight,
    ];
    corners.set(key, created);
    return created;
  };
  const paths: string[] = [];
  for (let row = 0; row * slabHeight <= height + slabHeight; row++)
    for (let i = 0; i * slabWidth <= width + slabWidth; i++) {
      const left = 2 * i - (row % 2 ? 1 : 2);
      const top = 3 * row - 2;
      const points = [
        corner(left + 1, top - 1),
        corner(left + 2, top),
        corner(left + 2, top + 2),
        corner(left + 1, top + 3),
        corner(left, top + 2),
        corner(left, top),
      ];
      const center: Point = [0, 1].map(
        (axis) => points.reduce((sum, point) => sum + point[axis], 0) / 6,
      ) as Point;
      paths.push(
        path(
          points.map(([px, py]) => {
            const [dx, dy] = [center[0] - px, center[1] - py];
            const fraction = gap / Math.hypot(dx, dy);
            return [px + dx * fraction, py + dy * fraction];
          }),
        ),
      );
    }
  return paths;
}

/** Returns the path of a horizontal wave around y. */
export function ripple(y: number, amplitude: number, length: number, startX: number): string {
  const waves = Array.from(
    { length: Math.ceil((640 - startX) / length) },
    (_, i) => `q${length / 2} ${i % 2 ? amplitude : -amplitude} ${length} 0`,
  );
  return `M${startX} ${y}${waves.join('')}`;
}

/** Places a flat drawing with a random rotation and size. */
export const placeRotated = (
  random: () => number,
  drawing: string,
  x: number,
  y: number,
  size: number,
): string =>
  place(drawing, {
    x: Math.round(x),
    y: Math.round(y),
    rotation: Math.round(random() * 360),
    scale: Number((size * (0.75 + random() * 0.5)).toFixed(2)),
  });

/** Quadratic Bézier curve: start, control point, end. */
export type Bezier = [Point, Point, Point];
/** Returns the position and the direction at a fraction of the curve. */
export function pointAlong([from, control, to]: Bezier, t: number): { at: Point; ahead: Point } {
  const s = 1 - t;
  const pointOf = (value: (axis: 0 | 1) => number): Point => [value(0), value(1)];
  return {
    at: pointOf((axis) => s ** 2 * from[axis] + 2 * t * s * control[axis] + t ** 2 * to[axis]),
    ahead: pointOf((axis) => s * (control[axis] - from[axis]) + t * (to[axis] - control[axis])),
  };
}
