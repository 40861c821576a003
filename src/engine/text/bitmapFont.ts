// Bitmap fonts, which texts name by URL. The application registers a loader for them here.

import type { Texture } from 'pixi.js';

export interface BitmapGlyph {
  /** Null for spaces. */
  texture: Texture | null;
  x: number;
  y: number;
  advance: number;
}

export interface BitmapFont {
  /** Font size at which the glyphs aren't scaled. */
  fontSize: number;
  lineHeight: number;
  /** True if glyphs are tinted with the text colour. */
  tint: boolean;
  glyphs: Map<string, BitmapGlyph>;
}

/** Calls back once, synchronously if the font is loaded. Passes null if it doesn't exist. */
type BitmapFontLoader = (url: string, callback: (font: BitmapFont | null) => void) => void;

let loadFont: BitmapFontLoader = (_url, callback) => callback(null);

export function setBitmapFontLoader(newLoader: BitmapFontLoader): void {
  loadFont = newLoader;
}

export const isBitmapFont = (font: string | undefined): boolean => font?.startsWith('ui://') ?? false;

export function loadBitmapFont(url: string, callback: (font: BitmapFont | null) => void): void {
  loadFont(url, callback);
}
