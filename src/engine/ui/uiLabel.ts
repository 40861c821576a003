import { UIComponent } from './uiComponent';

/** A component that is there for its words. */
export class UILabel extends UIComponent {
  get title(): string {
    return this.text ?? '';
  }
  set title(value: string) {
    this.text = value;
  }
}
