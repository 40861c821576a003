// Text styles, to be spread into text elements: <Text {...style.label} text="商店" />

import type { TextProps } from '#screen/elements';
import { BUTTON_COLORS, type ButtonKind, color } from './palette';

type Style = Partial<TextProps>;

/** Style in the display font: white and centred, with an outline. `overrides` replaces other properties. */
const displayStyle = (
  fontSize: number,
  outlineWidth: number,
  { outlineColor = color.outline, ...overrides }: Style & { outlineColor?: string } = {},
): Style => ({
  font: 'display',
  fontSize,
  color: color.white,
  outline: { width: outlineWidth, color: outlineColor },
  align: 'center',
  valign: 'middle',
  ...overrides,
});

/** Styles of labels by button height. */
const BUTTON_LABELS = {
  84: { fontSize: 38, outlineWidth: 8, letterSpacing: 3 },
  64: { fontSize: 27, outlineWidth: 6, letterSpacing: 0.5 },
  52: { fontSize: 22, outlineWidth: 5, letterSpacing: 0.5 },
} as const;
export type ButtonHeight = keyof typeof BUTTON_LABELS;

export const style = {
  /** Button label. */
  button: (kind: ButtonKind, height: ButtonHeight): Style => {
    const { fontSize, outlineWidth, letterSpacing } = BUTTON_LABELS[height];
    return displayStyle(fontSize, outlineWidth, {
      outlineColor: BUTTON_COLORS[kind].outline,
      shadowOffset: 2,
      color: kind === 'off' ? '#f4f1f8' : color.white,
      autoSize: 'shrink',
      letterSpacing,
    });
  },
  /** Title of a result, such as a victory. */
  result: displayStyle(54, 7, { outlineColor: '#8a3b06', shadowOffset: 2.5 }),
  resultIndigo: displayStyle(54, 7, { outlineColor: color.indigoDark, shadowOffset: 2.5 }),
  ribbon: displayStyle(34, 7, { outlineColor: '#6f0f28', shadowOffset: 2.5, letterSpacing: 3 }),
  ribbonIndigo: displayStyle(34, 7, { outlineColor: color.indigoDark, shadowOffset: 2.5, letterSpacing: 3 }),
  tab: displayStyle(24, 5),
  /** Label below an icon. */
  label: displayStyle(22, 5.4),
  /** Numbers and short texts on images and dark backgrounds. */
  hud: displayStyle(20, 4.4),
  hudGold: displayStyle(21, 4.5, { color: color.gold }),
  /** Name of a hero, a player or an item on an image. */
  name: displayStyle(25, 5.5, { align: 'left' }),
  /** Item count in a cell, readable on phones even if the cell is scaled down to 64 %. */
  count: displayStyle(28, 6, { align: 'right', autoSize: 'shrink', singleLine: true }),
  heading: { font: 'display', fontSize: 25, color: color.heading, valign: 'middle' } satisfies Style,
  body: { fontSize: 20, weight: 700, leading: 10, color: color.text } satisfies Style,
  bodySecondary: { fontSize: 18, weight: 500, leading: 8, color: color.textSecondary } satisfies Style,
  /** Attribute of a hero or an item: name and value. */
  attribute: { font: 'display', fontSize: 21, color: color.text, valign: 'middle' } satisfies Style,
  /** Small text on a dark background. */
  caption: {
    fontSize: 19,
    weight: 900,
    color: color.white,
    outline: { width: 4.2, color: color.outline },
    align: 'center',
    valign: 'middle',
  } satisfies Style,
};
