// A figure on the stage. It shows moments of clips; an animator says which.

import { Node } from '../display/node';
import { toAbgr } from '../display/quadColor';
import { QuadPart, QuadView } from '../display/quadView';
import { FLOATS_PER_QUAD, Skeleton, type SkeletonFrame, type SkeletonSkin } from './skeleton';
import type { Clip } from './skeletonFormat';

const VERTICES_PER_QUAD = 4;

export class SkeletonNode extends Node {
  declare readonly view: QuadView;
  private _skeleton = Skeleton.EMPTY;
  private _skin: SkeletonSkin = Skeleton.EMPTY.skin();
  private _clip: Clip | null = null;
  private _frame: SkeletonFrame | null = null;
  /** 0xAABBGGRR */
  private _mix = 0;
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
    this.createParts();
    this.show('', 0);
  }

  /** The box around these slots at rest, or around the whole figure; null when it has none of the slots. */
  boxOf(slots?: readonly string[]): { x: number; y: number; width: number; height: number } | null {
    const { positions } = this._skin.frame(null, 0);
    const places = this._skeleton.file.slots.flatMap(({ name }, i) =>
      !slots || slots.includes(name)
        ? [...positions.subarray(i * FLOATS_PER_QUAD, (i + 1) * FLOATS_PER_QUAD)]
        : [],
    );
    if (places.length === 0) return null;
    const side = (odd: number): number[] => places.filter((_, i) => i % 2 === odd);
    const [x, y] = [Math.min(...side(0)), Math.min(...side(1))];
    return { x, y, width: Math.max(...side(0)) - x, height: Math.max(...side(1)) - y };
  }

  /** The moment of a clip; the rest pose for one that the figure lacks. */
  show(clip: string, ms: number): void {
    if (this._clip !== this._skeleton.file.clips[clip]) this._clip = this._skeleton.clip(clip);
    const frame = this._skin.frame(this._clip, ms);
    if (frame === this._frame && !this._from) return;
    this._frame = frame;
    this.apply();
  }

  /** From now on clips take over from the present pose, as far as `setBlendWeight` says. */
  startBlend(): void {
    const frame = this._frame;
    if (!frame) return;
    const shared = !this._from && !this._hidden?.size;
    this._from = { ...frame, positions: shared ? frame.positions : this.ownPositions(frame).slice() };
    this._share = 0;
  }

  /** 0: the kept pose, 1: the clip. */
  setBlendWeight(share: number): void {
    if (!this._from) return;
    this._share = share;
    if (share < 1) return;
    this._from = null;
    this._frame = null;
  }

  override setMixedColor(value: number): void {
    super.setMixedColor(value);
    const mix = toAbgr(value);
    if (mix === this._mix) return;
    this._mix = mix;
    for (const part of this.view.parts) part.mix = mix;
    this.view.changed();
  }

  setSlotVisible(slot: string, visible: boolean): void {
    const hidden = (this._hidden ??= new Set());
    if (hidden.has(slot) !== visible) return;
    if (visible) hidden.delete(slot);
    else hidden.add(slot);
    this.apply();
  }

  /** Divides the figure into the parts that the batch draws. */
  private createParts(): void {
    const { view, _skin } = this;
    view.parts = _skin.parts.map(({ texture, glow, from, count, ground }) => {
      const part = new QuadPart(view, texture, from, count, glow, ground * VERTICES_PER_QUAD);
      part.mix = this._mix;
      return part;
    });
  }

  private apply(): void {
    const frame = this._frame;
    if (!frame) return;
    const { view, _from: from, _share: share } = this;
    const positions = from || this._hidden?.size ? this.ownPositions(frame) : frame.positions;
    for (let i = 0; i < view.parts.length; i++) {
      const part = view.parts[i];
      const alpha = frame.alphas[i];
      part.positions = positions;
      part.uvs = frame.uvs;
      part.alpha = from ? from.alphas[i] + (alpha - from.alphas[i]) * share : alpha;
    }
    view.changed();
  }

  private ownPositions(frame: SkeletonFrame): Float32Array {
    const own = (this._own ??= new Float32Array(this._skin.slotCount * FLOATS_PER_QUAD));
    own.set(frame.positions);
    const from = this._from?.positions;
    if (from) {
      const share = this._share;
      for (let at = 0; at < own.length; at += FLOATS_PER_QUAD) {
        // A piece that only one of the two poses shows is not blended: it would grow out of a single point.
        if (isEmpty(from, at) || isEmpty(own, at)) continue;
        for (let i = at; i < at + FLOATS_PER_QUAD; i++) own[i] = from[i] + (own[i] - from[i]) * share;
      }
    }
    for (const name of this._hidden ?? []) {
      const slot = this._skin.slotIndex(name);
      if (slot >= 0) own.fill(0, slot * FLOATS_PER_QUAD, (slot + 1) * FLOATS_PER_QUAD);
    }
    return own;
  }
}

/** No piece: all corners in one point. */
function isEmpty(positions: Float32Array, at: number): boolean {
  return positions[at] === positions[at + 4] && positions[at + 1] === positions[at + 5];
}
