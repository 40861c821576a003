// Actions of players that the game counts, for daily tasks, medals, achievements and tactics.

export const TaskType = {
  login: 1,
  winLevels: 2,
  killMonsters: 3,
  killBosses: 4,
  watchAds: 5,
  raiseStars: 6,
  upgradeBuildings: 7,
  recruit: 8,
  climbTower: 9,
  spendStamina: 10,
  ownHeroes: 11,
  pickCards: 12,
  /** In yuan. */
  recharge: 13,
  reachLevel: 14,
  sweep: 15,
  research: 16,
  digCells: 17,
  collectOutput: 18,
  upgradeEquips: 19,
  buyGoods: 20,
} as const;
export type TaskType = (typeof TaskType)[keyof typeof TaskType];

/** `TaskType` + this offset is the ID of the counter that is reset every day. */
export const DAILY_COUNTER_OFFSET = 100;
/** `TaskType` + this offset is the ID of the counter that is reset every month. */
export const MONTHLY_COUNTER_OFFSET = 200;

/** "{}" is the required number. */
const TASK_NAMES: Record<keyof typeof TaskType, string> = {
  login: '累计登录{}天',
  winLevels: '赢得{}场主线战斗',
  killMonsters: '击败{}只怪物',
  killBosses: '击败{}名首领',
  watchAds: '领取{}次广告奖励',
  raiseStars: '英雄升星{}次',
  upgradeBuildings: '升级城堡建筑{}次',
  recruit: '招募{}次',
  climbTower: '在深渊之塔战斗{}次',
  spendStamina: '消耗{}点体力',
  ownHeroes: '拥有{}名英雄',
  pickCards: '在战斗中选择{}张卡牌',
  recharge: '累计充值{}元',
  reachLevel: '通关主线第{}关',
  sweep: '扫荡{}次',
  research: '完成{}次研究',
  digCells: '在矿洞挖开{}格',
  collectOutput: '收取{}次冒险资源',
  upgradeEquips: '强化装备{}次',
  buyGoods: '在商店购买{}次商品',
};
/** All task types with their names, which become rows of a table. */
export const taskTypes = Object.entries(TASK_NAMES).map(([key, name]) => ({
  id: TaskType[key as keyof typeof TaskType],
  name,
}));

export const TaskCategory = { daily: 0, achievement: 1 } as const;
export type TaskCategory = (typeof TaskCategory)[keyof typeof TaskCategory];
