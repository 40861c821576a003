// The mine: walls and entrance.

import type { SvgImage } from '#screen/elements';
import { emoji } from '../icons';
import { BACKGROUND_OVERSCAN } from '../landscape';
import { createSeededRandom, draw, OUTLINE_COLOR, svgImage, transform } from '../svg';

/**
 * Drawn in screen coordinates: y starts at -BACKGROUND_OVERSCAN, not at 0, and `walls` has to
 * declare the same top left corner.
 */
const cave = draw((defs) => {
  // The seed is fixed, and each stone takes four numbers in the order x, y, size, colour. Another
  // call in between would change all the stones after it.
  const random = createSeededRandom(19);
  const stones = Array.from({ length: 70 }, () => {
    const [x, y, size] = [
      random() * 640,
      random() * (1136 + 2 * BACKGROUND_OVERSCAN) - BACKGROUND_OVERSCAN,
      14 + random() * 34,
    ];
    // Stones are flattened to 0.6 of their width. With sizes from 14 to 48, they can reach over
    // the edges, where the image cuts them off.
    return `<ellipse cx="${x.toFixed(0)}" cy="${y.toFixed(0)}" rx="${size.toFixed(0)}" ry="${(size * 0.6).toFixed(0)}" fill="${random() < 0.5 ? '#5d3f5e' : '#3c2848'}" opacity=".5"/>`;
  });
  return `<rect y="${-BACKGROUND_OVERSCAN}" width="640" height="${1136 + 2 * BACKGROUND_OVERSCAN}" fill="${defs.gradient('#6a4a5e', '#2c1c3a')}"/>${stones.join('')}`;
});
/**
 * Height and top left corner both contain the overscan and have to change together with the
 * rectangle in `cave`.
 */
const walls = svgImage(640, 1136 + 2 * BACKGROUND_OVERSCAN, cave, {
  topLeft: [0, -BACKGROUND_OVERSCAN],
  pixelRatio: 1.5,
  file: 'fguibg/minecave/WaKuangBj.png',
});

/** Wooden beams over the entrance, with a lamp and some treasures. */
const entrance = (height: number, file: string): SvgImage =>
  svgImage(
    640,
    height,
    draw((defs) => {
      // Created once, outside `beam`, so that all three beams refer to the same gradient.
      const woodGradient = defs.gradient('#d99a5b', '#8a4f26');
      const beam = (x: number, y: number, w: number, h: number): string =>
        `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="8" fill="${woodGradient}" stroke="${OUTLINE_COLOR}" stroke-width="5"/>`;
      // Glow around the lantern, which fades to nothing at its rim and so needs no clipping.
      const gradient = defs.radialGradient([
        [0, '#ffe9a0', 0.75],
        [1, '#ffb02e', 0],
      ]);
      // Everything but the top edge is placed relative to this line, so a different height only
      // changes how much grass is above the beams. With a height of 240 it is 234: the posts start
      // at 156 and end at 240, exactly at the lower edge.
      const base = height - 6;
      // The second path repeats the lower edge of the grass in the other direction, so that only
      // this edge gets a line. The crossbeam comes after the posts and covers their top 4 px. Both
      // curves have to be changed together.
      return `
        <path d="M0 0 H640 V${base - 60} Q560 ${base - 96} 500 ${base - 40} Q320 ${base - 76} 140 ${base - 40} Q80 ${base - 96} 0 ${base - 60}Z" fill="${defs.gradient('#8fd35a', '#5fa93c')}"/>
        <path d="M0 ${base - 60} Q80 ${base - 96} 140 ${base - 40} Q320 ${base - 76} 500 ${base - 40} Q560 ${base - 96} 640 ${base - 60}" fill="none" stroke="#3c7a34" stroke-width="8"/>
        <circle cx="320" cy="${base - 64}" r="120" fill="${gradient}"/>
        ${beam(60, base - 78, 34, 84)}${beam(546, base - 78, 34, 84)}${beam(40, base - 108, 560, 34)}
        ${transform(emoji('red-paper-lantern', 58), { x: 320, y: base - 46 })}
        ${transform(emoji('gem-stone', 44), { x: 130, y: base - 28, rotation: -12 })}${transform(emoji('gem-stone', 34, { recolor: { hue: 90 } }), { x: 176, y: base - 20 })}
        ${transform(emoji('pick', 60), { x: 500, y: base - 30, rotation: 10 })}`;
    }),
    { file: `fguibg/minecave/${file}.png` },
  );

export default [walls, entrance(240, 'bannerLong'), entrance(230, 'bannerShort')] satisfies SvgImage[];
