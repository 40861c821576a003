// Helpers for all images of the kit.

import type { Picture } from '#screen/elements';

const pictureCache = new Map<string, Picture>();

/** Returns the cached picture of this key. Calls `createPicture` for a new key. */
export function cachePicture(key: string, createPicture: () => Picture): Picture {
  let cached = pictureCache.get(key);
  if (!cached) pictureCache.set(key, (cached = createPicture()));
  return cached;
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
export const SHADOW = '#1e0f32';
export const DEEP_SHADOW = '#140a28';
