// A text field that the player writes in. While it has the focus a real input element of the page lies over the
// canvas, so that phones open their keyboard and Chinese input methods work; else the text is drawn like any other.

import { cssFont } from '../text/fonts';
import { Node } from './node';
import { PointerType } from './pointer';
import type { TextFormat } from './textNode';
import { TextNode } from './textNode';

export const InputEvent = { CHANGE: 'change', FOCUS: 'focus', BLUR: 'blur', SUBMIT: 'submit' } as const;

export interface InputOptions {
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
  private _element: HTMLInputElement | HTMLTextAreaElement | null = null;
  private readonly _label: TextNode;
  private readonly _place = () => this.placeElement();

  constructor(format: Partial<TextFormat> = {}) {
    super();
    this.touchEnabled = true;
    this._label = this.addChild(new TextNode({ ...format, autoSize: 'none', singleLine: true }));
    this.on(PointerType.CLICK, () => this.focus());
  }

  get text(): string {
    return this._text;
  }
  set text(value: string) {
    const next = this.accept(String(value ?? ''));
    if (next === this._text) return;
    this._text = next;
    if (this._element && this._element.value !== next) this._element.value = next;
    this.refresh();
  }

  get format(): Readonly<TextFormat> {
    return this._label.format;
  }
  setFormat(format: Partial<TextFormat>): void {
    this._label.setFormat({ ...format, autoSize: 'none', singleLine: !this.options.multiline });
    this.refresh();
  }

  setSize(width: number, height: number): void {
    this.width = width;
    this.height = height;
    this._label.setSize(width, height);
    this.placeElement();
  }

  get focused(): boolean {
    return this._element !== null;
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
      if (!(event as globalThis.InputEvent).isComposing) this.take(element.value);
    });
    element.addEventListener('compositionend', () => this.take(element.value));
    element.addEventListener('keydown', (event) => {
      const key = event as KeyboardEvent;
      key.stopPropagation();
      if (key.key !== 'Enter' || key.isComposing || this.options.multiline) return;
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
    this.take(element.value);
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

  private accept(text: string): string {
    const { kind, maxLength, multiline } = this.options;
    let accepted = kind === 'number' ? text.replace(/\D/g, '') : text;
    if (!multiline) accepted = accepted.replace(/[\r\n]+/g, ' ');
    return maxLength > 0 ? [...accepted].slice(0, maxLength).join('') : accepted;
  }

  private take(value: string): void {
    const text = this.accept(value);
    if (this._element && this._element.value !== text) this._element.value = text;
    if (text === this._text) return;
    this._text = text;
    this.refresh();
    this.fire(InputEvent.CHANGE, text);
  }

  private refresh(): void {
    const empty = this._text === '';
    this._label.alpha = empty ? 0.75 : 1;
    this._label.text = empty
      ? this.options.prompt
      : this.options.password
        ? '●'.repeat(this._text.length)
        : this._text;
  }

  /** The element lies exactly where the text is drawn, in the same letters. */
  private placeElement(): void {
    const { _element: element, stage } = this;
    if (!element || !stage) return;
    const area = this.getStageRect();
    const scale = stage.cssScale;
    const format = this.format;
    const share = this.width > 0 ? area.width / this.width : 1;
    Object.assign(element.style, {
      position: 'absolute',
      left: `${area.x * scale}px`,
      top: `${area.y * scale}px`,
      width: `${area.width * scale}px`,
      height: `${area.height * scale}px`,
      font: cssFont(format.font, format.fontSize * share * scale, format.weight),
      color: format.color,
      textAlign: format.align,
      background: 'transparent',
      border: '0',
      outline: '0',
      margin: '0',
      padding: '0',
      resize: 'none',
      caretColor: '#C2410C',
      pointerEvents: 'auto',
      userSelect: 'text',
    });
  }
}
