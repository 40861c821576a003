// Faces of what is pressed: buttons, tabs, check boxes. Outer sizes include the ink line.

import type { Picture } from '#screen/elements';
import { mix } from '../art/color';
import { draw, INK, picture } from '../art/svg';
import { BUTTONS, type ButtonKind } from './palette';
import { box, once, SHADOW } from './shapes';
import type { ButtonHeight } from './text';

const BUTTON = {
  84: { line: 4, radius: 26, inset: 32 },
  64: { line: 3, radius: 20, inset: 26 },
  52: { line: 3, radius: 17, inset: 22 },
} as const;

/** Room that a button's picture needs below the button for its hard shadow. */
export const BUTTON_SHADOW = 4;

/** Face of a push button. The word stands 3 above the middle. */
export function buttonFace(kind: ButtonKind, height: ButtonHeight = 64): Picture {
  return once(`button ${kind} ${height}`, () => {
    const { line, radius, inset } = BUTTON[height];
    const width = inset * 2 + 4;
    return picture(width, height + BUTTON_SHADOW, face(width, height, line, radius, BUTTONS[kind]), {
      nine: [inset, inset, 30, 30],
    });
  });
}

type Face = { top: string; bottom: string; lip: string };

function face(width: number, height: number, line: number, radius: number, colors: Face): string {
  const { top, bottom, lip } = colors;
  const inner = radius - line;
  const w = width - 2 * line;
  const h = height - 2 * line;
  return draw((paint) => {
    const body = paint.linear([
      [0, top],
      [0.78, bottom],
      [1, bottom],
    ]);
    const gloss = paint.linear([
      [0, '#ffffff', 0.42],
      [1, '#ffffff', 0.06],
    ]);
    return `
      ${box(0, BUTTON_SHADOW, width, height, radius, SHADOW, 'opacity=".34"')}
      ${box(0, 0, width, height, radius, INK)}
      ${box(line, line, w, h, inner, lip)}
      ${box(line, line, w, h - 7, inner, body)}
      <path d="M${line} ${line + inner} a${inner} ${inner} 0 0 1 ${inner} ${-inner} h${w - 2 * inner} a${inner} ${inner} 0 0 1 ${inner} ${inner} v2.5 a${inner} ${inner} 0 0 0 ${-inner} ${-inner} h${2 * inner - w} a${inner} ${inner} 0 0 0 ${-inner} ${inner}z" fill="#fff" opacity=".7"/>
      ${box(line + 5, line + 4, w - 10, height * 0.4, Math.min(13, inner - 3), gloss)}`;
  });
}

/** A slanted stroke of light, as high as the inside of a button. */
export function shineStroke(height: ButtonHeight): Picture {
  return once(`shine ${height}`, () => {
    const h = height - 15;
    const body = draw((paint) => {
      const light = paint.linear(
        [
          [0, '#ffffff', 0],
          [0.5, '#ffffff', 0.9],
          [1, '#ffffff', 0],
        ],
        0,
        0,
        1,
        0,
      );
      return `<path d="M22 0 H62 L40 ${h} H0Z" fill="${light}"/>`;
    });
    return picture(62, h, body);
  });
}

const MARKS = {
  cross: 'M-7 -7 L7 7 M7 -7 L-7 7',
  plus: 'M0 -8 V8 M-8 0 H8',
  minus: 'M-8 0 H8',
  left: 'M4 -9 L-5 0 L4 9',
  right: 'M-4 -9 L5 0 L-4 9',
  help: 'M-6 -5 Q-6 -11 0 -11 Q7 -11 7 -5 Q7 -1 0 1 V3 M0 10.5 V11',
  none: '',
};
export type Mark = keyof typeof MARKS;

/** A small square button: closing, adding, choosing. */
export function squareFace(kind: ButtonKind, size: number, mark: Mark = 'none'): Picture {
  return once(`square ${kind} ${size} ${mark}`, () => {
    const line = size < 40 ? 2.5 : 3;
    const colors = BUTTONS[kind];
    const scale = size / 54;
    const sign = MARKS[mark]
      ? `<g transform="translate(${size / 2} ${size / 2 - 2}) scale(${scale * 1.15})" fill="none" stroke-linecap="round" stroke-linejoin="round">
          <path d="${MARKS[mark]}" stroke="${colors.line}" stroke-width="10"/>
          <path d="${MARKS[mark]}" stroke="#fff" stroke-width="5"/></g>`
      : '';
    return picture(size, size + BUTTON_SHADOW, face(size, size, line, size / 3, colors) + sign);
  });
}

export function tab(chosen: boolean): Picture {
  return once(`tab ${chosen}`, () => {
    const height = chosen ? 58 : 50;
    const [top, bottom] = chosen ? ['#ffe98a', '#ffa51f'] : ['#6b69cf', '#3a3594'];
    const body = draw(
      (paint) => `
      ${box(0, 0, 56, height, 16, INK)}
      ${box(3, 3, 50, height - 6, 13, mix(top, '#ffffff', 0.6))}
      ${box(3, 5.5, 50, height - 8.5, 12.5, paint(top, bottom))}`,
    );
    return picture(56, height, body, { nine: [22, 22, 20, 20] });
  });
}

export function checkBox(checked: boolean): Picture {
  return once(`check ${checked}`, () => {
    const tick = 'M9 17 L15 23 L26 10';
    const body = draw((paint) =>
      checked
        ? `${box(0, 0, 34, 34, 11, INK)}${box(3, 3, 28, 28, 8, paint('#b4ee63', '#46b43c'))}
          <g fill="none" stroke-linecap="round" stroke-linejoin="round">
          <path d="${tick}" stroke="#17561f" stroke-width="8.5"/><path d="${tick}" stroke="#fff" stroke-width="4.6"/></g>`
        : `${box(0, 0, 34, 34, 11, INK)}${box(3, 3, 28, 28, 8, '#d9b27c')}${box(3, 6, 28, 25, 8, '#f1d7ae')}`,
    );
    return picture(34, 34, body);
  });
}
