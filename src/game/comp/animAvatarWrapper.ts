import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import type { AnimatorBase } from '../../engine/anim/animator';
import { displaySettings } from '../../engine/display/displaySettings';
import { Node } from '../../engine/display/node';
import { type AnimAvatar, AssetFactory } from '../avatar/avatars';

/**
 * Returns the path of the file for cards and menus, which has a higher resolution than the one for battles:
 * "res/battle/role/lion/lion_l.json" for "res/battle/role/lion/lion.json". Effects only have one file.
 */
const highResPath = (path: string): string =>
  path.replace(/^(res\/battle\/role\/([^/]+)\/\2)\.json$/, '$1_l.json');

/** Above this number of device pixels per pixel of the character, the file for cards would look blurred. */
const MAX_HIGH_RES_SCALE = 3;

/** Plays a character or effect outside of the battlefield while it is on the stage. */
export class AnimAvatarWrapper extends Node implements IFrameListener {
  private _avatar: AnimAvatar | null = null;
  private _isTicking = false;
  private _isPlaying = false;

  constructor() {
    super();
    this.touchEnabled = this.touchChildren = false;
  }

  /** Loads an animation. `kind` is `spn` for a skeletal animation, or `mc` for a movie clip. */
  setAnimAvatar(kind: string, path: string, anim = 'idle'): this {
    this._avatar?.dispose(/* isDeferred */ false);
    this._avatar = null;
    if (kind === 'spn') this._avatar = AssetFactory.buildSpineBoneAvatarFromPath(highResPath(path));
    else if (kind === 'mc') this._avatar = AssetFactory.buildMovieClipAvatarFromPath(path);
    else throw new Error(`avatar type not support!${kind}`);
    this.addChildAt(this._avatar.getContainer(), 0);
    this.setAnim(anim);
    return this;
  }
  /**
   * Loads a character that the caller displays at `displayScale` times its size on cards, which decides the resolution
   * of the file.
   */
  setCharacter(path: string, displayScale: number): this {
    // By default, `setAnimAvatar` loads the file for cards. Larger characters need the "_xl" file.
    const needsHighestRes = displayScale * displaySettings.resolution > MAX_HIGH_RES_SCALE;
    return this.setAnimAvatar('spn', needsHighestRes ? path.replace('.json', '_xl.json') : path);
  }
  /** Plays a clip in a loop. Unlike `loopAnim`, keeps the speed and the callback of the previous clip. */
  setAnim(anim: string): this {
    this.animator?.resetAnim(anim).play(/* loop */ true);
    this.play();
    return this;
  }
  /** Plays the current clip from `startTime`, in ms. */
  playWithCallback(loop = false, startTime = 0, speed = 1, callback: (() => void) | null = null): this {
    this.animator?.setPlayCallback(callback).play(loop, startTime, speed);
    this.play();
    return this;
  }
  /** Plays one clip from its start. */
  playAnim(anim: string, loop: boolean, callback: (() => void) | null = null): this {
    this.animator?.resetAnim(anim);
    return this.playWithCallback(loop, /* startTime */ 0, /* speed */ 1, callback);
  }
  playOnce(anim: string, onEnd: (() => void) | null = null): this {
    return this.playAnim(anim, /* loop */ false, onEnd);
  }
  loopAnim(anim: string): this {
    return this.playAnim(anim, /* loop */ true);
  }
  get animator(): AnimatorBase | null {
    return this._avatar?.getAnimator() ?? null;
  }

  /** Resumes the clip after `stop`. */
  play(): void {
    this._isPlaying = true;
    this.updateTicking();
  }
  stop(): void {
    this._isPlaying = false;
    this.updateTicking();
  }
  override onAddToStage(): void {
    this.updateTicking();
  }
  override onRemoveFromStage(): void {
    this.updateTicking();
  }
  onEnterFrame(elapsed: number): void {
    this.animator?.tick(elapsed);
  }
  override destroy(): void {
    if (this.destroyed) return;
    this.stop();
    this._avatar?.dispose(/* isDeferred */ false);
    this._avatar = null;
    super.destroy();
  }

  /** Receives frames only while the animation plays on the stage. */
  private updateTicking(): void {
    const isOn = this._isPlaying && this.stage !== null;
    if (isOn === this._isTicking) return;
    this._isTicking = isOn;
    EnterFrameDispatcher.instance[isOn ? 'on' : 'off'](this);
  }

  // All below is unused so far, meant for characters that stop at the end of a clip, have their original size, or hide a
  // part.
  /** Shows the last frame, 10 ms before the end of the clip. */
  stopToEnd(): void {
    const animator = this.animator;
    animator?.setPlayCallback(null).gotoAndStop(Math.max(0, animator.totalTime - 10));
  }
  /** Shows the character at its original size. */
  setDefaultAvatarScale(): void {
    const character = this._avatar?.getContainer();
    if (character) character.scaleX = character.scaleY = 1;
  }
  setSlotVisible(slot: string, visible: boolean): void {
    this.animator?.setSlotVisible(slot, visible);
  }
}
