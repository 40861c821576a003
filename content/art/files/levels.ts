// Views of the lands through which the chapters lead, and titles over the skills of a career.

import type { Picture } from '#screen/elements';
import { CAREERS } from '../../kit/palette';
import { chapters } from '../../world/chapters';
import { battlefield, LANDS } from '../battlefield';
import { words } from '../lettering';
import { house } from '../scenery';
import { draw, picture, place } from '../svg';

/** The enemy's castle at the border of its land, with round corners. */
const view = (
  land: keyof typeof LANDS,
  [width, height]: [number, number],
  file: string,
  density = 1.5,
): Picture =>
  picture(
    width,
    height,
    draw((paint) => {
      const shape = paint.clip(`<rect width="${width}" height="${height}" rx="20"/>`);
      return `<g clip-path="${shape}">
        ${place(battlefield(LANDS[land]), { x: width / 2 - 320, y: height - 254 })}
        ${place(house('enemy'), { x: width / 2, y: height - 80, s: 0.6 })}</g>`;
    }),
    { density, file },
  );

const titles = CAREERS.map(({ name }, job) =>
  picture(264, 46, words(job ? `${name}技能` : '通用技能', { size: 34, rim: '#6f0f28', line: 7 }), {
    from: [-132, -23],
    file: `img/castle/title_m_${job}.png`,
  }),
);

export default [
  view('meadow', [552, 190], 'fguibg/challenge/diBan.png'),
  ...chapters.map(({ id, land }) => view(land, [552, 210], `img/chapterreward/bg_${id}.png`)),
  ...chapters.map(({ id, land }) => view(land, [210, 190], `img/chapter/chapter_${id}.png`, 0.75)),
  ...titles,
];
