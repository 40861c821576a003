// Access to the tables of levels, waves and the tower.

import { type BonusItem, BonusWrapper } from '../base/bonus';
import type { PlayerDataReader } from '../base/ids';
import { ModeType } from './modeType';
import type { CampaignLevelRow, LevelEnemyRow, StarRewardRow, TowerEnemyRow } from './rows';
import { Level, TaskProgress } from './storedValues';
import { byId, cacheByTables, groupBy, rowsOf, settingsOf, splitList, splitNumbers } from './tables';
import { TaskType } from './taskTypes';

const compareIds = <T extends { id: number }>(a: T, b: T): number => a.id - b.id;

const chapterById = byId('chapterSetting');
const dungeonsByChapter = groupBy('chapterDungeonSetting', (row) => row.chapter);

/** `bornType` is the position of a monster's count in the waves of its level. */
const indexByBornType = <T extends { bornType: number }>(rows: readonly T[] | undefined): Map<number, T> =>
  new Map((rows ?? []).map((row) => [row.bornType, row]));

/**
 * Returns the level that counts for unlocking features, outposts and other content. It is the last won level, or a
 * higher one for players from before the campaign got more levels, until they have caught up.
 */
export const getReachedLevel = (playerData: PlayerDataReader): number =>
  Math.max(playerData.get(Level.lastWonLevel), playerData.get(TaskProgress.byId(TaskType.reachLevel)));

/** Returns the level whose reward a battle pays. New levels pay at least as much as the reached one. */
export const getRewardLevel = (playerData: PlayerDataReader, level: number): number =>
  level > playerData.get(Level.lastWonLevel) ? Math.max(level, getReachedLevel(playerData)) : level;

/**
 * Returns the progress to show for a task. Tasks to reach a level show the last won one until they are complete, because
 * the stored progress is the reached one.
 */
export function getShownProgress(
  playerData: PlayerDataReader,
  { type, demand }: { type: number; demand: number },
): number {
  const progress = playerData.get(TaskProgress.byId(type));
  if (type !== TaskType.reachLevel || progress >= demand) return progress;
  return Math.min(progress, playerData.get(Level.lastWonLevel));
}

/** Access to the tables of campaign levels. */
export const ChapterData = {
  get battlePtCfgs() {
    return rowsOf('battlePtSetting');
  },
  get barrierConstantCfg() {
    return settingsOf('barrierConstantSetting');
  },
  /** Returns the row of a campaign level, or the last row if the level doesn't exist yet. */
  getChapterInfoById: (id: number) => chapterById(id) ?? rowsOf('chapterSetting').at(-1)!,
  getChapterRefreshCfgs: (id: number): Map<number, LevelEnemyRow> => indexByBornType(dungeonsByChapter(id)),
  getMonsterBornTypeCfg: byId('monsterBornTypeSetting'),

  /**
   * Returns the rewards of all wave thresholds that were reached, increased for every further wave. For example, wave 12
   * reaches a threshold of 10 with 20 gold, and adds 2 gold for each of 2 further waves: 24 gold.
   */
  getChapterReward(id: number, wave = Number.POSITIVE_INFINITY): BonusWrapper {
    const row = ChapterData.getChapterInfoById(id);
    const reachedWave = Math.min(wave, row.maxWave);
    const rewardPerWave = ChapterData.getWaveBonusWrapperDic(row.waveReward);
    const rewardTexts = splitList(row.leastReward, '|');
    const result = new BonusWrapper();
    for (const [i, threshold] of splitNumbers(row.rewardLeastWave).entries()) {
      if (reachedWave < threshold || rewardTexts[i] === undefined) continue;
      const thresholdReward = BonusWrapper.parseOrEmpty(rewardTexts[i]);
      for (const item of thresholdReward.getAllBonuses())
        item.count += (rewardPerWave.get(item.bonusKey())?.count ?? 0) * (reachedWave - threshold);
      result.addBonus(thresholdReward);
    }
    return result;
  },
  getWaveBonusWrapperDic: (text: string): Map<string, BonusItem> =>
    new Map(
      BonusWrapper.parseOrEmpty(text)
        .getAllBonuses()
        .map((item) => [item.bonusKey(), item]),
    ),

  // All below is unused so far, meant for lists of all levels, their waves and rewards.
  get chapterInfoList() {
    return rowsOf('chapterSetting');
  },
  get chapterAwardList() {
    return rowsOf('chapterRewardSetting');
  },
  get levelInfoList() {
    return rowsOf('chapterDungeonSetting');
  },
  getLevelInfoById: byId('chapterDungeonSetting'),
};

/** All levels, without the prologue, which is the first row of the table. */
const levels = cacheByTables(() => rowsOf('chapterSetting').slice(1));
/** Levels that screens list. */
const listedLevels = (): CampaignLevelRow[] => levels().filter((row) => row.test !== 1);
const levelById = cacheByTables(() => new Map(levels().map((row) => [row.id, row])));
const starRewards = groupBy('dungeonStarRewardSetting', (row) => row.dungeonID);

/** Whether levels before or after another one are checked for rewards. */
export const LevelDirection = { earlier: true, later: false } as const;
export type LevelDirection = (typeof LevelDirection)[keyof typeof LevelDirection];

/** Main levels by chapter, and the rewards for their stars. */
export const LevelData = {
  getInfoById: (id: number) => levelById().get(Number(id)),
  getCopyList: levels,
  getChapterIdList: (): number[] =>
    [...new Set(listedLevels().map((row) => Number(row.chapter)))].sort((a, b) => a - b),
  getLevelsByChapterId: (id: number): CampaignLevelRow[] =>
    listedLevels()
      .filter((row) => row.chapter === Number(id))
      .sort(compareIds),
  /** Returns the last level of a chapter, including levels that screens don't list. */
  getChapterMaxLevel: (id: number) =>
    levels()
      .filter((row) => row.chapter === Number(id))
      .sort(compareIds)
      .at(-1),
  getLevelStarReward: (id: number): StarRewardRow[] =>
    [...(starRewards(id) ?? [])].sort((a, b) => a.needNum - b.needNum),

  // All below is unused so far, meant for screens that show a chapter with its first level and its rewards.
  getLevelNameById: (id: number): string | undefined => levelById().get(Number(id))?.name,
  getChapterMinLevel: (id: number): CampaignLevelRow | undefined =>
    levels()
      .filter((row) => row.chapter === Number(id))
      .sort(compareIds)[0],
  getChapterRewardInfo: () => ChapterRewardData.rewardList,
};

export const ChapterRewardData = {
  get rewardList() {
    return rowsOf('chapterRewardSetting');
  },
  getInfoByChapterId: byId('chapterRewardSetting'),
};

const towerRowsByFloor = groupBy('chapterTowerSetting', (row) => row.chapter);
const towerRowById = cacheByTables(() => new Map(rowsOf('chapterTowerSetting').map((row) => [row.id, row])));

/** Access to the tables of the tower. */
export const ChallengeAbyssData = {
  get constantCfg() {
    return settingsOf('constantSetting');
  },
  get chapterTowerCfgs() {
    return rowsOf('chapterTowerSetting');
  },
  getChapterTowerCfgsByChapter: towerRowsByFloor,
  getChapterRefreshCfgs: (floor: number): Map<number, TowerEnemyRow> =>
    indexByBornType(towerRowsByFloor(floor)),
  /** Returns the IDs of a floor's monsters, without its boss and its house. */
  getCommonMonsters: (floor: number): number[] =>
    (towerRowsByFloor(floor) ?? [])
      .filter(({ monsterType }) => monsterType === MonsterType.common)
      .map(({ bornMonster }) => bornMonster),
  getMonsterBornTypeCfg: byId('monsterTowerBornTypeSetting'),
  /** Returns the reward of the first floor, plus a fixed reward for each further floor. */
  getChapterReward(floor: number): BonusWrapper | null {
    const row = settingsOf('towerReward');
    if (!row) return null;
    const reward = BonusWrapper.parseOrEmpty(row.leastReward);
    const furtherFloors = floor - 1;
    if (furtherFloors > 0)
      reward.addBonus(BonusWrapper.parseOrEmpty(row.levelReward).mulByTimes(furtherFloors));
    return reward;
  },

  // All below is unused so far, meant for screens that look up floors of the tower by ID, and their extra skills.
  getTowerExtraSkill: byId('towerExtraSkill'),
  get towerRewardCfg() {
    return settingsOf('towerReward');
  },
  get id2RogueOptionCfgDic(): Map<number, TowerEnemyRow> {
    return towerRowById();
  },
};

/** Result code if a battle is started before the server has verified the last one. */
export const RESULT_PENDING = -30001;
/** Value of `winCamp` if the server has rejected the battle. */
export const NO_WINNER = 0;

/** Values of `monsterType`. */
export const MonsterType = { common: 1, boss: 2, house: 3 } as const;

export const BattleData = {
  /** Returns the ID of the background image. */
  getChapterChapterMap(modeType: number, chapterId: number): number {
    if (modeType === ModeType.chapter) return ChapterData.getChapterInfoById(chapterId).chapterMap;
    if (modeType === ModeType.tower) return towerRowsByFloor(chapterId)?.[0]?.chapterMap ?? 1;
    return 1;
  },
};
