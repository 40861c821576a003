import { Medal } from '../../src/data/cells';
import { MedalData } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import { numbersOf } from '../../src/data/tables';
import { refuse } from '../net/rules';
import { counterOf } from './common/counters';
import { give } from './common/materials';
import { behind, medalInReach } from './common/modules';
import { announce, Notice } from './common/notices';

export const medalRules = behind(ModuleId.Medal, {
  MedalTaskComplete(turn, { taskId }) {
    const { player } = turn;
    const row = MedalData.id2medalTaskConfigMap(taskId) ?? refuse(`no task ${taskId}`);
    const next = MedalData.id2medalConfigMap(player.get(Medal.level) + 1);
    const done = player.get(Medal.tasks);
    if (!numbersOf(next?.needTask).includes(taskId) || done.includes(taskId))
      refuse(`task ${taskId} is not due`);
    if (counterOf(player, row.type) < row.demand) refuse(`task ${taskId} is not done`);
    player.set(Medal.tasks, [...done, taskId]);
    return { rewards: give(turn, row.reward) };
  },
  MedalLevelUp(turn) {
    const { player } = turn;
    const level = player.get(Medal.level) + 1;
    if (medalInReach(player) !== level) refuse('tasks are left');
    player.set(Medal.level, level);
    const row = MedalData.id2medalConfigMap(level)!;
    if (row.type !== MedalData.id2medalConfigMap(level - 1)?.type) announce(turn, Notice.MEDAL, row.name);
    return { rewards: give(turn, row.getReward) };
  },
  /** Medals that were outgrown before today give nothing any more. */
  MedalTakeDailyReward(turn, { medalLevel }) {
    const { player } = turn;
    const taken = player.get(Medal.daily);
    const row = MedalData.id2medalConfigMap(medalLevel);
    const reached = medalLevel <= player.get(Medal.level);
    if (!row || !reached || taken.includes(medalLevel) || medalLevel < player.get(Medal.past))
      return refuse(`medal ${medalLevel} gives nothing today`);
    player.set(Medal.daily, [...taken, medalLevel]);
    return { rewards: give(turn, row.dayReward) };
  },
});
