// The house in its forms, and the land behind a building that is shown closely.

import type { Picture } from '#screen/elements';
import { towerUnlockSetting } from '../../tables/units';
import { emoji } from '../icons';
import { words } from '../lettering';
import { bush, tree } from '../scenery';
import { draw, INK, picture, place } from '../svg';

const FORMS: Record<number, { name: string; icon: string; colors: [string, string] }> = {
  601: { name: '爪爪大屋', icon: 'rock', colors: ['#ffe98a', '#e58a12'] },
  602: { name: '神木屋', icon: 'deciduous-tree', colors: ['#c8f58a', '#3d9a34'] },
  603: { name: '冰晶堡', icon: 'snowflake', colors: ['#d2f0ff', '#3f8fe8'] },
  604: { name: '雷火炮台', icon: 'high-voltage', colors: ['#ffb0a0', '#cf2340'] },
};

const forms = towerUnlockSetting.flatMap(({ id, showIcon, showText }): Picture[] => {
  const { name, icon, colors } = FORMS[id];
  const medal = draw(
    (paint) => `
    <circle cx="60" cy="62" r="56" fill="#140a28" opacity=".3"/><circle cx="60" cy="58" r="56" fill="${INK}"/>
    <circle cx="60" cy="58" r="50" fill="#fffbe6"/><circle cx="60" cy="58" r="45" fill="${paint(...colors)}"/>
    ${place(emoji(icon, 62), { x: 60, y: 58 })}`,
  );
  return [
    picture(120, 120, medal, { file: `img/castle/${showIcon}.png` }),
    picture(264, 46, words(name, { size: 34, rim: '#6f0f28', line: 7.5 }), {
      from: [-132, -23],
      file: `img/castle/${showText}.png`,
    }),
  ];
});

/** Head of a popup of 588; its upper corners follow the sheet. */
const yard = picture(
  552,
  300,
  draw((paint) => {
    const shape = paint.clip('<path d="M20 0 H532 Q552 0 552 20 V300 H0 V20 Q0 0 20 0Z"/>');
    return `<g clip-path="${shape}"><rect width="552" height="300" fill="${paint('#6fc0ff', '#e0f6ff')}"/>
      <g fill="#fff" opacity=".85"><ellipse cx="96" cy="92" rx="46" ry="15"/><ellipse cx="120" cy="82" rx="30" ry="18"/>
      <ellipse cx="452" cy="74" rx="44" ry="14"/><ellipse cx="430" cy="64" rx="26" ry="16"/></g>
      <path d="M0 190 Q110 130 240 172 Q380 128 552 184 V300 H0Z" fill="${paint('#a9e06c', '#7cc44e')}"/>
      <path d="M0 232 Q270 196 552 232 V300 H0Z" fill="${paint('#8fd35a', '#5fa93c')}"/>
      ${tree(58, 226, 0.8)}${tree(500, 228, 0.85)}${bush(112, 246, 0.8)}${bush(446, 248, 0.8)}
      <ellipse cx="276" cy="270" rx="176" ry="26" fill="#e6d5a8"/></g>`;
  }),
  { density: 1.5, file: 'fguibg/castle/ShengJibj.png' },
);

export default [...forms, yard] satisfies Picture[];
