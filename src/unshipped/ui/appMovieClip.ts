// For frame animations of panels that are built in code instead of `content/screens`.

import type { Texture } from 'pixi.js';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';
import { ClipNode } from '../../engine/display/clipNode';

/** A texture, or its name in the frame data. */
interface ClipImage {
  texture: Texture | string | null;
}
/** Atlas, or any other source of named textures. */
interface TextureProvider {
  getTexture(name: string): Texture | null;
}

/** Frame animation that advances automatically while it plays. */
export class AppMovieClip extends ClipNode implements IFrameListener {
  private _data: TextureProvider | null;
  private _frameRate: number;

  constructor(
    private readonly _images: readonly ClipImage[],
    data: TextureProvider | null = null,
    frameRate = 24,
  ) {
    super();
    this.playing = false;
    this._data = data;
    this._frameRate = frameRate;
    this.updateFrames();
  }

  /** Source of the named textures. */
  set frameData(data: TextureProvider | null) {
    this._data = data;
    this.updateFrames();
  }
  get frameRate(): number {
    return this._frameRate;
  }
  set frameRate(value: number) {
    this._frameRate = value;
    this.updateFrames();
  }

  override play(times = 0, startFrame = 0, onEnd: (() => void) | null = null): void {
    super.play(times, startFrame, onEnd);
    EnterFrameDispatcher.instance.on(this);
  }
  override stop(): void {
    super.stop();
    EnterFrameDispatcher.instance.off(this);
  }
  /** Stops at a frame, counted from 1. */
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

  private updateFrames(): void {
    const frames = this._images.map(({ texture }) => ({
      texture: (typeof texture === 'string' ? this._data?.getTexture(texture) : texture) ?? null,
    }));
    const { frame } = this;
    this.setFrames(frames, this._frameRate);
    this.frame = frame;
  }
}
