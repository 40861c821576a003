// Access to the tables of levels, waves, the tower, cards, skills and buffs.

import { type BonusItem, BonusWrapper } from '../base/bonus';
import { NoticeInfoUtil } from '../protocol/records/noticeInfo';
import { ModeType } from './modeType';
import type {
  CampaignLevelRow,
  CardRow,
  LevelEnemyRow,
  SkillRow,
  StarRewardRow,
  TowerEnemyRow,
} from './rows';
import { byId, cacheByTables, groupBy, rowsOf, settingsOf, splitList, splitNumbers } from './tables';

const compareIds = <T extends { id: number }>(a: T, b: T): number => a.id - b.id;

const chapterById = byId('chapterSetting');
const dungeonById = byId('chapterDungeonSetting');
const dungeonsByChapter = groupBy('chapterDungeonSetting', (row) => row.chapter);
const waveById = byId('monsterBornTypeSetting');

/** `bornType` is the position of a monster's count in the waves of its level. */
const indexByBornType = <T extends { bornType: number }>(rows: readonly T[] | undefined): Map<number, T> =>
  new Map((rows ?? []).map((row) => [row.bornType, row]));

/** Access to the tables of campaign levels. */
export const ChapterData = {
  get battlePtCfgs() {
    return rowsOf('battlePtSetting');
  },
  get barrierConstantCfg() {
    return settingsOf('barrierConstantSetting');
  },
  /** Returns the row of a level, despite the name, or the last row if the level doesn't exist yet. */
  getChapterInfoById: (id: number) => chapterById(id) ?? rowsOf('chapterSetting').at(-1)!,
  getChapterRefreshCfgs: (id: number): Map<number, LevelEnemyRow> => indexByBornType(dungeonsByChapter(id)),
  getMonsterBornTypeCfg: waveById,

  /** Returns the rewards of all wave thresholds that were reached, increased for every further wave. */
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
  getLevelInfoById: dungeonById,
};

/** All levels, without the prologue, which is the first row of the table. */
const levels = cacheByTables(() => rowsOf('chapterSetting').slice(1));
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
    [...new Set(levels().flatMap((row) => (row.test === 1 ? [] : [Number(row.chapter)])))].sort(
      (a, b) => a - b,
    ),
  getLevelsByChapterId: (id: number): CampaignLevelRow[] =>
    levels()
      .filter((row) => row.test !== 1 && row.chapter === Number(id))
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

const chapterRewardById = byId('chapterRewardSetting');
export const ChapterRewardData = {
  get rewardList() {
    return rowsOf('chapterRewardSetting');
  },
  getInfoByChapterId: chapterRewardById,
};

const extraSkillById = byId('towerExtraSkill');
const towerRowsByFloor = groupBy('chapterTowerSetting', (row) => row.chapter);
const towerWaveById = byId('monsterTowerBornTypeSetting');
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
  getMonsterBornTypeCfg: towerWaveById,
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
  getTowerExtraSkill: extraSkillById,
  get towerRewardCfg() {
    return settingsOf('towerReward');
  },
  get id2RogueOptionCfgDic(): Map<number, TowerEnemyRow> {
    return towerRowById();
  },
};

/** Special rule: the player may redraw an offer of cards once without a rewarded ad. */
export const EXTRA_REFRESH_RULE = 3;

/** Result code if a battle is started before the server has verified the last one. */
export const RESULT_PENDING = -30001;
/** Value of `winCamp` if the server has rejected the battle. */
export const NO_WINNER = 0;

interface CardEffect {
  effectType: number;
  value: string[];
}
interface CardEffects {
  cardType: number;
  effectList: CardEffect[];
  effectDic: Map<number, CardEffect>;
}
/** Values of `cardType`. */
export const CardKind = { hero: 0, heroLevel: 1, skill: 2 } as const;
/** Returns whether a card adds or improves a hero. All other cards are skills. */
export const isHeroCard = (cardType: number | string): boolean => Number(cardType) <= CardKind.heroLevel;
/**
 * Effects of a card. `effect` is "type:value:…#…". Without a hero, an effect applies to all heroes of the card's career.
 */
export const CardEffectType = {
  /** "0:hero" adds a hero to the battle. */
  hero: 0,
  /** "1:levels:hero" raises the battle level of a hero. */
  heroLevel: 1,
  /** "2:skill" adds a skill. */
  skill: 2,
  /** "3:skill:levels" raises the level of a skill. */
  skillLevel: 3,
  /** "5:count" sends more soldiers at a time. */
  dispatchNum: 5,
  /** "6:change:hero" changes the interval between soldiers, in basis points. */
  dispatchTime: 6,
  /** "7:skill" replaces the basic attack. */
  attack: 7,
  /** "8:parameter:amount:skill" adds to a parameter of a skill. Skill 0 is the basic attack. */
  skillParam: 8,
} as const;
/** Values of `monsterType`. */
export const MonsterType = { common: 1, boss: 2, house: 3 } as const;
const FIRST_SPECIAL_CARD = 10000;

const cardById = byId('rogueOptionSetting');
const specialRuleById = byId('rogueSpecialRuleSetting');
function parseEffects({ cardType, effect }: CardRow): CardEffects {
  const effectList = splitList(effect).map((text) => {
    const [type, ...value] = text.split(':');
    return { effectType: Number(type), value };
  });
  return { cardType, effectList, effectDic: new Map(effectList.map((each) => [each.effectType, each])) };
}
const effectsByCard = cacheByTables(
  () => new Map(rowsOf('rogueOptionSetting').map((row) => [row.id, parseEffects(row)])),
);

/** Access to the cards that are offered during battles. */
export const BattleRogueData = {
  get rogueOptionCfgs() {
    return rowsOf('rogueOptionSetting');
  },
  getRogueOptionCfg: cardById,
  getRogueSpecialRuleCfg: specialRuleById,
  getRougueHeroEffects: (id: number): CardEffects | null => effectsByCard().get(id) ?? null,
  /** Returns the hero of a card, or -1 if the card isn't about a single hero. */
  getRougueHeroId(id: number): number {
    const effects = BattleRogueData.getRougueHeroEffects(id);
    if (!effects || !isHeroCard(effects.cardType)) return -1;
    const effect = effects.effectList.findLast(({ effectType }) => effectType <= CardEffectType.heroLevel);
    return effect ? Number(effect.value.at(-1)) : -1;
  },
  getRogueOptionCfgByHeroId: (heroId: number) =>
    rowsOf('rogueOptionSetting').find(({ id }) => BattleRogueData.getRougueHeroId(id) === heroId),

  // All below is unused so far, meant for lists of the cards for one career, and of all special rules.
  get rogueSpecialRuleCfgs() {
    return rowsOf('rogueSpecialRuleSetting');
  },
  getRogueOptionCfgsByType: (job: number): CardRow[] =>
    rowsOf('rogueOptionSetting').filter(
      (row) =>
        row.id < FIRST_SPECIAL_CARD &&
        Boolean(row.combineDescription) &&
        !isHeroCard(row.cardType) &&
        Number(row.job) === Number(job),
    ),
};

const skillsByJob = groupBy('scriptSetting', (row) => row.job);
export const BattleRogueSkillData = { getBattlerogueskillsByJob: skillsByJob };

const buffById = byId('skillBuff');
export const BattleBuffData = { getBuffData: buffById };

const skillById = byId('skillBase');
const RELEASE_TYPE_AIMED = 1;
/** Growth of a skill's first parameter per level, as a fraction. */
export const SKILL_GROWTH_PER_LEVEL = 0.2;
export const SkillData = {
  getSkillCfg: skillById,
  /** True for tactics that the player drags to their target. Others start with a tap. */
  isAimed: (id: number): boolean => skillById(id)?.releaseType === RELEASE_TYPE_AIMED,
  /** Returns the description of a skill with its values at a level. */
  describe({ describe, skillParams }: SkillRow, level = 1): string {
    const params = splitNumbers(skillParams);
    const fillText = (firstValue: number): string =>
      NoticeInfoUtil.formatString(describe, { ...params, 0: firstValue });
    // The tables have no column for limits. Descriptions contain them: "at most N%".
    const maxValue = Number(/至多(\d+)%/.exec(fillText(params[0]))?.[1] ?? Number.POSITIVE_INFINITY);
    const value = Math.round(params[0] * (1 + SKILL_GROWTH_PER_LEVEL * (level - 1)));
    return fillText(Math.min(value, maxValue));
  },
};

export const BattleData = {
  /** Returns the ID of the background image. */
  getChapterChapterMap(modeType: number, chapterId: number): number {
    if (modeType === ModeType.chapter) return ChapterData.getChapterInfoById(chapterId).chapterMap;
    if (modeType === ModeType.tower) return towerRowsByFloor(chapterId)?.[0]?.chapterMap ?? 1;
    return 1;
  },
};
