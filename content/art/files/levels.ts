// Landscapes of the chapters, and titles of the skill lists by career.

import { CAREERS } from '../../kit/palette';
import { chapters } from '../../world/chapters';
import { LANDS } from '../lands';
import { landView } from '../landView';
import { lettering } from '../lettering';
import { picture } from '../svg';

const titles = CAREERS.map(({ name }, job) =>
  picture(
    264,
    46,
    lettering(job ? `${name}技能` : '通用技能', { size: 34, outlineColor: '#6f0f28', outlineWidth: 7 }),
    {
      topLeft: [-132, -23],
      file: `img/castle/title_m_${job}.png`,
    },
  ),
);

export default [
  ...chapters.flatMap(({ id, land }) => {
    if (!LANDS[land]) throw new Error(`the land "${land}" is missing in content/art/lands/index.ts`);
    return [
      landView(LANDS[land], `img/chapterreward/bg_${id}.png`),
      landView(LANDS[land], `img/chapter/chapter_${id}.png`, 210, 190, 0.75),
    ];
  }),
  ...titles,
];
