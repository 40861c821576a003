// What players do is counted: for life, for the day and for the month.

import { TaskProgress } from '../../../src/data/cells';
import { DAILY_OFFSET, MONTHLY_OFFSET, TaskType } from '../../../src/data/taskTypes';
import type { RequestContext } from '../../net/requestContext';
import type { Player } from '../../player/player';

export { TaskType };

export function counterOf(player: Player, type: number): number {
  return player.get(TaskProgress.at(type));
}

export function countTask({ player }: RequestContext, taskType: number, amount = 1): void {
  if (amount <= 0) return;
  for (const type of [taskType, DAILY_OFFSET + taskType, MONTHLY_OFFSET + taskType])
    player.set(TaskProgress.at(type), counterOf(player, type) + amount);
}

/** For counters that tell how far the player has come. */
export function raiseTaskTo(context: RequestContext, taskType: number, value: number): void {
  countTask(context, taskType, value - counterOf(context.player, taskType));
}

/** Begins the counters of the day (100) or of the month (200) afresh. */
export function clearCounters(player: Player, from: number): void {
  for (const type of player.ids(TaskProgress))
    if (type >= from && type < from + 100 && counterOf(player, type) !== 0)
      player.set(TaskProgress.at(type), 0);
}
