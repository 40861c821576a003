// Monsters and bosses of the Shadow Legion.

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
  tier: TierOf<FightingStyle>;
  /** Fighting style, see content/battle/monsters.ts. */
  fightingStyle: FightingStyle;
  des: string;
  /** Lines that a boss says in turn. */
  lines?: string[];
}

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
  /** Bosses have individual skills. */
  | 'boss';

/** From 1 (weak) to 5 (strong), and 6 to 9 for bosses. */
export type TierOf<S extends FightingStyle> = S extends 'boss' ? 6 | 7 | 8 | 9 : 1 | 2 | 3 | 4 | 5;

const RANGED_STYLES: FightingStyle[] = ['shoot', 'throw', 'burn', 'freeze', 'heal', 'summon'];
/** Styles that run past soldiers to the house, unless something stops them. */
export const HOUSE_SEEKING_STYLES: FightingStyle[] = ['runner', 'selfDestruct'];

/** ID of a design with changes. */
type CharacterVariant = Partial<CharacterDesign> & { designId: string };

/**
 * Defines a monster or a boss. By default, the avatar's name is also the ID of its design. `const Id`
 * keeps the literal ID in the type, from which `MonsterId` and `BossId` are derived.
 */
const defineMonster = <const Id extends number, S extends FightingStyle>(
  id: Id,
  avatar: string,
  name: string,
  career: Career,
  tier: TierOf<S>,
  style: S,
  des: string,
  designVariant?: CharacterVariant,
): MonsterDefinition & { id: Id } => {
  const { designId = avatar, ...designChanges } = designVariant ?? {};
  return {
    id,
    avatar,
    designId,
    ...(designVariant && { designChanges }),
    name,
    career,
    isRanged: RANGED_STYLES.includes(style),
    isBoss: style === 'boss',
    tier,
    fightingStyle: style,
    des,
  };
};

/** Recolours a design. `hue` rotates the colours of the head by degrees. */
const tint = (
  designId: string,
  hue: number,
  clothingColor: string,
  changes?: Partial<CharacterDesign>,
): CharacterVariant => ({
  designId,
  recolor: { hue },
  clothingColor,
  ...changes,
});

const { Sword, Pike, Archer, Cavalry, Sorcerer } = HeroCareer;

export const monsters = [
  // ID, avatar, name, career, tier from 1 (weak) to 5 (strong), fighting style, and description.
  defineMonster(2001, 'imp', '小恶魔', Sword, 1, 'melee', '暗影军团里最多的小兵，又吵又闹。'),
  defineMonster(2002, 'boarman', '野猪兵', Sword, 1, 'melee', '低头猛冲，从不看路。'),
  defineMonster(2003, 'pumpkin', '南瓜兵', Pike, 1, 'thrust', '田里长出来的兵，脑袋是空的。'),
  defineMonster(2004, 'mushroom', '毒菇怪', Sorcerer, 1, 'poison', '碰一下就喷毒粉，离远点打。'),
  defineMonster(2005, 'ghost', '幽灵', Cavalry, 1, 'runner', '飘得很快，一碰就散。'),
  defineMonster(2006, 'skeleton', '骷髅兵', Sword, 2, 'guard', '举着破盾，慢慢地走过来。'),
  defineMonster(2007, 'skelebow', '骷髅弓手', Archer, 2, 'shoot', '没有眼睛，却射得很准。', {
    designId: 'skeleton',
    clothingColor: '#3a5a4a',
    weapon: 'bow',
    offhand: 'none',
  }),
  defineMonster(2008, 'tengu', '赤面怪', Sword, 2, 'melee', '脾气和脸色一样红，下手很重。'),
  defineMonster(
    2009,
    'impthrow',
    '投火小鬼',
    Archer,
    2,
    'throw',
    '躲在后面扔火球。',
    tint('imp', 60, '#c9513a'),
  ),
  defineMonster(2010, 'imp2', '寒冰恶魔', Sword, 2, 'freeze', '呼出的气会把脚冻住。'),
  defineMonster(2011, 'golem', '石头人', Pike, 3, 'guard', '打它像打墙。'),
  defineMonster(2012, 'robot', '机关兵', Pike, 3, 'thrust', '上满发条的铁皮兵，枪很长。'),
  defineMonster(2013, 'mushroom2', '剧毒菇怪', Sorcerer, 2, 'poison', '毒粉更浓，捂住鼻子也没用。'),
  defineMonster(
    2014,
    'wraith',
    '怨灵',
    Cavalry,
    2,
    'runner',
    '穿过人群，直扑大屋。',
    tint('ghost', 40, '#5a3a8f', { recolor: { hue: 40, saturation: 5, lightness: -0.14 } }),
  ),
  defineMonster(
    2015,
    'pumpkinbomb',
    '爆裂南瓜',
    Sorcerer,
    2,
    'selfDestruct',
    '靠近就炸，千万别让它进屋。',
    tint('pumpkin', -30, '#8a2f2a'),
  ),
  defineMonster(2016, 'boarpikeman', '野猪矛手', Pike, 2, 'thrust', '长矛从同伴肩上刺过来。', {
    designId: 'boarman',
    clothingColor: '#4a6a40',
    weapon: 'spear',
  }),
  defineMonster(2017, 'boarrider', '野猪冲锋手', Cavalry, 3, 'charge', '一声嚎叫，撞开前排。', {
    designId: 'boarman',
    clothingColor: '#8a5a2a',
    accentColor: '#ffd34d',
    weapon: 'axe',
    shoulderPads: true,
  }),
  defineMonster(2018, 'lich', '暗影巫妖', Sorcerer, 3, 'summon', '挥一挥镰刀，骨头就站起来。'),
  defineMonster(2019, 'lavaboar', '熔岩野猪', Sword, 3, 'burn', '毛里都是火星。'),
  defineMonster(
    2020,
    'tengu2',
    '青面怪',
    Cavalry,
    3,
    'charge',
    '比红脸的更坏。',
    tint('tengu', 140, '#2a4a5a'),
  ),
  defineMonster(2021, 'skelespear', '骷髅枪兵', Pike, 3, 'thrust', '排成一排，枪尖朝前。', {
    designId: 'skeleton',
    clothingColor: '#5a3a6a',
    weapon: 'spear',
    offhand: 'none',
  }),
  defineMonster(
    2022,
    'healshroom',
    '灵芝精',
    Sorcerer,
    3,
    'heal',
    '给同伴治伤，先打它。',
    tint('mushroom', 60, '#c98a3a'),
  ),
  defineMonster(2023, 'crossbot', '机关弩手', Archer, 3, 'shoot', '咔嗒一声，就是一箭。', {
    designId: 'robot',
    clothingColor: '#8a6a4a',
    accentColor: '#ffb35c',
    weapon: 'bow',
  }),
  defineMonster(
    2024,
    'firewisp',
    '火灵',
    Sorcerer,
    3,
    'burn',
    '飘到哪里烧到哪里。',
    tint('ghost', 120, '#d9570f', { recolor: { hue: 120, saturation: 7, lightness: -0.1 } }),
  ),
  defineMonster(
    2025,
    'icegolem',
    '冰川石人',
    Pike,
    4,
    'freeze',
    '走过的地方全是冰。',
    tint('golem', 0, '#3f7fae', { hat: 'horn', hatColor: '#8fefff', weaponColor: '#8fefff' }),
  ),
  defineMonster(
    2026,
    'darkimp',
    '暗影恶魔',
    Sword,
    4,
    'melee',
    '小恶魔长大了，更不好惹。',
    tint('imp', -40, '#3b2158', { weapon: 'sword', shoulderPads: true }),
  ),
  defineMonster(
    2027,
    'pumpkinknight',
    '南瓜骑士',
    Cavalry,
    4,
    'charge',
    '戴着铁盔的南瓜，跑得飞快。',
    tint('pumpkin', 20, '#6b5f8a', { weapon: 'sword', shoulderPads: true }),
  ),
  defineMonster(2028, 'skeleguard', '骷髅盾卫', Sword, 4, 'guard', '生前是守城的兵，如今来攻城。', {
    designId: 'skeleton',
    clothingColor: '#2f4a6a',
    accentColor: '#ffd34d',
    offhandColor: '#3f5fae',
    shoulderPads: true,
  }),
  defineMonster(2029, 'frostlich', '寒霜巫妖', Sorcerer, 4, 'freeze', '它的法杖指谁，谁就动不了。', {
    designId: 'lich',
    clothingColor: '#2f5f9a',
    accentColor: '#9fe8ff',
    hatColor: '#2f5f9a',
  }),
  defineMonster(2030, 'flamelich', '烈焰巫妖', Sorcerer, 4, 'burn', '袍子底下全是火。', {
    designId: 'lich',
    clothingColor: '#9a2f2a',
    accentColor: '#ffb35c',
    hatColor: '#9a2f2a',
  }),
  defineMonster(2031, 'boarthrower', '野猪投手', Archer, 4, 'throw', '什么都扔，包括同伴。', {
    designId: 'boarman',
    clothingColor: '#6a5a8a',
    weapon: 'hammer',
  }),
  defineMonster(
    2032,
    'bombshroom',
    '爆爆菇',
    Sorcerer,
    4,
    'selfDestruct',
    '圆滚滚的，一捏就炸。',
    tint('mushroom', -50, '#8a2f6a'),
  ),
  defineMonster(
    2033,
    'goldtengu',
    '金面鬼',
    Archer,
    4,
    'shoot',
    '脸上贴金，箭无虚发。',
    tint('tengu', 45, '#8a6a1f', { weapon: 'bow' }),
  ),
  defineMonster(
    2034,
    'banshee',
    '哭嚎女妖',
    Cavalry,
    4,
    'runner',
    '哭声未到，人已到了。',
    tint('ghost', 80, '#c03a6a', { recolor: { hue: 80, saturation: 5, lightness: -0.1 } }),
  ),
  defineMonster(
    2035,
    'lavagolem',
    '熔岩石人',
    Pike,
    5,
    'burn',
    '石缝里流着岩浆。',
    tint('golem', 0, '#b5402a', { accentColor: '#ffb35c', hat: 'horn', hatColor: '#f0442a' }),
  ),
  defineMonster(2036, 'warbot', '重装机关兵', Pike, 5, 'guard', '多包了三层铁皮。', {
    designId: 'robot',
    clothingColor: '#4a5a6a',
    accentColor: '#ff6a5c',
    weapon: 'halberd',
    shoulderPads: true,
  }),
  defineMonster(2037, 'necro', '亡灵祭司', Sorcerer, 5, 'heal', '只要它还在，骷髅就倒不下。', {
    designId: 'lich',
    clothingColor: '#2f6a4a',
    accentColor: '#a6f27a',
    hatColor: '#2f6a4a',
  }),
  defineMonster(2038, 'shadowknight', '暗影骑士', Cavalry, 5, 'charge', '军团的先锋，专破阵型。', {
    designId: 'skeleton',
    clothingColor: '#1f1a3a',
    accentColor: '#c03aed',
    weapon: 'greatsword',
    offhand: 'none',
    capeColor: '#5a1f6a',
    shoulderPads: true,
  }),
  defineMonster(2039, 'sniper', '暗影射手', Archer, 5, 'shoot', '你看不见他，他看得见你。', {
    designId: 'tengu',
    recolor: { hue: -90 },
    clothingColor: '#2a1f4a',
    weapon: 'bow',
    capeColor: '#3b2158',
  }),
  defineMonster(
    2040,
    'demon',
    '深渊魔将',
    Sword,
    5,
    'melee',
    '鬼王的左右手。',
    tint('imp', 20, '#8a1f3a', { weapon: 'greatsword', shoulderPads: true, capeColor: '#2b1a3c' }),
  ),
] satisfies MonsterDefinition[];

export type MonsterId = (typeof monsters)[number]['id'];

/** Bosses need individual skills in content/battle/monsters.ts, and lines to say. */
const boss = <const Id extends number>(
  id: Id,
  avatar: string,
  name: string,
  career: Career,
  tier: TierOf<'boss'>,
  des: string,
  lines: string[],
  designVariant?: CharacterVariant,
) => ({ ...defineMonster(id, avatar, name, career, tier, 'boss', des, designVariant), lines });

export const bosses = [
  // ID, avatar, name, career, tier from 6 to 9, description, and lines to say.
  boss(3001, 'ogre', '鬼王', Sword, 6, '抡起大棒，一砸一片。', ['交出小鱼干！', '你们的房子归我了！']),
  boss(
    3002,
    'pumpkinking',
    '南瓜王',
    Pike,
    6,
    '会从地里叫出一群南瓜兵。',
    ['南瓜们，都起来！', '秋天还没过完呢！'],
    tint('pumpkin', 0, '#6a2f8a', { hat: 'crown', boss: true, shoulderPads: true, capeColor: '#3f8f4a' }),
  ),
  boss(3003, 'ogre2', '青鬼将军', Cavalry, 7, '冲锋起来，谁也拦不住。', ['挡路者，闪开！', '看我冲过去！']),
  boss(
    3004,
    'boneking',
    '白骨元帅',
    Sword,
    7,
    '骨盾护身，亡兵再起。',
    ['亡兵，听令！', '骨头断了还能接上。'],
    {
      designId: 'skeleton',
      clothingColor: '#5a1f3a',
      accentColor: '#ffd34d',
      weapon: 'greatsword',
      capeColor: '#3b2158',
      shoulderPads: true,
      boss: true,
    },
  ),
  boss(3005, 'dragon', '碧鳞恶龙', Sorcerer, 8, '毒息所过，草木皆枯。', ['嘶——', '毒雾会吞掉你们。']),
  boss(
    3006,
    'magma',
    '熔岩巨人',
    Pike,
    8,
    '每走一步，大地都在抖。',
    ['地……在……抖……', '热……起来……吧……'],
    tint('golem', 0, '#d0402a', {
      accentColor: '#ffd34d',
      hat: 'horn',
      hatColor: '#ff9a3c',
      capeColor: '#8a1f1a',
      shoulderPads: true,
      boss: true,
    }),
  ),
  boss(
    3007,
    'lichking',
    '永夜巫王',
    Sorcerer,
    9,
    '寒冰、暗影、亡灵，样样精通。',
    ['长夜已至。', '没有谁能等到天亮。'],
    {
      designId: 'lich',
      clothingColor: '#1f1a4a',
      accentColor: '#27ffe8',
      hatColor: '#1f1a4a',
      capeColor: '#5a1f6a',
      boss: true,
    },
  ),
  boss(
    3008,
    'firedragon',
    '赤焰魔龙',
    Sorcerer,
    9,
    '暗影军团的主人，吐一口气就是一片火海。',
    ['跪下，爪印王国！', '烧吧，都烧吧！'],
    tint('dragon', 190, '#c9302a', { handColor: '#e0563a' }),
  ),
] satisfies (MonsterDefinition & { lines: string[] })[];

export type BossId = (typeof bosses)[number]['id'];

export const allMonsters: MonsterDefinition[] = [...monsters, ...bosses];
export const monsterOf = (id: number): MonsterDefinition => {
  const match = allMonsters.find((candidate) => candidate.id === id);
  if (!match) throw new Error(`monster ${id} doesn't exist`);
  return match;
};
