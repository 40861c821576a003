import { AppEventDispatcher } from '../../base/events';
import { reportOnce } from '../../base/report';
import type { ControllerData } from './format';
import type { UIComponent } from './uiComponent';

export const STATE_CHANGED = 'stateChanged';

/** A named set of pages; the chosen one decides how the children of its component look. */
export class UIController extends AppEventDispatcher {
  readonly name: string;
  readonly pages: string[];
  previousIndex = -1;
  /** True while the change is being carried out. */
  changing = false;
  private _index: number;

  constructor(
    readonly parent: UIComponent,
    data: ControllerData,
  ) {
    super();
    this.name = data.name;
    this.pages = data.pages;
    this._index = data.selected ?? 0;
  }

  /** Counted from 0; an index beyond the pages leaves the page as it is. */
  get selectedIndex(): number {
    return this._index;
  }
  set selectedIndex(value: number) {
    const index = Math.floor(Number(value));
    if (index === this._index) return;
    if (!(index >= 0 && index < this.pages.length)) {
      this.reportMissing(value);
      return;
    }
    this.changing = true;
    this.previousIndex = this._index;
    this._index = index;
    this.parent.applyController(this);
    this.changing = false;
    this.fire(STATE_CHANGED);
  }

  get selectedPage(): string {
    return this.pages[this._index] ?? '';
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
