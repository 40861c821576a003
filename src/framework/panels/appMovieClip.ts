import { type ClipFrame, ClipNode } from '../../engine/display/clipNode';
import { EnterFrameDispatcher } from '../base/enterFrameDispatcher';
import type { IFrameListener } from '../base/frameListener';

/** A frame animation that runs by itself while it plays. */
export class AppMovieClip extends ClipNode implements IFrameListener {
  /** `data` may place each frame: x and y. */
  constructor(
    frames: ClipFrame[],
    readonly data: unknown = null,
    rate = 24,
  ) {
    super();
    this.playing = false;
    this.setFrames(frames, rate);
  }

  override play(times = 0, from = 0, onEnd: (() => void) | null = null): void {
    super.play(times, from, onEnd);
    EnterFrameDispatcher.instance.on(this);
  }
  override stop(): void {
    super.stop();
    EnterFrameDispatcher.instance.off(this);
  }
  /** Frames are counted from 1. */
  gotoAndStop(frame: number): void {
    this.stop();
    this.frame = frame - 1;
  }
  onEnterFrame(elapsed: number): void {
    this.tick(elapsed);
  }
  override destroy(): void {
    this.stop();
    super.destroy();
  }
}
