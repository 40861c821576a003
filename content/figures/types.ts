import type { Body } from '../art/bodies';
import type { Hat } from '../art/hats';
import type { Recolour } from '../art/icons';
import type { Offhand, Weapon } from '../art/weapons';

export type FigureKind = 'sword' | 'pike' | 'archer' | 'cavalry' | 'sorcerer' | 'beast';

/** What a designer says of a figure; the kind's usual clothes fill the rest. */
export interface FigureDesign {
  id: string;
  name: string;
  kind: FigureKind;
  /** Colour icon that is the head. */
  head: string;
  recolour?: Recolour;
  /** Colour of the hands; by default that of the head. */
  fur?: string;
  body?: Body;
  cloth?: string;
  trim?: string;
  boots?: string;
  hat?: Hat;
  hatColor?: string;
  weapon?: Weapon;
  weaponColor?: string;
  offhand?: Offhand;
  offhandColor?: string;
  cape?: string;
  /** Colours of the horse and its mane. */
  horse?: [string, string];
  headSize?: number;
  headDrop?: number;
  /** Without its angry brows a figure looks friendly. */
  brows?: false;
  /** Eyes and mouth for heads that have no face. */
  face?: true;
  pads?: true;
  /** Feet below a figure without a body. */
  feet?: true;
  /** Bosses are drawn twice as large. */
  boss?: true;
}

/** One cut-out piece, drawn around its pivot. */
export interface Piece {
  slot: string;
  svg: string;
  /** Pivot in the figure: feet at (0, 0), y downwards. */
  x: number;
  y: number;
  /** Moves with this piece, around the same pivot. */
  parent?: string;
  /** Seen only while a clip shows it. */
  hidden?: true;
}

/** Added to the rest pose; sx, sy, a (opacity) and s (size of the shadow) are factors. */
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
export type Keyframe = [time: number, pose: Pose, ease?: Ease];

export interface Clip {
  ms: number;
  loop?: true;
  /** Share of the clip at which the blow lands. */
  hit?: number;
  channels: Record<string, Keyframe[]>;
  /** Pieces that come and go: from when on which drawing is seen, none when empty. */
  shows?: Record<string, [time: number, piece: string][]>;
}
