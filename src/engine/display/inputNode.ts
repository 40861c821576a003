// A text field that the player writes in. While it has the focus a real input element of the page lies over the
// canvas, so that phones open their keyboard and Chinese input methods work; else the text is drawn like any other.

import { cssFont } from '../text/fonts';
import { Node } from './node';
import { PointerType } from './pointer';
import type { TextFormat } from './textNode';
import { TextNode } from './textNode';

export const InputEvent = { CHANGE: 'change', FOCUS: 'focus', BLUR: 'blur', SUBMIT: 'submit' } as const;

/** The page sets letters this much lower than we do, as a share of their size. */
const BASELINE_OFFSET = 0.066;

interface InputOptions {
  prompt: string;
  promptColor: string;
  maxLength: number;
  password: boolean;
  kind: 'text' | 'number';
  multiline: boolean;
}

export class InputNode extends Node {
  readonly options: InputOptions = {
    prompt: '',
    promptColor: '#B08A66',
    maxLength: 0,
    password: false,
    kind: 'text',
    multiline: false,
  };
  editable = true;
  private _text = '';
  private _color = '';
  private _element: HTMLInputElement | HTMLTextAreaElement | null = null;
  private readonly _label: TextNode;
  private readonly _place = () => this.placeElement();

  constructor(format: Partial<TextFormat> = {}) {
    super();
    this.touchEnabled = true;
    this._label = this.addChild(new TextNode({ ...format, autoSize: 'none', singleLine: true }));
    this._color = this._label.format.color;
    this.on(PointerType.CLICK, () => this.focus());
  }

  get text(): string {
    return this._text;
  }
  set text(value: string) {
    const next = this.filterText(String(value ?? ''));
    if (next === this._text) return;
    this._text = next;
    if (this._element && this._element.value !== next) this._element.value = next;
    this.refresh();
  }

  get format(): Readonly<TextFormat> {
    return { ...this._label.format, color: this._color };
  }
  setFormat(format: Partial<TextFormat>): void {
    if (format.color) this._color = format.color;
    this._label.setFormat({ ...format, autoSize: 'none', singleLine: !this.options.multiline });
    this.refresh();
  }

  setSize(width: number, height: number): void {
    this.width = width;
    this.height = height;
    this._label.setSize(width, height);
    this.refresh();
    this.placeElement();
  }

  focus(): void {
    if (!this.editable || this._element || !this.stage) return;
    const element = document.createElement(this.options.multiline ? 'textarea' : 'input');
    if (element instanceof HTMLInputElement) {
      element.type = this.options.password ? 'password' : 'text';
      element.enterKeyHint = 'done';
    }
    element.inputMode = this.options.kind === 'number' ? 'numeric' : 'text';
    element.autocomplete = 'off';
    element.spellcheck = false;
    element.value = this._text;
    this._element = element;
    element.addEventListener('input', (event) => {
      // While an input method composes, its letters are not yet the player's text.
      if (!(event as globalThis.InputEvent).isComposing) this.applyValue(element.value);
    });
    element.addEventListener('compositionend', () => this.applyValue(element.value));
    element.addEventListener('keydown', (event) => {
      const key = event as KeyboardEvent;
      key.stopPropagation();
      // In Safari the key that ends a composition comes after its end, marked by this code.
      const composing = key.isComposing || key.keyCode === 229;
      if (key.key !== 'Enter' || composing || this.options.multiline) return;
      this.fire(InputEvent.SUBMIT, this._text);
      this.blur();
    });
    element.addEventListener('blur', () => this.blur());
    this.stage.overlay.appendChild(element);
    this.placeElement();
    this.stage.on('resize', this._place);
    this._label.visible = false;
    element.focus();
    this.fire(InputEvent.FOCUS);
  }

  blur(): void {
    const element = this._element;
    if (!element) return;
    this._element = null;
    this.stage?.off('resize', this._place);
    this.applyValue(element.value);
    element.remove();
    this._label.visible = true;
    this.refresh();
    this.fire(InputEvent.BLUR);
  }

  override onRemoveFromStage(): void {
    this.blur();
  }

  override destroy(): void {
    this.blur();
    super.destroy();
  }

  private filterText(text: string): string {
    const { kind, maxLength, multiline } = this.options;
    // Chinese input methods write wide digits too.
    let accepted = kind === 'number' ? text.normalize('NFKC').replace(/\D/g, '') : text;
    if (!multiline) accepted = accepted.replace(/[\r\n]+/g, ' ');
    return maxLength > 0 ? [...accepted].slice(0, maxLength).join('') : accepted;
  }

  private applyValue(value: string): void {
    const text = this.filterText(value);
    if (this._element && this._element.value !== text) this._element.value = text;
    if (text === this._text) return;
    this._text = text;
    this.refresh();
    this.fire(InputEvent.CHANGE, text);
  }

  private refresh(): void {
    const empty = this._text === '';
    const label = this._label;
    label.setFormat({ color: empty ? this.options.promptColor : this._color });
    label.text = empty
      ? this.options.prompt
      : this.options.password
        ? '●'.repeat(this._text.length)
        : this._text;
    // Only what is too long is cut off: most fields need no clipping.
    const { width, height } = this;
    const fits = label.textWidth <= width && label.textHeight <= height;
    this.scrollRect = fits || width <= 0 ? null : { x: 0, y: -4, width, height: height + 8 };
  }

  /** The element lies exactly where the text is drawn, in the same letters. */
  private placeElement(): void {
    const { _element: element, stage, format } = this;
    if (!element || !stage) return;
    const area = this.getStageRect();
    const scale = stage.cssScale;
    const share = (this.height > 0 ? area.height / this.height : 1) * scale;
    const size = format.fontSize * share;
    const { multiline } = this.options;
    const line = size + (multiline ? format.leading * share : size * 0.5);
    const height = area.height * scale;
    const room = height - line;
    // The field takes taps on its whole area; the letters keep their place in it.
    const top = { top: (size - line) / 2, middle: room / 2, bottom: room + (line - size) / 2 };
    const above = multiline ? top.top : top[format.valign];
    Object.assign(element.style, {
      position: 'absolute',
      left: `${area.x * scale}px`,
      top: `${area.y * scale + Math.min(0, above) - size * BASELINE_OFFSET}px`,
      width: `${area.width * scale}px`,
      height: `${height}px`,
      font: cssFont(format.font, size, format.weight),
      lineHeight: `${line}px`,
      color: format.color,
      textAlign: format.align,
      background: 'transparent',
      border: '0',
      outline: '0',
      margin: '0',
      boxSizing: 'border-box',
      padding: `${Math.max(0, above)}px 0 ${multiline ? 0 : Math.max(0, room - above)}px`,
      resize: 'none',
      caretColor: '#C2410C',
      pointerEvents: 'auto',
      userSelect: 'text',
    });
  }
}
