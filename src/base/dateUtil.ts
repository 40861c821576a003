// Server time and calendar. Days, weeks (from Monday) and months start at midnight UTC+8, on the client and on the
// server, in every time zone of the player.

import { getTimer } from './getTimer';

export const MINUTE_MS = 60_000;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;
const TIME_ZONE_MS = 8 * HOUR_MS;

const DATE_FORMAT = /^\s*(\d{4})[-/](\d{1,2})[-/](\d{1,2})(?:[ T](\d{1,2}):(\d{1,2})(?::(\d{1,2}))?)?\s*$/;

interface DateParts {
  year: number;
  /** 1 to 12 */
  month: number;
  day: number;
  hours: number;
  minutes: number;
  seconds: number;
  /** 1 (Monday) to 7 (Sunday) */
  weekDay: number;
}

/** Server time at the last synchronization, and the value of the local timer at that moment. */
let syncedServerTime = Date.now();
let syncedTimer = getTimer();

function partsOf(time: number): DateParts {
  // With this offset, the UTC getters return the local time of the game.
  const date = new Date(time + TIME_ZONE_MS);
  return {
    year: date.getUTCFullYear(),
    month: date.getUTCMonth() + 1,
    day: date.getUTCDate(),
    hours: date.getUTCHours(),
    minutes: date.getUTCMinutes(),
    seconds: date.getUTCSeconds(),
    weekDay: date.getUTCDay() || 7,
  };
}

/** Replaces the units in a pattern (yyyy, M, dd, HH …) by their values. Longer units are padded with zeros. */
function replaceUnits(pattern: string, values: Record<string, number>): string {
  return pattern.replace(/y+|M+|d+|H+|h+|m+|s+/g, (unit) => {
    const value = values[unit[0]];
    return value === undefined ? unit : String(value).padStart(unit.length, '0');
  });
}

/** Server time, calendar and formats of durations. */
export const DateUtil = {
  /** Synchronizes the clock with the current server time. */
  init(serverTime: number): void {
    syncedServerTime = serverTime;
    syncedTimer = getTimer();
  },

  getServerTimeInMs(): number {
    return Math.floor(syncedServerTime + (getTimer() - syncedTimer));
  },

  checkSameDay(a: number, b: number): boolean {
    return DateUtil.getLocalDayStartTime(a) === DateUtil.getLocalDayStartTime(b);
  },

  getLocalDayStartTime(time: number = DateUtil.getServerTimeInMs()): number {
    return Math.floor((time + TIME_ZONE_MS) / DAY_MS) * DAY_MS - TIME_ZONE_MS;
  },

  /** Returns the midnight at which the week starts. */
  getCurWeekZeroTime(time: number = DateUtil.getServerTimeInMs()): number {
    return DateUtil.getLocalDayStartTime(time) - (partsOf(time).weekDay - 1) * DAY_MS;
  },

  getNextWeekZeroTime(time: number = DateUtil.getServerTimeInMs()): number {
    return DateUtil.getCurWeekZeroTime(time) + 7 * DAY_MS;
  },

  getCurMonthZeroTime(time: number = DateUtil.getServerTimeInMs()): number {
    const { year, month } = partsOf(time);
    return Date.UTC(year, month - 1, 1) - TIME_ZONE_MS;
  },

  getNextMonthZeroTime(time: number = DateUtil.getServerTimeInMs()): number {
    const { year, month } = partsOf(time);
    return Date.UTC(year, month, 1) - TIME_ZONE_MS;
  },

  /** Parses "2026-1-5", "2026/01/05 8:30" or "2026-1-5 08:30:15". Returns null for other formats. */
  parse(text: string): Date | null {
    const match = DATE_FORMAT.exec(text);
    if (!match) return null;
    // The parts of the time may be missing.
    const [year, month, day, hours, minutes, seconds] = match.slice(1).map((part) => Number(part ?? 0));
    return new Date(Date.UTC(year, month - 1, day, hours, minutes, seconds) - TIME_ZONE_MS);
  },

  /** Formats a date by a pattern such as "yyyy-M-d HH:mm:ss". */
  format(pattern: string, date: Date | number): string {
    const parts = partsOf(Number(date));
    return replaceUnits(pattern, {
      y: parts.year,
      M: parts.month,
      d: parts.day,
      H: parts.hours,
      h: parts.hours,
      m: parts.minutes,
      s: parts.seconds,
    });
  },

  /**
   * Formats a duration in the units of the pattern. The largest unit includes all larger ones: a day and an hour are
   * "25:00:00" in "HH:mm:ss". With a callback, days, hours, minutes and seconds are passed to it, and it returns the
   * text.
   */
  formatDeltTime(
    pattern: string,
    ms: number,
    callback?: (days: number, hours: number, minutes: number, seconds: number) => string | void,
  ): string {
    let remainingSeconds = Math.max(0, Math.floor(ms / 1000));
    // Units that the pattern lacks remain in the smaller ones.
    const takeUnit = (unitLetter: string, unitSeconds: number): number => {
      if (!callback && !pattern.toLowerCase().includes(unitLetter)) return 0;
      const count = Math.floor(remainingSeconds / unitSeconds);
      remainingSeconds -= count * unitSeconds;
      return count;
    };
    const d = takeUnit('d', 86_400);
    const h = takeUnit('h', 3600);
    const m = takeUnit('m', 60);
    const s = takeUnit('s', 1);
    if (callback) return callback(d, h, m, s) ?? '';
    return replaceUnits(pattern, { d, H: h, h, m, s });
  },
};
