import { MedalData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { Medal } from '../../src/data/storedValues';
import { splitNumbers } from '../../src/data/tables';
import { throwRequestError } from '../net/requestHandler';
import { counterOf } from './common/counters';
import { grant } from './common/materials';
import { getReachableMedal, requireFeature } from './common/modules';
import { broadcastNotice, Notice } from './common/notices';

export const medalHandlers = requireFeature(FeatureId.Medal, {
  MedalTaskComplete(context, { taskId }) {
    const { player } = context;
    const row = MedalData.id2medalTaskConfigMap(taskId) ?? throwRequestError(`no task ${taskId}`);
    const nextMedal = MedalData.id2medalConfigMap(player.get(Medal.level) + 1);
    const completedTaskIds = player.get(Medal.completedTasks);
    if (!splitNumbers(nextMedal?.needTask).includes(taskId) || completedTaskIds.includes(taskId))
      throwRequestError(`task ${taskId} is not due`);
    if (counterOf(player, row.type) < row.demand) throwRequestError(`task ${taskId} is not done`);
    player.set(Medal.completedTasks, [...completedTaskIds, taskId]);
    return { rewards: grant(context, row.reward) };
  },
  MedalLevelUp(context) {
    const { player } = context;
    const level = player.get(Medal.level) + 1;
    if (getReachableMedal(player) !== level) throwRequestError('tasks are not completed');
    player.set(Medal.level, level);
    const row = MedalData.id2medalConfigMap(level)!;
    if (row.type !== MedalData.id2medalConfigMap(level - 1)?.type)
      broadcastNotice(context, Notice.MEDAL, row.name);
    return { rewards: grant(context, row.getReward) };
  },
  /** Grants the daily reward of a medal. Medals below the level at the start of the day have none. */
  MedalTakeDailyReward(context, { medalLevel }) {
    const { player } = context;
    const claimedLevels = player.get(Medal.claimedDailyRewards);
    const row = MedalData.id2medalConfigMap(medalLevel);
    const isReached = medalLevel <= player.get(Medal.level);
    if (
      !row ||
      !isReached ||
      claimedLevels.includes(medalLevel) ||
      medalLevel < player.get(Medal.levelAtDayStart)
    )
      throwRequestError(`no daily reward for medal ${medalLevel}`);
    player.set(Medal.claimedDailyRewards, [...claimedLevels, medalLevel]);
    return { rewards: grant(context, row.dayReward) };
  },
});
