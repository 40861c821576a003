// Rewards for what was done: every day, and for life.

import { ClaimedTasks, FIRST_ACHIEVEMENT_LIST } from '../../src/data/cells';
import { TaskData } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import { type Rules, refuse } from '../net/rules';
import type { Player } from '../player/player';
import { counterOf, countTask, TaskType } from './common/counters';
import { grant } from './common/materials';
import { requireOpen } from './common/modules';

const MAX_LIST_LENGTH = 50;

function achievementLists(player: Player) {
  const last = player.get(ClaimedTasks.lastAchievements);
  return Array.from({ length: last - FIRST_ACHIEVEMENT_LIST + 1 }, (_, i) => ({
    id: FIRST_ACHIEVEMENT_LIST + i,
    done: player.get(ClaimedTasks.achievements(FIRST_ACHIEVEMENT_LIST + i)),
  }));
}

export const taskRules = {
  DailyTaskComplete(context, { taskId }) {
    const { player } = context;
    requireOpen(player, ModuleId.Task);
    const row = TaskData.getDailyTask(taskId) ?? refuse(`no task ${taskId}`);
    const done = player.get(ClaimedTasks.daily);
    if (done.includes(row.id) || counterOf(player, row.type) < row.demand)
      refuse(`task ${taskId} gives nothing`);
    player.set(ClaimedTasks.daily, [...done, row.id]);
    return { reward: grant(context, row.reward) };
  },

  AchievementComplete(context, { taskId }) {
    const { player } = context;
    requireOpen(player, ModuleId.Task);
    const row = TaskData.getAchiveTask(taskId) ?? refuse(`no achievement ${taskId}`);
    const lists = achievementLists(player);
    if (lists.some(({ done }) => done.includes(row.id)) || counterOf(player, row.type) < row.demand)
      refuse(`achievement ${taskId} gives nothing`);
    const last = lists.at(-1)!;
    const full = last.done.length >= MAX_LIST_LENGTH;
    const id = full ? last.id + 1 : last.id;
    player.set(ClaimedTasks.achievements(id), full ? [row.id] : [...last.done, row.id]);
    if (full) player.set(ClaimedTasks.lastAchievements, id);
    return { reward: grant(context, row.reward) };
  },

  /** Only watching a video is counted by the client. */
  ClientAddTaskProgress(context, { taskId }) {
    if (taskId !== TaskType.watchAds) refuse(`counter ${taskId} belongs to the server`);
    countTask(context, taskId);
  },
} satisfies Rules;
