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

/** Colours of hard shadows. */
export const SHADOW_COLOR = '#1e0f32';
export const DEEP_SHADOW = '#140a28';
