// Daily tasks, achievements and medals.

import { EconomyEffect } from '../../src/data/economyEffects';
import { FeatureId } from '../../src/data/features';
import {
  Chest,
  chest,
  concatRewards,
  diamonds,
  gold,
  heroCard,
  Item,
  item,
  stamina,
  trainingBooks,
} from '../../src/data/items';
import { Attr } from '../../src/data/props';
import { lowestGradeOf } from '../../src/data/qualities';
import type {
  AchievementRow,
  DailyTaskRow,
  HandbookRewardRow,
  HandbookSettingsRow,
  MedalRow,
  MedalTaskRow,
  TaskTypeRow,
} from '../../src/data/rows';
import { DAILY_COUNTER_OFFSET, MONTHLY_COUNTER_OFFSET, TaskType, taskTypes } from '../../src/data/taskTypes';
import { heroes } from '../world/heroes';
import { getLevelOfMilestone } from '../world/milestones';
import { MAX_STARS } from '../world/strength';

/** Returns the types for tasks that count within a day or a month. Their names don't contain "in total". */
const createPeriodTypes = (idOffset: number, period: string): TaskTypeRow[] =>
  taskTypes.map(({ id, name }) => ({ id: idOffset + id, name: `${period}${name.replace('累计', '')}` }));
/**
 * Holds the types of `taskTypes` three times: with plain IDs, shifted by the daily offset and
 * shifted by the monthly one. Rows that count per day point to the shifted IDs, as
 * `dailyTaskSetting` does. The offsets must keep the three ID ranges apart, or two rows would
 * share an ID.
 */
export const taskType: TaskTypeRow[] = [
  ...taskTypes,
  ...createPeriodTypes(DAILY_COUNTER_OFFSET, '今日'),
  ...createPeriodTypes(MONTHLY_COUNTER_OFFSET, '本月'),
];

/** Screen for each type of task. */
const SCREEN_BY_TASK: Record<TaskType, FeatureId> = {
  [TaskType.login]: FeatureId.Challenge,
  [TaskType.winLevels]: FeatureId.Challenge,
  [TaskType.killMonsters]: FeatureId.Challenge,
  [TaskType.killBosses]: FeatureId.Challenge,
  [TaskType.watchAds]: FeatureId.Shop,
  [TaskType.raiseStars]: FeatureId.HeroRoot,
  [TaskType.upgradeBuildings]: FeatureId.Castle,
  [TaskType.recruit]: FeatureId.Lottery,
  [TaskType.climbTower]: FeatureId.Campaign,
  [TaskType.spendStamina]: FeatureId.Challenge,
  [TaskType.ownHeroes]: FeatureId.Lottery,
  [TaskType.pickCards]: FeatureId.Challenge,
  [TaskType.recharge]: FeatureId.GiftRecharge,
  [TaskType.reachLevel]: FeatureId.Challenge,
  [TaskType.sweep]: FeatureId.LevelSweep,
  [TaskType.research]: FeatureId.FurnaceEco,
  [TaskType.digCells]: FeatureId.MineCave,
  [TaskType.collectOutput]: FeatureId.Adventure,
  [TaskType.upgradeEquips]: FeatureId.RoleEquip,
  [TaskType.buyGoods]: FeatureId.Shop,
};
/**
 * Builds the fields that daily tasks, achievements and medal tasks share. Callers spread the
 * result first and then add `id` and `reward`, so their own fields win. `type` must be in
 * `taskTypes`, because the lookup throws otherwise. The amount replaces the first `{}` of the
 * name; a name without one stays as it is.
 */
export const createTask = (type: TaskType, requiredAmount: number) => ({
  type,
  demand: requiredAmount,
  des: taskTypes.find(({ id }) => id === type)!.name.replace('{}', String(requiredAmount)),
  jump: SCREEN_BY_TASK[type],
});

/**
 * Sorts amounts by size, so that new ones can be inserted with any new ID. Never change an ID, because claims and
 * purchases are saved by ID.
 */
export const sortByAmount = (amounts: Record<number, number>): [id: number, amount: number][] =>
  Object.entries(amounts)
    .map(([id, amount]): [number, number] => [Number(id), amount])
    .sort(([, amountA], [, amountB]) => amountA - amountB);

/** Only tasks that can be repeated forever. Buildings, research and stars have a highest level. */
const DAILY_TASKS: [id: number, type: TaskType, requiredAmount: number, reward: string][] = [
  [1, TaskType.login, 1, diamonds(20)],
  [2, TaskType.winLevels, 3, item(Item.recruitTicket, 2)],
  [3, TaskType.killMonsters, 200, chest(Chest.wood, 3)],
  [4, TaskType.spendStamina, 50, stamina(10)],
  [5, TaskType.killMonsters, 600, trainingBooks(6, 30)],
  [6, TaskType.recruit, 1, diamonds(20)],
  [7, TaskType.sweep, 2, chest(Chest.training)],
  [8, TaskType.buyGoods, 1, gold(2000)],
  [9, TaskType.collectOutput, 2, concatRewards(item(Item.wood, 100), item(Item.honey))],
  [10, TaskType.killBosses, 2, concatRewards(item(Item.forgeStone, 20), item(Item.forgeOil, 3))],
  [11, TaskType.pickCards, 20, item(Item.moonSilver, 30)],
  [12, TaskType.climbTower, 1, item(Item.towerTicket)],
  [13, TaskType.digCells, 20, item(Item.bomb)],
  [14, TaskType.watchAds, 2, diamonds(30)],
];
/**
 * The order of the fields matters. `createTask` needs the plain type to find the text and the
 * screen, and the later `type` then replaces it with the ID of the daily counter. For tasks other
 * than login, the spread of `false` adds nothing, so the common text stays.
 */
export const dailyTaskSetting: DailyTaskRow[] = DAILY_TASKS.map(([id, type, requiredAmount, reward]) => ({
  ...createTask(type, requiredAmount),
  // The common text would say "log in for 1 day".
  ...(type === TaskType.login && { des: '登录游戏' }),
  id,
  type: DAILY_COUNTER_OFFSET + type,
  reward,
}));

/** Achievements with increasing requirements. The last ones take months. */
const ACHIEVEMENTS: [type: TaskType, requiredAmounts: Record<number, number>][] = [
  [
    TaskType.reachLevel,
    {
      101: 3,
      102: 6,
      103: 10,
      104: 15,
      105: 20,
      106: 30,
      107: 44,
      108: 58,
      109: 72,
      110: 86,
      111: 100,
      112: 125,
      113: 150,
      114: 200,
    },
  ],
  [
    TaskType.killMonsters,
    {
      201: 100,
      202: 500,
      203: 2000,
      204: 5000,
      205: 10000,
      206: 20000,
      207: 50000,
      208: 100000,
      209: 250000,
    },
  ],
  [TaskType.killBosses, { 301: 1, 302: 5, 303: 20, 304: 50, 305: 100, 306: 200, 307: 1000, 308: 3000 }],
  [TaskType.ownHeroes, { 401: 5, 402: 8, 403: 12, 404: 16, 405: 20, 406: 25, 407: 30 }],
  [TaskType.raiseStars, { 501: 3, 502: 10, 503: 30, 504: 60, 505: 100, 506: 200, 507: 400, 508: 600 }],
  [TaskType.upgradeBuildings, { 601: 5, 602: 20, 603: 50, 604: 100, 605: 200, 606: 350, 607: 500, 608: 700 }],
  [TaskType.recruit, { 701: 10, 702: 30, 703: 60, 704: 100, 705: 200, 706: 400, 707: 1000, 708: 2500 }],
  [TaskType.login, { 801: 3, 802: 7, 803: 14, 804: 30, 805: 60, 806: 100, 807: 200, 808: 365 }],
  [TaskType.climbTower, { 901: 3, 902: 10, 903: 30, 904: 60, 905: 100, 906: 800, 907: 2000 }],
  [TaskType.research, { 1001: 5, 1002: 15, 1003: 40, 1004: 80, 1005: 150 }],
  [TaskType.upgradeEquips, { 1101: 10, 1102: 50, 1103: 120, 1104: 250, 1105: 350 }],
  [TaskType.digCells, { 1201: 100, 1202: 500, 1203: 2000, 1204: 5000, 1205: 15000, 1206: 40000 }],
];
/**
 * Rewards follow the position after sorting, not the ID. The first step of a type gives 10
 * diamonds and the fourth gives 40 and a recruit ticket. An amount inserted in the middle
 * therefore raises the rewards of all later steps of that type, though their IDs stay the same.
 */
export const achiveTaskSetting: AchievementRow[] = ACHIEVEMENTS.flatMap(([type, requiredAmounts]) =>
  sortByAmount(requiredAmounts).map(([id, requiredAmount], i) => ({
    ...createTask(type, requiredAmount),
    id,
    reward: concatRewards(diamonds(10 + i * 10), i > 2 && item(Item.recruitTicket)),
  })),
);

/**
 * Indexed by the rank of a medal, from 0. Six ranks of five medals cover the 30 entries of
 * `SIDE_TASKS_BY_MEDAL`. A 31st medal would need another name here, or its name would contain
 * "undefined".
 */
const RANKS = ['木爪', '青铜', '白银', '黄金', '钻石', '王者'];
/**
 * Also the length of the run of numerals in medal names, and the interval of the building bonus. A
 * larger value needs more numerals in `medalBasicSetting`.
 */
const MEDALS_IN_RANK = 5;
/** What medals require besides campaign levels. Players who play once a day have reached it by then. */
const SIDE_TASKS = {
  // The argument is the medal's ID, which starts at 1, not its index in the list.
  [TaskType.upgradeBuildings]: (medal) => medal * 6,
  [TaskType.recruit]: (medal) => medal * 3,
  [TaskType.killMonsters]: (medal) => medal * 200,
  // Gives 0 for medal 1, so stars can't be required before medal 2. The list first uses them for
  // medal 4, which needs 9.
  [TaskType.raiseStars]: (medal) => (medal - 1) * 3,
  // Grows with the square of the distance from medal 5: medal 7 needs 1, as 0.8 is rounded up, and
  // medal 30 needs 125. Because of the square, medals before 5 would need more again, not less.
  [TaskType.collectOutput]: (medal) => Math.ceil((medal - 5) ** 2 / 5),
  // Positive from medal 8, where the list first uses it and 3 are required. An earlier use would
  // give zero or a negative amount.
  [TaskType.upgradeEquips]: (medal) => (medal - 7) * 3,
  // Positive from medal 9, its first use, which requires 2.
  [TaskType.research]: (medal) => (medal - 8) * 2,
  [TaskType.climbTower]: (medal) => medal * 2,
  // Positive from medal 13, its first use, which requires 50.
  [TaskType.digCells]: (medal) => (medal - 12) * 50,
} satisfies Partial<Record<TaskType, (medal: number) => number>>;
/**
 * `satisfies` keeps the exact keys of `SIDE_TASKS`, so this type contains just the task types that
 * have a formula. A pair in the list with any other type doesn't compile.
 */
type SideTask = keyof typeof SIDE_TASKS;
/**
 * Short names keep the list below readable as a table.
 */
const {
  upgradeBuildings,
  recruit,
  killMonsters,
  raiseStars,
  collectOutput,
  upgradeEquips,
  research,
  climbTower,
  digCells,
} = TaskType;
/**
 * Side tasks of each medal, which also requires two more milestones of the campaign. Each medal uses the two types that were
 * used longest ago, among the unlocked features. Never reorder the list, because claims are saved by medal and
 * position.
 */
const SIDE_TASKS_BY_MEDAL: [SideTask, SideTask][] = [
  [upgradeBuildings, killMonsters],
  [recruit, upgradeBuildings],
  [upgradeBuildings, killMonsters],
  [raiseStars, recruit],
  [killMonsters, upgradeBuildings],
  [recruit, raiseStars],
  [collectOutput, upgradeBuildings],
  [killMonsters, upgradeEquips],
  [research, recruit],
  [climbTower, raiseStars],
  [upgradeBuildings, collectOutput],
  [killMonsters, upgradeEquips],
  [digCells, recruit],
  [research, raiseStars],
  [climbTower, upgradeBuildings],
  [collectOutput, killMonsters],
  [upgradeEquips, recruit],
  [digCells, raiseStars],
  [research, upgradeBuildings],
  [climbTower, killMonsters],
  [collectOutput, recruit],
  [upgradeEquips, raiseStars],
  [digCells, upgradeBuildings],
  [research, killMonsters],
  [climbTower, recruit],
  [collectOutput, raiseStars],
  [upgradeBuildings, upgradeEquips],
  [killMonsters, digCells],
  [research, recruit],
  [raiseStars, climbTower],
];
/**
 * Both medal tables are derived from this list, so the task IDs that a medal refers to match the
 * rows of the tasks.
 */
const medals = SIDE_TASKS_BY_MEDAL.map((sideTasks, i) => {
  const id = i + 1;
  // The campaign task must stay first, because `medalTaskSetting` gives diamonds for position 0
  // and gold for the others. Medal 7, for example, requires the level of milestone 14, then 1
  // `collectOutput` and 42 `upgradeBuildings`.
  const tasks: [type: TaskType, requiredAmount: number][] = [
    [TaskType.reachLevel, getLevelOfMilestone(id * 2)],
    ...sideTasks.map((type): [TaskType, number] => [type, SIDE_TASKS[type](id)]),
  ];
  // The rank starts at 0 and rises after five medals: medal 5 has rank 0 and medal 6 has rank 1.
  return { id, rank: Math.floor(i / MEDALS_IN_RANK), tasks };
});
/** ID of a medal's task. `i` is the position in its list. */
const taskId = (medal: number, i: number): number => medal * 10 + i + 1;

/**
 * Medal 7 gets the task IDs 71, 72 and 73. The IDs stay unique as long as a medal has at most nine
 * tasks. Gold grows by 12% per medal, from 560 for medal 1.
 */
export const medalTaskSetting: MedalTaskRow[] = medals.flatMap(({ id, tasks }) =>
  tasks.map(([type, requiredAmount], i) => ({
    ...createTask(type, requiredAmount),
    id: taskId(id, i),
    reward: i === 0 ? diamonds(20) : gold(500 * 1.12 ** id),
  })),
);
/**
 * `needTask` joins the IDs from `taskId`, such as `71#72#73` for medal 7. That medal has rank 1
 * and the second numeral, so it is called 青铜勋章Ⅱ and its `type` is 2. Recruit tickets go up by one
 * every second rank, from 1 to 3. The hero card comes with the last medal, whichever that is when
 * the list grows. Hero bonuses are equal within a rank, from 2 attack and 20 health up to 7 and
 * 70. The outpost bonus comes with the fifth medal of a rank.
 */
export const medalBasicSetting: MedalRow[] = medals.map(({ id, rank, tasks }) => ({
  id,
  medalLevel: id,
  name: `${RANKS[rank]}勋章${'ⅠⅡⅢⅣⅤ'[(id - 1) % MEDALS_IN_RANK]}`,
  type: rank + 1,
  needTask: tasks.map((_, i) => taskId(id, i)).join('#'),
  getReward: concatRewards(
    diamonds(50),
    item(Item.recruitTicket, 1 + Math.floor(rank / 2)),
    item(Item.towerTicket),
    id === SIDE_TASKS_BY_MEDAL.length && heroCard(406),
  ),
  dayReward: concatRewards(
    gold(500 * 1.12 ** id),
    item(Item.moonSilver, 3 + id),
    chest(Chest.training, id ** 2 / 40),
  ),
  heroProps1: `${Attr.atk}:${2 + rank}#${Attr.hp}:${(2 + rank) * 10}`,
  buildingAdd1: id % MEDALS_IN_RANK === 0 ? `${EconomyEffect.allOutposts}:300` : '',
}));

/** Score for each star of a hero. */
const starScore = (quality: number): number => quality * 2;
/**
 * A single row with pairs of grade and score for the qualities 1 to 7. Quality 3, for example,
 * gives 6 per star. `maxHandbookScore` uses the same `starScore`, so a change there also moves the
 * last handbook reward.
 */
export const handbookBasicSetting: HandbookSettingsRow[] = [
  {
    littlestar: [1, 2, 3, 4, 5, 6, 7]
      .map((quality) => `${lowestGradeOf(quality)}:${starScore(quality)}`)
      .join('#'),
  },
];
/**
 * The formula for the scores covers all rewards but the last: 20, 40, 75 and so on, rounded to
 * multiples of 5, up to 6250 for reward 32. `maxHandbookScore` must stay above that, or the last
 * reward would not be the hardest. Check this when changing the count, the stars or the heroes.
 */
const HANDBOOK_REWARDS = 33;
/** Score for all stars of all heroes. The last reward requires it, so that every star counts. */
const maxHandbookScore = heroes.reduce(
  (total, { quality }) => total + MAX_STARS[quality] * starScore(quality),
  0,
);
/** Here, `name` is the required score, and `des` the reward. */
export const handbookRewardSetting: HandbookRewardRow[] = Array.from(
  { length: HANDBOOK_REWARDS },
  (_, i) => ({
    id: i + 1,
    name: i === HANDBOOK_REWARDS - 1 ? maxHandbookScore : Math.round((20 + i * 15 + i ** 2 * 6) / 5) * 5,
    des: concatRewards(diamonds(30 + i * 5), i % 2 === 1 && item(Item.recruitTicket)),
    propsAdd: `${Attr.atkPercent}:100#${Attr.hpPercent}:100`,
  }),
);
