// Flat shapes on the ground.

import { transform } from '../svg';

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
    // Shift every other row by half a column, so that no columns are visible.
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

interface SlabOptions {
  /** Width and height of a slab in px. */
  size: Point;
  /** Distance in px from a slab's corners to the joint's centre. */
  gap: number;
  /** Random offset of the corners, as a fraction of the slab's size. */
  jitter: number;
}

/** Returns the corners of hexagonal slabs that fill an area. */
export function slabCorners(
  random: () => number,
  { x, y, width, height }: Area,
  { size: [slabWidth, slabHeight], gap, jitter }: SlabOptions,
): Point[][] {
  const corners = new Map<string, Point>();
  // Neighbours share their corners. They are on a grid of half columns and third rows, here for the first slab:
  //
  //   row -3          1
  //   row -2      0       2
  //   row  0      0       2
  //   row  1          1
  const corner = (column: number, thirdRow: number): Point => {
    const key = `${column} ${thirdRow}`;
    const existing = corners.get(key);
    if (existing) return existing;
    const newCorner: Point = [
      x + (column * slabWidth) / 2 + (random() - 0.5) * jitter * slabWidth,
      y + (thirdRow * slabHeight) / 3 + (random() - 0.5) * jitter * slabHeight,
    ];
    corners.set(key, newCorner);
    return newCorner;
  };
  const polygons: Point[][] = [];
  for (let row = 0; row * slabHeight <= height + slabHeight; row++)
    for (let i = 0; i * slabWidth <= width + slabWidth; i++) {
      // Odd rows are shifted by half a slab.
      const left = 2 * i - (row % 2 ? 1 : 2);
      const top = 3 * row - 2;
      const points: Point[] = [
        corner(left + 1, top - 1),
        corner(left + 2, top),
        corner(left + 2, top + 2),
        corner(left + 1, top + 3),
        corner(left, top + 2),
        corner(left, top),
      ];
      const centerX = points.reduce((sum, [px]) => sum + px, 0) / points.length;
      const centerY = points.reduce((sum, [, py]) => sum + py, 0) / points.length;
      polygons.push(
        points.map(([px, py]) => {
          const [dx, dy] = [centerX - px, centerY - py];
          const fraction = gap / Math.hypot(dx, dy);
          return [px + dx * fraction, py + dy * fraction];
        }),
      );
    }
  return polygons;
}
/** Returns the paths of hexagonal slabs that fill an area. */
export const slabs = (random: () => number, area: Area, options: SlabOptions): string[] =>
  slabCorners(random, area, options).map(path);

interface Ripple {
  startX: number;
  y: number;
  halfWaveLength: number;
  amplitude: number;
}
/** Returns the path of a horizontal wave line, from `startX` to the right edge of the battlefield. */
export function ripple({ startX, y, halfWaveLength, amplitude }: Ripple): string {
  const waves = Array.from(
    { length: Math.ceil((640 - startX) / halfWaveLength) },
    (_, i) => `q${halfWaveLength / 2} ${i % 2 ? amplitude : -amplitude} ${halfWaveLength} 0`,
  );
  return `M${startX} ${y}${waves.join('')}`;
}

/** Layer of the strips along both sides of the battlefield. */
interface SideLayer {
  /** Average distance in px of its edge from the side. */
  width: number;
  color: string;
  opacity?: number;
}
/**
 * Draws strips with a jagged edge along both sides of the player's ground. `steps` are the sections of the edge, which
 * repeat from top to bottom. The widest layer comes first.
 */
export function jaggedSides(steps: Point[], layers: SideLayer[]): string {
  const stepsHeight = steps.reduce((sum, [, height]) => sum + height, 0);
  const edge = steps
    .map(([dx, dy]) => `l${dx} ${dy}`)
    .join('')
    .repeat(Math.ceil(GROUND_AREA.height / stepsHeight));
  const leftSide = layers
    .map(
      ({ width, color, opacity = 1 }) =>
        `<path d="M-20 190H${width}${edge}H-20Z" fill="${color}" opacity="${opacity}"/>`,
    )
    .join('');
  return leftSide + transform(leftSide, { x: 640, scaleX: -1 });
}

/** Places a flat drawing with a random rotation and size. */
export const placeRandomly = (
  random: () => number,
  drawing: string,
  x: number,
  y: number,
  size: number,
): string =>
  transform(drawing, {
    x: Math.round(x),
    y: Math.round(y),
    rotation: Math.round(random() * 360),
    scale: Number((size * (0.75 + random() * 0.5)).toFixed(2)),
  });

/** Quadratic Bézier curve: start, control point, end. */
export type Bezier = [Point, Point, Point];
/** Returns the position and the direction at `t`, which is 0 at the start of the curve, and 1 at its end. */
export function pointAlong([start, control, end]: Bezier, t: number): { position: Point; direction: Point } {
  const s = 1 - t;
  const pointOf = (value: (axis: 0 | 1) => number): Point => [value(0), value(1)];
  return {
    position: pointOf((axis) => s ** 2 * start[axis] + 2 * t * s * control[axis] + t ** 2 * end[axis]),
    direction: pointOf((axis) => s * (control[axis] - start[axis]) + t * (end[axis] - control[axis])),
  };
}
