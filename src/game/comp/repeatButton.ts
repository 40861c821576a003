import { PointerType } from '../../engine/display/pointer';
import { PRESS_ENDED, type UIButton } from '../../engine/ui/uiButton';

/** A held button begins its work after this time, and rests as long after each success. */
const REPEAT_MS = 200;

/** A button whose work goes on as long as it is held; a quick tap counts once. */
export class RepeatButton {
  /** A new object for each time that the button is held, by which an old timer knows that its time is over. */
  private _hold: object | null = null;
  private _repeated = false;

  /** `work` must call back when it has succeeded: only then it is repeated. */
  constructor(
    button: UIButton,
    private readonly _work: (succeeded: () => void) => void,
  ) {
    button.on(PointerType.DOWN, this.begin, this);
    button.on(PRESS_ENDED, this.end, this);
    button.onClick(() => {
      if (!this._repeated) this._work(() => {});
    });
  }
  private begin(): void {
    this._repeated = false;
    this._hold = {};
    this.wait(this._hold);
  }
  private wait(hold: object): void {
    setTimeout(() => {
      if (hold !== this._hold) return;
      this._repeated = true;
      this._work(() => this.wait(hold));
    }, REPEAT_MS);
  }
  end(): void {
    this._hold = null;
  }
}
