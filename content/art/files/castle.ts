// Icons and names of the house's forms.

import type { SvgImage } from '#screen/elements';
import { towerUnlockSetting } from '../../tables/castle';
import { emoji } from '../icons';
import { outlinedText } from '../outlinedText';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../svg';

const HOUSE_FORMS: Record<number, { name: string; icon: string; colors: [string, string] }> = {
  601: { name: '爪爪大屋', icon: 'house', colors: ['#ffe98a', '#e58a12'] },
  602: { name: '神木屋', icon: 'deciduous-tree', colors: ['#c8f58a', '#3d9a34'] },
  603: { name: '冰晶堡', icon: 'snowflake', colors: ['#d2f0ff', '#3f8fe8'] },
  604: { name: '雷火炮台', icon: 'high-voltage', colors: ['#ffb0a0', '#cf2340'] },
};

/** Skills of all forms, by skill ID. */
const SKILLS: Record<number, [icon: string, colors: [string, string]]> = {
  8002: ['rock', ['#ffe98a', '#e58a12']],
  8003: ['droplet', ['#c8f58a', '#3d9a34']],
  8004: ['snowflake', ['#d2f0ff', '#3f8fe8']],
  8005: ['bomb', ['#ffb0a0', '#cf2340']],
  8006: ['drum', ['#e3c8ff', '#8a5cf0']],
};

/** Icon on a coloured disc with a light rim. */
const createRoundIcon = (name: string, icon: string, colors: [string, string]): SvgImage =>
  svgImage(
    120,
    120,
    draw(
      (defs) => `
      <circle cx="60" cy="62" r="56" fill="#140a28" opacity=".3"/><circle cx="60" cy="58" r="56" fill="${OUTLINE_COLOR}"/>
      <circle cx="60" cy="58" r="50" fill="#fffbe6"/><circle cx="60" cy="58" r="45" fill="${defs.gradient(...colors)}"/>
      ${transform(emoji(icon, 62), { x: 60, y: 58 })}`,
    ),
    { file: `img/castle/${name}.png` },
  );

const skills = Object.entries(SKILLS).map(([id, style]) => createRoundIcon(`skill_${id}`, ...style));
const houseFormImages = towerUnlockSetting.flatMap(({ id, showIcon, showText }): SvgImage[] => {
  const { name, icon, colors } = HOUSE_FORMS[id];
  return [
    createRoundIcon(showIcon, icon, colors),
    svgImage(264, 46, outlinedText(name, { size: 34, outlineColor: '#6f0f28', outlineWidth: 7.5 }), {
      topLeft: [-132, -23],
      file: `img/castle/${showText}.png`,
    }),
  ];
});

export default [...skills, ...houseFormImages];
