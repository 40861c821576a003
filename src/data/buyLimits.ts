// Purchases are counted in cells whose ids name the running period, so that a new period begins at 0 by itself.

import { DateUtil } from '../base/dateUtil';

/** When purchases are counted anew. */
export const LimitKind = { none: -1, day: 1, week: 2, ever: 3, month: 4, activity: 5 } as const;

export const GenBuyLimitUtils = {
  getDataIdDay: (id: number, now?: number): number => 100 * DateUtil.getLocalDayStartTime(now) + id,
  getDataIdWeek: (id: number, now?: number): number => 10 * DateUtil.getCurWeekZeroTime(now) + id,
  getDataIdMonth: (id: number, now?: number): number => DateUtil.getCurMonthZeroTime(now) + id,
  getDataIdActivity: (id: number, runStart: number): number => Math.floor(runStart / 10) + id,

  /** Null for a kind that isn't known here. */
  getDataId(kind: number, id: number, now?: number): number | null {
    if (kind === LimitKind.none || kind === LimitKind.ever) return id;
    if (kind === LimitKind.day) return GenBuyLimitUtils.getDataIdDay(id, now);
    if (kind === LimitKind.week) return GenBuyLimitUtils.getDataIdWeek(id, now);
    if (kind === LimitKind.month) return GenBuyLimitUtils.getDataIdMonth(id, now);
    return null;
  },

  // Unused so far: for purchases that are counted for ever.
  getForeverId: (id: number): number => id,
};
