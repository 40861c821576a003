import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import type { AnimatorBase } from '../../engine/anim/animator';
import { displaySettings } from '../../engine/display/displaySettings';
import { Node } from '../../engine/display/node';
import { type AnimAvatar, AssetFactory } from '../battle/avatar/avatars';

/** Figures have a second, finer file beside that for the battlefield: the one for cards and menus. */
const highResPath = (path: string): string =>
  path.replace(/^(res\/battle\/role\/([^/]+)\/\2)\.json$/, '$1_l.json');

/** From so many device pixels for one pixel of the figure on, the file for cards would be blurred. */
const HIGH_RES_SCALE = 3;

/** Plays one figure or effect outside of the battlefield, as long as it is on the stage. */
export class AnimAvatarWrapper extends Node implements IFrameListener {
  private _avatar: AnimAvatar | null = null;
  private _ticking = false;
  private _wanted = false;

  constructor() {
    super();
    this.touchEnabled = this.touchChildren = false;
  }

  setAnimAvatar(kind: string, path: string, anim = 'idle'): this {
    this._avatar?.dispose(false);
    this._avatar = null;
    if (kind === 'spn') this._avatar = AssetFactory.buildSpineBoneAvatarFromPath(highResPath(path));
    else if (kind === 'mc') this._avatar = AssetFactory.buildMovieClipAvatarFromPath(path);
    else throw new Error(`avatar type not support!${kind}`);
    this.addChildAt(this._avatar.getContainer(), 0);
    this.setAnim(anim);
    return this;
  }
  /** Shows a figure `size` times as large as on cards, from a still finer file when it needs one. */
  setFigure(path: string, size: number): this {
    const isLarge = size * displaySettings.density > HIGH_RES_SCALE;
    return this.setAnimAvatar('spn', isLarge ? path.replace('.json', '_xl.json') : path);
  }
  setAnim(anim: string): this {
    this.animator?.resetAnim(anim).play(true);
    this.play();
    return this;
  }
  playWithCallback(loop = false, startTime = 0, speed = 1, callback: (() => void) | null = null): this {
    this.animator?.setPlayCallback(callback).play(loop, startTime, speed);
    this.play();
    return this;
  }
  /** Plays one clip from its start. */
  playAnim(anim: string, loop: boolean, callback: (() => void) | null = null): this {
    this.animator?.resetAnim(anim);
    return this.playWithCallback(loop, 0, 1, callback);
  }
  get animator(): AnimatorBase | null {
    return this._avatar?.getAnimator() ?? null;
  }

  play(): void {
    this._wanted = true;
    this.updateTicking();
  }
  stop(): void {
    this._wanted = false;
    this.updateTicking();
  }
  override onAddToStage(): void {
    this.updateTicking();
  }
  override onRemoveFromStage(): void {
    this.updateTicking(false);
  }
  onEnterFrame(elapsed: number): void {
    this.animator?.tick(elapsed);
  }
  override destroy(): void {
    if (this.destroyed) return;
    this.updateTicking(false);
    this._avatar?.dispose(false);
    this._avatar = null;
    super.destroy();
  }

  private updateTicking(on = this._wanted && this.stage !== null): void {
    if (on === this._ticking) return;
    this._ticking = on;
    EnterFrameDispatcher.instance[on ? 'on' : 'off'](this);
  }

  // Unused so far: for figures that rest at their end, in their own size or without a part.
  stopToEnd(): void {
    const animator = this.animator;
    animator?.setPlayCallback(null).gotoAndStop(Math.max(0, animator.totalTime - 10));
  }
  /** Shows the figure as large as it was drawn. */
  setDefaultAvatarScale(): void {
    const figure = this._avatar?.getContainer();
    if (figure) figure.scaleX = figure.scaleY = 1;
  }
  setSlotVisible(slot: string, visible: boolean): void {
    this.animator?.setSlotVisible(slot, visible);
  }
}
