// The tower at night: background of the preparation screen.

import type { SvgImage } from '#screen/elements';
import { cacheImage } from '../uiKit/shapes';
import { houses } from './biomes/nightCity';
import { BACKGROUND_OVERSCAN } from './landscape';
import { createSeededRandom, draw, svgImage, transform } from './svg';

const WIDTH = 640;
const HEIGHT = 1136 + 2 * BACKGROUND_OVERSCAN;
const CENTER_X = WIDTH / 2;
const FLOOR_COUNT = 9;
/** Houses around the tower: x, y, size. */
const CITY_BUILDINGS = [
  [60, 1190, 1.5],
  [196, 1196, 1.1],
  [588, 1190, 1.5],
  [462, 1196, 1.1],
];

/** As high as the tallest screens. */
export function towerNight(): SvgImage {
  return cacheImage('towerNight', () =>
    svgImage(
      WIDTH,
      HEIGHT,
      draw((defs) => {
        const random = createSeededRandom(7);
        const stars = Array.from({ length: 70 }, () => {
          const [x, y, r] = [random() * WIDTH, random() * HEIGHT * 0.8, 0.8 + random() * 1.8];
          return `<circle cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" r="${r.toFixed(1)}"/>`;
        });
        const floors = Array.from({ length: FLOOR_COUNT }, (_, i) => {
          const halfWidth = 74 + i * 9;
          const y = 150 + i * 140;
          const window = `<path d="M${CENTER_X - 15} ${y + 96} V${y + 58} a15 17 0 0 1 30 0 V${y + 96}Z" fill="#ffc94a" opacity=".5"/>`;
          return `<path d="M${CENTER_X - halfWidth} ${y} H${CENTER_X + halfWidth} L${CENTER_X + halfWidth + 9} ${y + 140} H${CENTER_X - halfWidth - 9}Z" fill="${defs.gradient('#4b3a96', '#33266e')}"/>
            <rect x="${CENTER_X - halfWidth - 10}" y="${y - 10}" width="${2 * halfWidth + 20}" height="22" rx="6" fill="#5d4ab0"/>${window}`;
        });
        return `<rect width="${WIDTH}" height="${HEIGHT}" fill="${defs.gradient('#1d1450', '#6a3fa8')}"/>
          <g fill="#fff" opacity=".7">${stars.join('')}</g>
          <circle cx="510" cy="330" r="62" fill="#ffe9b0" opacity=".85"/><circle cx="484" cy="316" r="54" fill="#2a1c66"/>
          <g opacity=".8"><path d="M${CENTER_X - 84} 142 L${CENTER_X} 20 L${CENTER_X + 84} 142Z" fill="#7a3f9e"/>${floors.join('')}</g>
          <g opacity=".7">${CITY_BUILDINGS.map(([x, y, size]) => transform(houses, { x, y, scale: size })).join('')}</g>
          <path d="M0 1190 Q160 1160 320 1200 Q480 1160 640 1186 V${HEIGHT} H0Z" fill="${defs.gradient('#3d2a72', '#2b1a56')}"/>`;
      }),
      { pixelRatio: 1.25, file: 'fguibg/tower/night.jpg' },
    ),
  );
}
