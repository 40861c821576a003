// File format of skeletal animations. Written by the content build, read by the game. Lengths are in the skeleton's own
// units, y points down, and the feet are at (0, 0). Angles are in degrees, clockwise.

export interface SkeletonFile {
  /** Parents precede their children. */
  bones: Bone[];
  /** Drawn images, bottom to top. */
  slots: Slot[];
  /** Images by skin and name. Images that a skin lacks are taken from "default". */
  skins: Record<string, Record<string, SkinImage>>;
  clips: Record<string, Clip>;
}

/** Images in higher resolution for another skeleton. */
export interface HighResFile {
  /** Skeleton file with the bones, slots and clips. */
  baseFile: string;
  skins: SkeletonFile['skins'];
}

/** A joint that transforms its slots and child bones. Bones without a slot ("all", "torso") move a group. */
export interface Bone extends Pose {
  name: string;
  parent?: string;
}

/**
 * For a bone, this is the rest pose relative to its parent. For a key, it is a change of the rest pose: x, y and r are
 * added, and sx, sy and a are multiplied. Absent values change nothing.
 */
export interface Pose {
  x?: number;
  y?: number;
  /** Rotation. */
  r?: number;
  /** Scale. */
  sx?: number;
  sy?: number;
  /** Opacity. */
  a?: number;
}

export interface Slot {
  name: string;
  bone: string;
  /** Image in the rest pose. Default: the slot's name. Empty: none. */
  image?: string;
  /** Uses additive blending. */
  additive?: true;
  /** True for images on the ground, such as shadows, which don't flash with the character. */
  ground?: true;
}

export interface SkinImage {
  /** Region in the atlas. */
  region: string;
  /** Rectangle relative to the bone: left, top, width, height. */
  bounds: [number, number, number, number];
}

export interface Clip {
  ms: number;
  /** Keyframes by bone, sorted by time. Without keys at 0 and 1, the bone is in its rest pose there. */
  channels: Record<string, Key[]>;
  /** Image changes by slot, sorted by time. An empty name hides the slot. */
  attachments?: Record<string, [time: number, image: string][]>;
}

/** Keyframe: time from 0 to 1, and the easing to the next key, "in-out" by default. */
export type Key = [time: number, pose: Pose, ease?: Ease];

export type Ease = 'linear' | 'in' | 'out' | 'step';
