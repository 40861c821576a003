// A figure's data made ready for drawing. The moments of a clip are worked out once, sixty to a second, and shared by
// all figures of the kind: three hundred of them cost little more than their places.

import type { Texture, TextureSource } from 'pixi.js';
import { reportError } from '../../base/report';
import { FLOATS_PER_BONE, Rig } from './rig';
import type { Clip, Picture, SkeletonFile, Slot } from './skeletonFormat';

const FRAMES_PER_MS = 60 / 1000;
/** Numbers for the four corners of a piece. */
export const FLOATS_PER_QUAD = 8;

/** One moment of a clip: corners and places in the atlas for all slots, opacities for all parts. */
export interface SkeletonFrame {
  positions: Float32Array;
  uvs: Float32Array;
  alphas: number[];
}

/** Neighbouring slots that are drawn in one go: same picture file, same opacity. */
interface SkeletonPart {
  texture: Texture;
  glow: boolean;
  from: number;
  count: number;
  /** How many slots, the first ones, lie on the ground: a flash of the figure leaves those as they are. */
  ground: number;
}

export class Skeleton {
  /** Has no clips: whatever it is asked to play ends at once. */
  static readonly EMPTY = new Skeleton('', { bones: [], slots: [], skins: {}, clips: {} }, () => null);
  private readonly _rig: Rig;
  private readonly _skins = new Map<string, SkeletonSkin>();
  private readonly _missing = new Set<string>();

  constructor(
    readonly name: string,
    readonly file: SkeletonFile,
    private readonly _regions: (name: string) => Texture | null,
  ) {
    this._rig = new Rig(file);
  }

  get clipNames(): string[] {
    return Object.keys(this.file.clips);
  }
  /** Length in ms; 0 and one log line when there is no such clip. */
  durationOf(clip: string): number {
    const found = this.clip(clip);
    if (!found && this !== Skeleton.EMPTY && !this._missing.has(clip)) {
      this._missing.add(clip);
      reportError(`figure "${this.name}" has no clip "${clip}"; it has ${this.clipNames.join(', ')}`);
    }
    return found?.ms ?? 0;
  }
  clip(name: string): Clip | null {
    return Object.hasOwn(this.file.clips, name) ? this.file.clips[name] : null;
  }

  skin(name = 'default'): SkeletonSkin {
    let skin = this._skins.get(name);
    if (!skin) {
      skin = new SkeletonSkin(this, name, this._rig, this._regions);
      this._skins.set(name, skin);
    }
    return skin;
  }
}

interface Piece {
  texture: Texture;
  box: Picture['box'];
}

export class SkeletonSkin {
  readonly parts: SkeletonPart[] = [];
  private readonly _pieces = new Map<string, Piece | null>();
  private readonly _bones: number[];
  /** The rest pose stands under null. */
  private readonly _frames = new Map<Clip | null, SkeletonFrame[]>();
  private readonly _matrices: Float64Array;
  private readonly _sources: (TextureSource | null)[] = [];

  constructor(
    private readonly _skeleton: Skeleton,
    private readonly _name: string,
    private readonly _rig: Rig,
    private readonly _regions: (name: string) => Texture | null,
  ) {
    const { slots } = _skeleton.file;
    this._bones = slots.map((slot) => _rig.indexOf(slot.bone));
    this._matrices = new Float64Array(_rig.boneCount * FLOATS_PER_BONE);
    this.splitIntoParts(slots);
  }

  get slotCount(): number {
    return this._bones.length;
  }

  slotIndex(name: string): number {
    return this._skeleton.file.slots.findIndex((slot) => slot.name === name);
  }

  /** The moment of a clip, or the rest pose. */
  frame(clip: Clip | null, ms: number): SkeletonFrame {
    const last = clip ? Math.max(1, Math.round(clip.ms * FRAMES_PER_MS)) : 0;
    const index = clip ? Math.max(0, Math.min(last, Math.round((ms / clip.ms) * last))) : 0;
    let frames = this._frames.get(clip);
    if (!frames) {
      frames = [];
      this._frames.set(clip, frames);
    }
    frames[index] ??= this.draw(clip, last > 0 ? index / last : 0);
    return frames[index];
  }

  private splitIntoParts(slots: Slot[]): void {
    const faders = this._rig.opacityGroups();
    let key = '';
    slots.forEach((slot, i) => {
      const part = this.parts.at(-1);
      const texture = this.textureOf(slot);
      this._sources.push(texture?.source ?? null);
      // A slot that never shows anything goes along with its neighbours.
      const own = texture ? `${texture.source.uid} ${slot.glow} ${faders[this._bones[i]]}` : key;
      if (part && own === key) part.count++;
      else if (texture) {
        const from = part ? part.from + part.count : 0;
        const raised = slots.findIndex((other, k) => k >= from && !other.ground);
        const ground = (raised < 0 ? slots.length : raised) - from;
        this.parts.push({ texture, glow: slot.glow ?? false, from, count: i + 1 - from, ground });
      }
      key = own;
    });
  }

  /** All that a slot ever shows must lie in one picture file. */
  private textureOf(slot: Slot): Texture | null {
    const names = [slot.picture ?? slot.name];
    for (const clip of Object.values(this._skeleton.file.clips))
      for (const [, picture] of clip.pictures?.[slot.name] ?? []) names.push(picture);
    const textures = names.flatMap((name) => this.pieceOf(name)?.texture ?? []);
    if (textures.some(({ source }) => source !== textures[0].source)) {
      reportError(`figure "${this._skeleton.name}": pieces of slot "${slot.name}" lie in several files`);
    }
    return textures[0] ?? null;
  }

  private pieceOf(name: string): Piece | null {
    if (!name) return null;
    const known = this._pieces.get(name);
    if (known !== undefined) return known;
    const { skins } = this._skeleton.file;
    const picture = skins[this._name]?.[name] ?? skins.default?.[name];
    const texture = picture ? this._regions(picture.region) : null;
    if (picture && !texture) {
      reportError(`figure "${this._skeleton.name}": the atlas has no piece "${picture.region}"`);
    }
    const piece = picture && texture ? { texture, box: picture.box } : null;
    this._pieces.set(name, piece);
    return piece;
  }

  private draw(clip: Clip | null, time: number): SkeletonFrame {
    const { slots } = this._skeleton.file;
    const matrices = this._matrices;
    this._rig.pose(clip, time, matrices);
    const positions = new Float32Array(slots.length * FLOATS_PER_QUAD);
    const uvs = new Float32Array(slots.length * FLOATS_PER_QUAD);
    slots.forEach((slot, i) => {
      const turned = clip?.pictures?.[slot.name]?.findLast(([from]) => from <= time + 1e-6)?.[1];
      const piece = this.pieceOf(turned ?? slot.picture ?? slot.name);
      if (!piece || this._bones[i] < 0 || piece.texture.source !== this._sources[i]) return;
      const [x, y, width, height] = piece.box;
      const [a, b, c, d, tx, ty] = matrices.subarray(this._bones[i] * FLOATS_PER_BONE);
      let at = i * FLOATS_PER_QUAD;
      const corner = (cx: number, cy: number): void => {
        positions[at++] = a * cx + c * cy + tx;
        positions[at++] = b * cx + d * cy + ty;
      };
      corner(x, y);
      corner(x + width, y);
      corner(x + width, y + height);
      corner(x, y + height);
      const { x0, y0, x1, y1, x2, y2, x3, y3 } = piece.texture.uvs;
      uvs.set([x0, y0, x1, y1, x2, y2, x3, y3], i * FLOATS_PER_QUAD);
    });
    const alphas = this.parts.map(({ from, count }) => {
      for (let i = from; i < from + count; i++) {
        if (this._bones[i] >= 0 && this._sources[i]) return matrices[this._bones[i] * FLOATS_PER_BONE + 6];
      }
      return 1;
    });
    return { positions, uvs, alphas };
  }
}
