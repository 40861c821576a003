import { UIComponent } from './uiComponent';

/** A component with a title, such as the frame of a dialog. */
export class UILabel extends UIComponent {
  get title(): string {
    return this.text ?? '';
  }
  set title(value: string) {
    this.text = value;
  }
}
