// The heroes of the Paw Kingdom, with their qualities and drawings.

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

/** Defines a hero. By default, the avatar's name is also the ID of its design. */
const hero = (
  id: number,
  quality: HeroDefinition['quality'],
  avatar: string,
  name: string,
  des: string,
  designVariant?: Partial<CharacterDesign> & { designId: string },
): HeroDefinition => {
  const { designId = avatar, ...designChanges } = designVariant ?? {};
  const career = Math.floor(id / 100) as Career;
  if (!careers.includes(career)) throw new Error(`the ID of hero ${id} doesn't match a career`);
  return {
    id,
    avatar,
    designId,
    ...(designVariant && { designChanges }),
    name,
    career,
    quality,
    isRanged: career === HeroCareer.Archer || career === HeroCareer.Sorcerer,
    des,
  };
};

export const heroes: HeroDefinition[] = [
  // ID, quality, avatar, name, description, and changes to the drawing.
  // Swordsmen, by ascending quality.
  hero(101, 1, 'piggy', '憨憨剑童', '村口练剑的小猪，木剑虽钝，胆子不小。', {
    designId: 'fox',
    head: 'pig-face',
    clothingColor: '#7fae5a',
    capeColor: '#d98a3a',
  }),
  hero(102, 2, 'fox', '赤狐剑客', '走南闯北的剑客，两道剑光分前后。'),
  hero(103, 3, 'tiger', '虎啸战士', '一声虎啸，敌人只敢看着他。'),
  hero(104, 4, 'wolf', '银狼剑豪', '月下磨剑三千夜，旋身一斩破重围。'),
  hero(105, 5, 'ironcat', '铁壁猫卫', '王宫大门的守卫，盾在人在，门就在。', {
    designId: 'fox',
    head: 'cat-face',
    clothingColor: '#6b7a99',
    accentColor: '#ffd34d',
    capeColor: '#3f5fae',
  }),
  hero(106, 6, 'lion', '狮王', '爪印王国的国王，王旗所在，将士不退。'),

  // Pikemen, by ascending quality.
  hero(201, 2, 'cow', '蛮牛枪兵', '从田里来的壮汉，长枪当犁使。'),
  hero(202, 3, 'bear', '山熊枪卫', '守山口的熊，谁靠近就把谁推下去。'),
  hero(203, 4, 'panda', '竹影枪师', '竹枪一抖，穿成一串。'),
  hero(204, 5, 'polar', '霜原枪将', '极北霜原的将军，枪尖带着寒气。'),
  hero(205, 6, 'firepike', '炎獒枪圣', '以枪问道，一枪既出，风火相随。', {
    designId: 'bear',
    head: 'dog-face',
    clothingColor: '#b5283f',
    accentColor: '#ffd34d',
    weapon: 'halberd',
    capeColor: '#ff8a3a',
  }),
  hero(206, 7, 'dragonpike', '龙牙神枪', '传说他的枪是龙牙所铸，出手便有雷声。', {
    designId: 'polar',
    head: 'wolf',
    clothingColor: '#1f8fa8',
    accentColor: '#b8fff6',
    weapon: 'halberd',
    weaponColor: '#27ffe8',
    capeColor: '#134a6a',
  }),

  // Archers, by ascending quality.
  hero(301, 1, 'hamster', '榛果弓手', '用弹弓打榛果练出来的准头。'),
  hero(302, 2, 'frog', '荷塘弓手', '蹲在荷叶上，谁也看不见他。'),
  hero(303, 3, 'monkey', '灵猴弓手', '一把抓三支箭，一次全射出去。'),
  hero(304, 4, 'rabbit', '月兔射手', '箭借月光，越射越快。'),
  hero(305, 5, 'snowhunter', '寒羽猎手', '雪林里的猎手，箭上涂着冰霜。', {
    designId: 'rabbit',
    head: 'polar-bear',
    clothingColor: '#4aa8e0',
    accentColor: '#ffffff',
    hatColor: '#2f7fc0',
  }),
  hero(306, 6, 'sunarcher', '逐日箭神', '一箭追日，箭雨落处寸草不生。', {
    designId: 'monkey',
    head: 'tiger-face',
    clothingColor: '#ffb02e',
    accentColor: '#fff3c4',
    hatColor: '#e8283f',
    capeColor: '#d9304a',
  }),

  // Cavalry, by ascending quality.
  hero(401, 2, 'mouse', '飞鼠骑手', '个子最小，跑得最快。'),
  hero(402, 3, 'dog', '忠犬骑兵', '王国的信使，也是第一个冲锋的人。'),
  hero(403, 4, 'cat', '金猫骑士', '金甲闪闪，专找敌人的后排。'),
  hero(404, 5, 'raccoonrider', '夜行游骑', '夜里来，夜里走，只留下一地兵器。', {
    designId: 'dog',
    head: 'raccoon',
    clothingColor: '#4b3a8f',
    accentColor: '#c79bff',
    weapon: 'sword',
    horseColors: ['#3b3550', '#8f7bff'],
  }),
  hero(405, 6, 'whitetiger', '白虎骑将', '白虎一出，万军辟易。'),
  hero(406, 7, 'skylion', '踏云天骑', '踏云而来，蹄下生雷。', {
    designId: 'whitetiger',
    head: 'lion',
    recolor: {},
    handColor: '#f4a640',
    clothingColor: '#12a8a0',
    accentColor: '#d8fff8',
    weaponColor: '#27ffe8',
    horseColors: ['#ffffff', '#27d8e8'],
    capeColor: '#1f6f9a',
  }),

  // Sorcerers, by ascending quality.
  hero(501, 2, 'koala', '树袋巫师', '边打瞌睡边念咒，藤蔓自己会动。'),
  hero(502, 3, 'raccoon', '星狸法师', '夜观星象，白天放雷。'),
  hero(503, 4, 'firefox', '焰尾术士', '九团狐火绕身，点着了就不会灭。'),
  hero(504, 5, 'priest', '雪兔祭司', '祈一场雪，愈一身伤。'),
  hero(505, 6, 'frostcat', '霜语女巫', '她说话很轻，话音落处全是冰。', {
    designId: 'raccoon',
    head: 'cat-face',
    recolor: { hue: 170, saturation: 0.6, lightness: 0.1 },
    handColor: '#bfe0ff',
    clothingColor: '#3f7fd9',
    accentColor: '#e8f8ff',
    weaponColor: '#9fe8ff',
  }),
  hero(506, 7, 'starpanda', '天机星君', '天上有几颗星，他就有几道雷。', {
    designId: 'koala',
    head: 'panda',
    clothingColor: '#2b3a8f',
    accentColor: '#27ffe8',
    hatColor: '#2b3a8f',
    weaponColor: '#27ffe8',
  }),
];

export const heroOf = (id: number): HeroDefinition => {
  const match = heroes.find((row) => row.id === id);
  if (!match) throw new Error(`hero ${id} doesn't exist`);
  return match;
};
