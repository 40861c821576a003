// Pictures by address. The engine does not load files itself: the application's asset manager is plugged in here.

import type { Texture } from 'pixi.js';

/** Calls back once with the texture, at once when it is there; null when there is none. */
export type TextureLoader = (url: string, callback: (texture: Texture | null) => void) => void;

let loader: TextureLoader = (_url, callback) => callback(null);

export function setTextureLoader(next: TextureLoader): void {
  loader = next;
}

export function loadTexture(url: string, callback: (texture: Texture | null) => void): void {
  loader(url, callback);
}
