import { cssFont } from '../text/fonts';
import { Node } from './node';
import { PointerType } from './pointer';
import type { Stage } from './stage';
import type { TextFormat } from './textNode';
import { TextNode } from './textNode';

export const InputNodeEvent = { CHANGE: 'change', FOCUS: 'focus', BLUR: 'blur', SUBMIT: 'submit' } as const;

/** Browsers draw text lower than `TextNode` by this fraction of the font size. */
const BASELINE_OFFSET = 0.066;

interface InputOptions {
  placeholder: string;
  placeholderColor: string;
  maxLength: number;
  password: boolean;
  kind: 'text' | 'number';
  multiline: boolean;
}

/**
 * Text field. While focused, an HTML input element covers the canvas, so that phones open their keyboard and Chinese
 * input methods work. Otherwise, the text is drawn like any other.
 */
export class InputNode extends Node {
  readonly options: InputOptions = {
    placeholder: '',
    placeholderColor: '#8F6446',
    maxLength: 0,
    password: false,
    kind: 'text',
    multiline: false,
  };
  editable = true;
  private _text = '';
  private _color = '';
  private _element: HTMLInputElement | HTMLTextAreaElement | null = null;
  /** The stage while focused. The node may already have left it when the focus ends. */
  private _focusedStage: Stage | null = null;
  private readonly _label: TextNode;
  private readonly _onStageResize = () => this.placeElement();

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
    const filtered = this.filterText(String(value ?? ''));
    if (filtered === this._text) return;
    this._text = filtered;
    if (this._element && this._element.value !== filtered) this._element.value = filtered;
    this.refresh();
  }

  /** Whether the player is typing with an input method, whose unfinished text isn't in `text` yet. */
  get isComposing(): boolean {
    return this._element !== null && this._element.value !== this._text;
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
    const { stage } = this;
    if (!this.editable || this._element || !stage) return;
    const element = this.createElement();
    this._element = element;
    stage.overlay.appendChild(element);
    this.placeElement();
    this._focusedStage = stage;
    stage.on('resize', this._onStageResize);
    this._label.visible = false;
    element.focus();
    this.fire(InputNodeEvent.FOCUS);
  }

  private createElement(): HTMLInputElement | HTMLTextAreaElement {
    const { password, kind, multiline } = this.options;
    const element = document.createElement(multiline ? 'textarea' : 'input');
    if (element instanceof HTMLInputElement) {
      element.type = password ? 'password' : 'text';
      element.enterKeyHint = 'done';
    }
    element.inputMode = kind === 'number' ? 'numeric' : 'text';
    element.autocomplete = 'off';
    element.spellcheck = false;
    element.value = this._text;
    element.addEventListener('input', (event) => {
      // Ignores the unfinished text of input methods.
      if (!(event as globalThis.InputEvent).isComposing) this.applyValue(element.value);
    });
    element.addEventListener('compositionend', () => this.applyValue(element.value));
    element.addEventListener('keydown', (event) => {
      const key = event as KeyboardEvent;
      key.stopPropagation();
      // In Safari, the key that ends a composition arrives after `compositionend`, with key code 229.
      const isComposing = key.isComposing || key.keyCode === 229;
      if (key.key !== 'Enter' || isComposing || this.options.multiline) return;
      this.fire(InputNodeEvent.SUBMIT, this._text);
      this.blur();
    });
    element.addEventListener('blur', () => this.blur());
    return element;
  }

  blur(): void {
    const element = this._element;
    if (!element) return;
    this._element = null;
    this._focusedStage?.off('resize', this._onStageResize);
    this._focusedStage = null;
    this.applyValue(element.value);
    element.remove();
    this._label.visible = true;
    this.refresh();
    this.fire(InputNodeEvent.BLUR);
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
    // Converts full-width digits, which Chinese input methods produce.
    let filteredText = kind === 'number' ? text.normalize('NFKC').replace(/\D/g, '') : text;
    if (!multiline) filteredText = filteredText.replace(/[\r\n]+/g, ' ');
    return maxLength > 0 ? [...filteredText].slice(0, maxLength).join('') : filteredText;
  }

  private applyValue(value: string): void {
    const text = this.filterText(value);
    if (this._element && this._element.value !== text) this._element.value = text;
    if (text === this._text) return;
    this._text = text;
    this.refresh();
    this.fire(InputNodeEvent.CHANGE, text);
  }

  private refresh(): void {
    const isEmpty = this._text === '';
    const label = this._label;
    label.setFormat({ color: isEmpty ? this.options.placeholderColor : this._color });
    if (isEmpty) label.text = this.options.placeholder;
    else label.text = this.options.password ? '●'.repeat(this._text.length) : this._text;
    // Clips only text that overflows, with 4 px of space for accents and descenders.
    const { width, height } = this;
    const fits = label.textWidth <= width && label.textHeight <= height;
    this.scrollRect = fits || width <= 0 ? null : { x: 0, y: -4, width, height: height + 8 };
  }

  /** Moves the HTML element exactly above the drawn text, with the same font. */
  private placeElement(): void {
    const { _element: element, stage, format } = this;
    if (!element || !stage) return;
    const area = this.getStageRect();
    const scale = stage.cssScale;
    /** CSS pixels per pixel of the node, which may be scaled itself. */
    const nodeScale = (this.height > 0 ? area.height / this.height : 1) * scale;
    const fontSize = format.fontSize * nodeScale;
    const { multiline } = this.options;
    const lineHeight = fontSize + (multiline ? format.leading * nodeScale : fontSize * 0.5);
    const height = area.height * scale;
    const freeHeight = height - lineHeight;
    // Distance of the text from the top of the field. The element covers the whole field, so that it receives all taps,
    // and its padding aligns the text.
    const textTops = {
      top: (fontSize - lineHeight) / 2,
      middle: freeHeight / 2,
      bottom: freeHeight + (lineHeight - fontSize) / 2,
    };
    const textTop = multiline ? textTops.top : textTops[format.valign];
    Object.assign(element.style, {
      position: 'absolute',
      left: `${area.x * scale}px`,
      top: `${area.y * scale + Math.min(0, textTop) - fontSize * BASELINE_OFFSET}px`,
      width: `${area.width * scale}px`,
      height: `${height}px`,
      font: cssFont(format.font, fontSize, format.weight),
      lineHeight: `${lineHeight}px`,
      color: format.color,
      textAlign: format.align,
      background: 'transparent',
      border: '0',
      outline: '0',
      margin: '0',
      boxSizing: 'border-box',
      padding: `${Math.max(0, textTop)}px 0 ${multiline ? 0 : Math.max(0, freeHeight - textTop)}px`,
      resize: 'none',
      caretColor: '#C2410C',
      pointerEvents: 'auto',
      userSelect: 'text',
    });
  }
}
