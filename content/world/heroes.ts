// The heroes of the Paw Kingdom, with their qualities and drawings.

import { createDuplicateCheck } from '../../src/base/duplicateCheck';
import { type Career, careers, HeroCareer } from '../../src/data/careers';
import type { CharacterDesign } from '../characters/types';

interface HeroDefinition {
  /** Career × 100 + number. The hero's material and unit have the same ID. */
  id: number;
  /** Name of the avatar, which the build draws: folder and file below res/battle/role. */
  avatar: string;
  /** ID of the drawing's design in content/characters/designs.ts. */
  designId: string;
  /** Changes to the design, such as other colours. */
  designChanges?: Partial<CharacterDesign>;
  name: string;
  career: Career;
  /** 1 white, 2 green, 3 blue, 4 purple, 5 gold, 6 red, 7 cyan. */
  quality: 1 | 2 | 3 | 4 | 5 | 6 | 7;
  isRanged: boolean;
  /** Description for players. */
  des: string;
}

/** Returns the IDs of a hero's skills: basic attacks against roles and houses, an active skill, and the ultimate one. */
export const heroSkillIds = (heroId: number) => ({
  attack: heroId * 10,
  houseAttack: heroId * 10 + 1,
  active: heroId * 10 + 2,
  ultimate: heroId * 10 + 3,
});

/** By default, the avatar's name is also the ID of its design. */
type HeroRow = Omit<HeroDefinition, 'designId' | 'career' | 'isRanged'> & { designId?: string };
const HEROES: HeroRow[] = [
  // Swordsmen, by ascending quality.
  {
    id: 101,
    quality: 1,
    avatar: 'piggy',
    name: '憨憨剑童',
    des: '村口练剑的小猪，木剑虽钝，胆子不小。',
    designId: 'fox',
    designChanges: { head: 'pig-face', clothingColor: '#7fae5a', capeColor: '#d98a3a' },
  },
  { id: 102, quality: 2, avatar: 'fox', name: '赤狐剑客', des: '走南闯北的剑客，两道剑光分前后。' },
  { id: 103, quality: 3, avatar: 'tiger', name: '虎啸战士', des: '一声虎啸，敌人只敢看着他。' },
  { id: 104, quality: 4, avatar: 'wolf', name: '银狼剑豪', des: '月下磨剑三千夜，旋身一斩破重围。' },
  {
    id: 105,
    quality: 5,
    avatar: 'ironcat',
    name: '铁壁猫卫',
    des: '王宫大门的守卫，盾在人在，门就在。',
    designId: 'fox',
    designChanges: {
      head: 'cat-face',
      clothingColor: '#6b7a99',
      accentColor: '#ffd34d',
      capeColor: '#3f5fae',
    },
  },
  { id: 106, quality: 6, avatar: 'lion', name: '狮王', des: '爪印王国的国王，王旗所在，将士不退。' },

  // Pikemen, by ascending quality.
  { id: 201, quality: 2, avatar: 'cow', name: '蛮牛枪兵', des: '从田里来的壮汉，长枪当犁使。' },
  { id: 202, quality: 3, avatar: 'bear', name: '山熊枪卫', des: '守山口的熊，谁靠近就把谁推下去。' },
  { id: 203, quality: 4, avatar: 'panda', name: '竹影枪师', des: '竹枪一抖，穿成一串。' },
  { id: 204, quality: 5, avatar: 'polar', name: '霜原枪将', des: '极北霜原的将军，枪尖带着寒气。' },
  {
    id: 205,
    quality: 6,
    avatar: 'firepike',
    name: '炎獒枪圣',
    des: '以枪问道，一枪既出，风火相随。',
    designId: 'bear',
    designChanges: {
      head: 'dog-face',
      clothingColor: '#b5283f',
      accentColor: '#ffd34d',
      weapon: 'halberd',
      capeColor: '#ff8a3a',
    },
  },
  {
    id: 206,
    quality: 7,
    avatar: 'dragonpike',
    name: '龙牙神枪',
    des: '传说他的枪是龙牙所铸，出手便有雷声。',
    designId: 'polar',
    designChanges: {
      head: 'wolf',
      clothingColor: '#1f8fa8',
      accentColor: '#b8fff6',
      weapon: 'halberd',
      weaponColor: '#27ffe8',
      capeColor: '#134a6a',
    },
  },

  // Archers, by ascending quality.
  { id: 301, quality: 1, avatar: 'hamster', name: '榛果弓手', des: '用弹弓打榛果练出来的准头。' },
  { id: 302, quality: 2, avatar: 'frog', name: '荷塘弓手', des: '蹲在荷叶上，谁也看不见他。' },
  { id: 303, quality: 3, avatar: 'monkey', name: '灵猴弓手', des: '一把抓三支箭，一次全射出去。' },
  { id: 304, quality: 4, avatar: 'rabbit', name: '月兔射手', des: '箭借月光，越射越快。' },
  {
    id: 305,
    quality: 5,
    avatar: 'snowhunter',
    name: '寒羽猎手',
    des: '雪林里的猎手，箭上涂着冰霜。',
    designId: 'rabbit',
    designChanges: {
      head: 'polar-bear',
      clothingColor: '#4aa8e0',
      accentColor: '#ffffff',
      hatColor: '#2f7fc0',
    },
  },
  {
    id: 306,
    quality: 6,
    avatar: 'sunarcher',
    name: '逐日箭神',
    des: '一箭追日，箭雨落处寸草不生。',
    designId: 'monkey',
    designChanges: {
      head: 'tiger-face',
      clothingColor: '#ffb02e',
      accentColor: '#fff3c4',
      hatColor: '#e8283f',
      capeColor: '#d9304a',
    },
  },

  // Cavalry, by ascending quality.
  { id: 401, quality: 2, avatar: 'mouse', name: '飞鼠骑手', des: '个子最小，跑得最快。' },
  { id: 402, quality: 3, avatar: 'dog', name: '忠犬骑兵', des: '王国的信使，也是第一个冲锋的人。' },
  { id: 403, quality: 4, avatar: 'cat', name: '金猫骑士', des: '金甲闪闪，专找敌人的后排。' },
  {
    id: 404,
    quality: 5,
    avatar: 'raccoonrider',
    name: '夜行游骑',
    des: '夜里来，夜里走，只留下一地兵器。',
    designId: 'dog',
    designChanges: {
      head: 'raccoon',
      clothingColor: '#4b3a8f',
      accentColor: '#c79bff',
      weapon: 'sword',
      horseColors: ['#3b3550', '#8f7bff'],
    },
  },
  { id: 405, quality: 6, avatar: 'whitetiger', name: '白虎骑将', des: '白虎一出，万军辟易。' },
  {
    id: 406,
    quality: 7,
    avatar: 'skylion',
    name: '踏云天骑',
    des: '踏云而来，蹄下生雷。',
    designId: 'whitetiger',
    designChanges: {
      head: 'lion',
      recolor: {},
      handColor: '#f4a640',
      clothingColor: '#12a8a0',
      accentColor: '#d8fff8',
      weaponColor: '#27ffe8',
      horseColors: ['#ffffff', '#27d8e8'],
      capeColor: '#1f6f9a',
    },
  },

  // Sorcerers, by ascending quality.
  { id: 501, quality: 2, avatar: 'koala', name: '树袋巫师', des: '边打瞌睡边念咒，藤蔓自己会动。' },
  { id: 502, quality: 3, avatar: 'raccoon', name: '星狸法师', des: '夜观星象，白天放雷。' },
  { id: 503, quality: 4, avatar: 'firefox', name: '焰尾术士', des: '九团狐火绕身，点着了就不会灭。' },
  { id: 504, quality: 5, avatar: 'priest', name: '雪兔祭司', des: '祈一场雪，愈一身伤。' },
  {
    id: 505,
    quality: 6,
    avatar: 'frostcat',
    name: '霜语女巫',
    des: '她说话很轻，话音落处全是冰。',
    designId: 'raccoon',
    designChanges: {
      head: 'cat-face',
      recolor: { hue: 170, saturation: 0.6, lightness: 0.1 },
      handColor: '#bfe0ff',
      clothingColor: '#3f7fd9',
      accentColor: '#e8f8ff',
      weaponColor: '#9fe8ff',
    },
  },
  {
    id: 506,
    quality: 7,
    avatar: 'starpanda',
    name: '天机星君',
    des: '天上有几颗星，他就有几道雷。',
    designId: 'koala',
    designChanges: {
      head: 'panda',
      clothingColor: '#2b3a8f',
      accentColor: '#27ffe8',
      hatColor: '#2b3a8f',
      weaponColor: '#27ffe8',
    },
  },
];

export const heroes = HEROES.map((row): HeroDefinition => {
  const career = Math.floor(row.id / 100) as Career;
  if (!careers.includes(career)) throw new Error(`the ID of hero ${row.id} doesn't match a career`);
  const isRanged = career === HeroCareer.Archer || career === HeroCareer.Sorcerer;
  return { designId: row.avatar, ...row, career, isRanged };
});
const checkDuplicate = createDuplicateCheck('ID');
for (const { id, name } of heroes) checkDuplicate(id, name);

export const heroOf = (id: number): HeroDefinition => {
  const match = heroes.find((row) => row.id === id);
  if (!match) throw new Error(`hero ${id} doesn't exist`);
  return match;
};
