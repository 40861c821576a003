// Server time and the calendar. Days, weeks (from Monday) and months begin at midnight UTC+8, for the client and
// the server alike, wherever the player is.

import { getTimer } from './getTimer';

export const MINUTE_MS = 60_000;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;
const ZONE_MS = 8 * HOUR_MS;

interface DateParts {
  year: number;
  /** 1 to 12. */
  month: number;
  day: number;
  hours: number;
  minutes: number;
  seconds: number;
  /** 1 Monday to 7 Sunday. */
  weekDay: number;
}

let base = Date.now();
let read = getTimer();

function partsOf(time: number): DateParts {
  const d = new Date(time + ZONE_MS);
  return {
    year: d.getUTCFullYear(),
    month: d.getUTCMonth() + 1,
    day: d.getUTCDate(),
    hours: d.getUTCHours(),
    minutes: d.getUTCMinutes(),
    seconds: d.getUTCSeconds(),
    weekDay: d.getUTCDay() || 7,
  };
}

/** Replaces runs of the letters in `values` (yyyy, M, dd, HH …); a longer run pads with zeros. */
function fill(pattern: string, values: Record<string, number>): string {
  return pattern.replace(/y+|M+|d+|H+|h+|m+|s+/g, (run) => {
    const value = values[run[0]];
    return value === undefined ? run : String(value).padStart(run.length, '0');
  });
}

export const DateUtil = {
  /** The server's clock reading now. */
  init(serverTime: number): void {
    base = serverTime;
    read = getTimer();
  },

  getServerTimeInMs(): number {
    return Math.floor(base + (getTimer() - read));
  },

  checkSameDay(a: number, b: number): boolean {
    return DateUtil.getLocalDayStartTime(a) === DateUtil.getLocalDayStartTime(b);
  },

  getLocalDayStartTime(time: number = DateUtil.getServerTimeInMs()): number {
    return Math.floor((time + ZONE_MS) / DAY_MS) * DAY_MS - ZONE_MS;
  },

  getCurWeekZeroTime(time: number = DateUtil.getServerTimeInMs()): number {
    return DateUtil.getLocalDayStartTime(time) - (partsOf(time).weekDay - 1) * DAY_MS;
  },

  getNextWeekZeroTime(time: number = DateUtil.getServerTimeInMs()): number {
    return DateUtil.getCurWeekZeroTime(time) + 7 * DAY_MS;
  },

  getCurMonthZeroTime(time: number = DateUtil.getServerTimeInMs()): number {
    const { year, month } = partsOf(time);
    return Date.UTC(year, month - 1, 1) - ZONE_MS;
  },

  getNextMonthZeroTime(time: number = DateUtil.getServerTimeInMs()): number {
    const { year, month } = partsOf(time);
    return Date.UTC(year, month, 1) - ZONE_MS;
  },

  /** "2026-1-5", "2026/01/05 8:30", "2026-1-5 08:30:15"; null for anything else. */
  parse(text: string): Date | null {
    const found = /^\s*(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?:[ T](\d{1,2}):(\d{1,2})(?::(\d{1,2}))?)?\s*$/.exec(
      text,
    );
    if (!found) return null;
    const [year, month, day, hours = 0, minutes = 0, seconds = 0] = found
      .slice(1)
      .map((part) => Number(part ?? 0));
    return new Date(Date.UTC(year, month - 1, day, hours, minutes, seconds) - ZONE_MS);
  },

  /** "yyyy-M-d HH:mm:ss" and the like. */
  format(pattern: string, date: Date | number): string {
    const p = partsOf(Number(date));
    return fill(pattern, {
      y: p.year,
      M: p.month,
      d: p.day,
      H: p.hours,
      h: p.hours,
      m: p.minutes,
      s: p.seconds,
    });
  },

  /**
   * A duration in the units that the pattern names; the largest of them takes what is above it ("HH:mm:ss" of a
   * day and an hour is 25:00:00). A callback gets days, hours, minutes and seconds instead, each without the larger
   * ones, and makes the text.
   */
  formatDeltTime(
    pattern: string,
    ms: number,
    callback?: (days: number, hours: number, minutes: number, seconds: number) => string | void,
  ): string {
    let left = Math.max(0, Math.floor(ms / 1000));
    const take = (letter: string, unit: number): number => {
      if (!callback && !pattern.toLowerCase().includes(letter)) return 0;
      const count = Math.floor(left / unit);
      left -= count * unit;
      return count;
    };
    const d = take('d', 86_400);
    const h = take('h', 3600);
    const m = take('m', 60);
    const s = take('s', 1);
    return callback ? (callback(d, h, m, s) ?? '') : fill(pattern, { d, H: h, h, m, s });
  },
};
