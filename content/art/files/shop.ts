// Heaps of diamonds for sale, which grow with their number.

import type { Picture } from '#screen/elements';
import { sellIngotsSetting } from '../../tables/shop';
import { emoji } from '../icons';
import { picture, place } from '../svg';
import { chest } from '../treasure';

const gemAt = (x: number, y: number, size: number): string => place(emoji('gem-stone', size), { x, y });

const DIAMOND_PILES = [
  gemAt(0, 4, 66),
  gemAt(-24, 10, 54) + gemAt(24, 10, 54),
  gemAt(-26, 16, 54) + gemAt(26, 16, 54) + gemAt(0, -12, 58),
  place(chest('wood', { isOpen: true }), { y: 11, scale: 1.1 }) + gemAt(0, -15, 44),
  place(chest('blue', { isOpen: true }), { y: 9, scale: 1.2 }) + gemAt(-16, -19, 40) + gemAt(16, -19, 40),
  place(chest('royal', { isOpen: true }), { y: 6, scale: 1.3 }) +
    gemAt(-20, -24, 42) +
    gemAt(20, -24, 42) +
    gemAt(0, -34, 46),
];

export default sellIngotsSetting.map(
  ({ price }, i): Picture =>
    picture(140, 110, DIAMOND_PILES[Math.min(i, DIAMOND_PILES.length - 1)], {
      topLeft: [-70, -60],
      file: `fguibg/shop/price_${price}.png`,
    }),
);
