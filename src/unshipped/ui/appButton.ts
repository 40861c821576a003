// For the buttons of panels that are built in code instead of `content/screens`.

import { reportError } from '../../base/report';
import { PointerType } from '../../engine/display/pointer';
import { AppMovieClip } from './appMovieClip';

const UP_FRAME = 1;
const DOWN_FRAME = 2;
const FRAME_COUNT = 2;

/** Button with two images: one for the normal state, one for pressed or selected. */
export class AppButton extends AppMovieClip {
  private _selected = false;
  private _enabled = true;
  private _onChange: ((button: AppButton) => void) | null = null;

  constructor(...clip: ConstructorParameters<typeof AppMovieClip>) {
    super(...clip);
    if (clip[0].length !== FRAME_COUNT) {
      reportError('button need 2 frames!');
      return;
    }
    this.touchEnabled = true;
    this.on(PointerType.DOWN, () => this.changeFrame(DOWN_FRAME));
    for (const type of [PointerType.UP, PointerType.OUT]) this.on(type, () => this.changeFrame(UP_FRAME));
  }

  get selected(): boolean {
    return this._selected;
  }
  set selected(isSelected: boolean) {
    this._selected = isSelected;
    this.gotoAndStop(isSelected ? DOWN_FRAME : UP_FRAME);
  }
  get enabled(): boolean {
    return this._enabled;
  }
  set enabled(isEnabled: boolean) {
    if (isEnabled === this._enabled) return;
    this._enabled = isEnabled;
    this.gotoAndStop(UP_FRAME);
    this.grayed = !isEnabled;
  }
  /** Sets the callback for every press and release. */
  setStateChangeCallback(callback: ((button: AppButton) => void) | null): void {
    this._onChange = callback;
  }

  private changeFrame(frame: number): void {
    if (!this._enabled || this._selected) return;
    this.gotoAndStop(frame);
    this._onChange?.(this);
  }
}
