import type { SvgImage } from '#screen/elements';
import { mix } from '../art/color';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';

const RIBBON_COLORS = {
  red: ['#ff8474', '#dc3550', '#9c1a3a'],
  indigo: ['#8a88ff', '#4b3fd0', '#2a2286'],
  gold: ['#ffe07a', '#f79a1c', '#b3560a'],
} as const;
export type RibbonColor = keyof typeof RIBBON_COLORS;

/** Width of the folded tail on each side. */
export const RIBBON_TAIL = 26;
/** Width of the outline beyond each tail. */
export const RIBBON_OUTLINE = 2;
/** Heights by which the ribbon exceeds its text area: the curved top edge, and the tails below it. */
export const RIBBON_TOP = 3;
export const RIBBON_BOTTOM = 15;

/** Curved ribbon for titles, stretchable in the middle. Its two tails add to the width of the text area. */
export function ribbon(color: RibbonColor = 'red', height = 62): SvgImage {
  const [top, bottom, dark] = RIBBON_COLORS[color];
  const h = height;
  const w = 300;
  const tail = RIBBON_TAIL;
  const tailBottom = h + 12;
  const notchY = (h + 28) / 2;
  const tails = `M22 16 L${-tail} 16 L${-tail + 14} ${notchY} L${-tail} ${tailBottom} L22 ${tailBottom}Z M${w - 22} 16 L${w + tail} 16 L${w + tail - 14} ${notchY} L${w + tail} ${tailBottom} L${w - 22} ${tailBottom}Z`;
  const folds = `M6 ${h} L22 ${tailBottom} L22 ${h - 4}Z M${w - 6} ${h} L${w - 22} ${tailBottom} L${w - 22} ${h - 4}Z`;
  const front = `M14 3 Q${w / 2} -4 ${w - 14} 3 Q${w - 4} 4 ${w - 4} 13 L${w - 4} ${h - 8} Q${w - 4} ${h + 1} ${w - 14} ${h} Q${w / 2} ${h - 7} 14 ${h} Q4 ${h + 1} 4 ${h - 8} L4 13 Q4 4 14 3Z`;
  const goldLines = `M15 9.5 Q${w / 2} 2.5 ${w - 15} 9.5 M15 ${h - 7} Q${w / 2} ${h - 14} ${w - 15} ${h - 7}`;
  const body = draw((defs) => {
    const tailGradient = defs.gradient(bottom, dark);
    return `
      <path d="${tails}"
        fill="${tailGradient}" stroke="${OUTLINE_COLOR}" stroke-width="3.6" stroke-linejoin="round"/>
      <path d="${folds}"
        fill="${mix(dark, OUTLINE_COLOR, 0.5)}" stroke="${OUTLINE_COLOR}" stroke-width="3" stroke-linejoin="round"/>
      <path d="${front}"
        fill="${defs.gradient(top, bottom)}" stroke="${OUTLINE_COLOR}" stroke-width="4" stroke-linejoin="round"/>
      <path d="${goldLines}"
        fill="none" stroke="#ffd86a" stroke-width="3" stroke-linecap="round"/>`;
  });
  const inset = tail + 46;
  return svgImage(w + 2 * (tail + RIBBON_OUTLINE), h + RIBBON_TOP + RIBBON_BOTTOM, body, {
    topLeft: [-tail - RIBBON_OUTLINE, -RIBBON_TOP],
    nineSlice: [inset, inset, 24, 30],
  });
}
