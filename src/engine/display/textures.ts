// Pictures by address. The engine does not load files itself: the application's asset manager is plugged in here.

import { Texture, type TextureOptions } from 'pixi.js';

/** Calls back once with the texture, at once when it is there; null when there is none. */
type TextureLoader = (url: string, callback: (texture: Texture | null) => void) => void;

const emptyLoader: TextureLoader = (_url, callback) => callback(null);
let fileLoader = emptyLoader;
let packageLoader = emptyLoader;

export function setTextureLoader(next: TextureLoader): void {
  fileLoader = next;
}

/** For "ui://" addresses, the pictures of UI packages. */
export function setPackageTextureLoader(next: TextureLoader): void {
  packageLoader = next;
}

export function loadTexture(url: string, callback: (texture: Texture | null) => void): void {
  if (url.startsWith('ui://')) packageLoader(url, callback);
  else fileLoader(url, callback);
}

/**
 * A piece of a picture. The picture doesn't hold it, as it would do to tell it of another size: a piece goes with those
 * who show it.
 */
export function createSubTexture(options: TextureOptions): Texture {
  const piece = new Texture(options);
  piece.source.off('resize', piece.update, piece);
  return piece;
}
