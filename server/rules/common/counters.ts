// What players do is counted: for life, for the day and for the month.

import { Progress } from '../../../src/data/cells';
import { TaskType, THIS_MONTH, TODAY } from '../../../src/data/taskTypes';
import type { Turn } from '../../net/turn';
import type { Player } from '../../player/player';

export { TaskType };

export function counterOf(player: Player, type: number): number {
  return player.get(Progress.at(type));
}

export function countTask({ player }: Turn, taskType: number, amount = 1): void {
  if (amount <= 0) return;
  for (const type of [taskType, TODAY + taskType, THIS_MONTH + taskType])
    player.set(Progress.at(type), counterOf(player, type) + amount);
}

/** For counters that tell how far the player has come. */
export function reachTask(turn: Turn, taskType: number, value: number): void {
  countTask(turn, taskType, value - counterOf(turn.player, taskType));
}

/** Begins the counters of the day (100) or of the month (200) afresh. */
export function clearCounters(player: Player, from: number): void {
  for (const type of player.ids(Progress))
    if (type >= from && type < from + 100 && counterOf(player, type) !== 0) player.set(Progress.at(type), 0);
}
