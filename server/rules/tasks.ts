// Rewards for what was done: every day, and for life.

import { Claimed, FIRST_ACHIEVEMENTS } from '../../src/data/cells';
import { TaskData } from '../../src/data/featureData';
import { ModuleId } from '../../src/data/features';
import { type Rules, refuse } from '../net/rules';
import type { Player } from '../player/player';
import { counterOf, countTask, TaskType } from './common/counters';
import { give } from './common/materials';
import { requireOpen } from './common/modules';

const MOST_IN_LIST = 50;

function achievementLists(player: Player) {
  const last = player.get(Claimed.lastAchievements);
  return Array.from({ length: last - FIRST_ACHIEVEMENTS + 1 }, (_, i) => ({
    id: FIRST_ACHIEVEMENTS + i,
    done: player.get(Claimed.achievements(FIRST_ACHIEVEMENTS + i)),
  }));
}

export const taskRules = {
  DailyTaskComplete(turn, { taskId }) {
    const { player } = turn;
    requireOpen(player, ModuleId.Task);
    const row = TaskData.getDailyTask(taskId) ?? refuse(`no task ${taskId}`);
    const done = player.get(Claimed.daily);
    if (done.includes(row.id) || counterOf(player, row.type) < row.demand)
      refuse(`task ${taskId} gives nothing`);
    player.set(Claimed.daily, [...done, row.id]);
    return { reward: give(turn, row.reward) };
  },

  AchievementComplete(turn, { taskId }) {
    const { player } = turn;
    requireOpen(player, ModuleId.Task);
    const row = TaskData.getAchiveTask(taskId) ?? refuse(`no achievement ${taskId}`);
    const lists = achievementLists(player);
    if (lists.some(({ done }) => done.includes(row.id)) || counterOf(player, row.type) < row.demand)
      refuse(`achievement ${taskId} gives nothing`);
    const last = lists.at(-1)!;
    const full = last.done.length >= MOST_IN_LIST;
    const id = full ? last.id + 1 : last.id;
    player.set(Claimed.achievements(id), full ? [row.id] : [...last.done, row.id]);
    if (full) player.set(Claimed.lastAchievements, id);
    return { reward: give(turn, row.reward) };
  },

  /** Only watching a video is counted by the client. */
  ClientAddTaskProgress(turn, { taskId }) {
    if (taskId !== TaskType.watchAds) refuse(`counter ${taskId} belongs to the server`);
    countTask(turn, taskId);
  },
} satisfies Rules;
