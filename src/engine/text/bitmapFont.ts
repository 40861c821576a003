// Fonts whose letters are pictures. The texts name them by address; who has the pictures is plugged in here.

import type { Texture } from 'pixi.js';

export interface BitmapFont {
  /** Size at which the pictures are shown as they are. */
  fontSize: number;
  lineHeight: number;
  /** Takes the colour of the text. */
  tint: boolean;
  glyphs: Map<string, { texture: Texture | null; x: number; y: number; advance: number }>;
}

/** Calls back once with the font, at once when it is there; null when there is none. */
type BitmapFontLoader = (url: string, callback: (font: BitmapFont | null) => void) => void;

let loader: BitmapFontLoader = (_url, callback) => callback(null);

export function setBitmapFontLoader(next: BitmapFontLoader): void {
  loader = next;
}

export const isBitmapFont = (font: string | undefined): boolean => font?.startsWith('ui://') ?? false;

export function loadBitmapFont(url: string, callback: (font: BitmapFont | null) => void): void {
  loader(url, callback);
}
