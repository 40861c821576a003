// Buttons of all features by the ids of their screens: a tile with its icon and name.

import type { Picture } from '#screen/elements';
import { box, SHADOW } from '../../kit/shapes';
import { moduleOpenSetting } from '../../tables/modules';
import { emoji } from '../icons';
import { words } from '../lettering';
import { draw, INK, picture, place } from '../svg';
import { chest } from '../treasure';

const TILES = {
  paper: ['#fff4d8', '#f2c77c'],
  violet: ['#e3c8ff', '#8a5cf0'],
  red: ['#ffd0c4', '#f0604e'],
  blue: ['#d2f0ff', '#4f9df2'],
  green: ['#e6ffc4', '#63bf4a'],
} as const;

/** Days for which a present is, and how far its colours turn. */
const MARKS = { 1: 0, 7: 165, 30: 240 } as const;

interface Look {
  icon: string;
  /** Stands on the icon, which gets a colour of its own. */
  mark?: keyof typeof MARKS;
  tile?: keyof typeof TILES;
  /** Where the name in the table is too long for a button. */
  name?: string;
}

const LOOKS: Record<number, Look> = {
  200: { icon: 'fox' },
  201: { icon: 'chess-pawn', tile: 'blue' },
  300: { icon: 'castle', tile: 'blue' },
  301: { icon: 'house', tile: 'green', name: '大屋' },
  302: { icon: 'crossed-swords', tile: 'red' },
  303: { icon: 'trident-emblem', tile: 'blue' },
  304: { icon: 'bow-and-arrow', tile: 'green' },
  305: { icon: 'horse-face' },
  306: { icon: 'crystal-ball', tile: 'violet' },
  350: { icon: 'shield', tile: 'blue' },
  351: { icon: 'shield', tile: 'blue' },
  353: { icon: 'shield', tile: 'blue' },
  354: { icon: 'gem-stone', tile: 'violet' },
  400: { icon: 'shopping-bags', tile: 'blue' },
  500: { icon: 'world-map', tile: 'green' },
  501: { icon: 'pick', tile: 'violet' },
  502: { icon: 'alembic', tile: 'green' },
  511: { icon: 'desert-island', tile: 'blue', name: '海湾' },
  512: { icon: 'ghost', tile: 'violet', name: '秘境' },
  513: { icon: 'evergreen-tree', tile: 'green', name: '森林' },
  514: { icon: 'wood', tile: 'green' },
  601: { icon: 'military-medal', name: '勋章' },
  700: { icon: 'wrapped-gift', tile: 'red' },
  701: { icon: 'wrapped-gift', mark: 1, tile: 'green', name: '日礼包' },
  702: { icon: 'wrapped-gift', mark: 7, tile: 'blue', name: '周礼包' },
  703: { icon: 'wrapped-gift', mark: 30, tile: 'violet', name: '月礼包' },
  704: { icon: 'money-bag', tile: 'red', name: '累充' },
  800: { icon: 'crystal-ball', tile: 'violet', name: '招募' },
  900: { icon: 'label', tile: 'green' },
  901: { icon: 'high-voltage', tile: 'green', name: '通行证' },
  10000: { icon: 'crossed-swords', tile: 'red' },
  10302: { icon: 'dizzy', tile: 'violet', name: '共鸣' },
  10309: { icon: 'crystal-ball', tile: 'violet', name: '招募' },
  10311: { icon: 'information', tile: 'blue', name: '关卡' },
  10314: { icon: 'fast-forward-button', tile: 'blue' },
  10326: { icon: 'scroll' },
  10330: { icon: 'crossed-swords', tile: 'red', name: '军事' },
  10331: { icon: 'hammer-and-pick', name: '内政' },
  10333: { icon: 'envelope-with-arrow', tile: 'blue' },
  10335: { icon: 'spiral-calendar', name: '签到' },
  10336: { icon: 'bullseye', tile: 'red', name: '目标' },
  10344: { icon: 'money-bag', tile: 'red', name: '首充' },
  10345: { icon: 'CHEST', tile: 'violet', name: '章节' },
  10347: { icon: 'camping', tile: 'green', name: '佣兵' },
  10348: { icon: 'party-popper', tile: 'green', name: '庆功' },
  10349: { icon: 'trophy', name: '排行' },
  10351: { icon: 'speech-balloon', tile: 'blue' },
  10354: { icon: 'alarm-clock', tile: 'red', name: '限时' },
  10356: { icon: 'gem-stone', tile: 'blue', name: '圣杯' },
  10357: { icon: 'speech-balloon', tile: 'blue' },
  10360: { icon: 'world-map' },
  10361: { icon: 'volcano', tile: 'violet', name: '深渊' },
  10371: { icon: 'military-medal' },
  10378: { icon: 'fox', name: '阵容' },
  10379: { icon: 'notebook-with-decorative-cover', tile: 'blue', name: '图鉴' },
  10382: { icon: 'identification-card', tile: 'violet' },
  10384: { icon: 'rocket', tile: 'blue', name: '分享' },
  10387: { icon: 'kimono', tile: 'red' },
  10388: { icon: 'chess-pawn', tile: 'blue' },
  10392: { icon: 'beer-mug', name: '客人' },
  10393: { icon: 'beer-mug', name: '客人' },
  10395: { icon: 'kimono', tile: 'red' },
  10397: { icon: 'dress', tile: 'violet', name: '特卖' },
  10399: { icon: 'wrapped-gift', name: '奖励' },
  10400: { icon: 'identification-card', tile: 'blue' },
  10403: { icon: 'CHEST', tile: 'violet' },
  10550: { icon: 'handshake', tile: 'green' },
  10600: { icon: 'key', tile: 'violet', name: '密室' },
};

export const hasLook = (id: number): boolean => id in LOOKS;

/** The icon alone, around the origin. */
function symbol({ icon, mark }: Look, size: number): string {
  if (icon === 'CHEST') return place(chest('royal'), { s: size / 58 });
  if (!mark) return emoji(icon, size);
  const days = words(String(mark), { size: size * 0.5, line: 6 });
  return emoji(icon, size, { change: { hue: MARKS[mark] } }) + place(days, { y: size * 0.2 });
}

/** Icon and short name of a feature, for tabs. */
export function functionLook(id: number, size: number): { icon: string; name: string } {
  const look = LOOKS[id];
  return {
    icon: symbol(look, size),
    name: look.name ?? moduleOpenSetting.find((row) => row.id === id)!.name,
  };
}

export function functionTile(look: Look, name = ''): string {
  const [light, dark] = TILES[look.tile ?? 'paper'];
  return draw(
    (paint) => `
    ${box(9, 5, 58, 58, 19, SHADOW, 'opacity=".35"')}${box(9, 1, 58, 58, 19, INK)}
    ${box(12, 4, 52, 52, 16, '#ffffff')}${box(12, 6.5, 52, 49.5, 15, paint(light, dark, 0.4, 1))}
    ${place(symbol(look, 46), { x: 38, y: 28 })}
    ${name && place(words(name, { size: name.length > 3 ? 18 : 21, line: 5.4 }), { x: 38, y: 62 })}`,
  );
}

/** Features without a look are never shown as a button. */
export default moduleOpenSetting.flatMap(({ id, name }): Picture[] => {
  const look = LOOKS[id];
  if (!look) return [];
  return [
    picture(76, 76, functionTile(look, look.name ?? name), { file: `img/funicon/${id}.png` }),
    // Larger and without its name, which stands beside it.
    picture(66, 66, functionTile(look), { from: [5, -1], file: `img/module/${id}.png`, density: 4 }),
  ];
});
