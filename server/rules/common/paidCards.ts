// Monthly cards grant one reward for each paid day. Unclaimed ones are mailed.

import { DAY_MS, DateUtil } from '../../../src/base/dateUtil';
import type { DeepReadonly } from '../../../src/base/ids';
import { type PaidCard, PaidCards } from '../../../src/data/storedValues';
import { byId } from '../../../src/data/tables';
import type { Player } from '../../player/player';

const CARD_DAYS = 30;
const cardRow = byId('monthlyCardBasic');

/** Returns the number of days whose reward is still unclaimed. Cards of earlier versions don't store it. */
const countRewardsLeft = ({ endTime, rewardsLeft }: DeepReadonly<PaidCard>, now: number): number =>
  rewardsLeft ?? Math.max(0, Math.ceil((endTime - now) / DAY_MS));

export function extendCard(player: Player, id: number, now: number): void {
  const card = player.get(PaidCards.byId(id));
  const remainingRewards = countRewardsLeft(card, now);
  player.set(PaidCards.byId(id), {
    endTime: Math.max(now, card.endTime) + CARD_DAYS * DAY_MS,
    // The first reward of a new card is available immediately, even if the last card granted one today.
    lastTakeRewardTime: remainingRewards === 0 ? 0 : card.lastTakeRewardTime,
    rewardsLeft: remainingRewards + CARD_DAYS,
  });
}

/** Claims today's reward. Returns null if there is none or it was already claimed. */
export function claimCardReward(player: Player, id: number, now: number): string | null {
  const card = player.get(PaidCards.byId(id));
  const remainingRewards = countRewardsLeft(card, now);
  const reward = cardRow(id)?.cycleReward;
  if (!reward || card.endTime <= now || remainingRewards === 0) return null;
  if (DateUtil.checkSameDay(card.lastTakeRewardTime, now)) return null;
  player.set(PaidCards.byId(id), { ...card, lastTakeRewardTime: now, rewardsLeft: remainingRewards - 1 });
  return reward;
}

/** Claims the rewards of all days since the last visit. */
export function claimMissedRewards(player: Player, lastDayStart: number, now: number): string[] {
  const today = DateUtil.getLocalDayStartTime(now);
  return player.entries(PaidCards).flatMap(([id, card]) => {
    if (card.endTime <= lastDayStart) return [];
    const remainingRewards = countRewardsLeft(card, lastDayStart);
    const rewards: string[] = [];
    const end = Math.min(today, card.endTime);
    for (let day = lastDayStart; day < end && rewards.length < remainingRewards; day += DAY_MS)
      if (!DateUtil.checkSameDay(card.lastTakeRewardTime, day)) rewards.push(cardRow(id)!.cycleReward);
    player.set(PaidCards.byId(id), { ...card, rewardsLeft: remainingRewards - rewards.length });
    return rewards;
  });
}
