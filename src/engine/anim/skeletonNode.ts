import { Bounds } from 'pixi.js';
import { Node } from '../display/node';
import { toAbgr } from '../render/quadColor';
import { QuadMesh, QuadView } from '../render/quadView';
import { FLOATS_PER_QUAD, Skeleton, type SkeletonFrame, type SkeletonSkin } from './skeleton';
import type { Clip } from './skeletonFormat';

const VERTICES_PER_QUAD = 4;

/** Draws a skeleton. An animator selects the clip and the time. */
export class SkeletonNode extends Node {
  declare readonly view: QuadView;
  private _skeleton = Skeleton.EMPTY;
  private _skin: SkeletonSkin = Skeleton.EMPTY.skin();
  private _clip: Clip | null = null;
  private _frame: SkeletonFrame | null = null;
  /** 0xAABBGGRR */
  private _mixedColor = 0;
  private _hiddenSlots: Set<string> | null = null;
  /** Pose from which the current clip is blended in. */
  private _blendFrom: SkeletonFrame | null = null;
  /** Weight of the current clip: 0 shows only `_blendFrom`, 1 only the clip. */
  private _blendWeight = 1;
  /** Vertices for poses that can't be shared with other nodes. */
  private _blendedPositions: Float32Array | null = null;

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
    this._blendFrom = null;
    this._blendedPositions = null;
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
    // Avoids the slower `clip()` in most frames, which only show another time of the same clip.
    if (this._clip !== this._skeleton.file.clips[clip]) this._clip = this._skeleton.clip(clip);
    const frame = this._skin.frame(this._clip, ms);
    if (frame === this._frame && !this._blendFrom) return;
    this._frame = frame;
    this.updateMeshes();
  }

  /** Stores the current pose, from which `setBlendWeight` blends to the next clip. */
  startBlend(): void {
    const frame = this._frame;
    if (!frame) return;
    // `computePositions` reuses its array, so its result must be copied.
    const canSharePositions = !this._blendFrom && !this._hiddenSlots?.size;
    this._blendFrom = {
      ...frame,
      positions: canSharePositions ? frame.positions : this.computePositions(frame).slice(),
    };
    this._blendWeight = 0;
  }

  /** Sets the blend progress: 0 is the stored pose, 1 is the clip. */
  setBlendWeight(weight: number): void {
    if (!this._blendFrom) return;
    this._blendWeight = weight;
    if (weight < 1) return;
    this._blendFrom = null;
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
    const { view, _blendFrom: blendFrom, _blendWeight: weight } = this;
    const positions = blendFrom || this._hiddenSlots?.size ? this.computePositions(frame) : frame.positions;
    for (let i = 0; i < view.meshes.length; i++) {
      const mesh = view.meshes[i];
      const alpha = frame.alphas[i];
      mesh.positions = positions;
      mesh.uvs = frame.uvs;
      mesh.alpha = blendFrom ? blendFrom.alphas[i] + (alpha - blendFrom.alphas[i]) * weight : alpha;
    }
    view.changed();
  }

  /** Returns the vertices of a frame, blended with `_blendFrom`, and without hidden slots. */
  private computePositions(frame: SkeletonFrame): Float32Array {
    this._blendedPositions ??= new Float32Array(this._skin.slotCount * FLOATS_PER_QUAD);
    const positions = this._blendedPositions;
    positions.set(frame.positions);
    if (this._blendFrom) blendPositions(this._blendFrom.positions, positions, this._blendWeight);
    for (const name of this._hiddenSlots ?? []) {
      const slot = this._skin.slotIndex(name);
      if (slot >= 0) positions.fill(0, slot * FLOATS_PER_QUAD, (slot + 1) * FLOATS_PER_QUAD);
    }
    return positions;
  }
}

/** Blends `positions` in place. `weight` 0 results in `from`, and 1 changes nothing. */
function blendPositions(from: Float32Array, positions: Float32Array, weight: number): void {
  for (let offset = 0; offset < positions.length; offset += FLOATS_PER_QUAD) {
    // Images that are hidden in one of the two poses aren't blended, because they would grow from a point.
    if (isEmpty(from, offset) || isEmpty(positions, offset)) continue;
    for (let i = offset; i < offset + FLOATS_PER_QUAD; i++)
      positions[i] = from[i] + (positions[i] - from[i]) * weight;
  }
}

/** True if the slot is hidden, so that opposite corners are in the same point. */
function isEmpty(positions: Float32Array, offset: number): boolean {
  return positions[offset] === positions[offset + 4] && positions[offset + 1] === positions[offset + 5];
}
