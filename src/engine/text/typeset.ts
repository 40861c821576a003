// Turns laid-out text into pictures of letters. The outlines of all letters lie below the letters, and the shadow below
// the outlines.

import type { Texture } from 'pixi.js';
import { parseColor, type QuadColor, WHITE } from '../display/quadColor';
import type { Quads } from '../display/quadView';
import type { BitmapFont } from './bitmapFont';
import { cssFont, fontsVersion, isLetterReady } from './fonts';
import { type Glyph, type GlyphStyle, glyphSetFor, whiteGlyph } from './glyphs';
import type { Line, TextPiece } from './layout';
import { measureText } from './measure';

interface TextStyle {
  font?: string;
  weight: number;
  color: string;
  gradient?: [string, string];
  outline?: { width: number; color: string };
  drop: number;
  letterSpacing: number;
  underline: boolean;
}

/** A line at its place. */
export interface PlacedLine {
  line: Line;
  x: number;
  y: number;
}

/** Baseline below the top of a line, as a share of the font size: Chinese letters then stand in the middle. */
const BASELINE = 0.87;

const EMOJI = /\p{Emoji_Presentation}|\ufe0f/u;

/** Pictures by what can be drawn in one go. */
class QuadLayer {
  private readonly _groups = new Map<string, Quads>();

  add(
    texture: Texture,
    { tint, alpha }: QuadColor,
    [x0, y0, x1, y1]: [number, number, number, number],
    [u0, v0, u1, v1]: Glyph['uvs'],
  ): void {
    const key = `${texture.uid} ${tint} ${alpha}`;
    let quads = this._groups.get(key);
    if (!quads) this._groups.set(key, (quads = { texture, tint, alpha, positions: [], uvs: [] }));
    quads.positions.push(x0, y0, x1, y0, x1, y1, x0, y1);
    quads.uvs.push(u0, v0, u1, v0, u1, v1, u0, v1);
  }

  get quads(): Quads[] {
    return [...this._groups.values()];
  }
}

/** `density`: pixels of the screen for a logical pixel. */
export function typeset(lines: PlacedLine[], style: TextStyle, density: number): Quads[] {
  const { outline, drop } = style;
  const shadows = new QuadLayer();
  const outlines = new QuadLayer();
  const letters = new QuadLayer();
  const border = outline ? parseColor(outline.color) : WHITE;
  const snap = (length: number): number => Math.round(length * density) / density;
  const add = (layer: QuadLayer, glyph: Glyph, ink: QuadColor, x: number, y: number): void => {
    const left = x + glyph.left / density;
    const top = y + glyph.top / density;
    const box: [number, number, number, number] = [
      left,
      top,
      left + glyph.width / density,
      top + glyph.height / density,
    ];
    layer.add(glyph.texture, ink, box, glyph.uvs);
  };

  const draw = (piece: TextPiece, left: number, baseline: number): void => {
    const { size } = piece;
    const weight = piece.style.weight ?? style.weight;
    const gradient = piece.style.color ? undefined : style.gradient;
    const color = parseColor(piece.style.color ?? style.color);
    const look: GlyphStyle = {
      font: cssFont(style.font, size * density, weight),
      outline: 0,
      gradient,
      span: [-size * (BASELINE - 0.1) * density, size * (0.95 - BASELINE) * density],
    };
    const face = glyphSetFor(look);
    const edges = outline && glyphSetFor({ ...look, outline: outline.width * density, gradient: undefined });
    let spacing = 0;
    measureText(piece.text, style.font, size, weight, (letter, at) => {
      const x = snap(left + at + spacing);
      spacing += style.letterSpacing;
      const version = isLetterReady(style.font, weight, letter) ? 0 : fontsVersion();
      const glyph = face.glyph(letter, version);
      if (!glyph) return;
      // Emoji bring their colours along.
      add(letters, glyph, gradient || EMOJI.test(letter) ? WHITE : color, x, baseline);
      const edge = edges?.glyph(letter, version);
      if (!edge) return;
      add(outlines, edge, border, x, baseline);
      if (drop) add(shadows, edge, border, x, snap(baseline + drop));
    });
    if (style.underline || piece.style.underline) {
      const { texture, uvs } = whiteGlyph();
      const y = snap(baseline + size * 0.12);
      const height = Math.max(1, Math.round((size / 16) * density)) / density;
      letters.add(texture, color, [left, y, left + piece.width, y + height], uvs);
    }
  };
  for (const { line, x, y } of lines) {
    const baseline = snap(y + line.size * BASELINE);
    for (const piece of line.pieces) if (!piece.image) draw(piece, x + piece.x, baseline);
  }
  return [...shadows.quads, ...outlines.quads, ...letters.quads];
}

/** The same with pictures for letters. */
export function typesetBitmapText(lines: PlacedLine[], style: TextStyle, font: BitmapFont): Quads[] {
  const layer = new QuadLayer();
  for (const { line, x: left, y: top } of lines) {
    for (const piece of line.pieces) {
      const scale = piece.size / font.fontSize;
      const ink = font.tint ? parseColor(piece.style.color ?? style.color) : WHITE;
      let x = left + piece.x;
      const high = top + (line.size - font.lineHeight * scale) / 2;
      for (const char of piece.text) {
        const glyph = font.glyphs.get(char);
        if (!glyph) continue;
        if (glyph.texture) {
          const { orig, trim } = glyph.texture;
          const x0 = x + (glyph.x + (trim?.x ?? 0)) * scale;
          const y0 = high + (glyph.y + (trim?.y ?? 0)) * scale;
          const { width, height } = trim ?? orig;
          const { uvs } = glyph.texture;
          layer.add(
            glyph.texture,
            ink,
            [x0, y0, x0 + width * scale, y0 + height * scale],
            [uvs.x0, uvs.y0, uvs.x2, uvs.y2],
          );
        }
        x += glyph.advance * scale + style.letterSpacing;
      }
    }
  }
  return layer.quads;
}

export function measureBitmapText(text: string, font: BitmapFont, size: number): number {
  let width = 0;
  for (const char of text) width += font.glyphs.get(char)?.advance ?? 0;
  return (width * size) / font.fontSize;
}
