// What all pictures of the kit are made with.

import type { Picture } from '#screen/elements';

const pictureCache = new Map<string, Picture>();

/** Equal keys give the same picture, drawn once. */
export function once(key: string, make: () => Picture): Picture {
  let known = pictureCache.get(key);
  if (!known) pictureCache.set(key, (known = make()));
  return known;
}

export const box = (
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
  fill: string,
  more = '',
): string =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" ${more}/>`;

/** Colours of the hard shadows below what lies on a screen. */
export const SHADOW = '#1e0f32';
export const DEEP_SHADOW = '#140a28';
