// Styles to spread on texts: <Text {...style.label} text="商店" />

import type { TextProps } from '#screen/elements';
import { BUTTONS, type ButtonKind, color } from './palette';

type Style = Partial<TextProps>;

const displayStyle = (
  fontSize: number,
  line: number,
  outline: string = color.ink,
  more: Style = {},
): Style => ({
  font: 'display',
  fontSize,
  color: color.white,
  outline: { width: line, color: outline },
  align: 'center',
  valign: 'middle',
  ...more,
});

const SIZES = { 84: [38, 8], 64: [27, 6], 52: [22, 5] } as const;
export type ButtonHeight = keyof typeof SIZES;

export const style = {
  /** The word of a button. */
  button: (kind: ButtonKind, height: ButtonHeight): Style => {
    const [size, line] = SIZES[height];
    return displayStyle(size, line, BUTTONS[kind].line, {
      drop: 2,
      color: kind === 'off' ? '#f4f1f8' : color.white,
      autoSize: 'shrink',
      letterSpacing: height === 84 ? 3 : 0.5,
    });
  },
  result: displayStyle(54, 7, '#8a3b06', { drop: 2.5 }),
  ribbon: displayStyle(34, 7, '#6f0f28', { drop: 2.5, letterSpacing: 3 }),
  ribbonIndigo: displayStyle(34, 7, color.indigoDark, { drop: 2.5, letterSpacing: 3 }),
  tab: displayStyle(24, 5),
  /** The word under an icon. */
  label: displayStyle(22, 5.4),
  hud: displayStyle(20, 4.4),
  hudGold: displayStyle(21, 4.5, color.ink, { color: color.gold }),
  name: displayStyle(25, 5.5, color.ink, { align: 'left' }),
  /** An amount in a cell. Where it is long, it stands over the border. */
  count: displayStyle(22, 5, color.ink, { align: 'right', singleLine: true }),
  heading: { font: 'display', fontSize: 25, color: color.heading, valign: 'middle' } as Style,
  body: { fontSize: 20, weight: 700, leading: 10, color: color.text } as Style,
  bodySoft: { fontSize: 18, weight: 500, leading: 8, color: color.textSoft } as Style,
  /** What a hero or an item can do: name and value. */
  attribute: { font: 'display', fontSize: 21, color: color.text, valign: 'middle' } as Style,
  /** Small words on a dark ground. */
  dense: {
    fontSize: 19,
    weight: 900,
    color: color.white,
    outline: { width: 4.2, color: color.ink },
    align: 'center',
    valign: 'middle',
  } as Style,
};
