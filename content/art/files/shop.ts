// Heaps of diamonds for sale, which grow with their number.

import type { SvgImage } from '#screen/elements';
import { sellIngotsSetting } from '../../tables/shop';
import { emoji } from '../icons';
import { svgImage, transform } from '../svg';
import { chest } from '../treasure';

const gemAt = (x: number, y: number, size: number): string => transform(emoji('gem-stone', size), { x, y });

/**
 * Sorted from the smallest to the largest pile. Within a pile, later parts cover earlier ones, so
 * gems have to follow their chest to lie in it.
 */
const DIAMOND_PILES = [
  gemAt(0, 4, 66),
  gemAt(-24, 10, 54) + gemAt(24, 10, 54),
  gemAt(-26, 16, 54) + gemAt(26, 16, 54) + gemAt(0, -12, 58),
  transform(chest('wood', { isOpen: true }), { y: 11, scale: 1.1 }) + gemAt(0, -15, 44),
  transform(chest('blue', { isOpen: true }), { y: 9, scale: 1.2 }) + gemAt(-16, -19, 40) + gemAt(16, -19, 40),
  transform(chest('royal', { isOpen: true }), { y: 6, scale: 1.3 }) +
    gemAt(-20, -24, 42) +
    gemAt(20, -24, 42) +
    gemAt(0, -34, 46),
];

/**
 * The position of the row selects the pile, not its price, so the table has to be sorted by
 * amount. From the sixth row on, all use the last pile.
 */
export default sellIngotsSetting.map(
  ({ price }, i): SvgImage =>
    svgImage(140, 110, DIAMOND_PILES[Math.min(i, DIAMOND_PILES.length - 1)], {
      topLeft: [-70, -60],
      file: `fguibg/shop/price_${price}.png`,
    }),
);
