import { AppEventDispatcher } from '../../base/events';
import { reportOnce } from '../../base/report';
import type { ControllerData } from './format';
import type { UIComponent } from './uiComponent';

export const STATE_CHANGED = 'stateChanged';

/** A named set of pages. The selected page determines how the component's children look. */
export class PageController extends AppEventDispatcher {
  readonly name: string;
  readonly pages: string[];
  previousIndex = -1;
  /** True while the children are being updated to a new page. */
  isChanging = false;
  private _selectedIndex: number;

  constructor(
    readonly parent: UIComponent,
    data: ControllerData,
  ) {
    super();
    this.name = data.name;
    this.pages = data.pages;
    this._selectedIndex = data.selected ?? 0;
  }

  /** Index of the selected page. Setting an invalid index reports an error and changes nothing. */
  get selectedIndex(): number {
    return this._selectedIndex;
  }
  set selectedIndex(value: number) {
    const index = Math.floor(Number(value));
    if (index === this._selectedIndex) return;
    // `!(…)` is also true for NaN.
    if (!(index >= 0 && index < this.pages.length)) {
      this.reportMissing(value);
      return;
    }
    this.isChanging = true;
    this.previousIndex = this._selectedIndex;
    this._selectedIndex = index;
    this.parent.applyController(this);
    this.isChanging = false;
    this.fire(STATE_CHANGED);
  }

  get selectedPage(): string {
    return this.pages[this._selectedIndex] ?? '';
  }
  set selectedPage(name: string) {
    const index = this.pages.indexOf(String(name));
    if (index >= 0) this.selectedIndex = index;
    else this.reportMissing(name);
  }

  private reportMissing(page: unknown): void {
    reportOnce(
      `controller "${this.name}" of ${this.parent.resourceURL} has no page ${page}, only ${this.pages.join(', ')}`,
    );
  }
}
