import { Medal } from '../../src/data/cells';
import { MedalData } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import { splitNumbers } from '../../src/data/tables';
import { refuse } from '../net/rules';
import { counterOf } from './common/counters';
import { grant } from './common/materials';
import { medalInReach, requireFeature } from './common/modules';
import { broadcastNotice, Notice } from './common/notices';

export const medalRules = requireFeature(ModuleId.Medal, {
  MedalTaskComplete(context, { taskId }) {
    const { player } = context;
    const row = MedalData.id2medalTaskConfigMap(taskId) ?? refuse(`no task ${taskId}`);
    const next = MedalData.id2medalConfigMap(player.get(Medal.level) + 1);
    const done = player.get(Medal.tasks);
    if (!splitNumbers(next?.needTask).includes(taskId) || done.includes(taskId))
      refuse(`task ${taskId} is not due`);
    if (counterOf(player, row.type) < row.demand) refuse(`task ${taskId} is not done`);
    player.set(Medal.tasks, [...done, taskId]);
    return { rewards: grant(context, row.reward) };
  },
  MedalLevelUp(context) {
    const { player } = context;
    const level = player.get(Medal.level) + 1;
    if (medalInReach(player) !== level) refuse('tasks are left');
    player.set(Medal.level, level);
    const row = MedalData.id2medalConfigMap(level)!;
    if (row.type !== MedalData.id2medalConfigMap(level - 1)?.type)
      broadcastNotice(context, Notice.MEDAL, row.name);
    return { rewards: grant(context, row.getReward) };
  },
  /** Medals that were outgrown before today give nothing any more. */
  MedalTakeDailyReward(context, { medalLevel }) {
    const { player } = context;
    const taken = player.get(Medal.daily);
    const row = MedalData.id2medalConfigMap(medalLevel);
    const reached = medalLevel <= player.get(Medal.level);
    if (!row || !reached || taken.includes(medalLevel) || medalLevel < player.get(Medal.past))
      return refuse(`medal ${medalLevel} gives nothing today`);
    player.set(Medal.daily, [...taken, medalLevel]);
    return { rewards: grant(context, row.dayReward) };
  },
});
