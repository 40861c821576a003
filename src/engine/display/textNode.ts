// A text on the stage: laid out at once when somebody asks for its size, painted once before the next picture.

import type { Texture } from 'pixi.js';
import { type BitmapFont, isBitmapFont, loadBitmapFont } from '../text/bitmapFont';
import { ensureFonts, whenFontsArrive } from '../text/fonts';
import { onGlyphsDropped } from '../text/glyphs';
import { type Line, layoutText } from '../text/layout';
import { parseMarkup, type TextRun } from '../text/markup';
import { measureText } from '../text/measure';
import { measureBitmapText, type PlacedLine, typeset, typesetBitmapText } from '../text/typeset';
import { displaySettings } from './displaySettings';
import { Node } from './node';
import { PointerType } from './pointer';
import { type Quads, QuadView } from './quadView';
import { scheduleRedraw } from './redraw';
import { loadTexture } from './textures';

type AutoSize = 'none' | 'both' | 'height' | 'shrink';

export interface TextFormat {
  font: string;
  fontSize: number;
  weight: number;
  color: string;
  gradient: [string, string] | undefined;
  align: 'left' | 'center' | 'right';
  valign: 'top' | 'middle' | 'bottom';
  leading: number;
  letterSpacing: number;
  outline: { width: number; color: string } | undefined;
  drop: number;
  underline: boolean;
  autoSize: AutoSize;
  singleLine: boolean;
  /** Room above the first line. */
  paddingTop: number;
}

const DEFAULT_FORMAT: TextFormat = {
  font: '',
  fontSize: 20,
  weight: 500,
  color: '#5A3422',
  gradient: undefined,
  align: 'left',
  valign: 'top',
  leading: 4,
  letterSpacing: 0,
  outline: undefined,
  drop: 0,
  underline: false,
  autoSize: 'both',
  singleLine: false,
  paddingTop: 0,
};

const TEXT_LINK = 'link';
const MIN_FONT_SIZE = 8;

/** Which forms of markup are read; null: none. */
type Markup = { ubb?: boolean; html?: boolean } | null;
const sameMarkup = (a: Markup, b: Markup): boolean => a?.ubb === b?.ubb && a?.html === b?.html;

interface TextLayout {
  lines: Line[];
  width: number;
  height: number;
  size: number;
  /** A number is broken between two lines, because the box is too narrow: it would read as two numbers. */
  cutsNumber: boolean;
}

const liveNodes = new Set<TextNode>();
onGlyphsDropped(() => {
  for (const text of liveNodes) text.repaint();
});

export class TextNode extends Node {
  declare readonly view: QuadView;
  /** Called when the text has another size because its font has arrived. */
  onResized: (() => void) | null = null;
  private readonly _format: TextFormat = { ...DEFAULT_FORMAT };
  private _text = '';
  private _markup: Markup = null;
  private _laid: TextLayout | null = null;
  private _painted = false;
  /** The text has waited long enough for its fonts: until they come, a device font draws it. */
  private _waited = false;
  private _pictureFont: BitmapFont | null = null;
  private readonly _pictures = new Map<string, Texture | null>();
  private readonly _redraw = () => this.paint();
  private readonly _fontsCame = (late: boolean) => this.onFontsArrived(late);

  constructor(format: Partial<TextFormat> = {}) {
    super(new QuadView());
    this.view.pixelAligned = true;
    this.setFormat(format);
  }

  get text(): string {
    return this._text;
  }
  set text(value: string) {
    this.setText(value, null);
  }

  /** Markup is read only when asked for: player names must show their brackets. */
  setText(text: string, markup: Markup): void {
    const next = text ?? '';
    if (next === this._text && sameMarkup(markup, this._markup)) return;
    this._text = String(next);
    this._markup = markup;
    this.changed();
  }

  get format(): Readonly<TextFormat> {
    return this._format;
  }

  setFormat(format: Partial<TextFormat>): void {
    const keys = Object.keys(format) as (keyof TextFormat)[];
    if (keys.every((key) => this._format[key] === format[key])) return;
    const { font } = this._format;
    Object.assign(this._format, format);
    if (font !== this._format.font) this.applyFont();
    this.changed();
  }

  setSize(width: number, height: number): void {
    if (width === this.width && height === this.height) return;
    this.width = width;
    this.height = height;
    this.changed();
  }

  get textWidth(): number {
    return this.getLayout().width;
  }
  get textHeight(): number {
    return this.getLayout().height;
  }

  /** The link under a point of the node's own coordinates. */
  linkAt(x: number, y: number): string | null {
    for (const { line, x: left, y: top } of this.place()) {
      if (y < top || y >= top + line.size + this._format.leading) continue;
      const piece = line.pieces.find((each) => x >= left + each.x && x < left + each.x + each.width);
      if (piece?.style.link !== undefined) return piece.style.link;
    }
    return null;
  }

  /** From now on a click on a link fires "link" with its text. */
  enableLinks(): void {
    this.touchEnabled = true;
    this.on(PointerType.CLICK, (event) => {
      const at = this.globalToLocalEx(event.data.stageX, event.data.stageY);
      const link = this.linkAt(at.x, at.y);
      if (link !== null) this.fire(TEXT_LINK, link);
    });
  }

  override onAddToStage(): void {
    liveNodes.add(this);
    // Its letters may have been dropped meanwhile.
    this.repaint();
  }
  override onRemoveFromStage(): void {
    liveNodes.delete(this);
  }

  repaint(): void {
    this._painted = false;
    scheduleRedraw(this._redraw);
  }

  private changed(): void {
    this._laid = null;
    if (this.stage) this.repaint();
    if (this._format.autoSize === 'both' || this._format.autoSize === 'height') this.getLayout();
  }

  private getLayout(): TextLayout {
    if (this._laid) return this._laid;
    const { fontSize, autoSize } = this._format;
    const runs = this.runs();
    let laid = this.layOut(runs, fontSize);
    // In steps, so that texts that are cut to size still share their letters.
    while (autoSize === 'shrink' && laid.size > MIN_FONT_SIZE && !this.fits(laid))
      laid = this.layOut(runs, laid.size - (laid.size > 20 ? 1 : 0.5));
    this._laid = laid;
    if (autoSize === 'both') this.width = laid.width;
    if (autoSize === 'both' || autoSize === 'height') this.height = laid.height;
    return laid;
  }

  private runs(): TextRun[] {
    const runs = this._markup ? parseMarkup(this._text, this._markup) : [{ text: this._text, style: {} }];
    if (this._format.singleLine) for (const run of runs) run.text = run.text.replace(/\s*[\r\n]+\s*/g, ' ');
    return runs;
  }

  /** The lines with letters of this size; letters that have a size of their own change with it. */
  private layOut(runs: TextRun[], size: number): TextLayout {
    const { font, fontSize, weight, leading, letterSpacing, paddingTop, singleLine, autoSize } = this._format;
    const share = size / fontSize;
    const scaled = runs.map(({ style, ...run }) => ({
      ...run,
      style: { ...style, size: (style.size ?? fontSize) * share },
    }));
    const endless = singleLine || autoSize === 'both' || this.width <= 0;
    const measured = layoutText(share === 1 ? runs : scaled, {
      size,
      leading,
      letterSpacing,
      wrap: endless ? Number.POSITIVE_INFINITY : this.width + 0.5,
      measure: (text, style) =>
        this._pictureFont
          ? measureBitmapText(text, this._pictureFont, style.size ?? size)
          : measureText(text, font, style.size ?? size, style.weight ?? weight),
    });
    return { ...measured, height: measured.height + paddingTop, size };
  }

  /** Without a width of its own a text has all the room it wants. */
  private fits({ width, height, cutsNumber }: TextLayout): boolean {
    if (this.width <= 0) return true;
    return !cutsNumber && width <= this.width + 0.5 && (this.height <= 0 || height <= this.height + 2);
  }

  /** Lines with their places in the node. */
  private place(): PlacedLine[] {
    const laid = this.getLayout();
    const { align, valign, paddingTop } = this._format;
    const share = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 };
    const top = paddingTop + (this.height - laid.height) * share[valign];
    return laid.lines.map((line) => ({ line, x: (this.width - line.width) * share[align], y: top + line.y }));
  }

  private paint(): void {
    if (this.destroyed || this._painted || !this.stage) return;
    this._painted = true;
    const f = this._format;
    if (isBitmapFont(f.font)) {
      const font = this._pictureFont;
      this.view.setQuads(font ? typesetBitmapText(this.place(), f, font) : []);
      return;
    }
    if (!this.hasFonts()) {
      whenFontsArrive(this._fontsCame, !this._waited);
      if (!this._waited) {
        this.view.setQuads([]);
        return;
      }
    }
    const lines = this.place();
    this.view.setQuads([...typeset(lines, f, displaySettings.density), ...this.pictures(lines)]);
  }

  private hasFonts(): boolean {
    let complete = true;
    for (const { pieces } of this.getLayout().lines) {
      for (const { text, style } of pieces)
        if (!ensureFonts(this._format.font, style.weight ?? this._format.weight, text)) complete = false;
    }
    return complete;
  }

  private onFontsArrived(late: boolean): void {
    if (this.destroyed) return;
    this._waited ||= late;
    this.remeasure();
  }

  private applyFont(): void {
    const { font } = this._format;
    this._pictureFont = null;
    this._waited = false;
    if (!isBitmapFont(font)) return;
    let late = false;
    loadBitmapFont(font, (found) => {
      if (this.destroyed || this._format.font !== font) return;
      this._pictureFont = found;
      if (late) this.remeasure();
    });
    late = true;
  }

  private remeasure(): void {
    const { width, height } = this;
    this.changed();
    if (width !== this.width || height !== this.height) this.onResized?.();
  }

  private pictures(lines: PlacedLine[]): Quads[] {
    const list: Quads[] = [];
    for (const { line, x, y } of lines) {
      for (const piece of line.pieces) {
        if (!piece.image) continue;
        const { url, width, height } = piece.image;
        const texture = this.loadInlineImage(url);
        if (!texture) continue;
        const left = x + piece.x;
        const top = y + (line.size - height) / 2;
        const { x0, y0, x1, y1, x2, y2, x3, y3 } = texture.uvs;
        list.push({
          texture,
          tint: 0xffffff,
          alpha: 1,
          positions: [left, top, left + width, top, left + width, top + height, left, top + height],
          uvs: [x0, y0, x1, y1, x2, y2, x3, y3],
        });
      }
    }
    return list;
  }

  private loadInlineImage(url: string): Texture | null {
    const known = this._pictures.get(url);
    if (known !== undefined) return known;
    this._pictures.set(url, null);
    let late = false;
    loadTexture(url, (texture) => {
      this._pictures.set(url, texture);
      if (late && texture && !this.destroyed) this.repaint();
    });
    late = true;
    return this._pictures.get(url) ?? null;
  }

  // Unused so far: for whoever fits something to the lines of a text.
  get lineCount(): number {
    return this.getLayout().lines.length;
  }
}
