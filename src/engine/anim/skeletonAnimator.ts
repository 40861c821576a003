import { AnimatorBase } from './animator';
import { Skeleton } from './skeleton';
import { SkeletonNode } from './skeletonNode';

/** Plays the clips of a figure. It may be told what to play before the figure's files are there. */
export class SkeletonAnimator<Avatar = unknown> extends AnimatorBase<Avatar> {
  readonly node = new SkeletonNode();
  private _skeleton: Skeleton | null = null;
  private _fadeTime = 0;
  private _faded = 0;

  get skeleton(): Skeleton | null {
    return this._skeleton;
  }

  /** What was asked for before starts now. Without a figure (its files are missing) every clip ends at once. */
  setSkeleton(skeleton: Skeleton | null, skin?: string): this {
    if (this.hasDisposed()) return this;
    this._skeleton = skeleton ?? Skeleton.EMPTY;
    this.node.setSkeleton(this._skeleton, skin);
    if (this._animName !== null) this.start(this._animName);
    return this;
  }

  override play(loop?: boolean | null, startTime?: number | null, speed?: number | null): this {
    super.play(loop, startTime, speed);
    return this.show();
  }

  override resetAnim(name: string): this {
    super.resetAnim(name);
    this._fadeTime = 0;
    this.node.setBlendWeight(1);
    if (this._skeleton) this.start(name);
    return this;
  }

  /** The clip begins while the figure still comes out of its present pose. */
  override fadeTo(name: string, fadeTime = 100): this {
    if (this._animName === null || !this._skeleton || fadeTime <= 0) return this.resetAnim(name);
    this.node.startBlend();
    super.fadeTo(name, fadeTime);
    this._time = 0;
    this._fadeTime = fadeTime;
    this._faded = 0;
    this.start(name);
    return this;
  }

  override gotoAndStop(time: number): this {
    super.gotoAndStop(time);
    return this.show();
  }

  override tick(dt: number): this {
    if (!this._playing || !this._skeleton || AnimatorBase.pauseAnim) return this;
    if (this._fadeTime > 0) {
      this._faded += dt;
      this.node.setBlendWeight(Math.min(1, this._faded / this._fadeTime));
      if (this._faded >= this._fadeTime) this._fadeTime = 0;
    }
    const ended = this.advance(dt);
    this.show();
    if (ended) this.finish();
    return this;
  }

  override setSlotVisible(slot: string, visible: boolean): this {
    this.node.setSlotVisible(slot, visible);
    return this;
  }
  override setMixedColor(color: number): this {
    this.node.setMixedColor(color);
    return this;
  }

  override dispose(): void {
    if (this.hasDisposed()) return;
    super.dispose();
    this._skeleton = null;
    this.node.destroy();
  }

  private start(name: string): void {
    this._totalTime = this._skeleton!.durationOf(name);
    this.show();
  }

  /** Backwards below 0 the clip is seen from its end. */
  private show(): this {
    if (!this._skeleton || this._animName === null) return this;
    const total = this._totalTime;
    const time = this._time < 0 && total > 0 ? (this._time % total) + total : this._time;
    this.node.show(this._animName, time);
    return this;
  }

  // Unused so far: for measurements of what a figure costs.
  override getCurAnimVertexCount(): number {
    return (this._skeleton?.file.slots.length ?? 0) * 4;
  }
  override getCurAnimTriangleCount(): number {
    return (this._skeleton?.file.slots.length ?? 0) * 2;
  }
}
