import type { Texture, TextureSource } from 'pixi.js';
import { reportError, reportOnce } from '../../base/report';
import { FLOATS_PER_BONE, OPACITY_INDEX, Rig } from './rig';
import type { Clip, SkeletonFile, SkinImage, Slot } from './skeletonFormat';

const FRAMES_PER_SECOND = 60;
/** x and y of four vertices. */
export const FLOATS_PER_QUAD = 8;

/** A frame of a clip: vertices and texture coordinates by slot, opacities by mesh. */
export interface SkeletonFrame {
  positions: Float32Array;
  uvs: Float32Array;
  alphas: number[];
}

/** Consecutive slots that are drawn as one object, because they share a texture file, blending and opacity. */
interface SkeletonMesh {
  texture: Texture;
  /** True for additive blending. */
  isAdditive: boolean;
  firstSlot: number;
  slotCount: number;
  /**
   * Number of leading shadows and other images on the ground, which ignore the colour of `setMixedColor`. May be larger
   * than `slotCount`, which also means all slots.
   */
  groundSlotCount: number;
}

/**
 * Skeleton data prepared for drawing. Times are rounded to 1/60 s, so that each frame of a clip is computed only once.
 * All characters with the same skeleton share the frames, so that hundreds of them stay cheap.
 */
export class Skeleton {
  /** Replaces skeletons that can't be loaded. It has no clips, so playing any clip ends immediately. */
  static readonly EMPTY = new Skeleton('', { bones: [], slots: [], skins: {}, clips: {} }, () => null);
  readonly rig: Rig;
  private readonly _clipsByName: Map<string, Clip>;
  private readonly _skinsByName = new Map<string, SkeletonSkin>();

  constructor(
    readonly name: string,
    readonly file: SkeletonFile,
    readonly findRegion: (name: string) => Texture | null,
  ) {
    this.rig = new Rig(file);
    this._clipsByName = new Map(Object.entries(file.clips));
  }

  get clipNames(): string[] {
    return [...this._clipsByName.keys()];
  }
  /** Returns the length in ms. Returns 0 and reports an error once if the clip doesn't exist. */
  durationOf(clip: string): number {
    const foundClip = this.clip(clip);
    if (foundClip) return foundClip.ms;
    if (this !== Skeleton.EMPTY)
      reportOnce(`character "${this.name}" has no clip "${clip}"; it has ${this.clipNames.join(', ')}`);
    return 0;
  }
  clip(name: string): Clip | null {
    return this._clipsByName.get(name) ?? null;
  }

  skin(name = 'default'): SkeletonSkin {
    let skin = this._skinsByName.get(name);
    if (!skin) {
      skin = new SkeletonSkin(this, name);
      this._skinsByName.set(name, skin);
    }
    return skin;
  }
}

interface SlotImage {
  texture: Texture;
  /** Rectangle relative to the bone. */
  bounds: SkinImage['bounds'];
}

/** A skeleton with one set of images, and the frames that were computed for it. */
export class SkeletonSkin {
  readonly meshes: SkeletonMesh[] = [];
  private readonly _imagesByName = new Map<string, SlotImage | null>();
  /** Bone index by slot, -1 if missing. */
  private readonly _slotBones: number[];
  /** Computed frames by clip. Null: the rest pose. */
  private readonly _framesByClip = new Map<Clip | null, SkeletonFrame[]>();
  /** Transforms of the bones in the frame that was computed last. See `Rig.pose`. */
  private readonly _matrices: Float64Array;
  /** Texture file by slot. Null for slots without images. */
  private readonly _textureSources: (TextureSource | null)[] = [];

  constructor(
    private readonly _skeleton: Skeleton,
    private readonly _name: string,
  ) {
    const { rig, file } = _skeleton;
    this._slotBones = file.slots.map((slot) => rig.indexOf(slot.bone));
    this._matrices = new Float64Array(rig.boneCount * FLOATS_PER_BONE);
    this.createMeshes(file.slots);
  }

  get slotCount(): number {
    return this._slotBones.length;
  }

  slotIndex(name: string): number {
    return this._skeleton.file.slots.findIndex((slot) => slot.name === name);
  }

  /** Returns the cached frame that is nearest to `ms`, or the rest pose if `clip` is null. */
  frame(clip: Clip | null, ms: number): SkeletonFrame {
    let lastIndex = 0;
    let index = 0;
    if (clip) {
      lastIndex = Math.max(1, Math.round((clip.ms * FRAMES_PER_SECOND) / 1000));
      index = Math.max(0, Math.min(lastIndex, Math.round((ms / clip.ms) * lastIndex)));
    }
    let frames = this._framesByClip.get(clip);
    if (!frames) {
      frames = [];
      this._framesByClip.set(clip, frames);
    }
    frames[index] ??= this.computeFrame(clip, lastIndex > 0 ? index / lastIndex : 0);
    return frames[index];
  }

  /** Groups the slots into as few meshes as possible, because the renderer processes each mesh separately. */
  private createMeshes(slots: Slot[]): void {
    const opacityGroups = this._skeleton.rig.getOpacityGroups();
    let previousKey = '';
    slots.forEach((slot, i) => {
      const mesh = this.meshes.at(-1);
      const texture = this.findSlotTexture(slot);
      this._textureSources.push(texture?.source ?? null);
      // Slots without images join a neighbouring mesh.
      const slotKey = texture
        ? `${texture.source.uid} ${slot.additive} ${opacityGroups[this._slotBones[i]]}`
        : previousKey;
      if (mesh && slotKey === previousKey) mesh.slotCount++;
      else if (texture) {
        // Leading slots without images belong to the first mesh.
        const firstSlot = mesh ? mesh.firstSlot + mesh.slotCount : 0;
        this.meshes.push({
          texture,
          isAdditive: slot.additive ?? false,
          firstSlot,
          slotCount: i + 1 - firstSlot,
          groundSlotCount: countGroundSlots(slots, firstSlot),
        });
      }
      previousKey = slotKey;
    });
  }

  /**
   * Returns the slot's first texture, or null if it has no images. Reports an error if its images are in several files.
   */
  private findSlotTexture(slot: Slot): Texture | null {
    const names = [slot.image ?? slot.name];
    for (const clip of Object.values(this._skeleton.file.clips))
      for (const [, imageName] of clip.attachments?.[slot.name] ?? []) names.push(imageName);
    const textures = names.flatMap((name) => this.findImage(name)?.texture ?? []);
    if (textures.some(({ source }) => source !== textures[0].source)) {
      reportError(`character "${this._skeleton.name}": images of slot "${slot.name}" are in several files`);
    }
    return textures[0] ?? null;
  }

  private findImage(name: string): SlotImage | null {
    if (!name) return null;
    const cached = this._imagesByName.get(name);
    if (cached !== undefined) return cached;
    const { skins } = this._skeleton.file;
    const skinImage = skins[this._name]?.[name] ?? skins.default?.[name];
    const texture = skinImage ? this._skeleton.findRegion(skinImage.region) : null;
    if (skinImage && !texture) {
      reportError(`character "${this._skeleton.name}": the atlas has no region "${skinImage.region}"`);
    }
    const image: SlotImage | null = skinImage && texture ? { texture, bounds: skinImage.bounds } : null;
    this._imagesByName.set(name, image);
    return image;
  }

  /** `time` is from 0 to 1. */
  private computeFrame(clip: Clip | null, time: number): SkeletonFrame {
    const { slots } = this._skeleton.file;
    const matrices = this._matrices;
    this._skeleton.rig.pose(clip, time, matrices);
    const positions = new Float32Array(slots.length * FLOATS_PER_QUAD);
    const uvs = new Float32Array(slots.length * FLOATS_PER_QUAD);
    slots.forEach((slot, i) => {
      // 1e-6: tolerates rounding errors, because `time` is a frame index divided by the last one.
      const imageChange = clip?.attachments?.[slot.name]?.findLast(([from]) => from <= time + 1e-6);
      const image = this.findImage(imageChange?.[1] ?? slot.image ?? slot.name);
      // Hidden slots keep the position 0 for all vertices.
      if (!image || this._slotBones[i] < 0 || image.texture.source !== this._textureSources[i]) return;
      const [x, y, width, height] = image.bounds;
      const [a, b, c, d, tx, ty] = matrices.subarray(this._slotBones[i] * FLOATS_PER_BONE);
      let offset = i * FLOATS_PER_QUAD;
      const addVertex = (localX: number, localY: number): void => {
        positions[offset++] = a * localX + c * localY + tx;
        positions[offset++] = b * localX + d * localY + ty;
      };
      addVertex(x, y);
      addVertex(x + width, y);
      addVertex(x + width, y + height);
      addVertex(x, y + height);
      const { x0, y0, x1, y1, x2, y2, x3, y3 } = image.texture.uvs;
      uvs.set([x0, y0, x1, y1, x2, y2, x3, y3], i * FLOATS_PER_QUAD);
    });
    return { positions, uvs, alphas: this.meshes.map((mesh) => this.getOpacity(mesh)) };
  }

  /** Returns the opacity of a mesh in the current `_matrices`. All its slots have the same. */
  private getOpacity({ firstSlot, slotCount }: SkeletonMesh): number {
    for (let i = firstSlot; i < firstSlot + slotCount; i++) {
      if (this._slotBones[i] >= 0 && this._textureSources[i])
        return this._matrices[this._slotBones[i] * FLOATS_PER_BONE + OPACITY_INDEX];
    }
    return 1;
  }
}

/** Returns the number of consecutive slots on the ground, from `firstSlot` on. */
function countGroundSlots(slots: Slot[], firstSlot: number): number {
  let end = firstSlot;
  while (slots[end]?.ground) end++;
  return end - firstSlot;
}
