import type { UIObject } from '../../engine/ui/uiObject';
import { Ease, Tween } from '../../framework/utils/tween';

/** Maximum rotation, in degrees. */
const MAX_ANGLE = 9;
const STEP_MS = 70;
const PAUSE_MS = 900;

/** Shakes objects that the player should tap, such as a chest that can be opened. */
export class AnimationMgr {
  static readonly me = new AnimationMgr();
  /** The tween changes a separate angle, so that ending it doesn't end other tweens of the object. */
  private readonly _shakingObjects = new Map<UIObject, { angle: number }>();

  addShakeAni(object: UIObject): void {
    if (this._shakingObjects.has(object)) return;
    const state = { angle: 0 };
    this._shakingObjects.set(object, state);
    const applyRotation = (): void => {
      if (object.isDisposed) this.removeAni(object);
      else object.rotation = state.angle;
    };
    const tween = Tween.get(state, /* loop */ true).wait(PAUSE_MS);
    for (const angle of [MAX_ANGLE, -MAX_ANGLE, MAX_ANGLE / 2, -MAX_ANGLE / 2, 0])
      tween.to({ angle }, STEP_MS, Ease.sineInOut, applyRotation);
  }
  removeAni(object: UIObject): void {
    const state = this._shakingObjects.get(object);
    if (!state) return;
    this._shakingObjects.delete(object);
    Tween.removeTweens(state);
    if (!object.isDisposed) object.rotation = 0;
  }
}
