// Landscapes of the chapters, and titles of the skill lists by career.

import { CAREERS } from '../../uiKit/palette';
import { chapters } from '../../world/chapters';
import { biomeImage } from '../biomeImage';
import { BIOMES } from '../biomes';
import { outlinedText } from '../outlinedText';
import { svgImage } from '../svg';

const titles = CAREERS.map(({ name }, job) =>
  svgImage(
    264,
    46,
    outlinedText(job ? `${name}技能` : '通用技能', { size: 34, outlineColor: '#6f0f28', outlineWidth: 7 }),
    {
      topLeft: [-132, -23],
      file: `img/castle/title_m_${job}.png`,
    },
  ),
);

export default [
  ...chapters.flatMap(({ id, name, biome }) => [
    biomeImage(BIOMES[biome], `img/chapterreward/bg_${id}.png`, { name }),
    biomeImage(BIOMES[biome], `img/chapter/chapter_${id}.png`, { width: 210, height: 190, pixelRatio: 0.75 }),
  ]),
  ...titles,
];
