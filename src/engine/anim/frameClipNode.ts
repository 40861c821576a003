import { Matrix, type Texture } from 'pixi.js';
import { createFullQuad } from '../display/imageQuads';
import { type BlendMode, Node } from '../display/node';
import { QuadView } from '../render/quadView';

interface FrameClipFrame {
  texture: Texture | null;
  /** Transform matrix. Identity by default. */
  a?: number;
  b?: number;
  c?: number;
  d?: number;
  tx?: number;
  ty?: number;
}

/** Members that determine the duration. Clips in files have other frames. */
interface ClipTiming {
  frames: readonly object[];
  /** Frames per second. 12 if absent or 0. */
  frameRate?: number;
}
export interface FrameClip extends ClipTiming {
  frames: FrameClipFrame[];
  /** True if the origin is the centre of the frames, not their top left corner. */
  anchorMiddle?: boolean;
  blendMode?: BlendMode;
}

/** Maximum time by which a frame may start early: two frames of the screen. */
const MAX_TOLERANCE_MS = 33;

const rateOf = (clip: ClipTiming): number => clip.frameRate || 12;

export function frameClipDuration(clip: ClipTiming): number {
  return Math.floor((1000 * clip.frames.length) / rateOf(clip));
}

/**
 * Returns the index of the frame at `time`, which wraps around, and is negative when playing backwards. Frames may start
 * early, because ticks aren't exact.
 */
function frameIndex(clip: FrameClip, time: number): number {
  const durationMs = frameClipDuration(clip);
  if (durationMs <= 0) return -1;
  const rate = rateOf(clip);
  const frameMs = 1000 / rate;
  const toleranceMs = Math.floor(Math.min(MAX_TOLERANCE_MS, frameMs / 10));
  // `%` alone would return negative times when playing backwards.
  const clipTime = ((time % durationMs) + durationMs) % durationMs;
  // Not divided by `frameMs`, because its rounding error could select the previous frame.
  return Math.min(clip.frames.length - 1, Math.floor(((clipTime + toleranceMs) * rate) / 1000));
}

const matrix = new Matrix();

/** Shows single frames of a frame animation, selected by an animator. Every frame can have its own transform. */
export class FrameClipNode extends Node {
  private readonly _quadView = new QuadView();
  private _clip: FrameClip | null = null;
  private _index = -1;

  constructor() {
    super();
    this.view.addChild(this._quadView);
  }

  get clip(): FrameClip | null {
    return this._clip;
  }
  set clip(clip: FrameClip | null) {
    this._clip = clip;
    this._index = -1;
    this._quadView.setQuads([]);
    this.blendMode = clip?.blendMode ?? 'normal';
  }

  show(time: number): void {
    const clip = this._clip;
    const index = clip ? frameIndex(clip, time) : -1;
    if (!clip || index < 0 || index === this._index) return;
    this._index = index;
    const { texture, a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0 } = clip.frames[index];
    const quadView = this._quadView;
    quadView.setQuads(createFullQuad(texture));
    // `setFromMatrix` would add the pivot of the previous frame to the position.
    quadView.pivot.set(0, 0);
    quadView.setFromMatrix(matrix.set(a, b, c, d, tx, ty));
    if (clip.anchorMiddle && texture) {
      quadView.pivot.set(Math.floor(texture.orig.width / 2), Math.floor(texture.orig.height / 2));
    }
  }
}
