// Views of the lands through which the chapters lead, and titles over the skills of a career.

import type { Picture } from '#screen/elements';
import { CAREERS } from '../../kit/palette';
import { chapters } from '../../world/chapters';
import { battlefield, LANDS } from '../battlefield';
import { words } from '../lettering';
import { house } from '../scenery';
import { draw, picture, place } from '../svg';

/** The enemy's castle at the border of its land, with round corners. */
const view = (land: keyof typeof LANDS, height: number, file: string): Picture =>
  picture(
    552,
    height,
    draw((paint) => {
      const shape = paint.clip(`<rect width="552" height="${height}" rx="20"/>`);
      return `<g clip-path="${shape}">
        ${place(battlefield(LANDS[land]), { x: -44, y: height - 254 })}
        ${place(house('enemy'), { x: 276, y: height - 80, s: 0.6 })}</g>`;
    }),
    { density: 1.5, file },
  );

const titles = CAREERS.map(({ name }, job) =>
  picture(264, 46, words(job ? `${name}技能` : '通用技能', { size: 34, rim: '#6f0f28', line: 7 }), {
    from: [-132, -23],
    file: `img/castle/title_m_${job}.png`,
  }),
);

export default [
  view('meadow', 190, 'fguibg/challenge/diBan.png'),
  ...chapters.map(({ id, land }) => view(land, 210, `img/chapterreward/bg_${id}.png`)),
  ...titles,
];
