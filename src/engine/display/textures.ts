// Pictures by address. The engine does not load files itself: the application's asset manager is plugged in here.

import type { Texture } from 'pixi.js';

/** Calls back once with the texture, at once when it is there; null when there is none. */
type TextureLoader = (url: string, callback: (texture: Texture | null) => void) => void;

const nothing: TextureLoader = (_url, callback) => callback(null);
let loader = nothing;
let packages = nothing;

export function setTextureLoader(next: TextureLoader): void {
  loader = next;
}

/** For "ui://" addresses, the pictures of UI packages. */
export function setPackageTextureLoader(next: TextureLoader): void {
  packages = next;
}

export function loadTexture(url: string, callback: (texture: Texture | null) => void): void {
  if (url.startsWith('ui://')) packages(url, callback);
  else loader(url, callback);
}
