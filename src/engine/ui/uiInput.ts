import { InputNode, InputNodeEvent } from '../display/inputNode';
import type { TextFormat } from '../display/textNode';
import type { UITextData } from './format';
import { UIObject } from './uiObject';
import { toTextFormat } from './uiText';

/** Text field. Its node fires "change", "focus", "blur" and, on the enter key, "submit". */
export class UIInput extends UIObject {
  declare readonly node: InputNode;

  protected override createNode(): InputNode {
    return new InputNode();
  }

  override setup(data: UITextData): void {
    // Unlike other texts, inputs have a single line by default.
    Object.assign(this.node.options, data.input, { multiline: data.singleLine === false });
    this.node.setFormat({ valign: 'middle', ...toTextFormat(data) });
    super.setup(data);
    this.text = data.text ?? '';
  }

  override get text(): string {
    return this.node.text;
  }
  override set text(value: string | null) {
    this.node.text = value ?? '';
  }
  override get color(): string {
    return this.node.format.color;
  }
  override set color(value: string) {
    this.node.setFormat({ color: value });
  }
  get maxLength(): number {
    return this.node.options.maxLength;
  }
  set maxLength(value: number) {
    this.node.options.maxLength = value;
  }
  setFormat(format: Partial<TextFormat>): void {
    this.node.setFormat(format);
  }

  onChange(handler: () => void, thisArg: unknown = null): void {
    this.node.on(InputNodeEvent.CHANGE, handler, thisArg);
  }

  protected override handleSizeChanged(): void {
    this.node.setSize(this.width, this.height);
  }

  // All below is unused so far, meant for fields with a variable placeholder, or that can be disabled.
  get promptText(): string {
    return this.node.options.placeholder;
  }
  set promptText(value: string) {
    this.node.options.placeholder = value;
    // Draws the new placeholder.
    this.node.setFormat({});
  }
  get editable(): boolean {
    return this.node.editable;
  }
  set editable(value: boolean) {
    this.node.editable = value;
  }
}
