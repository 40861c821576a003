// What there is to do: every day, once in a lifetime, and for the next medal.

import type { FeatureId } from '../../src/base/ids';
import { Eco } from '../../src/data/ecoEffects';
import { ModuleId } from '../../src/data/features';
import {
  all,
  Chest,
  chest,
  diamonds,
  gold,
  heroCard,
  Item,
  item,
  stamina,
  training,
} from '../../src/data/items';
import { firstStep } from '../../src/data/qualities';
import type {
  AchiveTaskSettingRow,
  DailyTaskSettingRow,
  HandbookBasicSettingRow,
  HandbookRewardSettingRow,
  MedalBasicSettingRow,
  MedalTaskSettingRow,
  TaskTypeRow,
} from '../../src/data/rows';
import { TaskType, THIS_MONTH, TODAY, taskTypes } from '../../src/data/taskTypes';

export const taskType: TaskTypeRow[] = [
  ...taskTypes,
  ...taskTypes.map(({ id, name }) => ({ id: TODAY + id, name: `今日${name.replace('累计', '')}` })),
  ...taskTypes.map(({ id, name }) => ({ id: THIS_MONTH + id, name: `本月${name.replace('累计', '')}` })),
];

/** Screens in which the task can be done. */
const DONE_IN: Record<TaskType, FeatureId> = {
  [TaskType.login]: ModuleId.Challenge,
  [TaskType.winLevels]: ModuleId.Challenge,
  [TaskType.killMonsters]: ModuleId.Challenge,
  [TaskType.killBosses]: ModuleId.Challenge,
  [TaskType.watchAds]: ModuleId.Shop,
  [TaskType.raiseStars]: ModuleId.HeroRoot,
  [TaskType.trainCamps]: ModuleId.Castle,
  [TaskType.recruit]: ModuleId.Lottery,
  [TaskType.climbTower]: ModuleId.Campaign,
  [TaskType.spendStamina]: ModuleId.Challenge,
  [TaskType.ownHeroes]: ModuleId.Lottery,
  [TaskType.pickCards]: ModuleId.Challenge,
  [TaskType.recharge]: ModuleId.GiftRecharge,
  [TaskType.reachLevel]: ModuleId.Challenge,
  [TaskType.sweep]: ModuleId.LevelSweep,
  [TaskType.research]: ModuleId.FurnaceEco,
  [TaskType.dig]: ModuleId.MineCave,
  [TaskType.collect]: ModuleId.Adventure,
  [TaskType.strengthen]: ModuleId.RoleEquip,
  [TaskType.buyGoods]: ModuleId.Shop,
};
export const task = (type: TaskType, demand: number) => ({
  type,
  demand,
  des: taskTypes.find(({ id }) => id === type)!.name.replace('{}', String(demand)),
  jump: DONE_IN[type],
});

/** Only what never ends: some day everything is built, researched and strengthened. */
const daily: [type: TaskType, demand: number, reward: string][] = [
  [TaskType.login, 1, diamonds(20)],
  [TaskType.winLevels, 3, item(Item.recruitTicket, 2)],
  [TaskType.killMonsters, 200, chest(Chest.wood, 3)],
  [TaskType.spendStamina, 50, stamina(10)],
  [TaskType.killMonsters, 600, training(6, 30)],
  [TaskType.recruit, 1, diamonds(20)],
  [TaskType.sweep, 2, chest(Chest.training)],
  [TaskType.buyGoods, 1, gold(2000)],
  [TaskType.collect, 2, all(item(Item.wood, 100), item(Item.honey))],
  [TaskType.killBosses, 2, all(item(Item.forgeStone, 20), item(Item.forgeOil, 3))],
  [TaskType.pickCards, 20, item(Item.moonSilver, 30)],
  [TaskType.climbTower, 1, item(Item.towerTicket)],
  [TaskType.dig, 20, item(Item.bomb)],
  [TaskType.watchAds, 2, diamonds(30)],
];
export const dailyTaskSetting: DailyTaskSettingRow[] = daily.map(([type, demand, reward], i) => ({
  ...task(type, demand),
  ...(type === TaskType.login && { des: '登录游戏' }),
  id: i + 1,
  type: TODAY + type,
  reward,
}));

/** Each chain asks for more and more, the last steps after months. */
const chains: [type: TaskType, demands: number[]][] = [
  [TaskType.reachLevel, [3, 6, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55, 60]],
  [TaskType.killMonsters, [100, 500, 2000, 5000, 10000, 20000, 50000, 100000, 250000]],
  [TaskType.killBosses, [1, 5, 20, 50, 100, 200, 1000, 3000]],
  [TaskType.ownHeroes, [5, 8, 12, 16, 20, 25, 30]],
  [TaskType.raiseStars, [3, 10, 30, 60, 100, 200, 400, 600]],
  [TaskType.trainCamps, [5, 20, 50, 100, 200, 350, 500, 700]],
  [TaskType.recruit, [10, 30, 60, 100, 200, 400, 1000, 2500]],
  [TaskType.login, [3, 7, 14, 30, 60, 100, 200, 365]],
  [TaskType.climbTower, [3, 10, 30, 60, 100, 800, 2000]],
  [TaskType.research, [5, 15, 40, 80, 150]],
  [TaskType.strengthen, [10, 50, 120, 250, 350]],
  [TaskType.dig, [100, 500, 2000, 5000, 15000, 40000]],
];
export const achiveTaskSetting: AchiveTaskSettingRow[] = chains.flatMap(([type, demands], chain) =>
  demands.map((demand, step) => ({
    ...task(type, demand),
    id: (chain + 1) * 100 + step + 1,
    reward: all(diamonds(10 + step * 10), step > 2 && item(Item.recruitTicket)),
  })),
);

const RANKS = ['木爪', '青铜', '白银', '黄金', '钻石', '王者'];
const MEDALS_IN_RANK = 5;
const MEDALS = RANKS.length * MEDALS_IN_RANK;
/** Two levels of the campaign lead to each medal; the other tasks take turns, as soon as their features are open. */
const SIDE_TASKS: [type: TaskType, from: number, demandAt: (medal: number) => number][] = [
  [TaskType.trainCamps, 1, (medal) => medal * 6],
  [TaskType.recruit, 2, (medal) => medal * 3],
  [TaskType.killMonsters, 1, (medal) => medal * 200],
  [TaskType.raiseStars, 4, (medal) => medal * 3],
  [TaskType.collect, 6, (medal) => medal * 3],
  [TaskType.strengthen, 8, (medal) => medal * 4],
  [TaskType.research, 9, (medal) => medal * 2],
  [TaskType.climbTower, 10, (medal) => medal * 2],
  [TaskType.dig, 13, (medal) => medal * 30],
];
const medals = Array.from({ length: MEDALS }, (_, i) => {
  const id = i + 1;
  const open = SIDE_TASKS.filter(([, from]) => from <= id);
  const sides = [0, 1].map((step) => open[(id * 2 + step) % open.length]);
  const tasks: [type: TaskType, demand: number][] = [
    [TaskType.reachLevel, id * 2],
    ...sides.map(([type, , demandAt]): [TaskType, number] => [type, demandAt(id)]),
  ];
  return { id, rank: Math.floor(i / MEDALS_IN_RANK), tasks };
});
const taskId = (medal: number, i: number): number => medal * 10 + i + 1;

export const medalTaskSetting: MedalTaskSettingRow[] = medals.flatMap(({ id, tasks }) =>
  tasks.map(([type, demand], i) => ({
    ...task(type, demand),
    id: taskId(id, i),
    reward: i === 0 ? diamonds(20) : gold(500 * 1.12 ** id),
  })),
);
export const medalBasicSetting: MedalBasicSettingRow[] = medals.map(({ id, rank, tasks }) => ({
  id,
  medalLevel: id,
  name: `${RANKS[rank]}勋章${'ⅠⅡⅢⅣⅤ'[(id - 1) % MEDALS_IN_RANK]}`,
  type: rank + 1,
  needTask: tasks.map((_, i) => taskId(id, i)).join('#'),
  getReward: all(
    diamonds(50),
    item(Item.recruitTicket, 1 + Math.floor(rank / 2)),
    item(Item.towerTicket),
    id === MEDALS && heroCard(406),
  ),
  dayReward: all(gold(500 * 1.12 ** id), item(Item.moonSilver, 3 + id), chest(Chest.training, id ** 2 / 40)),
  heroProps1: `1:${2 + rank}#3:${(2 + rank) * 10}`,
  buildingAdd1: id % MEDALS_IN_RANK === 0 ? `${Eco.allOutposts}:300` : '',
}));

export const handbookBasicSetting: HandbookBasicSettingRow[] = [
  { littlestar: [1, 2, 3, 4, 5, 6, 7].map((quality) => `${firstStep(quality)}:${quality * 2}`).join('#') },
];
export const handbookRewardSetting: HandbookRewardSettingRow[] = Array.from({ length: 20 }, (_, i) => ({
  id: i + 1,
  name: Math.round((20 + i * 15 + i ** 2 * 6) / 5) * 5,
  des: all(diamonds(30 + i * 5), i % 2 === 1 && item(Item.recruitTicket)),
  propsAdd: '19:100#21:100',
}));
