// The monthly pass: a counter raises its level, and each level has a reward on every track.

import { FeatureId } from '../../../src/data/features';
import { PermitsGroup } from '../../../src/data/products';
import type { PassRow } from '../../../src/data/rows';
import { PermitsData } from '../../../src/data/shopData';
import { Passes, type StoredPass, TaskProgress } from '../../../src/data/storedValues';
import { byId, rowsOf, splitNumbers } from '../../../src/data/tables';
import type { RequestContext } from '../../net/requestContext';
import { throwRequestError } from '../../net/requestHandler';
import type { Player } from '../../player/player';
import { takesPayments } from '../../settings';
import { counterOf } from './counters';
import { mailUnclaimedReward } from './mail';
import { joinRewards } from './materials';
import { isFeatureUnlocked } from './modules';

/** Table columns with the rewards, in the order of the tracks. */
const REWARD_COLUMNS = ['freeReward', 'lowReward', 'highReward'] as const;
const trackRow = byId('energyPassportActivityId');

/** Returns the bought tracks of the monthly pass, whose level rises with spent stamina ("physical"). */
export const unlockedTracks = (player: Player): readonly number[] =>
  player.get(Passes.byId(PermitsGroup.Physical)).passportActiveList ?? [];

/** Unlocks a track of the monthly pass and adds its initial points. */
export function unlockTrack(player: Player, id: number): void {
  const pass = player.get(Passes.byId(PermitsGroup.Physical));
  player.set(Passes.byId(PermitsGroup.Physical), {
    ...pass,
    passportActiveList: [...unlockedTracks(player), id],
  });
  const { counterType } = parseResetNeed(rowsOf('energyPassportBasic')[0]);
  const initialPoints = trackRow(id)?.firstReward ?? 0;
  player.set(TaskProgress.byId(counterType), counterOf(player, counterType) + initialPoints);
}

/** Parses the requirement for another round, such as "210:600": 600 points, which the task counter 210 counts. */
function parseResetNeed({ resetNeed }: PassRow): { counterType: number; roundPrice: number } {
  const [counterType, roundPrice] = splitNumbers(resetNeed, ':');
  return { counterType, roundPrice };
}

interface PassStatus {
  /** Rewards that are unlocked, but not claimed. */
  rewards: string[];
  /** Highest claimed level by track. */
  claimedLevels: Record<string, number>;
  /** Points beyond the current level. */
  surplusPoints: number;
  isMaxLevel: boolean;
}
/** Computes the level and the claimable rewards of a pass. `group` is its ID. */
function getPassStatus(player: Player, group: number, pass: StoredPass): PassStatus {
  const passRow = PermitsData.getPermitsBasicCfg(group) ?? throwRequestError(`no pass ${group}`);
  const rows = PermitsData.getPermitsRewardCfg(group)!;
  const progress = counterOf(player, parseResetNeed(passRow).counterType);
  const reachedRow = rows.findLast(({ needNum }) => Number(needNum) <= progress);
  const level = reachedRow?.level ?? 0;
  const claimedLevels = { ...pass.passportRewardInfo };
  const rewards: string[] = [];
  PermitsData.getPermitsActivityCfg(group)!.forEach(({ id, shopProductID }, i) => {
    // Skip tracks that the player hasn't bought. The first one is free, so it has no product.
    if (shopProductID !== 0 && !pass.passportActiveList?.includes(id)) return;
    const claimedLevel = claimedLevels[id] ?? 0;
    const unclaimedRows = rows.filter((row) => row.level > claimedLevel && row.level <= level);
    // The columns have the form "label|reward".
    for (const row of unclaimedRows) rewards.push(row[REWARD_COLUMNS[i]].split('|')[1]);
    claimedLevels[id] = Math.max(level, claimedLevel);
  });
  return {
    rewards,
    claimedLevels,
    surplusPoints: progress - Number(reachedRow?.needNum ?? 0),
    isMaxLevel: reachedRow !== undefined && reachedRow === rows.at(-1),
  };
}

/** Claims all available rewards. Returns them as text, which is empty if there are none. */
export function claimPass(player: Player, group: number): string {
  const pass = player.get(Passes.byId(group));
  const { rewards, claimedLevels } = getPassStatus(player, group, pass);
  if (rewards.length > 0) player.set(Passes.byId(group), { ...pass, passportRewardInfo: claimedLevels });
  return joinRewards(...rewards);
}

/** Restarts the pass at the first level with the surplus points. Returns false if that isn't possible yet. */
export function startPassRound(player: Player, group: number): boolean {
  const pass = player.get(Passes.byId(group));
  const { rewards, surplusPoints, isMaxLevel } = getPassStatus(player, group, pass);
  const passRow = PermitsData.getPermitsBasicCfg(group)!;
  const { counterType, roundPrice } = parseResetNeed(passRow);
  const resetCount = pass.resetCount ?? 0;
  if (!isMaxLevel || surplusPoints < roundPrice) return false;
  if (resetCount >= passRow.resetTimes || rewards.length > 0) return false;
  player.set(Passes.byId(group), { ...pass, resetCount: resetCount + 1, passportRewardInfo: {} });
  player.set(TaskProgress.byId(counterType), surplusPoints - roundPrice);
  return true;
}

/**
 * Mails everything that is still available in the expiring monthly pass, including further rounds. Without payments,
 * only players with a purchased track get it.
 */
export function mailPassRewards(context: RequestContext): void {
  const { player, server } = context;
  const isEligible = takesPayments(server.settings) || unlockedTracks(player).length > 0;
  if (!isEligible || !isFeatureUnlocked(player, FeatureId.PhysicalPermits)) return;
  const rewards = [claimPass(player, PermitsGroup.Physical)];
  while (startPassRound(player, PermitsGroup.Physical))
    rewards.push(claimPass(player, PermitsGroup.Physical));
  const text = '通行证已经更新，这是你还没有领取的奖励。';
  mailUnclaimedReward(context, '通行证奖励', text, joinRewards(...rewards));
}
