import { Color } from 'pixi.js';

/** A colour as the batch wants it. */
export interface QuadColor {
  /** 0xBBGGRR */
  tint: number;
  alpha: number;
}

export const WHITE: QuadColor = { tint: 0xffffff, alpha: 1 };
const colorCache = new Map<string, QuadColor>([['#ffffff', WHITE]]);

export function parseColor(color: string): QuadColor {
  let ink = colorCache.get(color);
  if (!ink) {
    try {
      const parsed = new Color(color);
      ink = { tint: parsed.toBgrNumber(), alpha: parsed.alpha };
    } catch {
      // A word in a marked-up text that is no colour.
      ink = { tint: 0, alpha: 1 };
    }
    colorCache.set(color, ink);
  }
  return ink;
}

/** A colour 0xAARRGGBB that is mixed in, as the batch wants it: 0xAABBGGRR. */
export const toAbgr = (color: number): number =>
  ((color & 0xff00ff00) | ((color & 0xff) << 16) | ((color >> 16) & 0xff)) >>> 0;
