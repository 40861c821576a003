// Purchases are counted in cells whose ids name the running period, so that a new period begins at 0 by itself.

import { DateUtil } from '../base/dateUtil';

export const GenBuyLimitUtils = {
  getDataIdDay: (id: number, now?: number): number => 100 * DateUtil.getLocalDayStartTime(now) + id,
  getDataIdWeek: (id: number, now?: number): number => 10 * DateUtil.getCurWeekZeroTime(now) + id,
  getDataIdMonth: (id: number, now?: number): number => DateUtil.getCurMonthZeroTime(now) + id,
  getDataIdActivity: (id: number, runStart: number): number => Math.floor(runStart / 10) + id,

  /** By kind: -1 and 3 for ever, 1 day, 2 week, 4 month; null for a kind that counts nothing. */
  getDataId(kind: number, id: number, now?: number): number | null {
    if (kind === -1 || kind === 3) return id;
    if (kind === 1) return GenBuyLimitUtils.getDataIdDay(id, now);
    if (kind === 2) return GenBuyLimitUtils.getDataIdWeek(id, now);
    if (kind === 4) return GenBuyLimitUtils.getDataIdMonth(id, now);
    return null;
  },

  // Nothing in the game uses this yet: for purchases that are counted for ever.
  getForeverId: (id: number): number => id,
};
