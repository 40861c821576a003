// Shapes that lie flat on the ground of a land.

import { place } from '../svg';

export const ellipse = (x: number, y: number, rx: number, ry: number, fill: string, opacity = 1): string =>
  `<ellipse cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" rx="${rx.toFixed(1)}" ry="${ry.toFixed(1)}" fill="${fill}"${opacity < 1 ? ` opacity="${opacity}"` : ''}/>`;

export interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}
/** The whole ground below the enemy's end, with what only tall screens show. */
export const GROUND_AREA: Area = { x: 0, y: 200, width: 640, height: 1104 };

/** Draws at least `count` things, evenly spread over an area. */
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
    const shift = row % 2 ? 0.25 : -0.25;
    return draw(
      x + ((column + 0.5 + shift + (random() - 0.5) * 0.5) * width) / columns,
      y + ((row + random()) * height) / rows,
    );
  });
}

export type Point = [number, number];
const path = (points: Point[]): string =>
  `M${points.map(([x, y]) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L')}Z`;

/**
 * Slabs with six corners that fill an area, each with a gap around it. `uneven` moves their corners, as a share of
 * their size.
 */
export function slabs(
  random: () => number,
  { x, y, width, height }: Area,
  [across, down]: Point,
  gap: number,
  uneven: number,
): string[] {
  const corners = new Map<string, Point>();
  // Neighbours share their corners: each is known by its place on a grid of half slabs and third rows.
  const corner = (column: number, third: number): Point => {
    const key = `${column} ${third}`;
    const known = corners.get(key);
    if (known) return known;
    const made: Point = [
      x + (column * across) / 2 + (random() - 0.5) * uneven * across,
      y + (third * down) / 3 + (random() - 0.5) * uneven * down,
    ];
    corners.set(key, made);
    return made;
  };
  const found: string[] = [];
  for (let row = 0; row * down <= height + down; row++)
    for (let i = 0; i * across <= width + across; i++) {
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
      const middle: Point = [0, 1].map(
        (axis) => points.reduce((sum, point) => sum + point[axis], 0) / 6,
      ) as Point;
      found.push(
        path(
          points.map(([px, py]) => {
            const [dx, dy] = [middle[0] - px, middle[1] - py];
            const share = gap / Math.hypot(dx, dy);
            return [px + dx * share, py + dy * share];
          }),
        ),
      );
    }
  return found;
}

/** A line across the ground that swings around y. */
export function ripple(y: number, swing: number, length: number, from: number): string {
  const bows = Array.from(
    { length: Math.ceil((640 - from) / length) },
    (_, i) => `q${length / 2} ${i % 2 ? swing : -swing} ${length} 0`,
  );
  return `M${from} ${y}${bows.join('')}`;
}

/** Scattered copies of a flat drawing, each turned and grown by chance. */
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
    r: Math.round(random() * 360),
    s: Number((size * (0.75 + random() * 0.5)).toFixed(2)),
  });

/** A curve: [its start, the point towards which it bends, its end]. */
export type Bezier = [Point, Point, Point];
/** The place after this share of a curve, and the direction there. */
export function pointAlong([from, over, to]: Bezier, share: number): { at: Point; ahead: Point } {
  const rest = 1 - share;
  const both = (value: (axis: 0 | 1) => number): Point => [value(0), value(1)];
  return {
    at: both((axis) => rest ** 2 * from[axis] + 2 * share * rest * over[axis] + share ** 2 * to[axis]),
    ahead: both((axis) => rest * (over[axis] - from[axis]) + share * (to[axis] - over[axis])),
  };
}
