// Monsters and bosses of the Shadow Legion.

import { createDuplicateCheck } from '../../src/base/duplicateCheck';
import { type Career, HeroCareer } from '../../src/data/careers';
import type { CharacterDesign } from '../characters/types';

export interface MonsterDefinition {
  /** From 2001 for monsters, from 3001 for bosses. The unit and its profile image have the same ID. */
  id: number;
  /** Folder and file of the avatar below res/battle/role. */
  avatar: string;
  /** ID of the drawing's design in content/characters/designs.ts. */
  designId: string;
  /** Changes to the design. */
  designChanges?: Partial<CharacterDesign>;
  name: string;
  /** Decides which careers the monster counters, and which ones counter it. */
  career: Career;
  isRanged: boolean;
  isBoss: boolean;
  tier: Tier;
  /** Fighting style, see content/battle/monsters.ts. */
  fightingStyle: FightingStyle;
  des: string;
  /** Lines that a boss says in turn. */
  lines?: readonly string[];
}

/** From weak to strong. */
type CommonTier = 1 | 2 | 3 | 4 | 5;
type BossTier = 6 | 7 | 8 | 9;
export type Tier = CommonTier | BossTier;

/** Fighting style of a monster, which decides its skills, speed and attack range. */
export type FightingStyle =
  /** Melee attack. */
  | 'melee'
  /** Runs past soldiers to the house. */
  | 'runner'
  /** Melee attack, and a shield that blocks hits. */
  | 'guard'
  /** Attacks with a spear. */
  | 'thrust'
  /** Shoots arrows. */
  | 'shoot'
  /** Throws rocks or fireballs that hit an area. */
  | 'throw'
  /** Runs past soldiers to the house like `runner`, and explodes when it reaches a target. */
  | 'selfDestruct'
  /** Charges at enemies and pushes them back. */
  | 'charge'
  /** Ranged magic attacks that burn. */
  | 'burn'
  /** Ranged magic attacks that freeze. */
  | 'freeze'
  /** Poison cloud at close range. */
  | 'poison'
  /** Heals other monsters. */
  | 'heal'
  /** Summons further monsters. */
  | 'summon'
  /** Slow heavy attack, which hits several soldiers. */
  | 'giant'
  /** Bosses have individual skills. */
  | 'boss';

const RANGED_STYLES: FightingStyle[] = ['shoot', 'throw', 'burn', 'freeze', 'heal', 'summon'];
/** Styles that run past soldiers to the house, unless something stops them. */
export const HOUSE_SEEKING_STYLES: FightingStyle[] = ['runner', 'selfDestruct'];

/** Part of a definition that isn't derived from other fields. */
interface MonsterRow extends Omit<MonsterDefinition, 'designId' | 'isRanged' | 'isBoss'> {
  /** By default, the avatar's name is also the ID of its design. */
  designId?: string;
}
const createMonster = (row: MonsterRow): MonsterDefinition => ({
  designId: row.avatar,
  ...row,
  isRanged: RANGED_STYLES.includes(row.fightingStyle),
  isBoss: row.fightingStyle === 'boss',
});

const { Sword, Pike, Archer, Cavalry, Sorcerer } = HeroCareer;

const MONSTERS = [
  {
    id: 2001,
    avatar: 'imp',
    name: '小恶魔',
    career: Sword,
    tier: 1,
    fightingStyle: 'melee',
    des: '暗影军团里最多的小兵，又吵又闹。',
  },
  {
    id: 2002,
    avatar: 'boarman',
    name: '野猪兵',
    career: Sword,
    tier: 1,
    fightingStyle: 'melee',
    des: '低头猛冲，从不看路。',
  },
  {
    id: 2003,
    avatar: 'pumpkin',
    name: '南瓜兵',
    career: Pike,
    tier: 1,
    fightingStyle: 'thrust',
    des: '田里长出来的兵，脑袋是空的。',
  },
  {
    id: 2004,
    avatar: 'mushroom',
    name: '毒菇怪',
    career: Sorcerer,
    tier: 1,
    fightingStyle: 'poison',
    des: '碰一下就喷毒粉，离远点打。',
  },
  {
    id: 2005,
    avatar: 'ghost',
    name: '幽灵',
    career: Cavalry,
    tier: 1,
    fightingStyle: 'runner',
    des: '飘得很快，一碰就散。',
  },
  {
    id: 2006,
    avatar: 'skeleton',
    name: '骷髅兵',
    career: Sword,
    tier: 2,
    fightingStyle: 'guard',
    des: '举着破盾，慢慢地走过来。',
  },
  {
    id: 2007,
    avatar: 'skelebow',
    name: '骷髅弓手',
    career: Archer,
    tier: 2,
    fightingStyle: 'shoot',
    des: '没有眼睛，却射得很准。',
    designId: 'skeleton',
    designChanges: { clothingColor: '#3a5a4a', weapon: 'bow', offhand: 'none' },
  },
  {
    id: 2008,
    avatar: 'tengu',
    name: '赤面怪',
    career: Sword,
    tier: 2,
    fightingStyle: 'melee',
    des: '脾气和脸色一样红，下手很重。',
  },
  {
    id: 2009,
    avatar: 'impthrow',
    name: '投火小鬼',
    career: Archer,
    tier: 2,
    fightingStyle: 'throw',
    des: '躲在后面扔火球。',
    designId: 'imp',
    designChanges: { recolor: { hue: 60 }, clothingColor: '#c9513a' },
  },
  {
    id: 2010,
    avatar: 'imp2',
    name: '寒冰恶魔',
    career: Sword,
    tier: 2,
    fightingStyle: 'freeze',
    des: '呼出的气会把脚冻住。',
  },
  {
    id: 2011,
    avatar: 'golem',
    name: '石头人',
    career: Pike,
    tier: 3,
    fightingStyle: 'guard',
    des: '打它像打墙。',
  },
  {
    id: 2012,
    avatar: 'robot',
    name: '机关兵',
    career: Pike,
    tier: 3,
    fightingStyle: 'thrust',
    des: '上满发条的铁皮兵，枪很长。',
  },
  {
    id: 2013,
    avatar: 'mushroom2',
    name: '剧毒菇怪',
    career: Sorcerer,
    tier: 2,
    fightingStyle: 'poison',
    des: '毒粉更浓，捂住鼻子也没用。',
  },
  {
    id: 2014,
    avatar: 'wraith',
    name: '怨灵',
    career: Cavalry,
    tier: 2,
    fightingStyle: 'runner',
    des: '穿过人群，直扑大屋。',
    designId: 'ghost',
    designChanges: { clothingColor: '#5a3a8f', recolor: { hue: 40, saturation: 5, lightness: -0.14 } },
  },
  {
    id: 2015,
    avatar: 'pumpkinbomb',
    name: '爆裂南瓜',
    career: Sorcerer,
    tier: 2,
    fightingStyle: 'selfDestruct',
    des: '靠近就炸，千万别让它进屋。',
    designId: 'pumpkin',
    designChanges: { recolor: { hue: -30 }, clothingColor: '#8a2f2a' },
  },
  {
    id: 2016,
    avatar: 'boarpikeman',
    name: '野猪矛手',
    career: Pike,
    tier: 2,
    fightingStyle: 'thrust',
    des: '长矛从同伴肩上刺过来。',
    designId: 'boarman',
    designChanges: { clothingColor: '#4a6a40', weapon: 'spear' },
  },
  {
    id: 2017,
    avatar: 'boarrider',
    name: '野猪冲锋手',
    career: Cavalry,
    tier: 3,
    fightingStyle: 'charge',
    des: '一声嚎叫，撞开前排。',
    designId: 'boarman',
    designChanges: { clothingColor: '#8a5a2a', accentColor: '#ffd34d', weapon: 'axe', shoulderPads: true },
  },
  {
    id: 2018,
    avatar: 'lich',
    name: '暗影巫妖',
    career: Sorcerer,
    tier: 3,
    fightingStyle: 'summon',
    des: '挥一挥镰刀，骨头就站起来。',
  },
  {
    id: 2019,
    avatar: 'lavaboar',
    name: '熔岩野猪',
    career: Sword,
    tier: 3,
    fightingStyle: 'burn',
    des: '毛里都是火星。',
  },
  {
    id: 2020,
    avatar: 'tengu2',
    name: '青面怪',
    career: Cavalry,
    tier: 3,
    fightingStyle: 'charge',
    des: '比红脸的更坏。',
    designId: 'tengu',
    designChanges: { recolor: { hue: 140, saturation: 0.6 }, clothingColor: '#2a4a5a' },
  },
  {
    id: 2021,
    avatar: 'skelespear',
    name: '骷髅枪兵',
    career: Pike,
    tier: 3,
    fightingStyle: 'thrust',
    des: '排成一排，枪尖朝前。',
    designId: 'skeleton',
    designChanges: { clothingColor: '#5a3a6a', weapon: 'spear', offhand: 'none' },
  },
  {
    id: 2022,
    avatar: 'healshroom',
    name: '灵芝精',
    career: Sorcerer,
    tier: 3,
    fightingStyle: 'heal',
    des: '给同伴治伤，先打它。',
    designId: 'mushroom',
    designChanges: { recolor: { hue: 60 }, clothingColor: '#c98a3a' },
  },
  {
    id: 2023,
    avatar: 'crossbot',
    name: '机关弩手',
    career: Archer,
    tier: 3,
    fightingStyle: 'shoot',
    des: '咔嗒一声，就是一箭。',
    designId: 'robot',
    designChanges: { clothingColor: '#8a6a4a', accentColor: '#ffb35c', weapon: 'bow' },
  },
  {
    id: 2024,
    avatar: 'firewisp',
    name: '火灵',
    career: Sorcerer,
    tier: 3,
    fightingStyle: 'burn',
    des: '飘到哪里烧到哪里。',
    designId: 'ghost',
    designChanges: { clothingColor: '#d9570f', recolor: { hue: 120, saturation: 7, lightness: -0.1 } },
  },
  {
    id: 2025,
    avatar: 'icegolem',
    name: '冰川石人',
    career: Pike,
    tier: 4,
    fightingStyle: 'freeze',
    des: '走过的地方全是冰。',
    designId: 'golem',
    designChanges: {
      recolor: { hue: 0 },
      clothingColor: '#3f7fae',
      hat: 'horn',
      hatColor: '#8fefff',
      weaponColor: '#8fefff',
    },
  },
  {
    id: 2026,
    avatar: 'darkimp',
    name: '暗影恶魔',
    career: Sword,
    tier: 4,
    fightingStyle: 'melee',
    des: '小恶魔长大了，更不好惹。',
    designId: 'imp',
    designChanges: { recolor: { hue: -40 }, clothingColor: '#3b2158', weapon: 'sword', shoulderPads: true },
  },
  {
    id: 2027,
    avatar: 'pumpkinknight',
    name: '南瓜骑士',
    career: Cavalry,
    tier: 4,
    fightingStyle: 'charge',
    des: '戴着铁盔的南瓜，跑得飞快。',
    designId: 'pumpkin',
    designChanges: { recolor: { hue: 20 }, clothingColor: '#6b5f8a', weapon: 'sword', shoulderPads: true },
  },
  {
    id: 2028,
    avatar: 'skeleguard',
    name: '骷髅盾卫',
    career: Sword,
    tier: 4,
    fightingStyle: 'guard',
    des: '生前是守城的兵，如今来攻城。',
    designId: 'skeleton',
    designChanges: {
      clothingColor: '#2f4a6a',
      accentColor: '#ffd34d',
      offhandColor: '#3f5fae',
      shoulderPads: true,
    },
  },
  {
    id: 2029,
    avatar: 'frostlich',
    name: '寒霜巫妖',
    career: Sorcerer,
    tier: 4,
    fightingStyle: 'freeze',
    des: '它的法杖指谁，谁就动不了。',
    designId: 'lich',
    designChanges: { clothingColor: '#2f5f9a', accentColor: '#9fe8ff', hatColor: '#2f5f9a' },
  },
  {
    id: 2030,
    avatar: 'flamelich',
    name: '烈焰巫妖',
    career: Sorcerer,
    tier: 4,
    fightingStyle: 'burn',
    des: '袍子底下全是火。',
    designId: 'lich',
    designChanges: { clothingColor: '#9a2f2a', accentColor: '#ffb35c', hatColor: '#9a2f2a' },
  },
  {
    id: 2031,
    avatar: 'boarthrower',
    name: '野猪投手',
    career: Archer,
    tier: 4,
    fightingStyle: 'throw',
    des: '什么都扔，包括同伴。',
    designId: 'boarman',
    designChanges: { clothingColor: '#6a5a8a', weapon: 'hammer' },
  },
  {
    id: 2032,
    avatar: 'bombshroom',
    name: '爆爆菇',
    career: Sorcerer,
    tier: 4,
    fightingStyle: 'selfDestruct',
    des: '圆滚滚的，一捏就炸。',
    designId: 'mushroom',
    designChanges: { recolor: { hue: -50, saturation: 0.7 }, clothingColor: '#8a2f6a' },
  },
  {
    id: 2033,
    avatar: 'goldtengu',
    name: '金面鬼',
    career: Archer,
    tier: 4,
    fightingStyle: 'shoot',
    des: '脸上贴金，箭无虚发。',
    designId: 'tengu',
    designChanges: { recolor: { hue: 45 }, clothingColor: '#8a6a1f', weapon: 'bow' },
  },
  {
    id: 2034,
    avatar: 'banshee',
    name: '哭嚎女妖',
    career: Cavalry,
    tier: 4,
    fightingStyle: 'runner',
    des: '哭声未到，人已到了。',
    designId: 'ghost',
    designChanges: { clothingColor: '#c03a6a', recolor: { hue: 80, saturation: 5, lightness: -0.1 } },
  },
  {
    id: 2035,
    avatar: 'lavagolem',
    name: '熔岩石人',
    career: Pike,
    tier: 5,
    fightingStyle: 'burn',
    des: '石缝里流着岩浆。',
    designId: 'golem',
    designChanges: {
      recolor: { hue: 0 },
      clothingColor: '#b5402a',
      accentColor: '#ffb35c',
      hat: 'horn',
      hatColor: '#f0442a',
    },
  },
  {
    id: 2036,
    avatar: 'warbot',
    name: '重装机关兵',
    career: Pike,
    tier: 5,
    fightingStyle: 'guard',
    des: '多包了三层铁皮。',
    designId: 'robot',
    designChanges: {
      clothingColor: '#4a5a6a',
      accentColor: '#ff6a5c',
      weapon: 'halberd',
      shoulderPads: true,
    },
  },
  {
    id: 2037,
    avatar: 'necro',
    name: '亡灵祭司',
    career: Sorcerer,
    tier: 5,
    fightingStyle: 'heal',
    des: '只要它还在，骷髅就倒不下。',
    designId: 'lich',
    designChanges: { clothingColor: '#2f6a4a', accentColor: '#a6f27a', hatColor: '#2f6a4a' },
  },
  {
    id: 2038,
    avatar: 'shadowknight',
    name: '暗影骑士',
    career: Cavalry,
    tier: 5,
    fightingStyle: 'charge',
    des: '军团的先锋，专破阵型。',
    designId: 'skeleton',
    designChanges: {
      clothingColor: '#1f1a3a',
      accentColor: '#c03aed',
      weapon: 'greatsword',
      offhand: 'none',
      capeColor: '#5a1f6a',
      shoulderPads: true,
    },
  },
  {
    id: 2039,
    avatar: 'sniper',
    name: '暗影射手',
    career: Archer,
    tier: 5,
    fightingStyle: 'shoot',
    des: '你看不见他，他看得见你。',
    designId: 'tengu',
    designChanges: {
      recolor: { hue: -90, saturation: 0.6 },
      clothingColor: '#2a1f4a',
      weapon: 'bow',
      capeColor: '#3b2158',
    },
  },
  {
    id: 2040,
    avatar: 'demon',
    name: '深渊魔将',
    career: Sword,
    tier: 5,
    fightingStyle: 'melee',
    des: '鬼王的左右手。',
    designId: 'imp',
    designChanges: {
      recolor: { hue: 20 },
      clothingColor: '#8a1f3a',
      weapon: 'greatsword',
      shoulderPads: true,
      capeColor: '#2b1a3c',
    },
  },
] as const satisfies readonly (MonsterRow & { tier: CommonTier })[];
export type MonsterId = (typeof MONSTERS)[number]['id'];

/** A giant is as strong as several monsters of its tier, and drawn twice as large. */
const GIANTS = [
  {
    id: 2101,
    avatar: 'giantboar',
    name: '野猪巨汉',
    career: Sorcerer,
    tier: 2,
    des: '中了魔法越长越大，一锤扫倒一排。',
    designId: 'boarman',
    designChanges: { clothingColor: '#3f7a5a', weapon: 'hammer', shoulderPads: true, large: 'giants' },
  },
  {
    id: 2102,
    avatar: 'giantcactus',
    name: '仙人掌巨人',
    career: Sorcerer,
    tier: 3,
    des: '喝了魔法泉水，挨他一下浑身是刺。',
    designId: 'golem',
    designChanges: {
      head: 'cactus',
      face: true,
      headSize: 64,
      handColor: '#5aa83a',
      body: 'fur',
      clothingColor: '#5aa83a',
      accentColor: '#e8c05a',
      weapon: 'club',
      large: 'giants',
    },
  },
  {
    id: 2103,
    avatar: 'giantsnowman',
    name: '雪人巨怪',
    career: Sorcerer,
    tier: 4,
    des: '一夜之间堆成，一直没人敢推倒。',
    designId: 'golem',
    designChanges: {
      head: 'snowman-without-snow',
      headSize: 70,
      handColor: '#e6f4ff',
      body: 'fur',
      clothingColor: '#cfe6f7',
      accentColor: '#ffffff',
      large: 'giants',
    },
  },
  {
    id: 2104,
    avatar: 'giantvolcano',
    name: '火山巨人',
    career: Sorcerer,
    tier: 5,
    des: '头顶冒烟的时候，离他远点。',
    designId: 'golem',
    designChanges: {
      head: 'volcano',
      face: true,
      headSize: 66,
      handColor: '#8a5a4a',
      clothingColor: '#7a3a2a',
      accentColor: '#ff9a3c',
      large: 'giants',
    },
  },
  {
    id: 2105,
    avatar: 'giantrobot',
    name: '攻城魔像',
    career: Sorcerer,
    tier: 5,
    des: '暗影王城的守门机关，只认一条路：直走。',
    designId: 'robot',
    designChanges: { clothingColor: '#3b2158', accentColor: '#e0555c', weapon: 'hammer', large: 'giants' },
  },
] as const satisfies readonly (Omit<MonsterRow, 'fightingStyle'> & { tier: CommonTier })[];
export type GiantId = (typeof GIANTS)[number]['id'];

/** Bosses need individual skills in content/battle/monsters.ts. */
const BOSSES = [
  {
    id: 3001,
    avatar: 'ogre',
    name: '鬼王',
    career: Sword,
    tier: 6,
    des: '抡起大棒，一砸一片。',
    lines: ['交出小鱼干！', '你们的房子归我了！'],
  },
  {
    id: 3002,
    avatar: 'pumpkinking',
    name: '南瓜王',
    career: Pike,
    tier: 6,
    des: '会从地里叫出一群南瓜兵。',
    lines: ['南瓜们，都起来！', '秋天还没过完呢！'],
    designId: 'pumpkin',
    designChanges: {
      recolor: { hue: 0 },
      clothingColor: '#6a2f8a',
      hat: 'crown',
      large: 'bosses',
      shoulderPads: true,
      capeColor: '#3f8f4a',
    },
  },
  {
    id: 3003,
    avatar: 'ogre2',
    name: '青鬼将军',
    career: Cavalry,
    tier: 7,
    des: '冲锋起来，谁也拦不住。',
    lines: ['挡路者，闪开！', '看我冲过去！'],
  },
  {
    id: 3004,
    avatar: 'boneking',
    name: '白骨元帅',
    career: Sword,
    tier: 7,
    des: '骨盾护身，亡兵再起。',
    lines: ['亡兵，听令！', '骨头断了还能接上。'],
    designId: 'skeleton',
    designChanges: {
      clothingColor: '#5a1f3a',
      accentColor: '#ffd34d',
      weapon: 'greatsword',
      capeColor: '#3b2158',
      shoulderPads: true,
      large: 'bosses',
    },
  },
  {
    id: 3005,
    avatar: 'dragon',
    name: '碧鳞恶龙',
    career: Sorcerer,
    tier: 8,
    des: '毒息所过，草木皆枯。',
    lines: ['嘶——', '毒雾会吞掉你们。'],
  },
  {
    id: 3006,
    avatar: 'magma',
    name: '熔岩巨人',
    career: Pike,
    tier: 8,
    des: '每走一步，大地都在抖。',
    lines: ['地……在……抖……', '热……起来……吧……'],
    designId: 'golem',
    designChanges: {
      recolor: { hue: 0 },
      clothingColor: '#d0402a',
      accentColor: '#ffd34d',
      hat: 'horn',
      hatColor: '#ff9a3c',
      capeColor: '#8a1f1a',
      shoulderPads: true,
      large: 'bosses',
    },
  },
  {
    id: 3007,
    avatar: 'lichking',
    name: '永夜巫王',
    career: Sorcerer,
    tier: 9,
    des: '寒冰、暗影、亡灵，样样精通。',
    lines: ['长夜已至。', '没有谁能等到天亮。'],
    designId: 'lich',
    designChanges: {
      clothingColor: '#1f1a4a',
      accentColor: '#27ffe8',
      hatColor: '#1f1a4a',
      capeColor: '#5a1f6a',
      large: 'bosses',
    },
  },
  {
    id: 3008,
    avatar: 'firedragon',
    name: '赤焰魔龙',
    career: Sorcerer,
    tier: 9,
    des: '暗影军团的主人，吐一口气就是一片火海。',
    lines: ['跪下，爪印王国！', '烧吧，都烧吧！'],
    designId: 'dragon',
    designChanges: { recolor: { hue: 190 }, clothingColor: '#c9302a', handColor: '#e0563a' },
  },
] as const satisfies readonly (Omit<MonsterRow, 'fightingStyle'> & { tier: BossTier })[];
export type BossId = (typeof BOSSES)[number]['id'];

export const monsters = MONSTERS.map(createMonster);
const giants = GIANTS.map((row) => createMonster({ ...row, fightingStyle: 'giant' }));
export const bosses = BOSSES.map((row) => createMonster({ ...row, fightingStyle: 'boss' }));
export const allMonsters: MonsterDefinition[] = [...monsters, ...giants, ...bosses];
const checkDuplicate = createDuplicateCheck('ID');
for (const { id, name } of allMonsters) checkDuplicate(id, name);
export const monsterOf = (id: number): MonsterDefinition => {
  const match = allMonsters.find((candidate) => candidate.id === id);
  if (!match) throw new Error(`monster ${id} doesn't exist`);
  return match;
};
