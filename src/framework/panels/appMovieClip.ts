// Unused so far: for the frame animations of panels that are built in code, not in
// `content/screens`.

import type { Texture } from 'pixi.js';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { ClipNode } from '../../engine/display/clipNode';

/** A picture, or its name in the frame data. */
interface ClipPicture {
  texture: Texture | string | null;
}
/** An atlas, or anything else that knows pictures by name. */
interface FrameData {
  getTexture(name: string): Texture | null;
}

/** A frame animation that runs by itself while it plays. */
export class AppMovieClip extends ClipNode implements IFrameListener {
  private _data: FrameData | null;
  private _frameRate: number;

  constructor(
    private readonly _pictures: readonly ClipPicture[],
    data: FrameData | null = null,
    frameRate = 24,
  ) {
    super();
    this.playing = false;
    this._data = data;
    this._frameRate = frameRate;
    this.arrange();
  }

  /** Where the pictures with names come from. */
  set frameData(data: FrameData | null) {
    this._data = data;
    this.arrange();
  }
  get frameRate(): number {
    return this._frameRate;
  }
  set frameRate(value: number) {
    this._frameRate = value;
    this.arrange();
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

  private arrange(): void {
    const frames = this._pictures.map(({ texture }) => ({
      texture: (typeof texture === 'string' ? this._data?.getTexture(texture) : texture) ?? null,
    }));
    const { frame } = this;
    this.setFrames(frames, this._frameRate);
    this.frame = frame;
  }
}
