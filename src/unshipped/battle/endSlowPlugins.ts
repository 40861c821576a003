// For modes without `BattleEndAnimationPlugin`. They end with slow motion and an animation over the whole screen.

import type { AppEvent } from '../../base/events';
import { PLAYER_CAMP } from '../../battle/define/camps';
import { END_ANIMATION_MS } from '../../game/battle/mode/endAnimationPlugin';
import { BattleViewPlugin } from '../../game/battle/viewPlugin';
import { AnimAvatarWrapper } from '../../game/comp/animAvatarWrapper';
import { ImagePathUtils } from '../../game/utils/imagePathUtils';

const SLOW_SPEED = 0.1;
const SLOW_MS = 1400;
const END_DELAY_MS = 200;
/** See `ScreenAnchor`. */
const SCREEN_CENTER = 5;

/** Shows the end in slow motion. Then sets `battleEndEffectEnd` of the record, for code that waits for it. */
export class PveBattleEndSlowEffectPlugin extends BattleViewPlugin {
  private _timer: ReturnType<typeof setTimeout> | undefined;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BRE_battleEnd', this.onEnd, this);
  }
  private onEnd(): void {
    this._clockModel.setTimeScale(SLOW_SPEED);
    this._timer = setTimeout(() => {
      this._clockModel.setTimeScale(1);
      this._timer = setTimeout(() => this._recordModel.markEndEffectEnd(), END_DELAY_MS);
    }, SLOW_MS);
  }
  override dispose(): void {
    clearTimeout(this._timer);
    super.dispose();
  }
}

/** Shows the animation of victory or defeat, once per battle. */
export class BattleEndSlowGlobalEffectPlugin extends BattleViewPlugin {
  private _effect: AnimAvatarWrapper | null = null;
  private _timer: ReturnType<typeof setTimeout> | undefined;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BRE_battleEnd', this.onEnd, this);
  }
  private onEnd({ data }: AppEvent<{ winCampId: number }>): void {
    if (this.isInBackground || this._effect) return;
    const anim = data.winCampId === PLAYER_CAMP ? 'shengli_loop' : 'shibai_loop';
    this._effect = new AnimAvatarWrapper().setAnimAvatar(
      'spn',
      ImagePathUtils.getAniSpinePath('jiesuan'),
      anim,
    );
    this.ui.centerOnScreen(this._effect);
    this.ui.addUIView('sceneUI', this._effect);
    this.ui.addGridObject(this._effect, SCREEN_CENTER);
    this._timer = setTimeout(() => this._effect?.destroy(), END_ANIMATION_MS);
  }
  override dispose(): void {
    clearTimeout(this._timer);
    this._effect?.destroy();
    super.dispose();
  }
}
