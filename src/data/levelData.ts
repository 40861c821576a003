// Levels, waves, the tower, cards, skills and buffs.

import { type BonusItem, BonusWrapper } from '../base/bonus';
import { NoticeInfoUtil } from '../protocol/records/noticeInfo';
import { ModeType } from './modeType';
import type {
  ChapterDungeonSettingRow,
  ChapterSettingRow,
  ChapterTowerSettingRow,
  DungeonStarRewardSettingRow,
  RogueOptionSettingRow,
  SkillBaseRow,
} from './rows';
import { byId, groupBy, once, rowsOf, settingsOf, splitList, splitNumbers } from './tables';

const ascending = <T extends { id: number }>(a: T, b: T): number => a.id - b.id;

const chapter = byId('chapterSetting');
const dungeon = byId('chapterDungeonSetting');
const dungeonsOf = groupBy('chapterDungeonSetting', (row) => row.chapter);
const bornType = byId('monsterBornTypeSetting');

const byBornType = <T extends { bornType: number }>(rows: readonly T[] | undefined): Map<number, T> =>
  new Map((rows ?? []).map((row) => [row.bornType, row]));

export const ChapterData = {
  get battlePtCfgs() {
    return rowsOf('battlePtSetting');
  },
  get barrierConstantCfg() {
    return settingsOf('barrierConstantSetting');
  },
  /** Levels that don't exist yet are like the last one. */
  getChapterInfoById: (id: number) => chapter(id) ?? rowsOf('chapterSetting').at(-1)!,
  getChapterRefreshCfgs: (id: number): Map<number, ChapterDungeonSettingRow> => byBornType(dungeonsOf(id)),
  getMonsterBornTypeCfg: bornType,

  /** Each threshold of waves that was reached gives its reward, and more for every wave beyond it. */
  getChapterReward(id: number, wave = Number.POSITIVE_INFINITY): BonusWrapper {
    const row = ChapterData.getChapterInfoById(id);
    const reached = Math.min(wave, row.maxWave);
    const perWave = ChapterData.getWaveBonusWrapperDic(row.waveReward);
    const texts = splitList(row.leastReward, '|');
    const result = new BonusWrapper();
    for (const [i, threshold] of splitNumbers(row.rewardLeastWave).entries()) {
      if (reached < threshold || texts[i] === undefined) continue;
      const part = BonusWrapper.parseFromString(texts[i], true);
      for (const item of part.getAllBonuses())
        item.count += (perWave.get(item.bonusKey())?.count ?? 0) * (reached - threshold);
      result.addBonus(part);
    }
    return result;
  },
  getWaveBonusWrapperDic: (text: string): Map<string, BonusItem> =>
    new Map(
      BonusWrapper.parseFromString(text, true)
        .getAllBonuses()
        .map((item) => [item.bonusKey(), item]),
    ),

  // Unused so far: for lists of all levels, their waves and rewards.
  get chapterInfoList() {
    return rowsOf('chapterSetting');
  },
  get chapterAwardList() {
    return rowsOf('chapterRewardSetting');
  },
  get levelInfoList() {
    return rowsOf('chapterDungeonSetting');
  },
  getLevelInfoById: dungeon,
};

/** The first row of the table is no level. */
const levels = once(() => rowsOf('chapterSetting').slice(1));
const levelById = once(() => new Map(levels().map((row) => [row.id, row])));
const starRewards = groupBy('dungeonStarRewardSetting', (row) => row.dungeonID);

export const LevelData = {
  getInfoById: (id: number) => levelById().get(Number(id)),
  getCopyList: levels,
  getChapterIdList: (): number[] =>
    [...new Set(levels().flatMap((row) => (row.test === 1 ? [] : [Number(row.chapter)])))].sort(
      (a, b) => a - b,
    ),
  getLevelsByChapterId: (id: number): ChapterSettingRow[] =>
    levels()
      .filter((row) => row.test !== 1 && row.chapter === Number(id))
      .sort(ascending),
  getChapterMaxLevel: (id: number) =>
    levels()
      .filter((row) => row.chapter === Number(id))
      .sort(ascending)
      .at(-1),
  getLevelStarReward: (id: number): DungeonStarRewardSettingRow[] =>
    [...(starRewards(id) ?? [])].sort((a, b) => a.needNum - b.needNum),

  // Unused so far: for screens that show a land with its first level and its rewards.
  getLevelNameById: (id: number): string | undefined => levelById().get(Number(id))?.name,
  getChapterMinLevel: (id: number): ChapterSettingRow | undefined =>
    levels()
      .filter((row) => row.chapter === Number(id))
      .sort(ascending)[0],
  getChapterRewardInfo: () => ChapterRewardData.rewardList,
};

const chapterReward = byId('chapterRewardSetting');
export const ChapterRewardData = {
  get rewardList() {
    return rowsOf('chapterRewardSetting');
  },
  getInfoByChapterId: chapterReward,
};

const extraSkill = byId('towerExtraSkill');
const towerRows = groupBy('chapterTowerSetting', (row) => row.chapter);
const towerBornType = byId('monsterTowerBornTypeSetting');
const towerRowById = once(() => new Map(rowsOf('chapterTowerSetting').map((row) => [row.id, row])));

export const ChallengeAbyssData = {
  get constantCfg() {
    return settingsOf('constantSetting');
  },
  get chapterTowerCfgs() {
    return rowsOf('chapterTowerSetting');
  },
  getChapterTowerCfgsByChapter: towerRows,
  getChapterRefreshCfgs: (floor: number): Map<number, ChapterTowerSettingRow> => byBornType(towerRows(floor)),
  getMonsterBornTypeCfg: towerBornType,
  /** The first floor's reward, and once more the level's for each floor above. */
  getChapterReward(floor: number): BonusWrapper | null {
    const row = settingsOf('towerReward');
    if (!row) return null;
    const reward = BonusWrapper.parseFromString(row.leastReward, true);
    const above = floor - 1;
    if (above > 0) reward.addBonus(BonusWrapper.parseFromString(row.levelReward, true).mulByTimes(above));
    return reward;
  },

  // Unused so far: for screens that look the tower's floors up by number, with their extra skills.
  getTowerExtraSkill: extraSkill,
  get towerRewardCfg() {
    return settingsOf('towerReward');
  },
  get id2RogueOptionCfgDic(): Map<number, ChapterTowerSettingRow> {
    return towerRowById();
  },
};

/** Special rule: one offer of cards may be drawn anew, without a video. */
export const EXTRA_REFRESH_RULE = 3;

/** What the server answers to whoever starts a battle before it has judged the last one. */
export const RESULT_PENDING = -30001;
/** The server's answer in place of the camp that has won: the battle doesn't count. */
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
/** `cardType` of the cards of battles. */
export const CardKind = { hero: 0, heroLevel: 1, skill: 2 } as const;
/** What a card does: the first number of each part of its `effect`. */
export const CardEffectType = {
  hero: 0,
  heroLevel: 1,
  skill: 2,
  skillLevel: 3,
  dispatchNum: 5,
  dispatchTime: 6,
  attack: 7,
  skillParam: 8,
} as const;
/** `monsterType` of the enemies of levels and floors. */
export const MonsterType = { common: 1, boss: 2, house: 3 } as const;
const FIRST_SPECIAL_CARD = 10000;

const card = byId('rogueOptionSetting');
const specialRule = byId('rogueSpecialRuleSetting');
const cardEffects = once(() => new Map<number, CardEffects>());

export const BattleRogueData = {
  get rogueOptionCfgs() {
    return rowsOf('rogueOptionSetting');
  },
  getRogueOptionCfg: card,
  getRogueSpecialRuleCfg: specialRule,
  getRougueHeroEffects(id: number): CardEffects | null {
    const known = cardEffects().get(id);
    if (known) return known;
    const row = card(id);
    if (!row) return null;
    const effectList = splitList(row.effect).map((text) => {
      const [type, ...value] = text.split(':');
      return { effectType: Number(type), value };
    });
    const effects = {
      cardType: row.cardType,
      effectList,
      effectDic: new Map(effectList.map((effect) => [effect.effectType, effect])),
    };
    cardEffects().set(id, effects);
    return effects;
  },
  /** -1 when the card is not about one hero. */
  getRougueHeroId(id: number): number {
    const effects = BattleRogueData.getRougueHeroEffects(id);
    if (!effects || effects.cardType > CardKind.heroLevel) return -1;
    const effect = effects.effectList.findLast(({ effectType }) => effectType <= CardEffectType.heroLevel);
    return effect ? Number(effect.value.at(-1)) : -1;
  },
  getRogueOptionCfgByHeroId: (heroId: number) =>
    rowsOf('rogueOptionSetting').find(({ id }) => BattleRogueData.getRougueHeroId(id) === heroId),

  // Unused so far: for lists of the cards for one career, and of all special rules.
  get rogueSpecialRuleCfgs() {
    return rowsOf('rogueSpecialRuleSetting');
  },
  getRogueOptionCfgsByType: (job: number): RogueOptionSettingRow[] =>
    rowsOf('rogueOptionSetting').filter(
      (row) =>
        row.id < FIRST_SPECIAL_CARD &&
        Boolean(row.combineDescription) &&
        row.cardType > CardKind.heroLevel &&
        Number(row.job) === Number(job),
    ),
};

const skillsOfJob = groupBy('scriptSetting', (row) => row.job);
export const BattleRogueSkillData = { getBattlerogueskillsByJob: skillsOfJob };

const buff = byId('skillBuff');
export const BattleBuffData = { getBuffData: buff };

const skillRow = byId('skillBase');
const AIMED = 1;
/** What each level of a skill adds to its first number. */
export const SKILL_GROWTH_PER_LEVEL = 0.2;
export const SkillData = {
  getSkillCfg: skillRow,
  /** Skills of the leader that are dragged to their place. All others start with a press. */
  isAimed: (id: number): boolean => skillRow(id)?.releaseType === AIMED,
  /** What the skill does, with the number that it has at this level. */
  describe({ describe, skillParams }: SkillBaseRow, level = 1): string {
    const params = splitNumbers(skillParams);
    const words = (first: number): string => NoticeInfoUtil.formatString(describe, { ...params, 0: first });
    const max = Number(/至多(\d+)%/.exec(words(params[0]))?.[1] ?? Number.POSITIVE_INFINITY);
    const grown = Math.round(params[0] * (1 + SKILL_GROWTH_PER_LEVEL * (level - 1)));
    return words(Math.min(grown, max));
  },
};

export const BattleData = {
  /** Number of the background picture. */
  getChapterChapterMap(modeType: number, chapterId: number): number {
    if (modeType === ModeType.chapter) return ChapterData.getChapterInfoById(chapterId).chapterMap;
    if (modeType === ModeType.tower) return towerRows(chapterId)?.[0]?.chapterMap ?? 1;
    return 1;
  },
};
