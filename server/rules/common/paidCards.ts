// Month cards bring one reward for each day that was paid for: when the player takes it, else by letter.

import { DAY_MS, DateUtil } from '../../../src/base/dateUtil';
import type { DeepReadonly } from '../../../src/base/ids';
import { type PaidCard, PaidCards } from '../../../src/data/cells';
import { byId } from '../../../src/data/tables';
import type { Player } from '../../player/player';

const CARD_DAYS = 30;
const row = byId('monthlyCardBasic');

/** Cards of earlier versions don't tell: theirs last for their days. */
const rewardsLeft = ({ endTime, rewardsLeft }: DeepReadonly<PaidCard>, now: number): number =>
  rewardsLeft ?? Math.max(0, Math.ceil((endTime - now) / DAY_MS));

export function extendCard(player: Player, id: number, now: number): void {
  const card = player.get(PaidCards.at(id));
  const left = rewardsLeft(card, now);
  player.set(PaidCards.at(id), {
    endTime: Math.max(now, card.endTime) + CARD_DAYS * DAY_MS,
    // The first reward of a new card is there at once, whatever the last one has brought today.
    lastTakeRewardTime: left === 0 ? 0 : card.lastTakeRewardTime,
    rewardsLeft: left + CARD_DAYS,
  });
}

/** Today's reward; null when there is none, or it was taken. */
export function claimCardReward(player: Player, id: number, now: number): string | null {
  const card = player.get(PaidCards.at(id));
  const left = rewardsLeft(card, now);
  const reward = row(id)?.cycleReward;
  if (!reward || card.endTime <= now || left === 0) return null;
  if (DateUtil.checkSameDay(card.lastTakeRewardTime, now)) return null;
  player.set(PaidCards.at(id), { ...card, lastTakeRewardTime: now, rewardsLeft: left - 1 });
  return reward;
}

/** The rewards of all days since the last visit that nobody has taken. */
export function claimMissedRewards(player: Player, last: number, now: number): string[] {
  const today = DateUtil.getLocalDayStartTime(now);
  return player.all(PaidCards).flatMap(([id, card]) => {
    if (card.endTime <= last) return [];
    const left = rewardsLeft(card, last);
    const rewards: string[] = [];
    for (let day = last; day < Math.min(today, card.endTime) && rewards.length < left; day += DAY_MS)
      if (!DateUtil.checkSameDay(card.lastTakeRewardTime, day)) rewards.push(row(id)!.cycleReward);
    // When a clock that was ahead has brought them all, today's counts as taken.
    const lastTakeRewardTime = rewards.length === left ? now : card.lastTakeRewardTime;
    player.set(PaidCards.at(id), { ...card, lastTakeRewardTime, rewardsLeft: left - rewards.length });
    return rewards;
  });
}
