// Images of buttons, tabs and check boxes. Sizes include the outline.

import type { SvgImage } from '#screen/elements';
import { mix } from '../art/color';
import { type DefsBuilder, draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { BUTTON_COLORS, type ButtonColors, type ButtonKind } from './palette';
import { cacheImage, SHADOW_COLOR } from './shapes';
import type { ButtonHeight } from './text';

/** Shapes by button height. `inset` is the width of the unstretched left and right ends of the nine-slice image. */
const BUTTON_SHAPES = {
  84: { outlineWidth: 4, radius: 26, inset: 32 },
  64: { outlineWidth: 3, radius: 20, inset: 26 },
  52: { outlineWidth: 3, radius: 17, inset: 22 },
} as const;
/** Height of the darker bottom edge, which makes buttons look raised. */
const BOTTOM_EDGE_HEIGHT = 7;

/** Height of the shadow, which is drawn below the button's own size. */
export const BUTTON_SHADOW_HEIGHT = 4;

/** Background of a push button. */
export function buttonBackground(kind: ButtonKind, height: ButtonHeight = 64): SvgImage {
  return cacheImage(`button ${kind} ${height}`, () => {
    const { outlineWidth, radius, inset } = BUTTON_SHAPES[height];
    const width = inset * 2 + 4;
    return svgImage(
      width,
      height + BUTTON_SHADOW_HEIGHT,
      drawButton({ width, height, outlineWidth, radius, colors: BUTTON_COLORS[kind] }),
      { nineSlice: [inset, inset, 30, 30] },
    );
  });
}

interface ButtonShape {
  width: number;
  height: number;
  outlineWidth: number;
  radius: number;
  colors: ButtonColors;
}
/** Draws shadow, outline, bottom edge, body and two highlights. */
function drawButton({ width, height, outlineWidth, radius, colors }: ButtonShape): string {
  const { top, bottom, bottomEdge } = colors;
  // Inside of the outline.
  const r = radius - outlineWidth;
  const w = width - 2 * outlineWidth;
  const h = height - 2 * outlineWidth;
  // Follows the top edge with its round corners to the right, and returns 2.5 px below it.
  const topHighlight = [
    `M${outlineWidth} ${outlineWidth + r}`,
    `a${r} ${r} 0 0 1 ${r} ${-r} h${w - 2 * r} a${r} ${r} 0 0 1 ${r} ${r} v2.5`,
    `a${r} ${r} 0 0 0 ${-r} ${-r} h${2 * r - w} a${r} ${r} 0 0 0 ${-r} ${r}z`,
  ].join(' ');
  return draw((defs) => {
    const bodyGradient = defs.verticalGradient([
      [0, top],
      [0.78, bottom],
      [1, bottom],
    ]);
    const glossGradient = defs.verticalGradient([
      [0, '#ffffff', 0.42],
      [1, '#ffffff', 0.06],
    ]);
    return `
      <rect x="0" y="${BUTTON_SHADOW_HEIGHT}" width="${width}" height="${height}" rx="${radius}" fill="${SHADOW_COLOR}" opacity=".34"/>
      <rect x="0" y="0" width="${width}" height="${height}" rx="${radius}" fill="${OUTLINE_COLOR}" />
      <rect x="${outlineWidth}" y="${outlineWidth}" width="${w}" height="${h}" rx="${r}" fill="${bottomEdge}" />
      <rect x="${outlineWidth}" y="${outlineWidth}" width="${w}" height="${h - BOTTOM_EDGE_HEIGHT}" rx="${r}" fill="${bodyGradient}" />
      <path d="${topHighlight}" fill="#fff" opacity=".7"/>
      <rect x="${outlineWidth + 5}" y="${outlineWidth + 4}" width="${w - 10}" height="${height * 0.4}" rx="${Math.min(13, r - 3)}" fill="${glossGradient}" />`;
  });
}

/** Width of the light sweep. */
export const SHINE_WIDTH = 62;
/** Slanted light sweep, as high as the inside of a button. */
export function shineImage(height: ButtonHeight): SvgImage {
  return cacheImage(`shine ${height}`, () => {
    const h = height - 15;
    const body = draw((defs) => {
      const gradient = defs.horizontalGradient([
        [0, '#ffffff', 0],
        [0.5, '#ffffff', 0.9],
        [1, '#ffffff', 0],
      ]);
      return `<path d="M22 0 H62 L40 ${h} H0Z" fill="${gradient}"/>`;
    });
    return svgImage(SHINE_WIDTH, h, body);
  });
}

/** Symbols of square buttons as SVG paths, centred on (0, 0). */
const SYMBOL_PATHS = {
  cross: 'M-7 -7 L7 7 M7 -7 L-7 7',
  plus: 'M0 -8 V8 M-8 0 H8',
  minus: 'M-8 0 H8',
  left: 'M4 -9 L-5 0 L4 9',
  right: 'M-4 -9 L5 0 L-4 9',
  help: 'M-6 -5 Q-6 -11 0 -11 Q7 -11 7 -5 Q7 -1 0 1 V3 M0 10.5 V11',
  none: '',
};
export type ButtonSymbol = keyof typeof SYMBOL_PATHS;

/** Background of a small square button, with an optional symbol: close, add, previous, next. */
export function squareButtonImage(kind: ButtonKind, size: number, symbol: ButtonSymbol = 'none'): SvgImage {
  return cacheImage(`square ${kind} ${size} ${symbol}`, () => {
    const outlineWidth = size < 40 ? 2.5 : 3;
    const colors = BUTTON_COLORS[kind];
    // Symbols are drawn for the standard size of 54 × 54, and enlarged by 15 %.
    const scale = (size / 54) * 1.15;
    const path = SYMBOL_PATHS[symbol];
    const symbolMarkup = path
      ? `<g transform="translate(${size / 2} ${size / 2 - 2}) scale(${scale})" fill="none" stroke-linecap="round" stroke-linejoin="round">
          <path d="${path}" stroke="${colors.outline}" stroke-width="10"/>
          <path d="${path}" stroke="#fff" stroke-width="5"/></g>`
      : '';
    const background = drawButton({ width: size, height: size, outlineWidth, radius: size / 3, colors });
    return svgImage(size, size + BUTTON_SHADOW_HEIGHT, background + symbolMarkup);
  });
}

/** Background of a tab. The selected one is higher. */
export function tabBackground(state: 'normal' | 'selected'): SvgImage {
  const isSelected = state === 'selected';
  return cacheImage(`tab ${isSelected}`, () => {
    const height = isSelected ? 58 : 50;
    const [top, bottom] = isSelected ? ['#ffe98a', '#ffa51f'] : ['#6b69cf', '#3a3594'];
    const body = draw(
      (defs) => `
      <rect x="0" y="0" width="56" height="${height}" rx="16" fill="${OUTLINE_COLOR}" />
      <rect x="3" y="3" width="50" height="${height - 6}" rx="13" fill="${mix(top, '#ffffff', 0.6)}" />
      <rect x="3" y="5.5" width="50" height="${height - 8.5}" rx="12.5" fill="${defs.gradient(top, bottom)}" />`,
    );
    return svgImage(56, height, body, { nineSlice: [22, 22, 20, 20] });
  });
}

export function checkboxImage(state: 'checked' | 'empty'): SvgImage {
  return cacheImage(`check ${state}`, () => {
    const outline = `<rect x="0" y="0" width="34" height="34" rx="11" fill="${OUTLINE_COLOR}" />`;
    const body = state === 'checked' ? draw((defs) => outline + greenTick(defs)) : outline + EMPTY_BOX;
    return svgImage(34, 34, body);
  });
}

const EMPTY_BOX =
  '<rect x="3" y="3" width="28" height="28" rx="8" fill="#d9b27c" />' +
  '<rect x="3" y="6" width="28" height="25" rx="8" fill="#f1d7ae" />';

function greenTick(defs: DefsBuilder): string {
  const tick = 'M9 17 L15 23 L26 10';
  return `<rect x="3" y="3" width="28" height="28" rx="8" fill="${defs.gradient('#b4ee63', '#46b43c')}" />
          <g fill="none" stroke-linecap="round" stroke-linejoin="round">
          <path d="${tick}" stroke="#17561f" stroke-width="8.5"/><path d="${tick}" stroke="#fff" stroke-width="4.6"/></g>`;
}
