// Shows the moments of a frame animation whose frames may be moved, turned and scaled one by one. An animator says
// which moment.

import { Matrix, type Texture } from 'pixi.js';
import { type BlendMode, Node } from '../display/node';
import { fullQuad } from '../display/pictureQuads';
import { QuadView } from '../display/quadView';

interface FrameClipFrame {
  texture: Texture | null;
  a?: number;
  b?: number;
  c?: number;
  d?: number;
  tx?: number;
  ty?: number;
}

export interface FrameClip {
  frames: FrameClipFrame[];
  /** Frames a second; 12 when absent or 0. */
  frameRate?: number;
  /** Frames lie around their middle instead of below their upper left corner. */
  anchorMiddle?: boolean;
  blendMode?: BlendMode;
}

const rateOf = (clip: FrameClip): number => clip.frameRate || 12;

export function frameClipDuration(clip: FrameClip): number {
  return Math.floor((1000 * clip.frames.length) / rateOf(clip));
}

/** Number of the frame at a time in ms, also beyond the ends. A frame may come a little early: ticks are not exact. */
function frameIndex(clip: FrameClip, time: number): number {
  const length = frameClipDuration(clip);
  if (length <= 0) return -1;
  const rate = rateOf(clip);
  const early = Math.floor(Math.min(33, 100 / rate));
  const at = ((time % length) + length) % length;
  return Math.min(clip.frames.length - 1, Math.floor(((at + early) * rate) / 1000));
}

const matrix = new Matrix();

export class FrameClipNode extends Node {
  private readonly _picture = new QuadView();
  private _clip: FrameClip | null = null;
  private _index = -1;

  constructor() {
    super();
    this.view.addChild(this._picture);
  }

  get clip(): FrameClip | null {
    return this._clip;
  }
  set clip(clip: FrameClip | null) {
    this._clip = clip;
    this._index = -1;
    this._picture.setQuads([]);
    this.blendMode = clip?.blendMode ?? 'normal';
  }

  show(time: number): void {
    const clip = this._clip;
    const index = clip ? frameIndex(clip, time) : -1;
    if (!clip || index < 0 || index === this._index) return;
    this._index = index;
    const { texture, a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0 } = clip.frames[index];
    const picture = this._picture;
    picture.setQuads(fullQuad(texture));
    picture.pivot.set(0, 0);
    picture.setFromMatrix(matrix.set(a, b, c, d, tx, ty));
    if (clip.anchorMiddle && texture) {
      picture.pivot.set(Math.floor(texture.orig.width / 2), Math.floor(texture.orig.height / 2));
    }
  }
}
