// Tips after a lost battle, with an icon for each way to get stronger.

import type { SvgImage } from '#screen/elements';
import { SHADOW_COLOR } from '../../uiKit/shapes';
import { emoji } from '../icons';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../svg';

/**
 * Each key is also the name of its two files. `satisfies` checks the entries but keeps the exact
 * keys, which a type annotation with Record would widen to string.
 */
const ADVICE_ICONS = {
  career: ['crossed-swords', '#ffd9d4', '#e2506a'],
  tactic: ['wood', '#ffe6c0', '#d9822c'],
  camp: ['castle', '#d2f0ff', '#4f9df2'],
  sweep: ['fast-forward-button', '#d2f0ff', '#3f7df0'],
  star: ['star', '#fff0b0', '#f3a52f'],
  recruit: ['beer-mug', '#e3c8ff', '#8a5cf0'],
  equip: ['shield', '#d2f0ff', '#3f7df0'],
  research: ['alembic', '#e6ffc4', '#63bf4a'],
  gem: ['gem-stone', '#ffd0e4', '#e0559a'],
} satisfies Record<string, [icon: string, light: string, dark: string]>;
/**
 * Follows the keys above, so a new icon extends this type without further changes.
 */
export type AdviceIcon = keyof typeof ADVICE_ICONS;

/**
 * Each entry gives two images: the icon itself and the background of its card, both in the same
 * two colours.
 */
export default Object.entries(ADVICE_ICONS).flatMap(([name, [icon, light, dark]]): SvgImage[] => [
  svgImage(
    100,
    100,
    draw((defs) => {
      // The shadow has the size of the outline but lies 6 px lower, so only its lower rim shows.
      const shadow = `<rect x="4" y="8" width="92" height="92" rx="26" fill="${SHADOW_COLOR}" opacity=".3"/>`;
      const outline = `<rect x="4" y="2" width="92" height="92" rx="26" fill="${OUTLINE_COLOR}" />`;
      const edge = '<rect x="8" y="6" width="84" height="84" rx="22" fill="#ffffff" />';
      // Slightly smaller than the white edge, which ends at 6 and 90. The surface goes from 9 to
      // 89, so 3 px of white remain at the top as a highlight, but only 1 px at the bottom.
      const surface = `<rect x="8" y="9" width="84" height="80" rx="21" fill="${defs.gradient(light, dark)}" />`;
      return `
      ${shadow}${outline}
      ${edge}${surface}
      ${transform(emoji(icon, 64), { x: 50, y: 48 })}`;
    }),
    { file: `img/strategy/${name}.png` },
  ),
  // Light that fades out from the icon towards the other side of the card.
  svgImage(
    504,
    120,
    draw((defs) => {
      // The last stop repeats the light colour with opacity 0, so that only the opacity changes in
      // the second half, not the hue.
      const fadeGradient = defs.horizontalGradient([
        [0, dark, 0.5],
        [0.5, light, 0.35],
        [1, light, 0],
      ]);
      return `<rect x="0" y="0" width="504" height="120" rx="14" fill="${fadeGradient}" />`;
    }),
    { pixelRatio: 1, file: `img/strategy/bg_${name}.png` },
  ),
]);
