// A text on the stage: laid out at once when somebody asks for its size, painted once before the next picture.

import { CanvasSource, Sprite, Texture } from 'pixi.js';
import { fontsReady } from '../text/fonts';
import { type Line, layoutText } from '../text/layout';
import { parseMarkup, type TextRun } from '../text/markup';
import { measureText } from '../text/measure';
import { type PaintLine, paintText } from '../text/paint';
import { displaySettings } from './displaySettings';
import { Node } from './node';
import { PointerType } from './pointer';
import { redrawLater } from './redraw';
import { loadTexture } from './textures';

export type AutoSize = 'none' | 'both' | 'height' | 'shrink';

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

const DEFAULTS: TextFormat = {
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

export const TEXT_LINK = 'link';
const MIN_SHRUNK = 8;
/** Canvases grow in steps, so that a changing number keeps its texture. */
const STEP = 16;

interface Laid {
  lines: Line[];
  width: number;
  height: number;
  size: number;
}

export class TextNode extends Node {
  private readonly _format: TextFormat = { ...DEFAULTS };
  private _text = '';
  private _markup: { ubb?: boolean; html?: boolean } | null = null;
  private _laid: Laid | null = null;
  private _painted = false;
  private _sprite: Sprite | null = null;
  private _canvas: HTMLCanvasElement | null = null;
  private readonly _pictures: Sprite[] = [];
  private readonly _redraw = () => this.paint();

  constructor(format: Partial<TextFormat> = {}) {
    super();
    Object.assign(this._format, format);
  }

  get text(): string {
    return this._text;
  }
  set text(value: string) {
    this.setText(value, null);
  }

  /** Markup is read only when asked for: player names must show their brackets. */
  setText(text: string, markup: { ubb?: boolean; html?: boolean } | null): void {
    const next = text ?? '';
    if (next === this._text && (markup === null) === (this._markup === null)) return;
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
    Object.assign(this._format, format);
    this.changed();
  }

  setSize(width: number, height: number): void {
    if (width === this.width && height === this.height) return;
    this.width = width;
    this.height = height;
    this.changed();
  }

  get textWidth(): number {
    return this.laid().width;
  }
  get textHeight(): number {
    return this.laid().height;
  }
  get lineCount(): number {
    return this.laid().lines.length;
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
    if (!this._painted) redrawLater(this._redraw);
  }

  override onDensityChange(): void {
    this._painted = false;
    redrawLater(this._redraw);
  }

  override destroy(): void {
    this.dropTexture();
    super.destroy();
  }

  private changed(): void {
    this._laid = null;
    this._painted = false;
    if (this.stage) redrawLater(this._redraw);
    if (this._format.autoSize === 'both' || this._format.autoSize === 'height') this.laid();
  }

  private laid(): Laid {
    if (this._laid) return this._laid;
    const f = this._format;
    const runs: TextRun[] = this._markup
      ? parseMarkup(this._text, this._markup)
      : [{ text: this._text, style: {} }];
    if (f.singleLine) for (const run of runs) run.text = run.text.replace(/\s*[\r\n]+\s*/g, ' ');
    const wrap =
      f.singleLine || f.autoSize === 'both' || this.width <= 0 ? Number.POSITIVE_INFINITY : this.width + 0.5;
    const at = (size: number): Laid => {
      const share = size / f.fontSize;
      const measured = layoutText(
        share === 1
          ? runs
          : runs.map((run) => ({
              ...run,
              style: { ...run.style, size: (run.style.size ?? f.fontSize) * share },
            })),
        {
          size,
          leading: f.leading,
          letterSpacing: f.letterSpacing,
          wrap,
          measure: (text, style) => measureText(text, f.font, style.size ?? size, style.weight ?? f.weight),
        },
      );
      return { ...measured, height: measured.height + f.paddingTop, size };
    };
    let laid = at(f.fontSize);
    if (f.autoSize === 'shrink' && this.width > 0) {
      while (
        laid.size > MIN_SHRUNK &&
        (laid.width > this.width + 0.5 || (this.height > 0 && laid.height > this.height + 2))
      ) {
        laid = at(laid.size - Math.max(0.5, laid.size * 0.04));
      }
    }
    this._laid = laid;
    if (f.autoSize === 'both') this.width = laid.width;
    if (f.autoSize === 'both' || f.autoSize === 'height') this.height = laid.height;
    return laid;
  }

  /** Lines with their places in the node. */
  private place(): PaintLine[] {
    const laid = this.laid();
    const { align, valign, paddingTop } = this._format;
    const share = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 };
    const top = paddingTop + (this.height - laid.height) * share[valign];
    return laid.lines.map((line) => ({ line, x: (this.width - line.width) * share[align], y: top + line.y }));
  }

  private paint(): void {
    if (this.destroyed || this._painted) return;
    this._painted = true;
    const f = this._format;
    for (const picture of this._pictures.splice(0)) picture.destroy();
    const plain = this.laid().lines.flatMap((line) => line.pieces.map((piece) => piece.text));
    const letters = plain.join('');
    if (letters.trim() === '') {
      if (this._sprite) this._sprite.visible = false;
      this.placePictures(this.place());
      return;
    }
    fontsReady(f.font, f.weight, letters, () => {
      if (!this.destroyed) this.changed();
    });
    const lines = this.place();
    const density = displaySettings.density;
    const margin = Math.ceil((f.outline?.width ?? 0) / 2 + f.drop + 2);
    const left = Math.floor(Math.min(...lines.map((each) => each.x))) - margin;
    const top = Math.floor(lines[0].y) - margin - Math.ceil(f.fontSize * 0.1);
    const right = Math.max(...lines.map((each) => each.x + each.line.width)) + margin;
    const bottom = Math.max(...lines.map((each) => each.y + each.line.size * 1.15)) + margin;
    const up = (length: number) => Math.ceil((length * density) / STEP) * STEP;
    const canvas = this.canvasOf(up(right - left), up(bottom - top), density);
    const g = canvas.getContext('2d')!;
    g.setTransform(1, 0, 0, 1, 0, 0);
    g.clearRect(0, 0, canvas.width, canvas.height);
    g.setTransform(density, 0, 0, density, -left * density, -top * density);
    paintText(g, lines, f);
    const sprite = this._sprite!;
    sprite.texture.source.update();
    sprite.position.set(left, top);
    sprite.visible = true;
    this.placePictures(lines);
  }

  private canvasOf(width: number, height: number, density: number): HTMLCanvasElement {
    const old = this._canvas;
    if (
      old &&
      old.width === width &&
      old.height === height &&
      this._sprite?.texture.source.resolution === density
    )
      return old;
    this.dropTexture();
    const canvas = document.createElement('canvas');
    canvas.width = width;
    canvas.height = height;
    this._canvas = canvas;
    const source = new CanvasSource({ resource: canvas, resolution: density });
    this._sprite = new Sprite(new Texture({ source }));
    this.view.addChildAt(this._sprite, 0);
    return canvas;
  }

  private dropTexture(): void {
    const sprite = this._sprite;
    this._sprite = null;
    this._canvas = null;
    if (!sprite) return;
    const { texture } = sprite;
    sprite.destroy();
    texture.destroy(true);
  }

  private placePictures(lines: PaintLine[]): void {
    for (const { line, x, y } of lines) {
      for (const piece of line.pieces) {
        if (!piece.image) continue;
        const { url, width, height } = piece.image;
        const picture = new Sprite(Texture.EMPTY);
        picture.position.set(x + piece.x, y + (line.size - height) / 2);
        this._pictures.push(picture);
        this.view.addChild(picture);
        loadTexture(url, (texture) => {
          if (picture.destroyed || !texture) return;
          picture.texture = texture;
          picture.setSize(width, height);
        });
      }
    }
  }
}
