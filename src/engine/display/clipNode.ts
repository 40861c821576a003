import type { Texture } from 'pixi.js';
import { QuadView } from '../render/quadView';
import { createFullQuad } from './imageQuads';
import { Node } from './node';

export interface ClipFrame {
  texture: Texture | null;
}

/** Frame animation. It doesn't run by itself: the owner calls `tick`. */
export class ClipNode extends Node {
  playing = true;
  /** Factor for the frame rate. */
  speed = 1;
  private _frames: ClipFrame[] = [];
  /** True after `setFrames`, which is also called if loading has failed. */
  private _hasFrames = false;
  private _framesPerSecond = 12;
  private _timeMs = 0;
  /** 0: plays endlessly. */
  private _remainingLoops = 0;
  /** First frame of each loop. */
  private _loopStart = 0;
  private _onEnd: (() => void) | null = null;
  private readonly _quadView = new QuadView();
  private _shownTexture: Texture | null = null;

  constructor() {
    super();
    this.view.addChild(this._quadView);
  }

  setFrames(frames: ClipFrame[], rate: number): void {
    this._frames = frames;
    this._hasFrames = true;
    this._framesPerSecond = rate > 0 ? rate : 12;
    // Clamps the frame to the new number of frames, and shows it.
    this.frame = this.frame;
  }

  get frameCount(): number {
    return this._frames.length;
  }

  /** Index of the shown frame. A small tolerance compensates for rounding errors. */
  get frame(): number {
    const lastFrame = Math.max(0, this._frames.length - 1);
    return Math.min(lastFrame, Math.floor((this._timeMs * this._framesPerSecond) / 1000 + 1e-6));
  }
  set frame(value: number) {
    this._timeMs = (Math.max(0, value) * 1000) / this._framesPerSecond;
    this.show();
  }

  get duration(): number {
    return (this._frames.length * 1000) / this._framesPerSecond;
  }

  /** Plays from frame `from` to the end, `times` times or endlessly if 0. Then calls `onEnd`. */
  play(times = 0, from = 0, onEnd: (() => void) | null = null): void {
    this._remainingLoops = times;
    this._loopStart = from;
    this._onEnd = onEnd;
    this.playing = true;
    this.frame = from;
  }

  stop(): void {
    this.playing = false;
    this._onEnd = null;
  }

  tick(ms: number): void {
    if (!this.playing || !this._hasFrames) return;
    const durationMs = this.duration;
    const isEndless = this._remainingLoops === 0;
    if (durationMs === 0 && isEndless) return;
    this._timeMs += ms * this.speed;
    while (this.playing && this._timeMs >= durationMs) {
      const isLastLoop = this._remainingLoops === 1 || durationMs === 0;
      if (isLastLoop) {
        // Keep showing the last frame.
        this._timeMs = Math.max(0, durationMs - 1);
        const onEnd = this._onEnd;
        this.stop();
        this.show();
        onEnd?.();
        return;
      }
      if (this._remainingLoops > 1) this._remainingLoops--;
      const loopStartMs = (this._loopStart * 1000) / this._framesPerSecond;
      this._timeMs = loopStartMs + ((this._timeMs - durationMs) % Math.max(1, durationMs - loopStartMs));
    }
    this.show();
  }

  setSize(width: number, height: number): void {
    this.width = width;
    this.height = height;
    this.show();
  }

  private show(): void {
    const texture = this._frames[this.frame]?.texture ?? null;
    if (this._shownTexture !== texture) this._quadView.setQuads(createFullQuad(texture));
    this._shownTexture = texture;
    if (!texture) return;
    if (this.width === 0) {
      this.width = texture.orig.width;
      this.height = texture.orig.height;
    }
    this._quadView.scale.set(this.width / texture.orig.width, this.height / texture.orig.height);
  }
}
