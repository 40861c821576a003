import type { Texture } from 'pixi.js';
import { Node } from './node';
import { fullQuad } from './pictureQuads';
import { QuadView } from './quadView';

export interface ClipFrame {
  texture: Texture | null;
}

/** A frame animation. Its owner advances it; it never runs by a clock of its own. */
export class ClipNode extends Node {
  playing = true;
  /** A factor on the clip's own rate. */
  speed = 1;
  private _frames: ClipFrame[] = [];
  /** The clip's pictures have come, or never will. */
  private _ready = false;
  private _rate = 12;
  private _time = 0;
  private _loops = 0;
  private _from = 0;
  private _onEnd: (() => void) | null = null;
  private readonly _picture = new QuadView();
  private _shown: Texture | null = null;

  constructor() {
    super();
    this.view.addChild(this._picture);
  }

  setFrames(frames: ClipFrame[], rate: number): void {
    this._frames = frames;
    this._ready = true;
    this._rate = rate > 0 ? rate : 12;
    this.frame = this.frame;
  }

  get frameCount(): number {
    return this._frames.length;
  }

  /** Counted from 0. */
  get frame(): number {
    return Math.min(
      Math.max(0, this._frames.length - 1),
      Math.floor((this._time * this._rate) / 1000 + 1e-6),
    );
  }
  set frame(value: number) {
    this._time = (Math.max(0, value) * 1000) / this._rate;
    this.show();
  }

  get duration(): number {
    return (this._frames.length * 1000) / this._rate;
  }

  /** Plays from a frame so many times (0: for ever) and then reports the end, also when there are no frames. */
  play(times = 0, from = 0, onEnd: (() => void) | null = null): void {
    this._loops = times;
    this._from = from;
    this._onEnd = onEnd;
    this.playing = true;
    this.frame = from;
  }

  stop(): void {
    this.playing = false;
    this._onEnd = null;
  }

  tick(ms: number): void {
    const length = this.duration;
    if (!this.playing || !this._ready || (length === 0 && this._loops === 0)) return;
    this._time += ms * this.speed;
    while (this.playing && this._time >= length) {
      if (this._loops === 1 || length === 0) {
        this._time = Math.max(0, length - 1);
        const end = this._onEnd;
        this.stop();
        this.show();
        end?.();
        return;
      }
      if (this._loops > 1) this._loops--;
      const start = (this._from * 1000) / this._rate;
      this._time = start + ((this._time - length) % Math.max(1, length - start));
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
    if (this._shown !== texture) this._picture.setQuads(fullQuad(texture));
    this._shown = texture;
    if (!texture) return;
    if (this.width === 0) {
      this.width = texture.orig.width;
      this.height = texture.orig.height;
    }
    this._picture.scale.set(this.width / texture.orig.width, this.height / texture.orig.height);
  }
}
