import { PointerType } from '../../engine/display/pointer';
import { PRESS_ENDED, type UIButton } from '../../engine/ui/uiButton';

/** Time from the press to the first action, and from each success to the next action. */
const REPEAT_MS = 200;

/** Button that repeats its action while it is held. A short tap runs it once. */
export class RepeatButton {
  /** Identifies the current press, so that timers of earlier ones are ignored. */
  private _currentPress: object | null = null;
  private _hasRepeated = false;

  /** `action` must call `onSuccess`. Otherwise it isn't repeated. */
  constructor(
    button: UIButton,
    private readonly _action: (onSuccess: () => void) => void,
  ) {
    button.on(PointerType.DOWN, this.onPress, this);
    button.on(PRESS_ENDED, this.stopRepeating, this);
    button.onClick(() => {
      if (!this._hasRepeated) this._action(() => {});
    });
  }
  private onPress(): void {
    this._hasRepeated = false;
    this._currentPress = {};
    this.scheduleNext(this._currentPress);
  }
  private scheduleNext(press: object): void {
    setTimeout(() => {
      if (press !== this._currentPress) return;
      this._hasRepeated = true;
      this._action(() => this.scheduleNext(press));
    }, REPEAT_MS);
  }
  stopRepeating(): void {
    this._currentPress = null;
  }
}
