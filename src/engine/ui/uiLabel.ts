import { UIComponent } from './uiComponent';

/** A component with a title and an icon of its own. */
export class UILabel extends UIComponent {
  get title(): string {
    return this.getChild('title')?.text ?? '';
  }
  set title(value: string) {
    const child = this.getChild('title');
    if (child) child.text = value;
  }
  override get text(): string {
    return this.title;
  }
  override set text(value: string | null) {
    this.title = value ?? '';
  }
  override get icon(): string {
    return this.getChild('icon')?.icon ?? '';
  }
  override set icon(value: string | null) {
    const child = this.getChild('icon');
    if (child) child.icon = value;
  }
}
