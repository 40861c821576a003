// Figures and effects that are put together from pieces and move. Written by the content build, read by the skeleton
// player. Lengths are in the figure's own units, y downwards, the feet at (0, 0); angles are degrees, clockwise.

export interface SkeletonFile {
  /** Parents before their children. */
  bones: Bone[];
  /** What is drawn, the lowest first. */
  slots: Slot[];
  /** Per skin the pictures by name. A skin takes from "default" what it lacks. */
  skins: Record<string, Record<string, Picture>>;
  clips: Record<string, Clip>;
}

/** A figure in finer pieces: the rest is that of another file. */
export interface HighResFile {
  like: string;
  skins: SkeletonFile['skins'];
}

/**
 * A point that turns and scales what hangs on it. A group of pieces that moves as one ("all", "torso") is a bone
 * without a slot.
 */
export interface Bone extends Pose {
  name: string;
  parent?: string;
}

/**
 * Of a bone: its rest pose, x and y counted from the parent's point. Of a key: the change against the rest pose;
 * x, y and r are added, sx, sy and a (opacity) are factors. What is absent changes nothing.
 */
export interface Pose {
  x?: number;
  y?: number;
  r?: number;
  sx?: number;
  sy?: number;
  a?: number;
}

export interface Slot {
  name: string;
  bone: string;
  /** Picture that it shows at rest; by default the one of its own name, none when empty. */
  picture?: string;
  /** Light, that is added to what lies below. */
  glow?: true;
  /** Lies on the ground: a flash of the figure leaves it as it is. */
  ground?: true;
}

export interface Picture {
  /** Name in the atlas. */
  region: string;
  /** Where it lies around its bone: left, top, width, height. */
  box: [number, number, number, number];
}

export interface Clip {
  ms: number;
  /** Keys by bone, in the order of time. At 0 and 1 the bone rests when no key says otherwise. */
  channels: Record<string, Key[]>;
  /** By slot, from when on it shows which picture; an empty name shows none. */
  pictures?: Record<string, [time: number, picture: string][]>;
}

/** Time from 0 to 1, and how the motion goes on from this key to the next; by default it eases in and out. */
export type Key = [time: number, pose: Pose, ease?: Ease];

export type Ease = 'linear' | 'in' | 'out' | 'step';
