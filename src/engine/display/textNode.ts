import type { Texture } from 'pixi.js';
import { type Quads, QuadView } from '../render/quadView';
import { scheduleRedraw } from '../render/redraw';
import { type BitmapFont, isBitmapFont, loadBitmapFont } from '../text/bitmapFont';
import { ensureFonts, fontsVersion } from '../text/fonts';
import { setTextRedraw } from '../text/glyphs';
import { type Line, layoutText } from '../text/layout';
import { parseMarkup, type TextRun } from '../text/markup';
import { measureText } from '../text/measure';
import { measureBitmapText, type PlacedLine, typeset, typesetBitmapText } from '../text/typeset';
import { displaySettings } from './displaySettings';
import { EDGE_FRACTION } from './edges';
import { Node } from './node';
import { PointerType } from './pointer';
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
  /** Space between lines. */
  leading: number;
  letterSpacing: number;
  outline: { width: number; color: string } | undefined;
  /** Vertical offset of the shadow, 0 for none. */
  shadowOffset: number;
  underline: boolean;
  autoSize: AutoSize;
  singleLine: boolean;
  /** Space above the first line. */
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
  shadowOffset: 0,
  underline: false,
  autoSize: 'both',
  singleLine: false,
  paddingTop: 0,
};

// Rounding errors up to these limits don't make a text too large.
const WIDTH_TOLERANCE_PX = 0.5;
const HEIGHT_TOLERANCE_PX = 2;
const TEXT_LINK = 'link';
const MIN_FONT_SIZE = 8;

/** Markup languages to parse. Null: plain text. */
type Markup = { bbCode?: boolean; html?: boolean } | null;
const isSameMarkup = (a: Markup, b: Markup): boolean => a?.bbCode === b?.bbCode && a?.html === b?.html;

interface TextLayout {
  lines: Line[];
  width: number;
  height: number;
  /** Font size, which is smaller than requested if `autoSize` is "shrink". */
  size: number;
  /** True if a number is split across two lines, where it would read as two numbers. */
  splitsNumber: boolean;
  /** Value of `fontsVersion()` when the text was measured. */
  fontsVersion: number;
}

function scaleRuns(runs: TextRun[], defaultSize: number, scale: number): TextRun[] {
  return runs.map((run) => {
    const size = (run.style.size ?? defaultSize) * scale;
    return { ...run, style: { ...run.style, size } };
  });
}

/** All texts on the stage. */
const nodesOnStage = new Set<TextNode>();
setTextRedraw(() => {
  for (const text of nodesOnStage) text.repaint();
});

/** Text on the stage. The layout is computed when its size is read, and painted before the next frame. */
export class TextNode extends Node {
  declare readonly view: QuadView;
  /** Called when the size has changed because a font has loaded. */
  onResized: (() => void) | null = null;
  private readonly _format: TextFormat = { ...DEFAULT_FORMAT };
  private _text = '';
  private _markup: Markup = null;
  private _layout: TextLayout | null = null;
  private _bitmapFont: BitmapFont | null = null;
  private readonly _inlineImages = new Map<string, Texture | null>();
  private readonly _redraw = () => this.paint();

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

  /** Sets a text with markup. `text` never parses markup, because player names may contain brackets. */
  setText(text: string, markup: Markup): void {
    // Tolerates numbers and missing texts from untyped data.
    const newText = String(text ?? '');
    if (newText === this._text && isSameMarkup(markup, this._markup)) return;
    this._text = newText;
    this._markup = markup;
    this.invalidateLayout();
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
    this.invalidateLayout();
  }

  setSize(width: number, height: number): void {
    if (width === this.width && height === this.height) return;
    this.width = width;
    this.height = height;
    this.invalidateLayout();
  }

  get textWidth(): number {
    this.remeasureIfOutdated();
    return this.getLayout().width;
  }
  get textHeight(): number {
    this.remeasureIfOutdated();
    return this.getLayout().height;
  }

  /** Returns the link at a point in the node's own coordinates, or null. */
  linkAt(x: number, y: number): string | null {
    for (const { line, x: left, y: top } of this.positionLines()) {
      if (y < top || y >= top + line.size + this._format.leading) continue;
      const span = line.spans.find(
        (candidate) => x >= left + candidate.x && x < left + candidate.x + candidate.width,
      );
      if (span?.style.link !== undefined) return span.style.link;
    }
    return null;
  }

  /** Makes links clickable. A click fires "link" with the target of the link. */
  enableLinks(): void {
    this.touchEnabled = true;
    this.on(PointerType.CLICK, (event) => {
      const point = this.globalToLocalEx(event.data.stageX, event.data.stageY);
      const link = this.linkAt(point.x, point.y);
      if (link !== null) this.fire(TEXT_LINK, link);
    });
  }

  override onAddToStage(): void {
    nodesOnStage.add(this);
    // Its glyphs may have been evicted while the text was off the stage.
    this.repaint();
  }
  override onRemoveFromStage(): void {
    nodesOnStage.delete(this);
  }

  repaint(): void {
    scheduleRedraw(this._redraw);
  }

  private invalidateLayout(): void {
    this._layout = null;
    if (this.stage) this.repaint();
    if (this._format.autoSize === 'both' || this._format.autoSize === 'height') this.getLayout();
  }

  /** Computes the layout if it isn't cached. Also applies its size to auto-sized texts. */
  private getLayout(): TextLayout {
    if (this._layout) return this._layout;
    const { fontSize, autoSize } = this._format;
    const runs = this.parseRuns();
    let layout = this.computeLayout(runs, fontSize);
    while (autoSize === 'shrink' && layout.size > MIN_FONT_SIZE && !this.fitsNode(layout)) {
      // Shrinks in fixed steps, so that texts can share cached glyphs.
      const step = layout.size > 20 ? 1 : 0.5;
      layout = this.computeLayout(runs, layout.size - step);
    }
    this._layout = layout;
    if (autoSize === 'both') this.width = layout.width;
    if (autoSize === 'both' || autoSize === 'height') this.height = layout.height;
    return layout;
  }

  private parseRuns(): TextRun[] {
    const runs = this._markup ? parseMarkup(this._text, this._markup) : [{ text: this._text, style: {} }];
    if (this._format.singleLine) for (const run of runs) run.text = run.text.replace(/\s*[\r\n]+\s*/g, ' ');
    return runs;
  }

  /** Lays out the text at a font size. Runs with their own size are scaled by the same factor. */
  private computeLayout(runs: TextRun[], size: number): TextLayout {
    const { font, fontSize, weight, leading, letterSpacing, paddingTop, singleLine, autoSize } = this._format;
    const neverWraps = singleLine || autoSize === 'both' || this.width <= 0;
    const textLayout = layoutText(size === fontSize ? runs : scaleRuns(runs, fontSize, size / fontSize), {
      size,
      leading,
      letterSpacing,
      maxWidth: neverWraps ? Number.POSITIVE_INFINITY : this.width + WIDTH_TOLERANCE_PX,
      measure: (text, style) =>
        this._bitmapFont
          ? measureBitmapText(text, this._bitmapFont, style.size ?? size)
          : measureText(text, font, style.size ?? size, style.weight ?? weight),
    });
    return { ...textLayout, height: textLayout.height + paddingTop, size, fontsVersion: fontsVersion() };
  }

  /** True if the layout fits into the node. A node without a width fits any text. */
  private fitsNode({ width, height, splitsNumber }: TextLayout): boolean {
    if (this.width <= 0) return true;
    const fitsWidth = width <= this.width + WIDTH_TOLERANCE_PX;
    const fitsHeight = this.height <= 0 || height <= this.height + HEIGHT_TOLERANCE_PX;
    return !splitsNumber && fitsWidth && fitsHeight;
  }

  /** Returns the lines with their positions in the node. */
  private positionLines(): PlacedLine[] {
    const layout = this.getLayout();
    const { align, valign, paddingTop } = this._format;
    const top = paddingTop + (this.height - layout.height) * EDGE_FRACTION[valign];
    return layout.lines.map((line) => ({
      line,
      x: (this.width - line.width) * EDGE_FRACTION[align],
      y: top + line.y,
    }));
  }

  private paint(): void {
    if (this.destroyed || !this.stage) return;
    // Schedules another call if the text has to be measured again.
    if (this.remeasureIfOutdated()) return;
    const format = this._format;
    if (isBitmapFont(format.font)) {
      const font = this._bitmapFont;
      this.view.setQuads(font ? typesetBitmapText(this.positionLines(), format, font) : []);
      return;
    }
    if (!this.requestFonts()) {
      this.view.setQuads([]);
      return;
    }
    const lines = this.positionLines();
    this.view.setQuads([
      ...typeset(lines, format, displaySettings.resolution),
      ...this.buildInlineImages(lines),
    ]);
  }

  /** Returns true if the text can be drawn. Requests its missing fonts. */
  private requestFonts(): boolean {
    let isComplete = true;
    for (const { spans } of this.getLayout().lines) {
      for (const { text, style } of spans)
        if (!ensureFonts(this._format.font, style.weight ?? this._format.weight, text)) isComplete = false;
    }
    return isComplete;
  }

  private applyFont(): void {
    const { font } = this._format;
    this._bitmapFont = null;
    if (!isBitmapFont(font)) return;
    loadBitmapFont(font, (bitmapFont) => {
      if (this.destroyed || this._format.font !== font) return;
      this._bitmapFont = bitmapFont;
      this.remeasure();
    });
  }

  /** Updates the size if fonts have loaded since the text was measured. Returns false if the size is still valid. */
  private remeasureIfOutdated(): boolean {
    if (!this._layout || this._layout.fontsVersion === fontsVersion()) return false;
    this.remeasure();
    return true;
  }

  private remeasure(): void {
    const { width, height } = this;
    // Computes the new size of auto-sized texts.
    this.invalidateLayout();
    if (width !== this.width || height !== this.height) this.onResized?.();
  }

  private buildInlineImages(lines: PlacedLine[]): Quads[] {
    const quads: Quads[] = [];
    for (const { line, x, y } of lines) {
      for (const span of line.spans) {
        if (!span.image) continue;
        const { url, width, height } = span.image;
        const texture = this.loadInlineImage(url);
        if (!texture) continue;
        const left = x + span.x;
        const top = y + (line.size - height) / 2;
        const { x0, y0, x1, y1, x2, y2, x3, y3 } = texture.uvs;
        quads.push({
          texture,
          tint: 0xffffff,
          alpha: 1,
          positions: [left, top, left + width, top, left + width, top + height, left, top + height],
          uvs: [x0, y0, x1, y1, x2, y2, x3, y3],
        });
      }
    }
    return quads;
  }

  /** Returns null while the image is loading, or if it doesn't exist. */
  private loadInlineImage(url: string): Texture | null {
    const cached = this._inlineImages.get(url);
    if (cached !== undefined) return cached;
    this._inlineImages.set(url, null);
    loadTexture(url, (texture) => {
      this._inlineImages.set(url, texture);
      if (texture) this.repaint();
    });
    return this._inlineImages.get(url) ?? null;
  }

  // All below is unused so far, meant for layouts that depend on the number of lines.
  get lineCount(): number {
    return this.getLayout().lines.length;
  }
}
