// Frames of items and heroes by quality, and the overlay for heroes that can't be selected.

import type { SvgImage } from '#screen/elements';
import { HeroMaxQuality, heroGrade } from '../../../src/data/qualities';
import { heroBackground, itemCell } from '../../uiKit/frames';
import { svgImage } from '../svg';

const items = [1, 2, 3, 4, 5, 6, 7].map(
  (quality): SvgImage => ({ ...itemCell(quality), file: `img/material/itemframe/item_${quality}.png` }),
);

const heroes = Array.from({ length: HeroMaxQuality }, (_, i): SvgImage => {
  const { quality } = heroGrade(i + 1);
  return { ...heroBackground(quality, 100, 100), file: `img/material/heroframe/item_${i + 1}.png` };
});

const lockedOverlay = svgImage(
  100,
  100,
  '<rect width="100" height="100" rx="18" fill="#1f1747" opacity=".6"/>',
  {
    file: 'img/material/heroframe/item_mask.png',
  },
);

export default [...items, ...heroes, lockedOverlay];
