// What players do and the game counts; daily tasks, medals, achievements and tactics ask for these.

export const TaskType = {
  login: 1,
  winLevels: 2,
  killMonsters: 3,
  killBosses: 4,
  watchAds: 5,
  raiseStars: 6,
  trainCamps: 7,
  recruit: 8,
  climbTower: 9,
  spendStamina: 10,
  ownHeroes: 11,
  pickCards: 12,
  /** Yuan. */
  recharge: 13,
  reachLevel: 14,
  sweep: 15,
  research: 16,
  dig: 17,
  collect: 18,
  strengthen: 19,
  buyGoods: 20,
} as const;

/** The same counters, begun afresh every day or month, stand this much further on. */
export const TODAY = 100;
export const THIS_MONTH = 200;

/** "{}" is the number asked for. */
export const taskTypes = [
  { id: TaskType.login, name: '累计登录{}天' },
  { id: TaskType.winLevels, name: '赢得{}场主线战斗' },
  { id: TaskType.killMonsters, name: '击败{}只怪物' },
  { id: TaskType.killBosses, name: '击败{}名首领' },
  { id: TaskType.watchAds, name: '领取{}次广告奖励' },
  { id: TaskType.raiseStars, name: '英雄升星{}次' },
  { id: TaskType.trainCamps, name: '升级兵营{}次' },
  { id: TaskType.recruit, name: '招募{}次' },
  { id: TaskType.climbTower, name: '挑战深渊{}次' },
  { id: TaskType.spendStamina, name: '消耗{}点体力' },
  { id: TaskType.ownHeroes, name: '拥有{}名英雄' },
  { id: TaskType.pickCards, name: '在战斗中选择{}张卡牌' },
  { id: TaskType.recharge, name: '累计充值{}元' },
  { id: TaskType.reachLevel, name: '通关主线第{}关' },
  { id: TaskType.sweep, name: '扫荡{}次' },
  { id: TaskType.research, name: '完成{}次研究' },
  { id: TaskType.dig, name: '在矿洞挖开{}格' },
  { id: TaskType.collect, name: '收取{}次冒险资源' },
  { id: TaskType.strengthen, name: '强化装备{}次' },
  { id: TaskType.buyGoods, name: '在商店购买{}次商品' },
];
