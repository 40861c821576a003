// Types of characters and their animations.

import type { Body } from '../art/bodies';
import type { Hat } from '../art/hats';
import type { Recolor } from '../art/icons';
import type { Offhand, Weapon } from '../art/weapons';

/** Careers of heroes, and monsters. The kind determines the default design and the rest pose. */
export type CharacterKind = 'sword' | 'pike' | 'archer' | 'cavalry' | 'sorcerer' | 'monster';

/** Design of a character. Missing values come from the default design of its kind. */
export interface CharacterDesign {
  id: string;
  name: string;
  kind: CharacterKind;
  /** Emoji used as the head, by its name in Fluent Emoji: "cat-face". */
  head: string;
  recolor?: Recolor;
  /** Colour of the hands, by default the head's colour. */
  handColor?: string;
  body?: Body;
  /** Colours of the clothes, their edges, and the boots. */
  clothingColor?: string;
  accentColor?: string;
  bootColor?: string;
  hat?: Hat;
  hatColor?: string;
  weapon?: Weapon;
  weaponColor?: string;
  offhand?: Offhand;
  offhandColor?: string;
  /** Colour of the cape. Without it, the character has none. */
  capeColor?: string;
  /** Colours of the horse and its mane. */
  horseColors?: [string, string];
  /** Size of the head emoji, 60 by default. The whole character is about 100 high. */
  headSize?: number;
  /** Distance by which the head is lower than usual. */
  headOffsetY?: number;
  /** False removes the angry eyebrows. */
  brows?: false;
  /** Draws eyes and a mouth, for heads without a face. */
  face?: true;
  /** Adds armour on the shoulders. */
  shoulderPads?: true;
  /** Draws feet for a character without a body. */
  feet?: true;
  /** Large characters are drawn twice as large. The images of each group are loaded together. */
  large?: 'giants' | 'bosses';
}

/** Movable part of a character, drawn relative to its pivot. */
export interface CharacterPart {
  slot: string;
  svg: string;
  /** Position of the pivot. The feet of the character are at (0, 0), and y points down. */
  x: number;
  y: number;
  /** Part that this one moves with, around the same pivot. */
  parent?: string;
  /** Only visible while a clip shows it. */
  hidden?: true;
}

/**
 * Changes to the rest pose, with the short names of the animation format. Position (x, y) and rotation in degrees (r)
 * are added. Scale (s for both directions, or sx and sy) and opacity (a) are factors.
 */
export interface Pose {
  x?: number;
  y?: number;
  r?: number;
  sx?: number;
  sy?: number;
  a?: number;
  s?: number;
}
export type Ease = 'linear' | 'in' | 'out' | 'step';
/** `time` is a fraction of the clip. `ease` is the easing until the next keyframe. */
export type Keyframe = [time: number, pose: Pose, ease?: Ease];

export interface Clip {
  ms: number;
  loop?: true;
  /** Time of impact, as a fraction of the clip. */
  hit?: number;
  /** Keyframes by part. */
  channels: Record<string, Keyframe[]>;
  /** Drawings by slot, for slots that change theirs: [time, name of the drawing from then on]. "" hides the slot. */
  attachments?: Record<string, [time: number, part: string][]>;
}
