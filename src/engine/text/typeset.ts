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

/** Returns the quads of a text. `resolution` is the number of screen pixels per logical pixel. */
export function typeset(lines: PlacedLine[], style: TextStyle, resolution: number): Quads[] {
  const painter = new TextPainter(style, resolution);
  for (const { line, x, y } of lines) {
    const baseline = painter.roundToPixel(y + line.size * BASELINE);
    for (const span of line.spans) if (!span.image) painter.addSpan(span, x + span.x, baseline);
  }
  return painter.quads;
}

/** Collects the quads of a text. Positions are in logical pixels, the sizes of glyphs in screen pixels. */
class TextPainter {
  private readonly _shadows = new QuadLayer();
  private readonly _outlines = new QuadLayer();
  private readonly _glyphs = new QuadLayer();
  private readonly _outlineColor: QuadColor;

  constructor(
    private readonly _style: TextStyle,
    private readonly _resolution: number,
  ) {
    this._outlineColor = _style.outline ? parseColor(_style.outline.color) : WHITE;
  }

  get quads(): Quads[] {
    return [...this._shadows.quads, ...this._outlines.quads, ...this._glyphs.quads];
  }

  roundToPixel(length: number): number {
    return Math.round(length * this._resolution) / this._resolution;
  }

  addSpan(span: TextSpan, left: number, baseline: number): void {
    const { font, letterSpacing, underline } = this._style;
    const weight = span.style.weight ?? this._style.weight;
    const color = parseColor(span.style.color ?? this._style.color);
    const gradient = span.style.color ? undefined : this._style.gradient;
    const { glyphSet, outlineSet } = this.getGlyphSets(span.size, weight, gradient);
    let spacing = 0;
    measureText(span.text, font, span.size, weight, (char, offset) => {
      const x = this.roundToPixel(left + offset + spacing);
      spacing += letterSpacing;
      // Glyphs with a gradient and emoji have their own colours.
      const isColored = gradient !== undefined || EMOJI_PATTERN.test(char);
      this.addGlyph(this._glyphs, glyphSet.getGlyph(char), isColored ? WHITE : color, x, baseline);
      if (outlineSet) this.addOutline(outlineSet.getGlyph(char), x, baseline);
    });
    if (underline || span.style.underline) this.addUnderline(span, color, left, baseline);
  }

  /** Returns the glyphs of a span, and those of its outline if the text has one. */
  private getGlyphSets(size: number, weight: number, gradient: TextStyle['gradient']) {
    const { font, outline } = this._style;
    const toBaseline = (fraction: number): number => (fraction - BASELINE) * size * this._resolution;
    const glyphStyle: GlyphStyle = {
      font: cssFont(font, size * this._resolution, weight),
      outlineWidth: 0,
      gradient,
      // From 10 % to 95 % of the font size, measured from the top of the line.
      gradientSpan: [toBaseline(0.1), toBaseline(0.95)],
    };
    const outlineWidth = (outline?.width ?? 0) * this._resolution;
    return {
      glyphSet: getGlyphSet(glyphStyle),
      outlineSet: outline ? getGlyphSet({ ...glyphStyle, outlineWidth, gradient: undefined }) : null,
    };
  }

  /** The shadow has the shape and colour of the outline. */
  private addOutline(glyph: Glyph | null, x: number, baseline: number): void {
    const { shadowOffset } = this._style;
    this.addGlyph(this._outlines, glyph, this._outlineColor, x, baseline);
    if (shadowOffset)
      this.addGlyph(this._shadows, glyph, this._outlineColor, x, this.roundToPixel(baseline + shadowOffset));
  }

  /** Adds nothing for whitespace, whose glyph is null. */
  private addGlyph(
    layer: QuadLayer,
    glyph: Glyph | null,
    color: QuadColor,
    x: number,
    baseline: number,
  ): void {
    if (!glyph) return;
    const left = x + glyph.left / this._resolution;
    const top = baseline + glyph.top / this._resolution;
    const right = left + glyph.width / this._resolution;
    const bottom = top + glyph.height / this._resolution;
    layer.add(glyph.texture, color, [left, top, right, bottom], glyph.uvs);
  }

  /** Adds a line slightly below the baseline. */
  private addUnderline({ size, width }: TextSpan, color: QuadColor, left: number, baseline: number): void {
    const { texture, uvs } = getWhiteGlyph();
    const top = this.roundToPixel(baseline + size * 0.12);
    // At least one screen pixel.
    const height = Math.max(1 / this._resolution, this.roundToPixel(size / 16));
    this._glyphs.add(texture, color, [left, top, left + width, top + height], uvs);
  }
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
