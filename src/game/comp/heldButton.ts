import { PointerType } from '../../engine/display/pointer';
import { LET_GO, type UIButton } from '../../engine/ui/uiButton';

/** Held so long, the button begins to repeat; so long it rests after each success. */
const REPEAT_MS = 200;

/** A button whose work goes on as long as it is held; a quick tap counts once. */
export class HeldButton {
  /** Differs for each time that it is held. */
  private _hold: object | null = null;
  private _repeated = false;

  /** `work` calls back when it has succeeded: without that it isn't repeated. */
  constructor(
    button: UIButton,
    private readonly _work: (succeeded: () => void) => void,
  ) {
    button.on(PointerType.DOWN, this.begin, this);
    button.on(LET_GO, this.end, this);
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
