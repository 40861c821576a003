// Purchases are counted in stored values whose IDs contain the start of the current period, so that every period starts at 0.

import { DateUtil } from '../base/dateUtil';

/** Periods of purchase limits. */
export const LimitPeriod = { none: -1, day: 1, week: 2, permanent: 3, month: 4, activity: 5 } as const;

/**
 * Parses a purchase limit. For example, "1:5" means 5 per `LimitPeriod.day`. "-1" means no limit, which is returned as
 * Infinity.
 */
export function parseBuyLimit(text: string | number = LimitPeriod.none): {
  period: number;
  maxCount: number;
} {
  const [period, count = Number.POSITIVE_INFINITY] = String(text).split(':').map(Number);
  return { period, maxCount: period === LimitPeriod.none ? Number.POSITIVE_INFINITY : count };
}

export const GenBuyLimitUtils = {
  // The factors keep the IDs apart, because a day, a week and a month can start at the same time.
  getDataIdDay: (id: number, now?: number): number => 100 * DateUtil.getLocalDayStartTime(now) + id,
  getDataIdWeek: (id: number, now?: number): number => 10 * DateUtil.getCurWeekZeroTime(now) + id,
  getDataIdMonth: (id: number, now?: number): number => DateUtil.getCurMonthZeroTime(now) + id,
  getDataIdActivity: (id: number, runStart: number): number => Math.floor(runStart / 10) + id,

  /** Returns the ID of the counter, or null if the period is unknown. */
  getDataId(period: number, id: number, now?: number): number | null {
    if (period === LimitPeriod.none || period === LimitPeriod.permanent) return id;
    if (period === LimitPeriod.day) return GenBuyLimitUtils.getDataIdDay(id, now);
    if (period === LimitPeriod.week) return GenBuyLimitUtils.getDataIdWeek(id, now);
    if (period === LimitPeriod.month) return GenBuyLimitUtils.getDataIdMonth(id, now);
    return null;
  },

  // All below is unused so far, meant for purchase limits without a period.
  getForeverId: (id: number): number => id,
};
