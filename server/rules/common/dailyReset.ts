// Daily, weekly and monthly resets, and corrections of stored times after the clock was changed.

import { DAY_MS, DateUtil } from '../../../src/base/dateUtil';
import type { StoredValue } from '../../../src/base/ids';
import { dailyValues } from '../../../src/data/defineStoredValues';
import { getResearchMs } from '../../../src/data/economy';
import { FeatureId } from '../../../src/data/features';
import { ResearchBranch } from '../../../src/data/research';
import type { DailyTaskRow } from '../../../src/data/rows';
import {
  Buffs,
  ClaimedTasks,
  FirstPay,
  LevelGifts,
  LotteryPools,
  Mails,
  Medal,
  Mine,
  Outposts,
  PaidCards,
  PopupOffers,
  Research,
  Shops,
  SignIn,
  SoldierStore,
  Stamina,
  timedMaterials,
  WeeklyTarget,
} from '../../../src/data/storedValues';
import { rowsOf, settingsOf } from '../../../src/data/tables';
import { DAILY_COUNTER_OFFSET } from '../../../src/data/taskTypes';
import type { RequestContext, TransactionContext } from '../../net/requestContext';
import type { Player } from '../../player/player';
import { addTaskProgress, clearCounters, counterOf, TaskType } from './counters';
import { mailUnclaimedReward, removeOldMails } from './mail';
import { countOf, grant, joinRewards, parseItems } from './materials';
import { isFeatureUnlocked } from './modules';
import { setUpNewPlayer } from './newPlayer';
import { OfferTrigger, offerPack } from './offers';
import { claimMissedRewards } from './paidCards';
import { startNewPeriods } from './periods';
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
 * Called before every request. Applies everything that time has changed. Returns true if a new day has
 * started.
 */
export function applyElapsedTime(context: TransactionContext): boolean {
  const { player, now } = context;
  if (player.state.day === undefined) setUpNewPlayer(context);
  const today = DateUtil.getLocalDayStartTime(now);
  const { day: previousDay = 0 } = player.state;
  startNewPeriods(context, today);
  player.state.day = today;
  if (now < player.lastRequestAt) clampFutureTimes(context);
  player.lastRequestAt = now;
  const firstDay = DateUtil.getLocalDayStartTime(player.createdAt);
  // The clock was behind at the last visit, and has been corrected since.
  if (previousDay > 0 && previousDay < firstDay && firstDay <= today)
    shiftExpiryTimes(player, previousDay, today);
  if (today !== previousDay) resetDay(context, previousDay);
  recoverStamina(context);
  return today !== previousDay;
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
  // Return items that have only expired because the clock was ahead.
  const storedItems = player.state.expiredItems ?? [];
  player.state.expiredItems = storedItems.filter(({ expiredTime }) => expiredTime <= now);
  for (const { type, mId, expiredTime } of storedItems) {
    const storedValues = timedMaterials[type]!;
    if (expiredTime > now && !player.entries(storedValues).some(([, item]) => item.mId === mId))
      player.set(storedValues.byId(player.getUnusedId(storedValues)), { mId, expiredTime });
  }
  // Copy the objects with limited times, because stored objects are read-only.
  for (const storedValues of TIMED_RECORDS)
    for (const [id, record] of player.entries<object | null>(storedValues)) {
      const text = JSON.stringify(record, (name, value) =>
        name in MAX_FUTURE_MS ? Math.min(value, now + MAX_FUTURE_MS[name]) : value,
      );
      player.set<object | null>(storedValues.byId(id), JSON.parse(text));
    }
}

/** Names of the fields with expiry times. `et` is the field of mails. */
const EXPIRY_FIELDS = ['endTime', 'expiredTime', 'et'];
/**
 * Called if the last visit has an earlier date than the registration, because the server's clock was behind and
 * is now correct. Extends items that would have expired by this correction. Later expiry times stay.
 */
function shiftExpiryTimes(player: Player, previousDay: number, today: number): void {
  for (const storedValues of [PaidCards, Buffs, LevelGifts, Mails])
    for (const [id, record] of player.entries<object | null>(storedValues)) {
      const text = JSON.stringify(record, (name, value) =>
        EXPIRY_FIELDS.includes(name) && value > previousDay && value < today
          ? value + today - previousDay
          : value,
      );
      player.set<object | null>(storedValues.byId(id), JSON.parse(text));
    }
}

/** `lastDayStart` is the start of the last day on which the player was online. */
function resetDay(context: TransactionContext, lastDayStart: number): void {
  const { player, now } = context;
  mailDailyRewards(context, lastDayStart);
  const isNewWeek = lastDayStart < DateUtil.getCurWeekZeroTime(now);
  const isNewMonth = lastDayStart < DateUtil.getCurMonthZeroTime(now);
  clearCounters(player, DAILY_COUNTER_OFFSET);
  for (const storedValue of dailyValues) resetValue(player, storedValue);
  if (player.has(Medal.level)) player.set(Medal.levelAtDayStart, player.get(Medal.level));
  for (const [id, pool] of player.entries(LotteryPools))
    player.set(LotteryPools.byId(id), { ...pool, drawCount: 0, freeDrawCount: 0 });
  updateShops(player, { isNewDay: true, isNewWeek, isNewMonth });
  removeOldMails(player, now);
  removeExpiredPurchaseCounts(player, now);
  // Refill the daily tickets up to their initial count. Players keep surplus tickets, because `grant` ignores
  // negative counts.
  const { item, challengeTimes } = settingsOf('constantSetting');
  for (const { materialType, materialId, count } of parseItems(item, challengeTimes))
    grant(context, `${materialType}:${materialId}:${count - countOf(player, materialType, materialId)}`);
  addTaskProgress(context, TaskType.login);
  offerPack(context, OfferTrigger.NEW_DAY);
}

/**
 * Mails unclaimed rewards of completed tasks and paid cards. The task "log in" is excluded, because it requires
 * nothing else than claiming its reward on the same day.
 */
function mailDailyRewards(context: RequestContext, lastDayStart: number): void {
  const { player, now } = context;
  const claimedIds = player.get(ClaimedTasks.daily);
  const isReached = ({ id, type, demand }: DailyTaskRow): boolean =>
    type !== DAILY_COUNTER_OFFSET + TaskType.login &&
    counterOf(player, type) >= demand &&
    !claimedIds.includes(id);
  const tasks = isFeatureUnlocked(player, FeatureId.Task) ? rowsOf('dailyTaskSetting').filter(isReached) : [];
  const reward = joinRewards(
    ...tasks.map((task) => task.reward),
    ...claimMissedRewards(player, lastDayStart, now),
  );
  mailUnclaimedReward(context, lastDayStart, '每日奖励', '这是你之前还没有领取的每日奖励。', reward);
}

/** Resets a stored value to its default. Values that don't exist aren't created, to save space. */
function resetValue(player: Player, storedValue: StoredValue<unknown>): void {
  if (player.has(storedValue)) player.set(storedValue, storedValue.defaultValue());
}
