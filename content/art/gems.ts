// Cut gems, with a shape and a colour for each equipment slot.

import { mix } from './color';
import { OUTLINE_COLOR } from './svg';

type Point = [x: number, y: number];
const regularPolygon = (count: number, radiusX = 1, radiusY = 1, rotation = 0): Point[] =>
  Array.from({ length: count }, (_, i) => {
    const angle = ((i + rotation) / count) * 2 * Math.PI - Math.PI / 2;
    return [Math.cos(angle) * radiusX, Math.sin(angle) * radiusY];
  });

/** Colour and outline of each gem. Coordinates are from -1 to 1. */
const GEM_SHAPES: Record<string, { color: string; corners: Point[] }> = {
  ruby: { color: '#f02f48', corners: regularPolygon(6, 0.92, 1) },
  sapphire: { color: '#2b7bf2', corners: regularPolygon(8, 1, 1, 0.5) },
  emerald: {
    color: '#25a648',
    corners: [
      [-0.42, -1],
      [0.42, -1],
      [0.8, -0.62],
      [0.8, 0.62],
      [0.42, 1],
      [-0.42, 1],
      [-0.8, 0.62],
      [-0.8, -0.62],
    ],
  },
  amber: {
    color: '#ff7d12',
    corners: [
      [-0.6, -0.86],
      [0.6, -0.86],
      [1, -0.3],
      [0, 1],
      [-1, -0.3],
    ],
  },
  amethyst: { color: '#9a3fe6', corners: regularPolygon(4, 0.84, 1.06) },
  topaz: { color: '#ffbe1a', corners: regularPolygon(5, 1.04, 1.04) },
};
/** Size of the flat facet in the centre, as a fraction of the gem. */
const TOP_SIZE = 0.52;

export const isGem = (name: string): boolean => name in GEM_SHAPES;

/** Draws a gem, centred on (0, 0). Light comes from the top left. */
export function gem(name: string, size: number): string {
  const { color, corners } = GEM_SHAPES[name];
  const pathOf = (points: Point[]): string =>
    `M${points.map(([x, y]) => `${((x * size) / 2).toFixed(1)} ${((y * size) / 2).toFixed(1)}`).join('L')}Z`;
  const topCorners = corners.map(([x, y]): Point => [x * TOP_SIZE, y * TOP_SIZE]);
  const facets = corners.map((corner, i) => {
    const nextIndex = (i + 1) % corners.length;
    const nextCorner = corners[nextIndex];
    // Direction of the facet, from the centre of the gem.
    const x = corner[0] + nextCorner[0];
    const y = corner[1] + nextCorner[1];
    // 1 if the facet points to the light at the top left, -1 if it points away.
    const brightness = -(0.5 * x + 0.86 * y) / Math.hypot(x, y);
    const fill =
      brightness > 0
        ? mix(color, '#ffffff', brightness * 0.6)
        : mix(color, OUTLINE_COLOR, -brightness * 0.45);
    return `<path d="${pathOf([corner, nextCorner, topCorners[nextIndex], topCorners[i]])}" fill="${fill}" stroke="${fill}" stroke-width=".6"/>`;
  });
  const highlight: Point[] = [
    [-0.34, -0.2],
    [-0.06, -0.38],
    [-0.24, 0.16],
  ];
  return `<path d="${pathOf(corners)}" fill="${OUTLINE_COLOR}" stroke="${OUTLINE_COLOR}" stroke-width="${size * 0.13}" stroke-linejoin="round"/>
    ${facets.join('')}<path d="${pathOf(topCorners)}" fill="${mix(color, '#ffffff', 0.22)}"/>
    <path d="${pathOf(highlight)}" fill="#fff" opacity=".75"/>`;
}
