import { AppEventDispatcher } from '../../base/events';
import { reportOnce } from '../../base/report';
import type { ControllerData } from './format';
import type { UIComponent } from './uiComponent';

export const STATE_CHANGED = 'stateChanged';

/**
 * A named set of states. The selected state determines how the component's children look. `State` is the union of the
 * state names.
 */
export class StateController<State extends string = string> extends AppEventDispatcher {
  declare readonly eventTypes: { stateChanged: null };
  readonly name: string;
  readonly states: State[];
  previousIndex = -1;
  /** True while the children are being updated to a new state. */
  isChanging = false;
  private _selectedIndex: number;

  constructor(
    readonly parent: UIComponent,
    data: ControllerData,
  ) {
    super();
    this.name = data.name;
    this.states = data.states as State[];
    this._selectedIndex = data.selected ?? 0;
  }

  /** Index of the selected state. Setting an invalid index reports an error and changes nothing. */
  get selectedIndex(): number {
    return this._selectedIndex;
  }
  set selectedIndex(value: number) {
    // Callers pass values of tables and servers, whose types aren't checked at runtime.
    const index = Math.floor(Number(value));
    if (index === this._selectedIndex) return;
    if (this.states[index] === undefined) {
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

  get selectedState(): State {
    return this.states[this._selectedIndex];
  }
  set selectedState(name: State) {
    const index = this.states.indexOf(name);
    if (index >= 0) this.selectedIndex = index;
    else this.reportMissing(name);
  }

  private reportMissing(state: unknown): void {
    reportOnce(
      `controller "${this.name}" of ${this.parent.resourceURL} has no state ${state}, only ${this.states.join(', ')}`,
    );
  }
}
