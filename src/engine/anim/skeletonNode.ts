// A figure on the stage. It shows moments of clips; an animator says which.

import { mixInk } from '../display/ink';
import { Node } from '../display/node';
import { QuadPart, QuadView } from '../display/quadView';
import { silhouette } from '../display/silhouette';
import { CORNERS, Skeleton, type SkeletonFrame, type SkeletonSkin } from './skeleton';
import type { Clip } from './skeletonFormat';

export class SkeletonNode extends Node {
  declare readonly view: QuadView;
  private _skeleton = Skeleton.EMPTY;
  private _skin: SkeletonSkin = Skeleton.EMPTY.skin();
  private _clip: Clip | null = null;
  private _frame: SkeletonFrame | null = null;
  private _mixedColor = 0;
  private _hidden: Set<string> | null = null;
  /** The pose that a new clip takes over from, and how far it has done so. */
  private _from: SkeletonFrame | null = null;
  private _share = 1;
  /** Corners of its own, for a pose that no other figure shares. */
  private _own: Float32Array | null = null;

  constructor() {
    super(new QuadView());
  }

  get skeleton(): Skeleton {
    return this._skeleton;
  }

  setSkeleton(skeleton: Skeleton, skin = 'default'): void {
    this._skeleton = skeleton;
    this._skin = skeleton.skin(skin);
    this._clip = null;
    this._from = this._own = null;
    this.divide();
    this.show('', 0);
  }

  /** The moment of a clip; the rest pose for one that the figure lacks. */
  show(clip: string, ms: number): void {
    if (this._clip !== this._skeleton.file.clips[clip]) this._clip = this._skeleton.clip(clip);
    const frame = this._skin.frame(this._clip, ms);
    if (frame === this._frame && !this._from) return;
    this._frame = frame;
    this.apply();
  }

  /** From now on clips take over from the present pose, as far as `blend` says. */
  keepPose(): void {
    const frame = this._frame;
    if (!frame) return;
    const shared = !this._from && !this._hidden?.size;
    this._from = { ...frame, positions: shared ? frame.positions : this.ownPositions(frame).slice() };
    this._share = 0;
  }

  /** 0: the kept pose, 1: the clip. */
  blend(share: number): void {
    if (!this._from) return;
    this._share = share;
    if (share < 1) return;
    this._from = null;
    this._frame = null;
  }

  override setMixedColor(value: number): void {
    super.setMixedColor(value);
    const color = value >>> 0;
    if (color === this._mixedColor) return;
    const flashes = color >>> 24 > 0;
    const flashed = this._mixedColor >>> 24 > 0;
    this._mixedColor = color;
    if (flashes !== flashed) this.divide();
    this.apply();
  }

  setSlotVisible(slot: string, visible: boolean): void {
    const hidden = (this._hidden ??= new Set());
    if (hidden.has(slot) !== visible) return;
    if (visible) hidden.delete(slot);
    else hidden.add(slot);
    this.apply();
  }

  /**
   * Elements for the batch. A colour that is mixed in lies over each piece as a white form of it, below the next piece.
   */
  private divide(): void {
    const { view, _skeleton, _skin } = this;
    const flashes = this._mixedColor >>> 24 > 0;
    const parts: QuadPart[] = [];
    _skin.parts.forEach(({ texture, glow, from, count }, i) => {
      const form = flashes && !glow ? silhouette(texture) : null;
      if (!form) {
        parts.push(new QuadPart(view, texture, from, count, glow, i));
        return;
      }
      for (let slot = from; slot < from + count; slot++) {
        parts.push(new QuadPart(view, texture, slot, 1, glow, i));
        if (_skeleton.file.slots[slot].ground) continue;
        const mixed = new QuadPart(view, form, slot, 1, glow, i);
        mixed.tint = 0;
        parts.push(mixed);
      }
    });
    view.parts = parts;
  }

  private apply(): void {
    const frame = this._frame;
    if (!frame) return;
    const { view, _from: from, _share: share } = this;
    const mixed = mixInk(this._mixedColor);
    const positions = from || this._hidden?.size ? this.ownPositions(frame) : frame.positions;
    for (const part of view.parts) {
      const alpha = frame.alphas[part.group];
      part.positions = positions;
      part.uvs = frame.uvs;
      part.alpha = from ? from.alphas[part.group] + (alpha - from.alphas[part.group]) * share : alpha;
      if (part.tint === null) continue;
      part.alpha *= mixed.alpha;
      part.tint = mixed.tint;
    }
    view.changed();
  }

  private ownPositions(frame: SkeletonFrame): Float32Array {
    const own = (this._own ??= new Float32Array(this._skin.slotCount * CORNERS));
    own.set(frame.positions);
    const from = this._from?.positions;
    if (from) {
      const share = this._share;
      for (let at = 0; at < own.length; at += CORNERS) {
        // What only one of the poses shows doesn't grow out of the ground.
        if (isEmpty(from, at) || isEmpty(own, at)) continue;
        for (let i = at; i < at + CORNERS; i++) own[i] = from[i] + (own[i] - from[i]) * share;
      }
    }
    for (const name of this._hidden ?? []) {
      const slot = this._skin.slotIndex(name);
      if (slot >= 0) own.fill(0, slot * CORNERS, (slot + 1) * CORNERS);
    }
    return own;
  }
}

/** No piece: all corners in one point. */
function isEmpty(positions: Float32Array, at: number): boolean {
  return positions[at] === positions[at + 4] && positions[at + 1] === positions[at + 5];
}
