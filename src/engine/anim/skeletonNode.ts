import { Bounds } from 'pixi.js';
import { Node } from '../display/node';
import { toAbgr } from '../render/quadColor';
import { QuadMesh, QuadView } from '../render/quadView';
import { FLOATS_PER_QUAD, Skeleton, type SkeletonFrame, type SkeletonSkin } from './skeleton';

const VERTICES_PER_QUAD = 4;

/** Draws a skeleton. An animator selects the clip and the time. */
export class SkeletonNode extends Node {
  declare readonly view: QuadView;
  private _skeleton = Skeleton.EMPTY;
  private _skin: SkeletonSkin = Skeleton.EMPTY.skin();
  private _frame: SkeletonFrame | null = null;
  /** 0xAABBGGRR */
  private _mixedColor = 0;
  private _hiddenSlots: Set<string> | null = null;
  /** The transition from an earlier pose to the current clip. At weight 0 only the pose is visible, at 1 only the clip. */
  private _blend: { from: SkeletonFrame; weight: number } | null = null;
  /** Reused by `getPositions` while the vertices differ from those that all characters share. */
  private _ownPositions: Float32Array | null = null;

  constructor() {
    super(new QuadView());
  }

  get skeleton(): Skeleton {
    return this._skeleton;
  }

  setSkeleton(skeleton: Skeleton, skin = 'default'): void {
    this._skeleton = skeleton;
    this._skin = skeleton.skin(skin);
    this._frame = null;
    this._blend = null;
    this._ownPositions = null;
    this.createMeshes();
    this.show('', 0);
  }

  /** Returns the bounds of the given slots, or of all, in the rest pose. Null if there are no such slots. */
  findBounds(slots?: readonly string[]): { x: number; y: number; width: number; height: number } | null {
    const { positions } = this._skin.frame(/* clip */ null, /* ms */ 0);
    const bounds = new Bounds();
    this._skeleton.file.slots.forEach(({ name }, i) => {
      if (!slots || slots.includes(name))
        bounds.addVertexData(positions, i * FLOATS_PER_QUAD, (i + 1) * FLOATS_PER_QUAD);
    });
    const { x, y, width, height } = bounds;
    return bounds.isValid ? { x, y, width, height } : null;
  }

  /** Shows a clip at `ms`, or the rest pose if the clip doesn't exist. */
  show(clip: string, ms: number): void {
    const frame = this._skin.frame(this._skeleton.clip(clip), ms);
    if (frame === this._frame && !this._blend) return;
    this._frame = frame;
    this.updateMeshes();
  }

  /** Stores the current pose, from which `setBlendWeight` blends to the next clip. */
  startBlend(): void {
    const frame = this._frame;
    if (!frame) return;
    // Copied, because `getPositions` can reuse its result.
    this._blend = { from: { ...frame, positions: this.getPositions(frame).slice() }, weight: 0 };
  }

  /** Sets the blend progress: 0 is the stored pose, 1 is the clip. */
  setBlendWeight(weight: number): void {
    if (!this._blend) return;
    this._blend.weight = weight;
    if (weight < 1) return;
    this._blend = null;
    // Makes `show` update the meshes, which still show the blended pose.
    this._frame = null;
  }

  override setMixedColor(value: number): void {
    super.setMixedColor(value);
    const mixedColor = toAbgr(value);
    if (mixedColor === this._mixedColor) return;
    this._mixedColor = mixedColor;
    for (const mesh of this.view.meshes) mesh.mixedColor = mixedColor;
    this.view.changed();
  }

  setSlotVisible(slot: string, visible: boolean): void {
    const hiddenSlots = (this._hiddenSlots ??= new Set());
    if (hiddenSlots.has(slot) !== visible) return;
    if (visible) hiddenSlots.delete(slot);
    else hiddenSlots.add(slot);
    this.updateMeshes();
  }

  /** Creates the meshes that the batch renderer draws. */
  private createMeshes(): void {
    const { view, _skin } = this;
    view.meshes = _skin.meshes.map(({ texture, isAdditive, firstSlot, slotCount, groundSlotCount }) => {
      const unmixedVertexCount = groundSlotCount * VERTICES_PER_QUAD;
      const mesh = new QuadMesh(view, texture, firstSlot, slotCount, isAdditive, unmixedVertexCount);
      mesh.mixedColor = this._mixedColor;
      return mesh;
    });
  }

  private updateMeshes(): void {
    const frame = this._frame;
    if (!frame) return;
    const { view, _blend: blend } = this;
    const positions = this.getPositions(frame);
    for (let i = 0; i < view.meshes.length; i++) {
      const mesh = view.meshes[i];
      const alpha = frame.alphas[i];
      mesh.positions = positions;
      mesh.uvs = frame.uvs;
      mesh.alpha = blend ? interpolate(blend.from.alphas[i], alpha, blend.weight) : alpha;
    }
    view.changed();
  }

  /** Returns the vertices of a frame, blended with the earlier pose, and without hidden slots. */
  private getPositions(frame: SkeletonFrame): Float32Array {
    const { _blend: blend, _hiddenSlots: hiddenSlots } = this;
    if (!blend && !hiddenSlots?.size) return frame.positions;
    this._ownPositions ??= new Float32Array(this._skin.slotCount * FLOATS_PER_QUAD);
    const positions = this._ownPositions;
    positions.set(frame.positions);
    if (blend) blendPositions(blend.from.positions, positions, blend.weight);
    for (const name of hiddenSlots ?? []) {
      const slot = this._skin.slotIndex(name);
      if (slot >= 0) positions.fill(0, slot * FLOATS_PER_QUAD, (slot + 1) * FLOATS_PER_QUAD);
    }
    return positions;
  }
}

const interpolate = (from: number, to: number, weight: number): number => from + (to - from) * weight;

/** Blends `positions` in place. `weight` 0 results in `from`, and 1 changes nothing. */
function blendPositions(from: Float32Array, positions: Float32Array, weight: number): void {
  for (let offset = 0; offset < positions.length; offset += FLOATS_PER_QUAD) {
    // Images that are hidden in one of the two poses aren't blended, because they would grow from a point.
    if (isEmpty(from, offset) || isEmpty(positions, offset)) continue;
    for (let i = offset; i < offset + FLOATS_PER_QUAD; i++)
      positions[i] = interpolate(from[i], positions[i], weight);
  }
}

/** True if the slot is hidden, so that opposite corners are in the same point. */
function isEmpty(positions: Float32Array, offset: number): boolean {
  return positions[offset] === positions[offset + 4] && positions[offset + 1] === positions[offset + 5];
}
