import { AnimatorBase } from './animator';
import { Skeleton } from './skeleton';
import { SkeletonNode } from './skeletonNode';

/** Plays the clips of a skeleton. A clip can be requested before the skeleton's files have loaded. */
export class SkeletonAnimator<Avatar = unknown> extends AnimatorBase<Avatar> {
  readonly node = new SkeletonNode();
  private _skeleton: Skeleton | null = null;
  private _fadeMs = 0;
  private _fadeElapsedMs = 0;

  get skeleton(): Skeleton | null {
    return this._skeleton;
  }

  /** Starts the requested clip. Null means that the files are missing, so that every clip ends immediately. */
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
    this._fadeMs = 0;
    this.node.setBlendWeight(1);
    if (this._skeleton) this.start(name);
    return this;
  }

  /** Plays a clip from its start, and blends from the current pose within `fadeTime` ms. */
  override fadeTo(name: string, fadeTime = 100): this {
    if (this._animName === null || !this._skeleton || fadeTime <= 0) return this.resetAnim(name);
    this.node.startBlend();
    super.fadeTo(name, fadeTime);
    this._time = 0;
    this._fadeMs = fadeTime;
    this._fadeElapsedMs = 0;
    this.start(name);
    return this;
  }

  override gotoAndStop(time: number): this {
    super.gotoAndStop(time);
    return this.show();
  }

  override tick(dt: number): this {
    if (!this._isPlaying || !this._skeleton || AnimatorBase.pauseAnim) return this;
    if (this._fadeMs > 0) {
      this._fadeElapsedMs += dt;
      this.node.setBlendWeight(Math.min(1, this._fadeElapsedMs / this._fadeMs));
      if (this._fadeElapsedMs >= this._fadeMs) this._fadeMs = 0;
    }
    const hasEnded = this.advance(dt);
    this.show();
    if (hasEnded) this.finish();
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

  /** Shows the current frame. Negative times, when playing backwards, count from the end of the clip. */
  private show(): this {
    if (!this._skeleton || this._animName === null) return this;
    const durationMs = this._totalTime;
    const time = this._time < 0 && durationMs > 0 ? (this._time % durationMs) + durationMs : this._time;
    this.node.show(this._animName, time);
    return this;
  }

  // All below is unused so far, meant for performance measurements.
  override getCurAnimVertexCount(): number {
    return (this._skeleton?.file.slots.length ?? 0) * 4;
  }
  override getCurAnimTriangleCount(): number {
    return (this._skeleton?.file.slots.length ?? 0) * 2;
  }
}
