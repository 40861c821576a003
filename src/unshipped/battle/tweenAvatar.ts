// For objects drawn as a single image, with tweens instead of clips.

import type { Avatar } from '../../battle/define/avatar/avatarProxy';
import { AnimatorBase } from '../../engine/anim/animator';
import { ImageNode } from '../../engine/display/imageNode';
import { Node } from '../../engine/display/node';
import { UIPackage } from '../../engine/ui/uiPackage';
import { AnimAvatar } from '../../game/avatar/avatars';

/** Loads and shows an image, unless another one was requested in the meantime. */
function loadImage(
  image: ImageNode,
  source: string,
  onLoaded?: (width: number, height: number) => void,
): void {
  image.name = source;
  UIPackage.loadImage(source, (texture) => {
    if (image.destroyed || image.name !== source) return;
    image.image = texture;
    if (!texture) return;
    image.setSize(texture.width, texture.height);
    onLoaded?.(texture.width, texture.height);
  });
}

export class ImageAvatar implements Avatar {
  private readonly _container = new Node();
  private readonly _image = this._container.addChild(new ImageNode());

  resetImage(source: string): void {
    loadImage(this._image, source);
  }
  getContainer(): Node {
    return this._container;
  }
  getAnimator(): null {
    return null;
  }
  hasDisposed(): boolean {
    return this._container.destroyed;
  }
  dispose(): void {
    this._container.destroy();
  }
}

/** Tween that only advances in `tick`. */
export interface ManualTween {
  tick(ms: number): void;
  dispose(): void;
}
/** Restores the target to its state before the tweens. */
type ResetCallback = (target: Node, avatar: unknown) => void;
export interface TweenBuilder {
  build(target: Node, avatar: unknown): { tween: ManualTween; totalTime: number };
  /** Reverts the changes of the tween. */
  reset?: ResetCallback;
}

export class TweenAnimator extends AnimatorBase {
  readonly node = new Node();
  private readonly _builders = new Map<string, TweenBuilder>();
  private _target: Node | null = null;
  private _tween: ManualTween | null = null;
  private _builder: TweenBuilder | undefined;
  private _defaultReset: ResetCallback | null = null;

  bindTarget(target: Node | null): void {
    this._target = target;
  }
  bindAnimator(name: string, builder: TweenBuilder): void {
    this._builders.set(name, builder);
  }
  bindResetFunc(reset: ResetCallback): void {
    this._defaultReset = reset;
  }

  override resetAnim(name: string): this {
    super.resetAnim(name);
    this._tween?.dispose();
    this._tween = null;
    this._totalTime = 0;
    if (!this._target) return this;
    const avatar = this.getAvatar();
    (this._builder?.reset ?? this._defaultReset)?.(this._target, avatar);
    this._builder = this._builders.get(name);
    const result = this._builder?.build(this._target, avatar);
    this._tween = result?.tween ?? null;
    this._totalTime = result?.totalTime ?? 0;
    return this;
  }
  override fadeTo(name: string): this {
    return this.resetAnim(name);
  }
  /** Does nothing, because tweens can't seek. */
  override gotoAndStop(): this {
    return this;
  }
  override tick(dt: number): this {
    if (!this._isPlaying) return this;
    const hasEnded = this.advance(dt);
    this._tween?.tick(dt);
    if (hasEnded) this.finish();
    return this;
  }
  override dispose(): void {
    if (this.hasDisposed()) return;
    super.dispose();
    this._tween?.dispose();
    this._tween = this._target = null;
    this.node.destroy();
  }
}

const ANCHOR_FRACTION = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 };

export class TweenAvatar extends AnimAvatar<TweenAnimator> {
  private _target: Node | null = null;
  private _ownsTarget = false;
  private _resetAfterLastTween: ResetCallback | null = null;

  constructor() {
    super(new TweenAnimator());
  }
  override onLoadFailed(): void {}

  /** `ownsTarget`: the target is destroyed together with the avatar. */
  bindTarget(target: Node, ownsTarget = false, addsToAvatar = true): void {
    this.release();
    this._target = target;
    this._ownsTarget = ownsTarget;
    if (addsToAvatar) this.getAnimContainer().addChild(target);
    this._animator.bindTarget(target);
  }
  bindImage(
    source: string,
    horizontal: 'left' | 'center' | 'right' = 'center',
    vertical: 'top' | 'middle' | 'bottom' = 'middle',
  ): void {
    const image = new ImageNode();
    this.bindTarget(image, /* ownsTarget */ true);
    loadImage(image, source, (width, height) => {
      image.anchorOffsetX = width * ANCHOR_FRACTION[horizontal];
      image.anchorOffsetY = height * ANCHOR_FRACTION[vertical];
    });
  }
  bindTweenAnimator(name: string, builder: TweenBuilder): void {
    this._animator.bindAnimator(name, builder);
  }
  /** Sets a function that resets the target, if it is neither owned nor a child of the avatar. */
  setFinalResetFunc(reset: ResetCallback): void {
    this._resetAfterLastTween = reset;
  }
  override dispose(isDeferred?: boolean): void {
    if (this.hasDisposed()) return;
    this.release();
    super.dispose(isDeferred);
  }
  private release(): void {
    const target = this._target;
    this._target = null;
    if (!target) return;
    if (this._ownsTarget) target.destroy();
    else if (target.parent === this.getAnimContainer()) target.removeFromParent();
    else this._resetAfterLastTween?.(target, this);
  }
}
