// Daily and monthly resets. After the server's clock was corrected, no player has to wait for a date that is too late.
// Passes and mails that expired too early stay expired.

import { DAY_MS, DateUtil } from '../../../src/base/dateUtil';
import type { StoredValue } from '../../../src/base/ids';
import { dailyValues } from '../../../src/data/defineStoredValues';
import { getResearchMs } from '../../../src/data/economy';
import { FeatureId } from '../../../src/data/features';
import { PermitsGroup } from '../../../src/data/products';
import { ResearchBranch } from '../../../src/data/research';
import type { DailyTaskRow } from '../../../src/data/rows';
import {
  ClaimedTasks,
  FirstPay,
  LotteryPools,
  Medal,
  Mine,
  Outposts,
  PaidCards,
  Passes,
  PopupOffers,
  Research,
  Shops,
  SignIn,
  SoldierStore,
  Stamina,
  WeeklyTarget,
} from '../../../src/data/storedValues';
import { rowsOf, settingsOf } from '../../../src/data/tables';
import { DAILY_COUNTER_OFFSET, MONTHLY_COUNTER_OFFSET } from '../../../src/data/taskTypes';
import type { RequestContext, TransactionContext } from '../../net/requestContext';
import type { Player } from '../../player/player';
import { addTaskProgress, clearCounters, counterOf, TaskType } from './counters';
import { deleteExpiredMails, mailUnclaimedReward } from './mail';
import { countOf, grant, joinRewards, parseItems } from './materials';
import { isFeatureUnlocked } from './modules';
import { setUpNewPlayer } from './newPlayer';
import { OfferTrigger, offerPack } from './offers';
import { claimMissedRewards } from './paidCards';
import { mailPassRewards } from './passes';
import { removeExpiredPurchaseCounts } from './purchases';
import { updateShops } from './shops';
import { recoverStamina } from './stamina';

/** Stored times in the past. They must never be in the future. */
const PAST_TIMES: StoredValue<number>[] = [
  Stamina.recoverTime,
  Mine.recoverTime,
  SoldierStore.refreshTime,
  SignIn.lastTime,
  FirstPay.payTime,
];
/**
 * Stored objects that contain times. `MAX_FUTURE_MS` limits each field: the end of a pushed offer may be
 * a day ahead, because the offer lasts a day.
 */
const TIMED_RECORDS = [Outposts, PaidCards, Shops, PopupOffers];
const MAX_FUTURE_MS: Record<string, number> = {
  lastTakeRewardTime: 0,
  buyTime: 0,
  packageEndTime: DAY_MS,
};

/**
 * Called before every request. Applies changes that depend on the time, such as the daily reset. Returns true if
 * a new day has started.
 */
export function applyElapsedTime(context: TransactionContext): boolean {
  const { player, now } = context;
  if (player.state.day === undefined) setUpNewPlayer(context);
  const today = DateUtil.getLocalDayStartTime(now);
  const { day: previousDay = 0 } = player.state;
  if (now < player.lastRequestAt) clampFutureTimes(context);
  player.lastRequestAt = now;
  // If the clock was set back to the day before `previousDay`, that day has already had its reset.
  const isNewDay = today !== previousDay && today !== previousDay - DAY_MS;
  if (isNewDay) {
    player.state.day = today;
    resetDay(context, previousDay);
  }
  recoverStamina(context);
  return isNewDay;
}

/**
 * Called if the clock was set back. Limits stored times to the latest possible value, so that the player
 * doesn't have to wait for a wrong date. Expiry times of owned items stay.
 */
function clampFutureTimes({ player, now }: RequestContext): void {
  const limitTime = (storedValue: StoredValue<number>, max: number): void => {
    if (player.get(storedValue) > max) player.set(storedValue, max);
  };
  for (const storedValue of PAST_TIMES) limitTime(storedValue, now);
  limitTime(WeeklyTarget.endTime, DateUtil.getNextWeekZeroTime(now));
  for (const branch of Object.values(ResearchBranch))
    limitTime(
      Research.finishTime(branch),
      Math.ceil(now + getResearchMs(player, player.get(Research.running(branch)), now)),
    );
  // Copy the objects with limited times, because stored objects are read-only.
  for (const storedValues of TIMED_RECORDS)
    for (const [id, record] of player.entries<object | null>(storedValues)) {
      const text = JSON.stringify(record, (name, value) =>
        name in MAX_FUTURE_MS ? Math.min(value, now + MAX_FUTURE_MS[name]) : value,
      );
      player.set<object | null>(storedValues.byId(id), JSON.parse(text));
    }
}

/**
 * Mails unclaimed rewards, then resets what is limited per day, week or month. `lastDayStart` is the start of the last day on
 * which the player was online.
 */
function resetDay(context: TransactionContext, lastDayStart: number): void {
  const { player, now } = context;
  const isNewWeek = lastDayStart < DateUtil.getCurWeekZeroTime(now);
  const isNewMonth = lastDayStart < DateUtil.getCurMonthZeroTime(now);
  // Delete expired mails first, because the rewards below are added to existing mails.
  deleteExpiredMails(player, now);
  if (isNewMonth) {
    mailPassRewards(context);
    resetValue(player, Passes.byId(PermitsGroup.Physical));
    clearCounters(player, MONTHLY_COUNTER_OFFSET);
  }
  mailDailyRewards(context, lastDayStart);

  clearCounters(player, DAILY_COUNTER_OFFSET);
  for (const storedValue of dailyValues) resetValue(player, storedValue);
  if (player.has(Medal.level)) player.set(Medal.levelAtDayStart, player.get(Medal.level));
  for (const [id, pool] of player.entries(LotteryPools))
    player.set(LotteryPools.byId(id), { ...pool, drawCount: 0, freeDrawCount: 0 });
  updateShops(player, { isNewDay: true, isNewWeek, isNewMonth });
  removeExpiredPurchaseCounts(player, now);

  refillTowerTickets(context);
  addTaskProgress(context, TaskType.login);
  offerPack(context, OfferTrigger.NEW_DAY);
}

/** Refills the tickets up to their daily count. Players keep surplus ones. */
function refillTowerTickets(context: TransactionContext): void {
  const { item, challengeTimes } = settingsOf('constantSetting');
  for (const { materialType, materialId, count } of parseItems(item, challengeTimes)) {
    const missingCount = count - countOf(context.player, materialType, materialId);
    if (missingCount > 0) grant(context, `${materialType}:${materialId}:${missingCount}`);
  }
}

const DAILY_LOGIN = DAILY_COUNTER_OFFSET + TaskType.login;

/**
 * Mails unclaimed rewards of completed tasks and paid cards. The task "log in" is excluded, because it requires
 * nothing else than claiming its reward on the same day.
 */
function mailDailyRewards(context: RequestContext, lastDayStart: number): void {
  const { player, now } = context;
  const claimedIds = player.get(ClaimedTasks.daily);
  const isReached = ({ id, type, demand }: DailyTaskRow): boolean =>
    type !== DAILY_LOGIN && counterOf(player, type) >= demand && !claimedIds.includes(id);
  const tasks = isFeatureUnlocked(player, FeatureId.Task) ? rowsOf('dailyTaskSetting').filter(isReached) : [];
  const reward = joinRewards(
    ...tasks.map((task) => task.reward),
    ...claimMissedRewards(player, lastDayStart, now),
  );
  mailUnclaimedReward(context, '每日奖励', '这是你之前还没有领取的每日奖励。', reward);
}

/** Resets a stored value to its default. Values that don't exist aren't created, to save space. */
function resetValue(player: Player, storedValue: StoredValue<unknown>): void {
  if (player.has(storedValue)) player.set(storedValue, storedValue.defaultValue());
}
