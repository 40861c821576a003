import type { Bone, Clip, Ease, Key, Pose, SkeletonFile } from './skeletonFormat';

/** Values per bone: a, b, c, d, tx, ty of its matrix, and its opacity. */
export const FLOATS_PER_BONE = 7;
export const OPACITY_INDEX = 6;

interface Channel {
  bone: number;
  keys: Key[];
}

interface RigBone {
  parent: number;
  restPose: Required<Pose>;
}

const RADIANS_PER_DEGREE = Math.PI / 180;
const IDENTITY_POSE: Required<Pose> = { x: 0, y: 0, r: 0, sx: 1, sy: 1, a: 1 };

const EASES: Record<Ease, (t: number) => number> = {
  linear: (t) => t,
  in: (t) => t * t,
  out: (t) => t * (2 - t),
  step: () => 0,
};
const easeInOut = (t: number): number => 0.5 - Math.cos(Math.PI * t) / 2;

/** Computes the transforms of a skeleton's bones at a time of a clip. */
export class Rig {
  readonly boneCount: number;
  private readonly _bones: RigBone[];
  private readonly _boneIndices = new Map<string, number>();
  private readonly _channelsByClip = new Map<Clip, Channel[]>();

  constructor({ bones, clips }: SkeletonFile) {
    this.boneCount = bones.length;
    this._bones = bones.map((bone, i) => {
      const parent = bone.parent === undefined ? -1 : (this._boneIndices.get(bone.parent) ?? -1);
      this._boneIndices.set(bone.name, i);
      return { parent, restPose: restPoseOf(bone) };
    });
    for (const clip of Object.values(clips)) {
      const channels: Channel[] = [];
      // Clips may contain bones that this skeleton lacks.
      for (const [name, keys] of Object.entries(clip.channels)) {
        const bone = this._boneIndices.get(name);
        if (bone !== undefined && keys.length > 0) channels.push({ bone, keys: withEndKeys(keys) });
      }
      this._channelsByClip.set(clip, channels);
    }
  }

  indexOf(bone: string): number {
    return this._boneIndices.get(bone) ?? -1;
  }

  /**
   * Returns the opacity group of each bone. Bones of the same group always have the same opacity. A group is named after
   * the bones that change the opacity, such as "2,5," if bone 5 is in bone 2.
   */
  getOpacityGroups(): string[] {
    const fadingBones = new Set<number>();
    this._bones.forEach((bone, i) => {
      if (bone.restPose.a !== 1) fadingBones.add(i);
    });
    for (const channels of this._channelsByClip.values())
      for (const { bone, keys } of channels)
        if (keys.some(([, pose]) => pose.a !== undefined)) fadingBones.add(bone);
    const opacityGroups: string[] = [];
    this._bones.forEach(({ parent }, i) => {
      const parentGroup = parent < 0 ? '' : opacityGroups[parent];
      opacityGroups.push(fadingBones.has(i) ? `${parentGroup}${i},` : parentGroup);
    });
    return opacityGroups;
  }

  /** Writes matrices and opacities of all bones to `out`. `time` is from 0 to 1. Null: the rest pose. */
  pose(clip: Clip | null, time: number, out: Float64Array): void {
    const poses = this._bones.map((bone) => bone.restPose);
    for (const { bone, keys } of (clip && this._channelsByClip.get(clip)) ?? [])
      poses[bone] = interpolatePose(poses[bone], keys, time);
    this._bones.forEach(({ parent }, i) => {
      const { x, y, r, sx, sy, a } = poses[i];
      const cos = Math.cos(r * RADIANS_PER_DEGREE);
      const sin = Math.sin(r * RADIANS_PER_DEGREE);
      const offset = i * FLOATS_PER_BONE;
      const localMatrix = [cos * sx, sin * sx, -sin * sy, cos * sy, x, y, a];
      if (parent < 0) out.set(localMatrix, offset);
      else appendMatrix(out, parent * FLOATS_PER_BONE, localMatrix, offset);
    });
  }
}

function restPoseOf({ x, y, r, sx, sy, a }: Bone): Required<Pose> {
  return { x: x ?? 0, y: y ?? 0, r: r ?? 0, sx: sx ?? 1, sy: sy ?? 1, a: a ?? 1 };
}

/** Adds keys with the rest pose at 0 and 1 if they are missing. */
function withEndKeys(keys: Key[]): Key[] {
  const result = [...keys];
  if (result[0][0] > 0) result.unshift([0, {}]);
  if (result[result.length - 1][0] < 1) result.push([1, {}]);
  return result;
}

/** Returns the pose of a bone at a time from 0 to 1, between the keys before and after it. */
function interpolatePose(rest: Required<Pose>, keys: Key[], time: number): Required<Pose> {
  let nextIndex = 1;
  while (nextIndex < keys.length - 1 && keys[nextIndex][0] <= time) nextIndex++;
  const [previousTime, previousPose, ease] = keys[nextIndex - 1];
  const [nextTime, nextPose] = keys[nextIndex] ?? keys[nextIndex - 1];
  const hasDuration = nextTime > previousTime;
  const progress = hasDuration ? (time - previousTime) / (nextTime - previousTime) : 1;
  const applyEase = ease ? EASES[ease] : easeInOut;
  // "step" reaches the next pose only at the end.
  const easedProgress = progress >= 1 ? 1 : applyEase(Math.max(0, progress));
  const interpolate = (name: keyof Pose): number => {
    const from = previousPose[name] ?? IDENTITY_POSE[name];
    const to = nextPose[name] ?? IDENTITY_POSE[name];
    return from + (to - from) * easedProgress;
  };
  return {
    x: rest.x + interpolate('x'),
    y: rest.y + interpolate('y'),
    r: rest.r + interpolate('r'),
    sx: rest.sx * interpolate('sx'),
    sy: rest.sy * interpolate('sy'),
    a: rest.a * interpolate('a'),
  };
}

/** Multiplies the matrix at `parentOffset` by `localMatrix`, and writes the result to `offset`. */
function appendMatrix(out: Float64Array, parentOffset: number, localMatrix: number[], offset: number): void {
  const [a, b, c, d, tx, ty, alpha] = localMatrix;
  const [pa, pb, pc, pd, px, py] = out.subarray(parentOffset, parentOffset + 6);
  out[offset] = pa * a + pc * b;
  out[offset + 1] = pb * a + pd * b;
  out[offset + 2] = pa * c + pc * d;
  out[offset + 3] = pb * c + pd * d;
  out[offset + 4] = pa * tx + pc * ty + px;
  out[offset + 5] = pb * tx + pd * ty + py;
  out[offset + OPACITY_INDEX] = out[parentOffset + OPACITY_INDEX] * alpha;
}
