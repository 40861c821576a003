import { reportOnce } from '../../base/report';
import { type TextFormat, TextNode } from '../display/textNode';
import type { UITextData } from './format';
import { UIObject } from './uiObject';

/** Font whose glyphs are higher than their line, so that texts need padding above. */
const RAISED_FONT = 'fzht';
/** Width of an outline of which only the colour is set. */
const DEFAULT_STROKE_WIDTH = 2;
const ALL_MARKUP = { bbCode: true, html: true };

export function toTextFormat(data: UITextData): Partial<TextFormat> {
  const format: Partial<TextFormat> = {};
  const keys = [
    'font',
    'fontSize',
    'weight',
    'color',
    'gradient',
    'align',
    'valign',
    'leading',
    'letterSpacing',
    'outline',
    'shadowOffset',
    'underline',
    'singleLine',
  ] as const;
  for (const key of keys) if (data[key] !== undefined) Object.assign(format, { [key]: data[key] });
  format.autoSize = data.autoSize ?? (data.size ? 'none' : 'both');
  if (format.font === RAISED_FONT) format.paddingTop = 3;
  return format;
}

/** Replaces placeholders by their values: "{count=0} coins" with `{ count: '5' }` becomes "5 coins". */
function fillPlaceholders(text: string, values: Record<string, string>): string {
  return text.replace(
    /\{([^{}=]+)(?:=([^{}]*))?\}/g,
    (_match, name, defaultValue) => values[name] ?? defaultValue ?? '',
  );
}

/** Plain text. Markup isn't parsed, unless the package enables it. */
export class UIText extends UIObject {
  declare readonly node: TextNode;
  /** Markup languages to parse in `text`. Null: none. */
  protected _markup: { bbCode: boolean; html: boolean } | null = null;
  private _text = '';
  /** True if the text was set by `htmlText`. */
  private _hasMarkup = false;
  /** Values of the placeholders. Null if the text isn't a template. */
  private _placeholders: Record<string, string> | null = null;

  protected override createNode(): TextNode {
    return new TextNode();
  }

  override setup(data: UITextData): void {
    // Rich texts already parse all markup.
    if (data.bbCode) this._markup ??= { bbCode: true, html: false };
    if (data.template) this._placeholders = {};
    this.node.setFormat(toTextFormat(data));
    this.node.onResized = () => this.syncSize();
    super.setup(data);
    this.text = data.text ?? '';
  }

  override get text(): string {
    return this._text;
  }
  override set text(value: string | null) {
    this.applyText(value, /* hasMarkup */ false);
  }
  /** Text with markup, in BBCode or HTML. */
  get htmlText(): string {
    return this._text;
  }
  set htmlText(value: string | null) {
    this.applyText(value, /* hasMarkup */ true);
  }
  private applyText(value: string | null, hasMarkup: boolean): void {
    this._text = String(value ?? '');
    this._hasMarkup = hasMarkup;
    this.updateNode();
    this.storeInState('text');
  }
  /** Sets the value of a placeholder, {name=default}. `flushVars` shows it. */
  setVar(name: string, value: unknown): this {
    this._placeholders = { ...this._placeholders, [name]: String(value) };
    return this;
  }
  /** Shows the values of the placeholders, and reports those that the text lacks. */
  flushVars(): void {
    for (const name of Object.keys(this._placeholders ?? {})) {
      if (!this._text.includes(`{${name}`))
        reportOnce(`${this.name} has no placeholder "${name}": ${this._text}`);
    }
    this.updateNode();
  }

  /** A colour, or "#rrggbb,#rrggbb" for a vertical gradient. */
  override get color(): string {
    const { color, gradient } = this.node.format;
    return gradient?.join() ?? color;
  }
  override set color(value: string) {
    const [top, bottom] = value.split(',');
    // Unlike `setFormat` of this class, doesn't update the size, which is independent of colours.
    this.node.setFormat(bottom ? { gradient: [top, bottom] } : { color: value, gradient: undefined });
    this.storeInState('color');
  }
  get fontSize(): number {
    return this.node.format.fontSize;
  }
  set fontSize(value: number) {
    this.setFormat({ fontSize: value });
    this.storeInState('fontSize');
  }
  get font(): string {
    return this.node.format.font;
  }
  set font(value: string) {
    this.setFormat({ font: value });
  }
  /** Width of the outline, 0 for none. */
  get stroke(): number {
    return this.node.format.outline?.width ?? 0;
  }
  set stroke(width: number) {
    this.setFormat({ outline: width > 0 ? { width, color: this.strokeColor } : undefined });
  }
  get strokeColor(): string {
    return this.node.format.outline?.color ?? '#000000';
  }
  set strokeColor(color: string) {
    this.setFormat({ outline: { width: this.stroke || DEFAULT_STROKE_WIDTH, color } });
  }
  get leading(): number {
    return this.node.format.leading;
  }
  set leading(value: number) {
    this.setFormat({ leading: value });
  }
  get align(): TextFormat['align'] {
    return this.node.format.align;
  }
  set align(value: TextFormat['align']) {
    this.setFormat({ align: value });
  }
  get singleLine(): boolean {
    return this.node.format.singleLine;
  }
  set singleLine(value: boolean) {
    this.setFormat({ singleLine: value });
  }
  get autoSize(): TextFormat['autoSize'] {
    return this.node.format.autoSize;
  }
  set autoSize(value: TextFormat['autoSize']) {
    this.setFormat({ autoSize: value });
  }

  /** Changes the format, and the size of an auto-sized text with it. */
  setFormat(format: Partial<TextFormat>): void {
    this.node.setFormat(format);
    this.syncSize();
  }

  get textWidth(): number {
    return this.node.textWidth;
  }
  get textHeight(): number {
    return this.node.textHeight;
  }

  /** Does nothing, because only texts with links receive touches. */
  protected override applyTouchable(_value: boolean): void {}

  protected override handleSizeChanged(): void {
    this.node.setSize(this.width, this.height);
  }

  private updateNode(): void {
    const text = this._placeholders ? fillPlaceholders(this._text, this._placeholders) : this._text;
    this.node.setText(text, this._hasMarkup ? ALL_MARKUP : this._markup);
    this.syncSize();
  }

  /** Applies the size of an auto-sized text, so that constraints and layouts are updated. */
  private syncSize(): void {
    const { autoSize } = this.node.format;
    if (autoSize !== 'both' && autoSize !== 'height') return;
    const { textWidth, textHeight } = this.node;
    this.setSize(autoSize === 'both' ? textWidth : this.width, textHeight);
  }

  // All below is unused so far, meant for texts that set all placeholders together, and layouts that depend on the
  // number of lines.
  get templateVars(): Record<string, string> | null {
    return this._placeholders;
  }
  set templateVars(vars: Record<string, string> | null) {
    this._placeholders = vars;
    this.updateNode();
  }
  get verticalAlign(): TextFormat['valign'] {
    return this.node.format.valign;
  }
  set verticalAlign(value: TextFormat['valign']) {
    this.setFormat({ valign: value });
  }
  get lineCount(): number {
    return this.node.lineCount;
  }
}

/** Text with markup and clickable links. */
export class UIRichText extends UIText {
  protected override _markup = ALL_MARKUP;

  override setup(data: UITextData): void {
    super.setup(data);
    this.node.enableLinks();
  }

  protected override applyTouchable(value: boolean): void {
    this.node.touchEnabled = value;
  }
}
