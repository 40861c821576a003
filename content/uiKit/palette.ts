// Colours of the game.

import { careerNames } from '../../src/data/careers';
import { qualityNames } from '../../src/data/qualities';

export const color = {
  outline: '#2b1a3c',
  text: '#5a3422',
  textSecondary: '#8f6446',
  heading: '#8a4a1c',
  accent: '#c2410c',
  positive: '#1d7a2e',
  negative: '#d9304a',
  gold: '#ffe27a',
  white: '#ffffff',
  indigoDark: '#1f1a5e',
  /** For overlays that dim a screen. */
  overlay: '#180e38',
} as const;

export interface Quality {
  name: string;
  /** Gradient of frames around items and heroes. */
  frame: { light: string; dark: string };
  /** Gradient of the background inside the frame. */
  fill: { light: string; dark: string };
}

/** White, green, blue, purple, gold, red and cyan. They also differ in brightness, for colour-blind players. */
const QUALITY_COLORS: Omit<Quality, 'name'>[] = [
  { frame: { light: '#e4e2ee', dark: '#9d99b5' }, fill: { light: '#c9c6da', dark: '#8e8aa8' } },
  { frame: { light: '#8fe45e', dark: '#2f8a34' }, fill: { light: '#6cc548', dark: '#1f7a38' } },
  { frame: { light: '#7fd4ff', dark: '#2672dd' }, fill: { light: '#6cc4ff', dark: '#2f7ae6' } },
  { frame: { light: '#c98cff', dark: '#6426bc' }, fill: { light: '#a45cf2', dark: '#5a1fb8' } },
  { frame: { light: '#ffe27a', dark: '#e0820e' }, fill: { light: '#ffe066', dark: '#ffa51f' } },
  { frame: { light: '#ff8a7c', dark: '#a81434' }, fill: { light: '#e23c40', dark: '#8a0c38' } },
  { frame: { light: '#8ff7e6', dark: '#d64fc0' }, fill: { light: '#5fdcd8', dark: '#b545d0' } },
];
/** Indexed by quality, from 1 to 7. There is no quality 0. */
export const QUALITIES: (Quality | null)[] = [
  null,
  ...QUALITY_COLORS.map((colors, i) => ({ name: qualityNames[i + 1], ...colors })),
];

export interface Career {
  name: string;
  /** Name of the icon. */
  symbol: string;
  /** Gradient of the badge. */
  topColor: string;
  bottomColor: string;
}

/** Indexed by the career numbers of the tables. 0 means all careers. */
export const CAREERS: Career[] = [
  { symbol: 'star-formation', topColor: '#ffd04a', bottomColor: '#e58a12' }, // all
  { symbol: 'broadsword', topColor: '#ff6a5e', bottomColor: '#c9263f' }, // swordsmen
  { symbol: 'barbed-spear', topColor: '#5aa7ff', bottomColor: '#2454cf' }, // pikemen
  { symbol: 'pocket-bow', topColor: '#7ed957', bottomColor: '#2f8f36' }, // archers
  { symbol: 'horse-head', topColor: '#ffb340', bottomColor: '#d9700f' }, // cavalry
  { symbol: 'wizard-staff', topColor: '#b88bff', bottomColor: '#6a35d6' }, // sorcerers
].map((colors, career) => ({ name: careerNames[career], ...colors }));

export interface ButtonColors {
  /** Gradient from top to bottom. */
  top: string;
  bottom: string;
  /** Narrow darker edge below the gradient, which makes buttons look raised. */
  bottomEdge: string;
  /** Outline colour of the label and of symbols. */
  outline: string;
}

export const BUTTON_COLORS = {
  /** Primary button, one per screen. */
  primary: { top: '#ffe36b', bottom: '#ffa51f', bottomEdge: '#d2690c', outline: '#8a3b06' },
  /** Secondary buttons. */
  secondary: { top: '#7cd7ff', bottom: '#2f8ff2', bottomEdge: '#1c5cbf', outline: '#123a86' },
  /** For closing, leaving and deleting. */
  danger: { top: '#ff9482', bottom: '#e23a4e', bottomEdge: '#a31c38', outline: '#6f0f28' },
  /** Requires a rewarded ad. */
  ad: { top: '#c9a2ff', bottom: '#7b45ea', bottomEdge: '#4f25ab', outline: '#34147c' },
  /** For purchases with money, and for accepting. */
  confirm: { top: '#b4ee63', bottom: '#46b43c', bottomEdge: '#2a7f2c', outline: '#17561f' },
  /** Disabled buttons. */
  off: { top: '#d5d0de', bottom: '#aaa4b8', bottomEdge: '#7f7891', outline: '#5d5670' },
} satisfies Record<string, ButtonColors>;
export type ButtonKind = keyof typeof BUTTON_COLORS;

/** Kinds of buttons by how the player pays for the action. */
export const BUTTON_KINDS_BY_PAYMENT = {
  money: 'confirm',
  ad: 'ad',
  goods: 'primary',
  free: 'primary',
} as const satisfies Record<string, ButtonKind>;
export type Payment = keyof typeof BUTTON_KINDS_BY_PAYMENT;
