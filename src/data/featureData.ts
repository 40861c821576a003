// Tables of smaller features: one wrapper each.

import { HOUR_MS, MINUTE_MS } from '../base/dateUtil';
import type { FeatureId } from '../base/ids';
import { gameState } from './gameState';
import { byId, groupBy, indexBy, once, rowsOf, settingsOf, splitList, splitNumbers } from './tables';

/** The tavern, where heroes join, and the vault of gems. */
export const LotteryType = { Normal: 1, Treasure: 2 } as const;
const recruitRow = byId('recruit');
const libraries = groupBy('recruitLibrary', (row) => row.recruitID);
const cardOf = byId('itemsLibrary');
const cardsOf = groupBy('itemsLibrary', (row) => row.qualityLibraryID);
export const LotteryData = {
  get lotteryCfgs() {
    return rowsOf('recruit');
  },
  idlotteryConfig: recruitRow,
  getQualityCfg: (recruitId: number) => (libraries(recruitId) ?? []).filter((row) => row.showPercent !== ''),
  getCardCfg: (recruitId: number, qualityLibraryId: number) =>
    (cardsOf(qualityLibraryId) ?? []).filter((row) => row.recruitID === recruitId),

  // Unused so far: for screens that show single cards of a draw.
  get basicDrawCfg() {
    return rowsOf('recruit');
  },
  getCardCfgById: cardOf,
};

const emojiById = byId('chatEmotionsSetting');
const emojiByType = groupBy('chatEmotionsSetting', (row) => row.type);
const emojiTypes = once(() => [...new Set(rowsOf('chatEmotionsSetting').map((row) => row.type))]);
const emojiRes = once(() => new Set(rowsOf('chatEmotionsSetting').map((row) => String(row.emotionsRes))));
const broadcast = byId('broadcastSetting');
export const ChatData = {
  /** 1 for an open channel, else the level that opens it. */
  getBtnCheckCondition: (): number[] =>
    rowsOf('chatSetting').map((_row, i) => {
      const level = ChatData.getConditionByIndex(i) ?? 0;
      return level !== 0 && gameState.currentLevel() >= level ? 1 : level;
    }),
  getConditionByIndex: (index: number): number | undefined =>
    rowsOf('chatSetting')[index]?.conditions.split(':').map(Number)[1],
  id2EmojiTypeCfgMap: emojiByType,
  emojiMap: emojiById,
  getEmojiResIdMap: emojiRes,
  getBoardcastById: broadcast,

  // Unused so far: for a chat with more than one group of faces.
  getEmojiTypeList: emojiTypes,
};

const guests = once(() => [...rowsOf('barGuestSetting')].sort((a, b) => a.id - b.id));
const guest = byId('barGuestSetting');
const guestLevels = groupBy('barGuestLvUp', (row) => row.guestId);
export const BartenderData = {
  get chessattendantCfg() {
    return guests();
  },
  getBartenderCfgById: guest,
  /** The last guest that a main level has brought. */
  getBartenderCfgByLv(level: number) {
    const next = guests().findIndex((row) => Number(row.unlockChapter) >= level);
    return next < 0 ? guests().at(-1) : guests()[next - 1];
  },
  get showChessattendantCfg() {
    return guests().filter((row) => row.maxLevel > 0);
  },
  getChessAttentantLvUpCfg: (guestId: number, level: number) =>
    guestLevels(guestId)?.find((row) => row.level === level),

  // Unused so far: for a list of all levels of a guest.
  getChessAttentantLvUpList: guestLevels,
};

const fashion = byId('fashionSetting');
const fashionBasic = byId('fashionBasicSetting');
export const FashionData = {
  getFashionSetting: fashion,
  get fashionBasicSettings() {
    return rowsOf('fashionBasicSetting');
  },
  getFashionBasicSetting: fashionBasic,

  // Unused so far: for a list of all clothes.
  get fashionSettings() {
    return rowsOf('fashionSetting');
  },
};

const tactics = byId('fightSkillBasicSetting');
const tacticsTask = byId('fightSkillTaskSetting');
const advanced = indexBy('advancedLevelSetting', (row) => row.fightSkillId);
const tag = byId('fightSkillTag');
export const HeroTacticsData = {
  get heroTacticConstantCfg() {
    return settingsOf('fightSkillConstantSetting');
  },
  getHeroTacticsCfg: tactics,
  getHeroTacticsTaskCfg: tacticsTask,
  getAdvancedLevelCfg: advanced,
  getFightSkillTagCfg: tag,

  // Unused so far: for a screen that tells how many tactics may be taken along.
  get useTacticsLimit(): number {
    return splitList(settingsOf('fightSkillConstantSetting')?.condition).length;
  },
};

const item = byId('basicItems');
const currency = byId('basicCurrency');
const head = byId('headItems');
const headFrame = byId('headFrameItems');
export const CommonItemTableData = {
  getBasicItemTableInfo: item,
  getHeadItemTableInfo: head,
  getHeadFrameItemTableInfo: headFrame,

  // Unused so far: for lists of all heads and frames, and for what new players begin with.
  get Instance() {
    return CommonItemTableData;
  },
  getBasicCurrnecyItemTableInfo: currency,
  getHeadItemTableArrInfo: () => rowsOf('headItems'),
  getHeadFrameTableArrInfo: () => rowsOf('headFrameItems'),
  initializeSetValue: <K extends keyof ReturnType<typeof initial>>(column: K) => initial()?.[column],
};
const initial = () => settingsOf('initializeSetting');

/** Units of times in tables; any other number stands for hours. */
const TIME_UNITS: Record<number, number> = { 1: 1000, 2: MINUTE_MS };
export const BuyStaminaData = {
  get basicCfg() {
    return settingsOf('staminaSetting');
  },
  /** ms until one point of stamina has come back. */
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

const research = byId('forgeSetting');
const ruleRow = byId('rogueSpecialRuleSetting');
export const FurnaceData = {
  get basicConfig() {
    return initial();
  },
  getFurnaceConfigById: research,
  getBattleEventConfigById: ruleRow,
};

const dailyTask = byId('dailyTaskSetting');
const achievement = byId('achiveTaskSetting');
const taskType = byId('taskType');
export const TaskData = {
  get dailyTaskCfgs() {
    return rowsOf('dailyTaskSetting');
  },
  getDailyTask: dailyTask,
  get achiveTaskBasicCfgs() {
    return [...rowsOf('achiveTaskSetting')].sort((a, b) => a.id - b.id);
  },
  getAchiveTask: achievement,
  getTaskType: taskType,
};

const scores = once(
  () =>
    new Map(
      splitList(settingsOf('handbookBasicSetting')?.littlestar).map(
        (part) => part.split(':').map(Number) as [number, number],
      ),
    ),
);
const handbookReward = byId('handbookRewardSetting');
export const HandbookData = {
  get basicCfg() {
    return settingsOf('handbookBasicSetting');
  },
  getScore: (quality: number): number => scores().get(quality) ?? 0,
  get rewardCfgs() {
    return rowsOf('handbookRewardSetting');
  },
  getRewardCfg: handbookReward,
  get maxRewardCfg() {
    return rowsOf('handbookRewardSetting').at(-1);
  },
};

const medal = byId('medalBasicSetting');
const medalTask = byId('medalTaskSetting');
export const MedalData = {
  get medalBasicCfgs() {
    return rowsOf('medalBasicSetting');
  },
  id2medalConfigMap: medal,
  id2medalTaskConfigMap: medalTask,

  // Unused so far: for a list of the tasks of all medals.
  get medalTaskCfgs() {
    return rowsOf('medalTaskSetting');
  },
};

/** What a feature asks for, as "kind:value": a level of the campaign, a medal, the player's own level, or nothing. */
export const OpenNeed = { nothing: -1, mainLevel: 1, medal: 2, playerLevel: 3 } as const;

const moduleRow = byId('moduleOpenSetting');
export const ModuleOpenData = {
  getAllModuleList: () => rowsOf('moduleOpenSetting'),
  getInfoById: moduleRow,
  /** Entries on one side of the lobby, in order. */
  getEntrysByPos: (side: number): { moduleId: FeatureId; redIdDefine: string }[] => {
    const canPay = gameState.canPay();
    return rowsOf('moduleOpenSetting')
      .filter((row) => row.side !== '' && Number(row.side) === side && (row.isRecharge === 0 || canPay))
      .sort((a, b) => Number(a.sort) - Number(b.sort))
      .map((row) => ({ moduleId: row.id, redIdDefine: row.redId }));
  },
};

export const SIGN_WEEK = 7;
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

  // Unused so far: for a list of the rewards of all weeks.
  get totalSignCfgs() {
    return rowsOf('addSignUpSetting');
  },
};

const soldierGoods = byId('mercenariesShopItemsSetting');
export const SoldierStoreData = {
  get basicCfg() {
    return settingsOf('mercenariesShopSetting');
  },
  get goodsCfgs() {
    return rowsOf('mercenariesShopItemsSetting');
  },
  getGoods: soldierGoods,
};
export const StrategyData = {
  get strategyBasicCfg() {
    return settingsOf('strongConstantSetting');
  },
  get strongMethodCfgs() {
    return rowsOf('strongMethod');
  },
};
export const SuggestData = {
  get suggestCfgs() {
    return rowsOf('method');
  },
};

const mineCell = byId('mineCaveBasicSetting');
const mineTreasure = byId('mineCaveTreasureSetting');
export const MineCaveData = {
  get constantConfig() {
    return rowsOf('mineCaveConstantSetting');
  },
  get treasureConfigs() {
    return rowsOf('mineCaveTreasureSetting');
  },
  getBasicConfigById: mineCell,

  // Unused so far: for lists of what the mine can hold.
  get basicConfigs() {
    return rowsOf('mineCaveBasicSetting');
  },
  getTreasureConfigById: mineTreasure,
};

const levelRow = indexBy('lvexpSetting', (row) => row.level);
const levelRows = once(() => [...rowsOf('lvexpSetting')].sort((a, b) => a.level - b.level));
export const PlayerData = {
  get maxLevel(): number {
    return levelRows().at(-1)?.level ?? 1;
  },
  /** Experience from a level to the next; the top level shows its own. */
  getLvUpNeedExp: (level: number): number =>
    levelRow(Math.min(level + 1, PlayerData.maxLevel))?.experience ?? 0,

  // Unused so far: for a list of all levels of the player.
  get lvExpBasicCfgs() {
    return levelRows();
  },
};

const guideGroup = byId('guidegroupSetting');
const guideStep = byId('guideSetting');
const guideSteps = groupBy('guideSetting', (row) => row.group);
const groupsOf = (type: number) => rowsOf('guidegroupSetting').filter((row) => row.type === type);
export const GuideData = {
  get groupLoopConfig() {
    return groupsOf(2)[0];
  },
  getGroupConfigById: guideGroup,
  getGroupSteps: (group: number) => rowsOf('guideSetting').filter((row) => row.group === group),

  // Unused so far: for tools that list or check the guide's tables.
  get baseGroupConfigs() {
    return rowsOf('guidegroupSetting');
  },
  get groupConfigs() {
    return groupsOf(1);
  },
  get groupLoopConfigs() {
    return groupsOf(2);
  },
  get stepConfigs() {
    return rowsOf('guideSetting');
  },
  getNormalGroupConfigById: (id: number) => groupsOf(1).find((row) => row.id === Number(id)),
  get groupIds(): number[] {
    return rowsOf('guidegroupSetting').map((row) => row.id);
  },
  getStepConfigById: guideStep,
  getStepConfigsByGroupId: guideSteps,
  getStepIds: (group: number): number[] => GuideData.getGroupSteps(group).map((row) => row.step),
};

/** Number of advertisement sweeps and other lists of the settings row. */
export const initialList = (column: 'keyType' | 'wipeoutCost'): number[] => splitNumbers(initial()?.[column]);
