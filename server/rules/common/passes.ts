// The pass of the month: levels for what the player spends, and on each of his tracks a reward for every level.

import { PermitsData } from '../../../src/data/activityData';
import { type PassCell, Passes, TaskProgress } from '../../../src/data/cells';
import { refuse } from '../../net/rules';
import type { Player } from '../../player/player';
import { counterOf } from './counters';
import { joinRewards } from './materials';

const COLUMNS = ['freeReward', 'lowReward', 'highReward'] as const;

interface Pass {
  /** What is owned and reached, but not taken. */
  rewards: string[];
  claimed: Record<string, number>;
  counter: number;
  surplus: number;
  isTop: boolean;
}
function passOf(player: Player, group: number, pass: PassCell): Pass {
  const basic = PermitsData.getPermitsBasicCfg(group) ?? refuse(`no pass ${group}`);
  const rows = PermitsData.getPermitsRewardCfg(group)!;
  const counter = Number(basic.resetNeed.split(':')[0]);
  const progress = counterOf(player, counter);
  const reached = rows.findLast(({ needNum }) => Number(needNum) <= progress);
  const level = reached?.level ?? 0;
  const claimed = { ...pass.passportRewardInfo };
  const rewards: string[] = [];
  PermitsData.getPermitsActivityCfg(group)!.forEach(({ id, shopProductID }, i) => {
    if (shopProductID !== 0 && !pass.passportActiveList?.includes(id)) return;
    for (const row of rows)
      if (row.level <= level && row.level > (claimed[id] ?? 0)) rewards.push(row[COLUMNS[i]].split('|')[1]);
    claimed[id] = Math.max(level, claimed[id] ?? 0);
  });
  return {
    rewards,
    claimed,
    counter,
    surplus: progress - Number(reached?.needNum ?? 0),
    isTop: reached !== undefined && reached === rows.at(-1),
  };
}

/** Answers what has been reached, and counts it as taken. Empty when there is nothing. */
export function claimPass(player: Player, group: number): string {
  const pass = player.get(Passes.at(group));
  const { rewards, claimed } = passOf(player, group, pass);
  if (rewards.length > 0) player.set(Passes.at(group), { ...pass, passportRewardInfo: claimed });
  return joinRewards(...rewards);
}

/** Begins with the first level again, for points that were won beyond the last one. False when that can't be yet. */
export function startPassRound(player: Player, group: number): boolean {
  const pass = player.get(Passes.at(group));
  const { rewards, counter, surplus, isTop } = passOf(player, group, pass);
  const { resetNeed, resetTimes } = PermitsData.getPermitsBasicCfg(group)!;
  const price = Number(resetNeed.split(':')[1]);
  const resetCount = pass.resetCount ?? 0;
  if (!isTop || surplus < price || resetCount >= resetTimes || rewards.length > 0) return false;
  player.set(Passes.at(group), { ...pass, resetCount: resetCount + 1, passportRewardInfo: {} });
  player.set(TaskProgress.at(counter), surplus - price);
  return true;
}

/** Everything that can still be had from a pass which ends, in all its rounds. */
export function claimWholePass(player: Player, group: number): string {
  const rewards: string[] = [];
  do rewards.push(claimPass(player, group));
  while (startPassRound(player, group));
  return joinRewards(...rewards);
}
