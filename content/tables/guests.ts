// Guests of the tavern. They stand in the lobby, talk, and give bonuses in return for food.

import { EconomyEffect } from '../../src/data/economyEffects';
import { Item } from '../../src/data/items';
import { Attr } from '../../src/data/props';
import type { GuestLevelRow, GuestRow } from '../../src/data/rows';
import type { Voice } from '../sounds/effects';

interface Guest {
  id: number;
  /** A character with recorded voice lines. */
  character: Voice;
  /** Campaign level that unlocks the guest, or -1 if he is always there. */
  level: number;
  quality: number;
  /** Economy effect at the highest friendship level, as "effect:amount". */
  privilege: string;
  lines: string[];
}
const guests: Guest[] = [
  {
    id: 1,
    character: 'dog',
    level: -1,
    quality: 1,
    privilege: '',
    lines: [
      '欢迎！大屋今天也很结实。',
      '兵营升一级，英雄们就更有劲。',
      '我闻到了烤胡萝卜的味道！',
      '打赢了记得来喝一杯蜂蜜水。',
    ],
  },
  {
    id: 2,
    character: 'rabbit',
    level: 47,
    quality: 3,
    privilege: `${EconomyEffect.sawmill}:500`,
    lines: ['伐木场的大叔说，今年的木头特别香。', '我跑得快，送信找我准没错。', '胡萝卜不许分给别人哦。'],
  },
  {
    id: 3,
    character: 'raccoon',
    level: 54,
    quality: 3,
    privilege: `${EconomyEffect.whisperingForest}:500`,
    lines: ['这本书我只借了三年而已。', '研究这种事，急不得，也懒不得。', '嘘，星星在说话。'],
  },
  {
    id: 4,
    character: 'frog',
    level: 64,
    quality: 4,
    privilege: `${EconomyEffect.pickaxeLimit}:5`,
    lines: ['矿洞里好凉快，呱。', '下雨天最适合挖矿了。', '你见过会发光的蘑菇吗？'],
  },
  {
    id: 5,
    character: 'cat',
    level: 73,
    quality: 4,
    privilege: `${EconomyEffect.sweepReward}:800`,
    lines: ['本骑士今天心情不错。', '小鱼干留下，你可以走了。', '战场上可别眨眼。'],
  },
  {
    id: 6,
    character: 'polar',
    level: 85,
    quality: 5,
    privilege: `${EconomyEffect.treasureBay}:1000`,
    lines: ['霜原的酒才够劲。', '这里太暖和了，我都想睡了。', '北风会告诉我敌人在哪里。'],
  },
  {
    id: 7,
    character: 'lion',
    level: 104,
    quality: 6,
    privilege: `${EconomyEffect.allOutposts}:800`,
    lines: ['国王也要排队买面包。', '有你守着大屋，我很放心。', '爪印王国的宴会，永远给你留着上座！'],
  },
];

/** Returns a sound for each line. Every guest has two recordings, which alternate. */
const voicePaths = (character: string, lines: string[]): string =>
  lines.map((_, i) => `voice/${character}${1 + (i % 2)}`).join('#');

const MAX_LEVEL = 5;
/** The tavern keeper is always there. Players can't raise his friendship level. */
const TAVERN_KEEPER_ID = 1;
export const barGuestSetting: GuestRow[] = guests.map(
  ({ id, character, level, quality, privilege, lines }) => ({
    id,
    ani: character,
    unlockChapter: level,
    maxLevel: id === TAVERN_KEEPER_ID ? 0 : MAX_LEVEL,
    privilege,
    cost: [Item.fish, Item.honey, Item.cake].join('#'),
    text: lines.join('#'),
    textSonud: voicePaths(character, lines),
    interactiveTalk: lines.join('#'),
    interactiveVoice: voicePaths(character, lines),
    nameArt: `name_${id}`,
    showIcon: `guest_${id}`,
    quality: `quality_${quality}`,
  }),
);
export const barGuestLvUp: GuestLevelRow[] = guests.flatMap(({ id }) =>
  Array.from({ length: MAX_LEVEL }, (_, i) => ({
    guestId: id,
    level: i + 1,
    costNum: 100 * (i + 1) * id,
    getProps: `${Attr.atkPercent}:${100 * (i + 1)}#${Attr.hpPercent}:${100 * (i + 1)}`,
    avatarChange: '',
  })),
);
