// Converts laid-out text to quads. All shadows are drawn first, then all outlines, then all glyphs.

import type { Texture } from 'pixi.js';
import { parseColor, type QuadColor, WHITE } from '../render/quadColor';
import type { Quads } from '../render/quadView';
import type { BitmapFont, BitmapGlyph } from './bitmapFont';
import { cssFont } from './fonts';
import { type Glyph, type GlyphStyle, getGlyphSet, getWhiteGlyph } from './glyphs';
import type { Line, TextSpan } from './layout';
import { measureText } from './measure';

interface TextStyle {
  font?: string;
  weight: number;
  color: string;
  gradient?: [string, string];
  outline?: { width: number; color: string };
  /** Vertical offset of the shadow, 0 for none. */
  shadowOffset: number;
  letterSpacing: number;
  underline: boolean;
}

/** A line with its position in the node. */
export interface PlacedLine {
  line: Line;
  x: number;
  y: number;
}

/** Distance of the baseline from the top of a line, as a fraction of the font size. Centres Chinese characters. */
const BASELINE = 0.87;

const EMOJI_PATTERN = /\p{Emoji_Presentation}|\ufe0f/u;

/** Groups quads by texture and colour, so that each group is drawn together. */
class QuadLayer {
  private readonly _groups = new Map<string, Quads>();

  add(
    texture: Texture,
    { tint, alpha }: QuadColor,
    [left, top, right, bottom]: [number, number, number, number],
    [u0, v0, u1, v1]: Glyph['uvs'],
  ): void {
    const key = `${texture.uid} ${tint} ${alpha}`;
    let quads = this._groups.get(key);
    if (!quads) {
      quads = { texture, tint, alpha, positions: [], uvs: [] };
      this._groups.set(key, quads);
    }
    quads.positions.push(left, top, right, top, right, bottom, left, bottom);
    quads.uvs.push(u0, v0, u1, v0, u1, v1, u0, v1);
  }

  get quads(): Quads[] {
    return [...this._groups.values()];
  }
}

const roundToPixel = (length: number, resolution: number): number =>
  Math.round(length * resolution) / resolution;

/** Returns the quads of a text. `resolution` is the number of screen pixels per logical pixel. */
export function typeset(lines: PlacedLine[], style: TextStyle, resolution: number): Quads[] {
  const { outline, shadowOffset } = style;
  const shadows = new QuadLayer();
  const outlines = new QuadLayer();
  const glyphs = new QuadLayer();
  const outlineColor = outline ? parseColor(outline.color) : WHITE;

  const drawSpan = (span: TextSpan, left: number, baseline: number): void => {
    const { size } = span;
    const weight = span.style.weight ?? style.weight;
    const gradient = span.style.color ? undefined : style.gradient;
    const color = parseColor(span.style.color ?? style.color);
    const glyphStyle: GlyphStyle = {
      font: cssFont(style.font, size * resolution, weight),
      outlineWidth: 0,
      gradient,
      // From 10 % to 95 % of the font size, measured from the top of the line.
      gradientSpan: [-size * (BASELINE - 0.1) * resolution, size * (0.95 - BASELINE) * resolution],
    };
    const glyphSet = getGlyphSet(glyphStyle);
    const outlineSet =
      outline &&
      getGlyphSet({ ...glyphStyle, outlineWidth: outline.width * resolution, gradient: undefined });
    let spacing = 0;
    measureText(span.text, style.font, size, weight, (char, offset) => {
      const x = roundToPixel(left + offset + spacing, resolution);
      spacing += style.letterSpacing;
      const glyph = glyphSet.getGlyph(char);
      if (!glyph) return;
      // Glyphs with a gradient and emoji have their own colours.
      const isColored = gradient !== undefined || EMOJI_PATTERN.test(char);
      addGlyph(glyphs, glyph, isColored ? WHITE : color, x, baseline, resolution);
      const outlineGlyph = outlineSet?.getGlyph(char);
      if (!outlineGlyph) return;
      addGlyph(outlines, outlineGlyph, outlineColor, x, baseline, resolution);
      if (!shadowOffset) return;
      const shadowBaseline = roundToPixel(baseline + shadowOffset, resolution);
      addGlyph(shadows, outlineGlyph, outlineColor, x, shadowBaseline, resolution);
    });
    if (style.underline || span.style.underline) {
      // Slightly below the baseline, with a thickness of 1/16 of the font size, but at least one screen pixel.
      const { texture, uvs } = getWhiteGlyph();
      const y = roundToPixel(baseline + size * 0.12, resolution);
      const height = Math.max(1, Math.round((size / 16) * resolution)) / resolution;
      glyphs.add(texture, color, [left, y, left + span.width, y + height], uvs);
    }
  };

  for (const { line, x, y } of lines) {
    const baseline = roundToPixel(y + line.size * BASELINE, resolution);
    for (const span of line.spans) if (!span.image) drawSpan(span, x + span.x, baseline);
  }
  return [...shadows.quads, ...outlines.quads, ...glyphs.quads];
}

/** Adds a glyph to a layer. `x` and `baseline` are in logical pixels, the size of the glyph in screen pixels. */
function addGlyph(
  layer: QuadLayer,
  glyph: Glyph,
  color: QuadColor,
  x: number,
  baseline: number,
  resolution: number,
): void {
  const left = x + glyph.left / resolution;
  const top = baseline + glyph.top / resolution;
  const right = left + glyph.width / resolution;
  const bottom = top + glyph.height / resolution;
  layer.add(glyph.texture, color, [left, top, right, bottom], glyph.uvs);
}

/** Returns the quads of a text in a bitmap font. */
export function typesetBitmapText(lines: PlacedLine[], style: TextStyle, font: BitmapFont): Quads[] {
  const layer = new QuadLayer();
  for (const { line, x: left, y: top } of lines) {
    for (const span of line.spans) {
      const scale = span.size / font.fontSize;
      const color = font.tint ? parseColor(span.style.color ?? style.color) : WHITE;
      const glyphTop = top + (line.size - font.lineHeight * scale) / 2;
      let x = left + span.x;
      for (const char of span.text) {
        const glyph = font.glyphs.get(char);
        if (!glyph) continue;
        addBitmapGlyph(layer, glyph, color, x, glyphTop, scale);
        x += glyph.advance * scale + style.letterSpacing;
      }
    }
  }
  return layer.quads;
}

function addBitmapGlyph(
  layer: QuadLayer,
  glyph: BitmapGlyph,
  color: QuadColor,
  x: number,
  y: number,
  scale: number,
): void {
  const { texture } = glyph;
  if (!texture) return;
  const { orig, trim, uvs } = texture;
  const { width, height } = trim ?? orig;
  const left = x + (glyph.x + (trim?.x ?? 0)) * scale;
  const top = y + (glyph.y + (trim?.y ?? 0)) * scale;
  layer.add(
    texture,
    color,
    [left, top, left + width * scale, top + height * scale],
    [uvs.x0, uvs.y0, uvs.x2, uvs.y2],
  );
}

/** Returns the width without letter spacing, which `layoutText` adds. */
export function measureBitmapText(text: string, font: BitmapFont, size: number): number {
  let width = 0;
  for (const char of text) width += font.glyphs.get(char)?.advance ?? 0;
  return (width * size) / font.fontSize;
}
