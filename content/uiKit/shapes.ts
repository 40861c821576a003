// Helpers for all images of the kit.

import type { SvgImage } from '#screen/elements';

const imageCache = new Map<string, SvgImage>();

/** Returns the cached image of this key. Calls `createImage` for a new key. */
export function cacheImage(key: string, createImage: () => SvgImage): SvgImage {
  const cached = imageCache.get(key);
  if (cached) return cached;
  const image = createImage();
  imageCache.set(key, image);
  return image;
}

export const svgRect = (
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
  fill: string,
  attributes = '',
): string =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" ${attributes}/>`;

/** Colours of hard shadows. */
export const SHADOW_COLOR = '#1e0f32';
export const DEEP_SHADOW = '#140a28';
