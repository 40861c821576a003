import type { SvgImage } from '#screen/elements';

/** Creates an image of this size that contains one rectangle. */
export const rect = (
  size: [number, number],
  color: string,
  [x, y, width, height]: [x: number, y: number, width: number, height: number],
  options: Partial<SvgImage> = {},
): SvgImage => ({
  kind: 'svgImage',
  size,
  svg: `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${color}"/>`,
  ...options,
});
export const RED = rect([16, 16], '#f00', [4, 2, 8, 12]);
export const GREEN = rect([12, 12], '#0f0', [1, 1, 10, 4]);
export const BLUE = rect([12, 12], '#00f', [1, 1, 4, 10]);
