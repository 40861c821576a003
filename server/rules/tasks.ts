// Rewards of daily tasks and achievements.

import { TaskData } from '../../src/data/featureData';
import { FeatureId } from '../../src/data/features';
import { ClaimedTasks, FIRST_ACHIEVEMENT_LIST } from '../../src/data/storedValues';
import { type RequestHandlers, throwRequestError } from '../net/requestHandler';
import type { Player } from '../player/player';
import { addTaskProgress, counterOf, TaskType } from './common/counters';
import { grant } from './common/materials';
import { requireFeatureUnlocked } from './common/modules';

/** Limit of the achievements that are stored in one list. */
const MAX_LIST_LENGTH = 50;

/** Returns the claimed achievements, which are distributed over several lists. */
function getAchievementLists(player: Player) {
  const lastListId = player.get(ClaimedTasks.lastAchievementListId);
  return Array.from({ length: lastListId - FIRST_ACHIEVEMENT_LIST + 1 }, (_, i) => ({
    id: FIRST_ACHIEVEMENT_LIST + i,
    claimedIds: player.get(ClaimedTasks.achievements(FIRST_ACHIEVEMENT_LIST + i)),
  }));
}

export const taskHandlers = {
  DailyTaskComplete(context, { taskId }) {
    const { player } = context;
    requireFeatureUnlocked(player, FeatureId.Task);
    const row = TaskData.getDailyTask(taskId) ?? throwRequestError(`no task ${taskId}`);
    const claimedIds = player.get(ClaimedTasks.daily);
    if (claimedIds.includes(row.id) || counterOf(player, row.type) < row.demand)
      throwRequestError(`task ${taskId} can't be claimed`);
    player.set(ClaimedTasks.daily, [...claimedIds, row.id]);
    return { reward: grant(context, row.reward) };
  },

  AchievementComplete(context, { taskId }) {
    const { player } = context;
    requireFeatureUnlocked(player, FeatureId.Task);
    const row = TaskData.getAchiveTask(taskId) ?? throwRequestError(`no achievement ${taskId}`);
    const achievementLists = getAchievementLists(player);
    if (
      achievementLists.some(({ claimedIds }) => claimedIds.includes(row.id)) ||
      counterOf(player, row.type) < row.demand
    )
      throwRequestError(`achievement ${taskId} can't be claimed`);
    const { id: lastListId, claimedIds } = achievementLists.at(-1)!;
    if (claimedIds.length < MAX_LIST_LENGTH)
      player.set(ClaimedTasks.achievements(lastListId), [...claimedIds, row.id]);
    else {
      // Start a new list, because each change sends a whole list to the client.
      player.set(ClaimedTasks.achievements(lastListId + 1), [row.id]);
      player.set(ClaimedTasks.lastAchievementListId, lastListId + 1);
    }
    return { reward: grant(context, row.reward) };
  },

  /**
   * Increases the counter of a task type, which is called `taskId` in this request. Only accepts watched ads, because the
   * server counts everything else itself.
   */
  ClientAddTaskProgress(context, { taskId }) {
    if (taskId !== TaskType.watchAds) throwRequestError(`counter ${taskId} is managed by the server`);
    addTaskProgress(context, taskId);
  },
} satisfies RequestHandlers;
