// Where the bones of a figure are at a moment of a clip.

import type { Bone, Clip, Ease, Key, Pose, SkeletonFile } from './skeletonFormat';

/** Numbers for each bone: a, b, c, d, tx, ty of its matrix, and its opacity. */
export const FLOATS_PER_BONE = 7;

interface Channel {
  bone: number;
  keys: Key[];
}

interface RigBone {
  parent: number;
  rest: Required<Pose>;
}

const RADIANS = Math.PI / 180;
const IDENTITY_POSE: Required<Pose> = { x: 0, y: 0, r: 0, sx: 1, sy: 1, a: 1 };

const EASES: Record<Ease, (t: number) => number> = {
  linear: (t) => t,
  in: (t) => t * t,
  out: (t) => t * (2 - t),
  step: () => 0,
};
const easeInOut = (t: number): number => 0.5 - Math.cos(Math.PI * t) / 2;

export class Rig {
  readonly boneCount: number;
  private readonly _joints: RigBone[];
  private readonly _indices = new Map<string, number>();
  private readonly _channels = new Map<Clip, Channel[]>();

  constructor({ bones, clips }: SkeletonFile) {
    this.boneCount = bones.length;
    this._joints = bones.map((bone, i) => {
      const parent = bone.parent === undefined ? -1 : (this._indices.get(bone.parent) ?? -1);
      this._indices.set(bone.name, i);
      return { parent, rest: restPoseOf(bone) };
    });
    for (const clip of Object.values(clips)) {
      const channels: Channel[] = [];
      // A clip may serve figures that lack some of its bones.
      for (const [name, keys] of Object.entries(clip.channels)) {
        const bone = this._indices.get(name);
        if (bone !== undefined && keys.length > 0) channels.push({ bone, keys: withEndKeys(keys) });
      }
      this._channels.set(clip, channels);
    }
  }

  indexOf(bone: string): number {
    return this._indices.get(bone) ?? -1;
  }

  /** For each bone which of the bones above it, itself included, ever change their opacity. */
  opacityGroups(): string[] {
    const fades = new Set<number>();
    this._joints.forEach((joint, i) => {
      if (joint.rest.a !== 1) fades.add(i);
    });
    for (const channels of this._channels.values())
      for (const { bone, keys } of channels)
        if (keys.some(([, pose]) => pose.a !== undefined)) fades.add(bone);
    const names: string[] = [];
    this._joints.forEach(({ parent }, i) => {
      names.push((parent < 0 ? '' : names[parent]) + (fades.has(i) ? `${i},` : ''));
    });
    return names;
  }

  /** `time` runs from 0 to 1; without a clip the bones rest. */
  pose(clip: Clip | null, time: number, out: Float64Array): void {
    const poses = this._joints.map((joint) => joint.rest);
    for (const { bone, keys } of (clip && this._channels.get(clip)) ?? [])
      poses[bone] = interpolatePose(poses[bone], keys, time);
    this._joints.forEach(({ parent }, i) => {
      const { x, y, r, sx, sy, a } = poses[i];
      const cos = Math.cos(r * RADIANS);
      const sin = Math.sin(r * RADIANS);
      const at = i * FLOATS_PER_BONE;
      const own = [cos * sx, sin * sx, -sin * sy, cos * sy, x, y, a];
      if (parent < 0) out.set(own, at);
      else appendMatrix(out, parent * FLOATS_PER_BONE, own, at);
    });
  }
}

function restPoseOf({ x, y, r, sx, sy, a }: Bone): Required<Pose> {
  return { x: x ?? 0, y: y ?? 0, r: r ?? 0, sx: sx ?? 1, sy: sy ?? 1, a: a ?? 1 };
}

/** Adds keys at 0 and 1 where they are missing. */
function withEndKeys(keys: Key[]): Key[] {
  const all = [...keys];
  if (all[0][0] > 0) all.unshift([0, {}]);
  if (all[all.length - 1][0] < 1) all.push([1, {}]);
  return all;
}

function interpolatePose(rest: Required<Pose>, keys: Key[], time: number): Required<Pose> {
  let next = 1;
  while (next < keys.length - 1 && keys[next][0] <= time) next++;
  const [from, first, ease] = keys[next - 1];
  const [to, second] = keys[next] ?? keys[next - 1];
  const passed = to > from ? Math.max(0, Math.min(1, (time - from) / (to - from))) : 1;
  const share = passed === 1 ? 1 : ease ? EASES[ease](passed) : easeInOut(passed);
  const at = (name: keyof Pose): number => {
    const a = first[name] ?? IDENTITY_POSE[name];
    return a + ((second[name] ?? IDENTITY_POSE[name]) - a) * share;
  };
  return {
    x: rest.x + at('x'),
    y: rest.y + at('y'),
    r: rest.r + at('r'),
    sx: rest.sx * at('sx'),
    sy: rest.sy * at('sy'),
    a: rest.a * at('a'),
  };
}

function appendMatrix(out: Float64Array, parent: number, own: number[], at: number): void {
  const [a, b, c, d, tx, ty, alpha] = own;
  const [pa, pb, pc, pd, px, py] = out.subarray(parent, parent + 6);
  out[at] = pa * a + pc * b;
  out[at + 1] = pb * a + pd * b;
  out[at + 2] = pa * c + pc * d;
  out[at + 3] = pb * c + pd * d;
  out[at + 4] = pa * tx + pc * ty + px;
  out[at + 5] = pb * tx + pd * ty + py;
  out[at + 6] = out[parent + 6] * alpha;
}
