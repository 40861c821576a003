import { Color } from 'pixi.js';

/** Colour in the format of the batch renderer. */
export interface QuadColor {
  /** 0xBBGGRR */
  tint: number;
  alpha: number;
}

export const WHITE: QuadColor = { tint: 0xffffff, alpha: 1 };
const colorCache = new Map<string, QuadColor>([['#ffffff', WHITE]]);

/** Parses a CSS colour, and caches the result. Invalid colours are black. */
export function parseColor(color: string): QuadColor {
  let quadColor = colorCache.get(color);
  if (!quadColor) {
    try {
      const parsed = new Color(color);
      quadColor = { tint: parsed.toBgrNumber(), alpha: parsed.alpha };
    } catch {
      // Texts may contain invalid colour names.
      quadColor = { tint: 0, alpha: 1 };
    }
    colorCache.set(color, quadColor);
  }
  return quadColor;
}

/** Converts 0xAARRGGBB to 0xAABBGGRR, the byte order of the batch renderer. */
export const toAbgr = (color: number): number =>
  ((color & 0xff00ff00) | ((color & 0xff) << 16) | ((color >> 16) & 0xff)) >>> 0;
