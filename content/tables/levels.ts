// The campaign: sixty levels in six lands, their waves and what they give.

import { careers, Unit, weakAgainst } from '../../src/data/careers';
import {
  Chest,
  chest,
  concatRewards,
  diamonds,
  gold,
  heroCard,
  Item,
  item,
  trainingBooks,
} from '../../src/data/items';
import { MonsterType } from '../../src/data/levelData';
import type {
  BattlePtSettingRow,
  ChapterDungeonSettingRow,
  ChapterRewardSettingRow,
  ChapterSettingRow,
  DungeonStarRewardSettingRow,
  MonsterBornTypeSettingRow,
} from '../../src/data/rows';
import { LANDS } from '../art/lands';
import { BALANCE } from '../world/balance';
import { type Chapter, chapters, LEVELS_IN_CHAPTER } from '../world/chapters';
import { heroes } from '../world/heroes';
import { HOUSE_BREAKERS, monsterOf } from '../world/monsters';
import { CAMP_STATS, campLevelFor, FIRST_LEVELS } from '../world/strength';
import { unlockLevelOf } from './modules';

const STAMINA_COST = 5;

/**
 * When each wave begins, in seconds, and how many of each kind it brings: the house, four kinds of monsters, captain,
 * master. With it come cards to choose from. The first ones come quickly, and enemies grow fast, so that choices decide
 * the battle.
 */
const WAVES: [at: number, counts: number[]][] = [
  [0, [0, 4]],
  [7, [0, 4]],
  [15, [0, 4, 1]],
  [24, [0, 5, 2, 1, 0, 1]],
  [34, [0, 5, 4, 1, 1, 0, 1]],
  [43, [0, 7, 4, 3, 1]],
  [52, [0, 8, 6, 4, 3]],
  [62, [0, 10, 8, 6, 4]],
  [72, [0, 12, 10, 8, 6]],
  [83, [0, 16, 12, 10, 8]],
];
/** From then on no monsters come: whoever still has a house clears the field and wins. */
const WAVES_END_S = 97;
const TIMES = [...WAVES, [WAVES_END_S, [0]] as const];
export const monsterBornTypeSetting: MonsterBornTypeSettingRow[] = TIMES.map(([, counts], i) => ({
  id: i + 1,
  monsterType: counts.join(':'),
}));
export const battlePtSetting: BattlePtSettingRow[] = TIMES.map(([at], i) => ({
  id: i + 1,
  needBattlePt: at,
}));

interface Level {
  id: number;
  chapter: Chapter;
  /** From 0 within the chapter. */
  place: number;
}
const levels: Level[] = chapters.flatMap((chapter) =>
  Array.from({ length: LEVELS_IN_CHAPTER }, (_, place) => ({
    id: (chapter.id - 1) * LEVELS_IN_CHAPTER + place + 1,
    chapter,
    place,
  })),
);

const isRanged = (id: number): number => Number(monsterOf(id).ranged);
/**
 * Those who fight at arm's length come in greater numbers. Whoever makes for the house isn't the first: nobody stands
 * before it yet, and it would never stay whole.
 */
const monstersOf = ({ id: level, chapter: { monsters }, place }: Level): number[] => {
  const from = Math.floor((place * (monsters.length - 3)) / LEVELS_IN_CHAPTER);
  const kinds = [...new Set(monsters.slice(from, from + 4))].sort((a, b) => isRanged(a) - isRanged(b));
  if (kinds.length < 4)
    throw new Error(
      `level ${level} has ${kinds.length} kinds of monsters, not 4: see content/world/chapters.ts`,
    );
  const first = kinds.find((id) => !HOUSE_BREAKERS.includes(monsterOf(id).style));
  if (!first)
    throw new Error(`level ${level} has no monster that fights soldiers: see content/world/chapters.ts`);
  return [first, ...kinds.filter((id) => id !== first)];
};

const strengthOf = (id: number): number =>
  FIRST_LEVELS[Math.max(0, id - 1)] ?? (BALANCE.levels[id] ?? 1) * CAMP_STATS.growth ** campLevelFor(id);
/** Monsters can take more than they deal: fights last, and both sides gather. The first ones hardly hurt. */
const toughnessAt = (id: number): number => Math.max(1.6, 2.8 - id * 0.2);
/** From wave to wave. They hardly learn to hurt more: a broken line costs a part of the house, not all of it. */
const GROWTH = { hp: 0.4, atk: 0.1 };
/** For every version of Node.js the same. */
const roundForAllEngines = (value: number): number => Number(value.toPrecision(12));

/** Beside a monster. */
const HOUSE_STRENGTH = { hp: 9, atk: 2.4 };
/** What is added to the unit's own value. */
const toAddedShare = (times: number): number => Math.round((times - 1) * 1000) / 1000;

function enemiesOf(level: Level): ChapterDungeonSettingRow[] {
  const { id, chapter, place } = level;
  const strength = strengthOf(id);
  const toughness = toughnessAt(id);
  const last = place === LEVELS_IN_CHAPTER - 1;
  const bosses: [bornType: number, unit: number, share: number][] = last
    ? [
        [6, chapter.midBoss, 1.2],
        [7, chapter.finalBoss, 1.7],
      ]
    : place === 4
      ? [[7, chapter.midBoss, 1.4]]
      : [];
  const row = (
    bornType: number,
    monsterType: number,
    bornMonster: number,
    share = 1,
  ): ChapterDungeonSettingRow => {
    const isHouse = monsterType === MonsterType.house;
    const hp = strength * share * (isHouse ? HOUSE_STRENGTH.hp : toughness);
    const atk = (strength * share * (isHouse ? HOUSE_STRENGTH.atk : 1)) / toughness;
    return {
      id: id * 10 + bornType,
      chapter: id,
      bornType,
      monsterType,
      bornMonster,
      hpParm: isHouse ? 0 : roundForAllEngines(GROWTH.hp * strength),
      atkParm: isHouse ? 0 : roundForAllEngines(GROWTH.atk * strength),
      barrierHpParm: toAddedShare(hp),
      barrierAtkParm: toAddedShare(atk),
    };
  };
  return [
    row(1, MonsterType.house, Unit.enemyHouse),
    ...monstersOf(level).map((unit, i) => row(i + 2, MonsterType.common, unit)),
    ...bosses.map(([bornType, unit, share]) => row(bornType, MonsterType.boss, unit, share)),
  ];
}
/** The prologue is the first level once more, for the guide. */
export const chapterDungeonSetting: ChapterDungeonSettingRow[] = [
  ...enemiesOf({ id: 0, chapter: chapters[0], place: 0 }),
  ...levels.flatMap(enemiesOf),
];

const goldAt = (id: number): number => 230 * 1.035 ** id;
/** Camps ask for ever more books, so that levels bring more. */
const trainingAt = (id: number): number => 9 * 1.055 ** Math.max(0, id - 10);
/** In the first land two careers learn from each level, in turn. Later ones are fought and swept for days. */
const careerAt = (id: number, step: number): number => ((id * 2 + step) % careers.length) + 1;
const booksOf = (id: number, step: number): string =>
  id <= LEVELS_IN_CHAPTER
    ? trainingBooks(careerAt(id, step), trainingAt(id))
    : concatRewards(...careers.map((career) => trainingBooks(career, trainingAt(id) / careers.length)));

/** Names of heroes as cards: the career that beats most of the level's monsters. */
function suggested(level: Level): string {
  const beaters = monstersOf(level).map((id) => weakAgainst(monsterOf(id).career));
  const beaten = (career: number): number => beaters.filter((each) => each === career).length;
  const best = beaters.reduce((a, b) => (beaten(b) > beaten(a) ? b : a));
  return heroes
    .filter(({ career }) => career === best)
    .map(({ id }) => id)
    .join('#');
}

export const chapterSetting: ChapterSettingRow[] = [
  {
    id: 0,
    chapter: 0,
    name: '序章',
    chapterMap: 1,
    cost: 0,
    flag: 1,
    maxWave: WAVES.length,
    rewardLeastWave: '1',
    leastReward: gold(100),
    waveReward: '',
    showMonster: '2001',
    test: 1,
  },
  ...levels.map((level): ChapterSettingRow => {
    const { id, chapter } = level;
    const coins = goldAt(id);
    return {
      id,
      chapter: chapter.id,
      name: String(id),
      chapterMap: Object.keys(LANDS).indexOf(chapter.land) + 1,
      cost: STAMINA_COST,
      maxWave: WAVES.length,
      rewardLeastWave: `1#5#${WAVES.length}`,
      leastReward: [
        gold(coins * 0.2),
        concatRewards(gold(coins * 0.2), booksOf(id, 0)),
        concatRewards(
          gold(coins * 0.2),
          booksOf(id, 1),
          trainingBooks(6, trainingAt(id) * 0.7),
          // The guests of the tavern are hungry.
          id >= unlockLevelOf('Bartender') && item(Item.fish, 2),
        ),
      ].join('|'),
      waveReward: gold(coins * 0.03),
      // The bosses first: four fit into the window. A captain who also is the master comes twice.
      showMonster: [
        ...new Set([
          ...enemiesOf(level)
            .filter(({ monsterType }) => monsterType === MonsterType.boss)
            .map(({ bornMonster }) => bornMonster),
          ...monstersOf(level),
        ]),
      ].join('#'),
      suggestHero: suggested(level),
      ...(id % 3 === 0 && { adventureAdd: adventureAdd(id) }),
    };
  }),
];
/** Cleared lands help the outposts: one of them, or all. */
function adventureAdd(id: number): string {
  if (id % 15 === 0) return '4:500';
  return ['1:10', '2:1', '3:1'][(id / 3) % 3];
}

/** Heroes who join for passing a level, so that nobody waits long for a new face. */
const HERO_REWARDS: Record<number, number> = {
  2: 401,
  4: 102,
  6: 302,
  9: 502,
  13: 202,
  17: 402,
  22: 103,
  27: 303,
  33: 503,
};
const ALWAYS_EARNED = -1;
export const dungeonStarRewardSetting: DungeonStarRewardSettingRow[] = levels.flatMap(({ id, place }) => {
  const rewards = [
    HERO_REWARDS[id] ? heroCard(HERO_REWARDS[id]) : gold(goldAt(id) * 2),
    place % 5 === 4 ? item(Item.recruitTicket) : trainingBooks(careerAt(id, 2), trainingAt(id) * 2),
    diamonds(place === LEVELS_IN_CHAPTER - 1 ? 50 : 20),
  ];
  return rewards.map((dungeonStarReward, i) => ({
    id: (id - 1) * 3 + i + 1,
    dungeonID: id,
    needNum: i + 1,
    condition: ([ALWAYS_EARNED, 50, 100] as const)[i],
    dungeonStarReward,
  }));
});

export const chapterRewardSetting: ChapterRewardSettingRow[] = chapters.map(({ id, gift }) => ({
  id,
  chapterReward: concatRewards(
    heroCard(gift),
    diamonds(100 + 50 * id),
    item(Item.recruitTicket, 1 + id),
    chest(id > 3 ? Chest.gold : Chest.silver, 2),
  ),
}));
