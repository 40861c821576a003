// Loads textures by URL. The engine doesn't load files itself: the application registers its loaders here.

import { Texture, type TextureOptions } from 'pixi.js';

/** Calls back once, synchronously if the texture is loaded. Passes null if it doesn't exist. */
type TextureLoader = (url: string, callback: (texture: Texture | null) => void) => void;

const emptyLoader: TextureLoader = (_url, callback) => callback(null);
let fileLoader = emptyLoader;
let packageLoader = emptyLoader;

export function setTextureLoader(loader: TextureLoader): void {
  fileLoader = loader;
}

/** Sets the loader for "ui://" URLs, the images of UI packages. */
export function setPackageTextureLoader(loader: TextureLoader): void {
  packageLoader = loader;
}

export function loadTexture(url: string, callback: (texture: Texture | null) => void): void {
  if (url.startsWith('ui://')) packageLoader(url, callback);
  else fileLoader(url, callback);
}

/**
 * Creates a texture for a region of a larger one. Removes its resize listener, because the source would keep the region
 * in memory otherwise.
 */
export function createSubTexture(options: TextureOptions): Texture {
  const texture = new Texture(options);
  texture.source.off('resize', texture.update, texture);
  return texture;
}
