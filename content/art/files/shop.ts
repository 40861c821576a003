// Heaps of diamonds for sale, which grow with their number.

import type { Picture } from '#screen/elements';
import { sellIngotsSetting } from '../../tables/shop';
import { emoji } from '../icons';
import { picture, place } from '../svg';
import { chest } from '../treasure';

const gem = (x: number, y: number, size: number): string => place(emoji('gem-stone', size), { x, y });

const HEAPS = [
  gem(0, 4, 66),
  gem(-24, 10, 54) + gem(24, 10, 54),
  gem(-26, 16, 54) + gem(26, 16, 54) + gem(0, -12, 58),
  place(chest('wood', true), { y: 11, scale: 1.1 }) + gem(0, -15, 44),
  place(chest('blue', true), { y: 9, scale: 1.2 }) + gem(-16, -19, 40) + gem(16, -19, 40),
  place(chest('royal', true), { y: 6, scale: 1.3 }) + gem(-20, -24, 42) + gem(20, -24, 42) + gem(0, -34, 46),
];

export default sellIngotsSetting.map(
  ({ price }, i): Picture =>
    picture(140, 110, HEAPS[Math.min(i, HEAPS.length - 1)], {
      from: [-70, -60],
      file: `fguibg/shop/price_${price}.png`,
    }),
);
