// Access to the tables of smaller features.

import { HOUR_MS, MINUTE_MS } from '../base/dateUtil';
import type { FeatureId } from '../base/ids';
import { gameState } from './gameState';
import { HeroData } from './heroData';
import { WeeklyTargetKind } from './products';
import { byId, cacheByTables, groupBy, indexBy, rowsOf, settingsOf, splitList, splitNumbers } from './tables';

/** Draws: heroes in the tavern, and gems in the vault. */
export const LotteryType = { Normal: 1, Treasure: 2 } as const;
const lootTablesByPool = groupBy('recruitLibrary', (row) => row.recruitID);
const cardsByLootTable = groupBy('itemsLibrary', (row) => row.qualityLibraryID);
export const LotteryData = {
  get lotteryCfgs() {
    return rowsOf('recruit');
  },
  idlotteryConfig: byId('recruit'),
  getQualityCfg: (recruitId: number) =>
    (lootTablesByPool(recruitId) ?? []).filter((row) => row.showPercent !== ''),
  getCardCfg: (recruitId: number, qualityLibraryId: number) =>
    (cardsByLootTable(qualityLibraryId) ?? []).filter((row) => row.recruitID === recruitId),

  // All below is unused so far, meant for screens that show single cards of a draw.
  get basicDrawCfg() {
    return rowsOf('recruit');
  },
  getCardCfgById: byId('itemsLibrary'),
};

export const ChatData = {
  /** Returns 0 or 1 for each open channel, or else the campaign level that unlocks it, which is at least 2. */
  getBtnCheckCondition: (): number[] =>
    rowsOf('chatSetting').map((_row, i) => {
      const requiredLevel = ChatData.getConditionByIndex(i) ?? 0;
      const isUnlocked = requiredLevel !== 0 && gameState.currentLevel() >= requiredLevel;
      return isUnlocked ? 1 : requiredLevel;
    }),
  /** Returns the campaign level that unlocks a channel, which is the second part of `conditions`: "1:10". */
  getConditionByIndex: (index: number): number | undefined =>
    rowsOf('chatSetting')[index]?.conditions.split(':').map(Number)[1],
  id2EmojiTypeCfgMap: groupBy('chatEmotionsSetting', (row) => row.type),
  emojiMap: byId('chatEmotionsSetting'),
  getEmojiResIdMap: cacheByTables(
    () => new Set(rowsOf('chatEmotionsSetting').map((row) => String(row.emotionsRes))),
  ),
  getBoardcastById: byId('broadcastSetting'),

  // All below is unused so far, meant for a chat with several groups of emojis.
  getEmojiTypeList: cacheByTables(() => [...new Set(rowsOf('chatEmotionsSetting').map((row) => row.type))]),
};

const sortedGuests = cacheByTables(() => [...rowsOf('barGuestSetting')].sort((a, b) => a.id - b.id));
const levelsByGuest = groupBy('barGuestLvUp', (row) => row.guestId);
export const BartenderData = {
  get chessattendantCfg() {
    return sortedGuests();
  },
  getBartenderCfgById: byId('barGuestSetting'),
  /** Returns the last guest that was unlocked before a campaign level. */
  getBartenderCfgByLv(level: number) {
    const nextIndex = sortedGuests().findIndex((row) => Number(row.unlockChapter) >= level);
    return nextIndex < 0 ? sortedGuests().at(-1) : sortedGuests()[nextIndex - 1];
  },
  get showChessattendantCfg() {
    return sortedGuests().filter((row) => row.maxLevel > 0);
  },
  getChessAttentantLvUpCfg: (guestId: number, level: number) =>
    levelsByGuest(guestId)?.find((row) => row.level === level),

  // All below is unused so far, meant for a list of all levels of a guest.
  getChessAttentantLvUpList: levelsByGuest,
};

export const FashionData = {
  getFashionSetting: byId('fashionSetting'),
  get fashionBasicSettings() {
    return rowsOf('fashionBasicSetting');
  },
  getFashionBasicSetting: byId('fashionBasicSetting'),

  // All below is unused so far, meant for a list of all costumes.
  get fashionSettings() {
    return rowsOf('fashionSetting');
  },
};

export const HeroTacticsData = {
  get heroTacticConstantCfg() {
    return settingsOf('fightSkillConstantSetting');
  },
  getHeroTacticsCfg: byId('fightSkillBasicSetting'),
  getHeroTacticsTaskCfg: byId('fightSkillTaskSetting'),
  getAdvancedLevelCfg: indexBy('advancedLevelSetting', (row) => row.fightSkillId),
  getFightSkillTagCfg: byId('fightSkillTag'),

  // All below is unused so far, meant for screens that show the maximum number of tactics.
  get useTacticsLimit(): number {
    return splitList(settingsOf('fightSkillConstantSetting')?.condition).length;
  },
};

const getGeneralSettings = () => settingsOf('initializeSetting');
export const CommonItemTableData = {
  getBasicItemTableInfo: byId('basicItems'),
  getHeadItemTableInfo: byId('headItems'),
  getHeadFrameItemTableInfo: byId('headFrameItems'),

  // All below is unused so far, meant for lists of all profile pictures, and the initial items of new players.
  get Instance() {
    return CommonItemTableData;
  },
  getBasicCurrnecyItemTableInfo: byId('basicCurrency'),
  getHeadItemTableArrInfo: () => rowsOf('headItems'),
  getHeadFrameTableArrInfo: () => rowsOf('headFrameItems'),
  initializeSetValue: <K extends keyof ReturnType<typeof getGeneralSettings>>(column: K) =>
    getGeneralSettings()?.[column],
};

/** Time units in tables, in ms. All other values mean hours. */
const TIME_UNITS: Record<number, number> = { 1: 1000, 2: MINUTE_MS };
export const BuyStaminaData = {
  get basicCfg() {
    return settingsOf('staminaSetting');
  },
  /** Time in which a point of stamina is restored. */
  get restoreMs(): number {
    const { restoreTime, timeUnit } = BuyStaminaData.basicCfg;
    return restoreTime * (TIME_UNITS[timeUnit] ?? HOUR_MS);
  },
};
export const FriendData = {
  get basicCfg() {
    return settingsOf('friendsSetting');
  },
};

/** Research, and the battle rules that it changes. */
export const FurnaceData = {
  get basicConfig() {
    return getGeneralSettings();
  },
  getFurnaceConfigById: byId('forgeSetting'),
  getBattleEventConfigById: byId('rogueSpecialRuleSetting'),
};

export const TaskData = {
  get dailyTaskCfgs() {
    return rowsOf('dailyTaskSetting');
  },
  getDailyTask: byId('dailyTaskSetting'),
  get achiveTaskBasicCfgs() {
    return [...rowsOf('achiveTaskSetting')].sort((a, b) => a.id - b.id);
  },
  getAchiveTask: byId('achiveTaskSetting'),
  getTaskType: byId('taskType'),
};

/** Scores by grade of the hero, which the table lists as "1:2#5:10". */
const scoresByGrade = cacheByTables(() => {
  const pairs = splitList(settingsOf('handbookBasicSetting')?.littlestar);
  return new Map(pairs.map((pair) => pair.split(':').map(Number) as [grade: number, score: number]));
});
export const HandbookData = {
  get basicCfg() {
    return settingsOf('handbookBasicSetting');
  },
  getScore: (grade: number): number => scoresByGrade().get(grade) ?? 0,
  get rewardCfgs() {
    return rowsOf('handbookRewardSetting');
  },
  getRewardCfg: byId('handbookRewardSetting'),
  get maxRewardCfg() {
    return rowsOf('handbookRewardSetting').at(-1);
  },
};

export const MedalData = {
  get medalBasicCfgs() {
    return rowsOf('medalBasicSetting');
  },
  id2medalConfigMap: byId('medalBasicSetting'),
  id2medalTaskConfigMap: byId('medalTaskSetting'),

  // All below is unused so far, meant for a list of the tasks of all medals.
  get medalTaskCfgs() {
    return rowsOf('medalTaskSetting');
  },
};

/** Conditions that unlock a feature, written as "kind:value". */
export const UnlockRequirement = { none: -1, campaignLevel: 1, medal: 2, playerLevel: 3 } as const;

export const ModuleOpenData = {
  getAllModuleList: () => rowsOf('moduleOpenSetting'),
  getInfoById: byId('moduleOpenSetting'),
  /** Returns the entries on one side of the lobby, in display order. */
  getEntrysByPos: (side: number): { moduleId: FeatureId; redIdDefine: string }[] => {
    const canPay = gameState.canPay();
    return rowsOf('moduleOpenSetting')
      .filter((row) => row.side !== '' && Number(row.side) === side)
      .filter((row) => row.isRecharge === 0 || canPay)
      .sort((a, b) => Number(a.sort) - Number(b.sort))
      .map((row) => ({ moduleId: row.id, redIdDefine: row.redId }));
  },
};

export const SIGN_IN_DAYS_PER_WEEK = 7;
export const SignInData = {
  get dailySignCfgs() {
    return rowsOf('signUpSetting');
  },
  getDailySignCfgsByPhase: (stage: number) =>
    rowsOf('signUpSetting')
      .filter((row) => row.stage === stage)
      .sort((a, b) => a.signUpDays - b.signUpDays),
  getTotalSignCfgsByPhase: (stage: number) =>
    rowsOf('addSignUpSetting')
      .filter((row) => row.stage === stage)
      .sort((a, b) => a.addSignUpDays - b.addSignUpDays),

  // All below is unused so far, meant for a list of the rewards of all weeks.
  get totalSignCfgs() {
    return rowsOf('addSignUpSetting');
  },
};

export const SoldierStoreData = {
  get basicCfg() {
    return settingsOf('mercenariesShopSetting');
  },
  get goodsCfgs() {
    return rowsOf('mercenariesShopItemsSetting');
  },
  getGoods: byId('mercenariesShopItemsSetting'),
};
export const StrategyData = {
  get strategyBasicCfg() {
    return settingsOf('strongConstantSetting');
  },
  get strongMethodCfgs() {
    return rowsOf('strongMethod');
  },
};
/** Recommended teams. Their table is called "method". */
export const SuggestData = {
  get suggestCfgs() {
    return rowsOf('method');
  },
};

export const MineCaveData = {
  get constantConfig() {
    return rowsOf('mineCaveConstantSetting');
  },
  get treasureConfigs() {
    return rowsOf('mineCaveTreasureSetting');
  },
  getBasicConfigById: byId('mineCaveBasicSetting'),

  // All below is unused so far, meant for lists of everything that the mine can contain.
  get basicConfigs() {
    return rowsOf('mineCaveBasicSetting');
  },
  getTreasureConfigById: byId('mineCaveTreasureSetting'),
};

const rowByLevel = indexBy('lvexpSetting', (row) => row.level);
const levelRows = cacheByTables(() => [...rowsOf('lvexpSetting')].sort((a, b) => a.level - b.level));
export const PlayerData = {
  get maxLevel(): number {
    return levelRows().at(-1)?.level ?? 1;
  },
  /** Returns the experience for the next level, or that of the maximum level itself. */
  getLvUpNeedExp: (level: number): number =>
    rowByLevel(Math.min(level + 1, PlayerData.maxLevel))?.experience ?? 0,

  // All below is unused so far, meant for a list of all levels of the player.
  get lvExpBasicCfgs() {
    return levelRows();
  },
};

const tutorialStepsByGroupId = groupBy('guideSetting', (row) => row.group);
/** Values of `type`. There is a single repeating group. */
const GroupType = { normal: 1, repeating: 2 } as const;
const findGroups = (type: number) => rowsOf('guidegroupSetting').filter((row) => row.type === type);
/** Access to the tables of the tutorial. */
export const GuideData = {
  get groupLoopConfig() {
    return findGroups(GroupType.repeating)[0];
  },
  getGroupConfigById: byId('guidegroupSetting'),
  getGroupSteps: (group: number) => tutorialStepsByGroupId(group) ?? [],

  // All below is unused so far, meant for tools that list or check the tables of the tutorial.
  get baseGroupConfigs() {
    return rowsOf('guidegroupSetting');
  },
  get groupConfigs() {
    return findGroups(GroupType.normal);
  },
  get groupLoopConfigs() {
    return findGroups(GroupType.repeating);
  },
  get stepConfigs() {
    return rowsOf('guideSetting');
  },
  getNormalGroupConfigById: (id: number) => findGroups(GroupType.normal).find((row) => row.id === Number(id)),
  get groupIds(): number[] {
    return rowsOf('guidegroupSetting').map((row) => row.id);
  },
  getStepConfigById: byId('guideSetting'),
  getStepConfigsByGroupId: tutorialStepsByGroupId,
  getStepIds: (group: number): number[] => GuideData.getGroupSteps(group).map((row) => row.step),
};

/** Returns a list of numbers from the general settings. */
export const getSettingNumbers = (column: 'keyType' | 'wipeoutCost'): number[] =>
  splitNumbers(getGeneralSettings()?.[column]);
/** Returns the number of sweeps per day without the privilege card, which is at least one per entry of `wipeoutCost`. */
export const getMaxSweeps = (): number =>
  Math.max(getGeneralSettings().wipeoutLimit, getSettingNumbers('wipeoutCost').length);

const weeklyTargetByType = indexBy('circulateWeekBasicSetting', (row) => row.type);
/** Returns the last number of the entry that starts with `key`, or 0: "2:5" finds 30 in "2:4:10#2:5:30". */
function findPoints(text: string | undefined, key: string): number {
  const entry = splitList(text).find((candidate) => candidate.startsWith(`${key}:`));
  return Number(entry?.split(':').at(-1) ?? 0);
}
export const WeeklyTargetData = {
  get basicCfg() {
    return rowsOf('circulateWeekBasicSetting');
  },
  getBasicCfgByType: weeklyTargetByType,
  /** Returns the points for a new hero in the hero week, depending on its quality. */
  getHeroPoints(heroId: number): number {
    const quality = HeroData.getHeroCfg(heroId)?.heroQuality ?? 0;
    return findPoints(weeklyTargetByType(WeeklyTargetKind.heroes)?.heroPoints, String(quality));
  },
  /** Returns the points for a find in the mine week. */
  getOrePoints: (materialType: number, id: number): number =>
    findPoints(weeklyTargetByType(WeeklyTargetKind.mine)?.propPoints, `${materialType}:${id}`),
  get rewardCfgs() {
    return rowsOf('circulateWeekRewardSetting');
  },
  getRewardCfgsByActId: (actId: number) =>
    rowsOf('circulateWeekRewardSetting').filter((row) => row.actId === actId),

  // All below is unused so far, meant for a single reward by its ID.
  getRewardCfgsById: byId('circulateWeekRewardSetting'),
};
