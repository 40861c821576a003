// Frames and plates as pictures in nine slices. Outer sizes include the ink line.

import type { Picture } from '#screen/elements';
import { mix } from '../art/color';
import { draw, INK, picture } from '../art/svg';
import { BUTTONS, type ButtonKind, CAREERS, QUALITIES } from './palette';
import type { ButtonHeight } from './text';

const cache = new Map<string, Picture>();

/** Equal arguments give the same picture, drawn once. */
function once(key: string, make: () => Picture): Picture {
  let made = cache.get(key);
  if (!made) cache.set(key, (made = make()));
  return made;
}

const box = (
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
  fill: string,
  more = '',
): string =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" ${more}/>`;

const SHADOW = '#1e0f32';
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

/** A small square button: closing, adding, choosing. */
export function squareFace(
  kind: ButtonKind,
  size: number,
  mark: 'cross' | 'plus' | 'left' | 'right' | 'none' = 'none',
): Picture {
  return once(`square ${kind} ${size} ${mark}`, () => {
    const line = size < 40 ? 2.5 : 3;
    const marks = {
      cross: 'M-7 -7 L7 7 M7 -7 L-7 7',
      plus: 'M0 -7 V7 M-7 0 H7',
      left: 'M4 -9 L-5 0 L4 9',
      right: 'M-4 -9 L5 0 L-4 9',
      none: '',
    };
    const colors = BUTTONS[kind];
    const scale = size / 54;
    const sign = marks[mark]
      ? `<g transform="translate(${size / 2} ${size / 2 - 2}) scale(${scale * 1.15})" fill="none" stroke-linecap="round" stroke-linejoin="round">
          <path d="${marks[mark]}" stroke="${colors.line}" stroke-width="10"/>
          <path d="${marks[mark]}" stroke="#fff" stroke-width="5"/></g>`
      : '';
    return picture(size, size + BUTTON_SHADOW, face(size, size, line, size / 3, colors) + sign);
  });
}

/** Frame of popups with its cream sheet. */
export function panel(): Picture {
  return once('panel', () => {
    const [width, height] = [128, 136];
    const bottom = height - 8;
    return picture(
      width,
      height,
      draw((paint) => {
        const frame = paint.linear([
          [0, '#7b7ff2'],
          [0.26, '#4b4fc4'],
          [1, '#2f2a80'],
        ]);
        return `
          ${box(0, 8, width, bottom, 34, '#140a28', 'opacity=".35"')}
          ${box(0, 0, width, bottom, 34, INK)}
          ${box(4, 4, width - 8, bottom - 8, 30, '#1f1a5e')}
          ${box(4, 4, width - 8, bottom - 14, 30, '#a5a8f7')}
          ${box(4, 7, width - 8, bottom - 17, 29, frame)}
          ${box(13, 13, width - 26, bottom - 30, 25, '#1f1747', 'opacity=".65"')}
          ${box(15, 15, width - 30, bottom - 34, 23, '#ffc94a')}
          ${box(18, 18, width - 36, bottom - 40, 20, paint('#fffaf0', '#fdebcb'))}`;
      }),
      { nine: [46, 46, 46, 56] },
    );
  });
}

export function card(): Picture {
  return once('card', () =>
    picture(
      56,
      59,
      draw(
        (paint) => `
        ${box(0, 3, 56, 56, 18, '#dcb47c')}
        ${box(0, 0, 56, 56, 18, '#e0b981')}
        ${box(2.5, 2.5, 51, 51, 15.5, paint('#fffdf7', '#fff1d6'))}`,
      ),
      { nine: [22, 22, 22, 24] },
    ),
  );
}

/** A hollow in the paper. */
export function well(): Picture {
  return once('well', () =>
    picture(
      48,
      48,
      `${box(0, 0, 48, 48, 16, '#d9b27c')}${box(0, 3, 48, 45, 15, '#e1bd8a')}${box(1.5, 3, 45, 43.5, 14, '#f1d7ae')}`,
      { nine: [20, 20, 20, 20] },
    ),
  );
}

/** Dark plate for what is always on the screen. */
export function hudPlate(radius = 14): Picture {
  return once(`hud ${radius}`, () => {
    const inset = radius + 6;
    const size = inset * 2 + 8;
    return picture(
      size,
      size + 3,
      draw(
        (paint) => `
        ${box(0, 3, size, size, radius, '#140a28', 'opacity=".35"')}
        ${box(0, 0, size, size, radius, INK)}
        ${box(3, 3, size - 6, size - 6, radius - 3, '#1a1440')}
        ${box(3, 3, size - 6, size - 10, radius - 3, '#847db8')}
        ${box(3, 5, size - 6, size - 12, radius - 3, paint('#4a4299', '#2a2261'))}`,
      ),
      { nine: [inset, inset, inset, inset + 3] },
    );
  });
}

const FILLS = {
  green: ['#b9f36a', '#3fae38'],
  blue: ['#8fe0ff', '#2f86f0'],
  gold: ['#fff2a0', '#ffa51f'],
  red: ['#ff9a84', '#e0304e'],
} as const;
export type BarColor = keyof typeof FILLS;

export function barTrack(height: number): Picture {
  return once(`track ${height}`, () => {
    const r = height / 2;
    const body = `${box(0, 0, height + 8, height, r, INK)}${box(3, 3, height + 2, height - 6, r - 3, '#1d1338')}${box(3, 5, height + 2, height - 8, r - 4, '#3a2c63')}`;
    return picture(height + 8, height, body, { nine: [r + 1, r + 1, r - 1, r - 1] });
  });
}

/** Lies 3 inside its track. */
export function barFill(fill: BarColor, height: number): Picture {
  return once(`fill ${fill} ${height}`, () => {
    const h = height - 6;
    const r = h / 2;
    const [top, bottom] = FILLS[fill];
    const body = draw(
      (paint) => `
      ${box(0, 0, h + 6, h, r, mix(bottom, '#000000', 0.16))}
      ${box(0, 0, h + 6, h - 2, r - 1, mix(top, '#ffffff', 0.55))}
      ${box(0, 2.5, h + 6, h - 4.5, r - 2, paint(top, bottom))}`,
    );
    return picture(h + 6, h, body, { nine: [r, r, r - 1, r - 1] });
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

export function redDot(): Picture {
  return once('dot', () =>
    picture(
      30,
      30,
      draw((paint) => {
        const fill = paint.radial(
          [
            [0, '#ff9a8a'],
            [0.6, '#f02343'],
            [1, '#f02343'],
          ],
          0.36,
          0.3,
          0.75,
        );
        return `<circle cx="15" cy="15" r="14.5" fill="${INK}"/><circle cx="15" cy="15" r="12" fill="#fff"/><circle cx="15" cy="15" r="9.5" fill="${fill}"/>`;
      }),
    ),
  );
}

/** Frame and ground of an item, by quality. */
export function itemCell(quality: number): Picture {
  return once(`cell ${quality}`, () => {
    const { frame, fill } = QUALITIES[quality] ?? QUALITIES[1]!;
    const body = draw((paint) => {
      const ground = paint.radial(
        [
          [0, mix(fill[0], '#ffffff', 0.66)],
          [0.56, fill[0]],
          [1, fill[1]],
        ],
        0.5,
        0.42,
        0.62,
      );
      return `
        ${box(0, 3, 84, 84, 17, SHADOW, 'opacity=".3"')}
        ${box(0, 0, 84, 84, 17, INK)}
        ${box(3, 3, 78, 78, 14, paint(frame[0], frame[1], 0.5, 0.87))}
        ${box(7, 7, 70, 70, 11, mix(fill[1], INK, 0.22))}
        ${box(7, 7, 70, 67, 11, mix(fill[0], '#ffffff', 0.55))}
        ${box(7, 9, 70, 65, 10.5, ground)}`;
    });
    return picture(84, 87, body, { nine: [26, 26, 26, 29] });
  });
}

/** Shield of a career with its white symbol. */
export { careerBadge } from './badges';
export { CAREERS };
