import { MedalData } from '../../src/game/data/featureData';
import { ModuleId } from '../../src/game/data/features';
import { numbersOf } from '../../src/game/data/tables';
import { type Rules, refuse } from '../net/rules';
import { Cell } from './ground/cells';
import { counterOf } from './ground/counters';
import { give } from './ground/materials';
import { medalInReach, requireOpen } from './ground/modules';
import { announce, Notice } from './ground/notices';

const Medal = { LEVEL: 1, DAILY: 2, TASKS: 3, PAST: 4 } as const;

export const medalRules: Rules = {
  MedalTaskComplete(turn, { taskId }) {
    const { player } = turn;
    requireOpen(player, ModuleId.Medal);
    const row = MedalData.id2medalTaskConfigMap(taskId) ?? refuse(`no task ${taskId}`);
    const next = MedalData.id2medalConfigMap(player.get(Cell.MEDAL, Medal.LEVEL, 0) + 1);
    const done = player.get<number[]>(Cell.MEDAL, Medal.TASKS, []);
    if (!numbersOf(next?.needTask).includes(taskId) || done.includes(taskId))
      refuse(`task ${taskId} is not due`);
    if (counterOf(player, row.type) < row.demand) refuse(`task ${taskId} is not done`);
    player.set(Cell.MEDAL, Medal.TASKS, [...done, taskId]);
    return { rewards: give(turn, row.reward) };
  },
  MedalLevelUp(turn) {
    const { player } = turn;
    requireOpen(player, ModuleId.Medal);
    const level = player.get(Cell.MEDAL, Medal.LEVEL, 0) + 1;
    if (medalInReach(player) !== level) refuse('tasks are left');
    player.set(Cell.MEDAL, Medal.LEVEL, level);
    const row = MedalData.id2medalConfigMap(level)!;
    if (row.type !== MedalData.id2medalConfigMap(level - 1)?.type) announce(turn, Notice.MEDAL, row.name);
    return { rewards: give(turn, row.getReward) };
  },
  /** Medals that were outgrown before today give nothing any more. */
  MedalTakeDailyReward(turn, { medalLevel }) {
    const { player } = turn;
    const taken = player.get<number[]>(Cell.MEDAL, Medal.DAILY, []);
    const row = MedalData.id2medalConfigMap(medalLevel);
    const reached = medalLevel <= player.get(Cell.MEDAL, Medal.LEVEL, 0);
    if (!row || !reached || taken.includes(medalLevel) || medalLevel < player.get(Cell.MEDAL, Medal.PAST, 0))
      return refuse(`medal ${medalLevel} gives nothing today`);
    player.set(Cell.MEDAL, Medal.DAILY, [...taken, medalLevel]);
    return { rewards: give(turn, row.dayReward) };
  },
};
