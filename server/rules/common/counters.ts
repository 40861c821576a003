// Counters of player actions: total, daily and monthly.

import { TaskProgress } from '../../../src/data/storedValues';
import { DAILY_COUNTER_OFFSET, MONTHLY_COUNTER_OFFSET, TaskType } from '../../../src/data/taskTypes';
import type { RequestContext } from '../../net/requestContext';
import type { Player } from '../../player/player';

export { TaskType };

export function counterOf(player: Player, type: number): number {
  return player.get(TaskProgress.byId(type));
}

export function addTaskProgress({ player }: RequestContext, taskType: number, amount = 1): void {
  if (amount <= 0) return;
  for (const type of [taskType, DAILY_COUNTER_OFFSET + taskType, MONTHLY_COUNTER_OFFSET + taskType])
    player.set(TaskProgress.byId(type), counterOf(player, type) + amount);
}

/** Raises a counter to a value, for counters that store progress. */
export function raiseTaskTo(context: RequestContext, taskType: number, value: number): void {
  addTaskProgress(context, taskType, value - counterOf(context.player, taskType));
}

/** Types of daily counters are 101 to 199, and those of monthly ones 201 to 299. */
const MAX_TYPES = 100;

/** Resets the daily or monthly counters, whose types start at `DAILY_COUNTER_OFFSET` or `MONTHLY_COUNTER_OFFSET`. */
export function clearCounters(player: Player, firstType: number): void {
  for (const type of player.ids(TaskProgress))
    if (type >= firstType && type < firstType + MAX_TYPES && counterOf(player, type) !== 0)
      player.set(TaskProgress.byId(type), 0);
}
