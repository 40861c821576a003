// Open times of activities: a reference time, a first window after it, and optional repetitions.

import { DateUtil } from '../base/dateUtil';
import type { ActivityOpenTimeRow } from './rows';

/** Timestamps of the player to which open times may be relative. */
interface ReferenceTimes {
  /** When the player's game server opened. */
  serverOpenTime: number;
  createTime: number;
}
let getReferenceTimes: () => ReferenceTimes = () => ({ serverOpenTime: 0, createTime: 0 });
export function setReferenceTimes(getTimes: () => ReferenceTimes): void {
  getReferenceTimes = getTimes;
}

/**
 * Open times of one activity in ms: the first window, and how it is repeated. Its start and end are relative to the
 * reference time.
 */
export class ActivityOpenDataItem {
  readonly isOpen: boolean;
  readonly openType: number;
  /** The reference time itself, as a timestamp, if `openType` is `OpenType.date`. */
  readonly openParam: number;
  readonly firstOpenTime: number;
  readonly firstEndTime: number;
  /** Number of windows. 0: not repeated, -1: unlimited. */
  readonly loopTimes: number;
  /** Time from the start of one window to the start of the next. */
  readonly loopIntervalTime: number;
  /** Duration of each window. */
  readonly firstOpenInterval: number;
  /** When the lobby shows the entry of the activity. */
  readonly firstClientDisplayTime: number;
  readonly firstClientEndDisplayTime: number;
  /** When players can open the screen of the activity. */
  readonly firstClientOpenTime: number;
  readonly firstClientEndTime: number;

  constructor(readonly openCfg: ActivityOpenTimeRow) {
    this.isOpen = openCfg.severOpen === 1;
    this.openType = openCfg.openType;
    const hasDate = openCfg.type && openCfg.type.indexOf('-') > 0;
    this.openParam = hasDate ? (DateUtil.parse(openCfg.type)?.getTime() ?? 0) : 0;
    this.firstOpenTime = openCfg.severOpenTime;
    this.firstEndTime = openCfg.severCloseTime;
    // Without an interval, there is only one window.
    const isRepeated = openCfg.isLoop !== 0 && openCfg.intervalLoopTime > 0;
    const repeatedTimes = openCfg.loopTime > 0 ? openCfg.loopTime : -1;
    this.loopTimes = isRepeated ? repeatedTimes : 0;
    this.loopIntervalTime = openCfg.intervalLoopTime;
    this.firstOpenInterval = this.firstEndTime - this.firstOpenTime;
    this.firstClientDisplayTime = openCfg.clientDisplayBegin;
    this.firstClientEndDisplayTime = openCfg.clientDisplayEnd;
    this.firstClientOpenTime = openCfg.clientOpenTime;
    this.firstClientEndTime = openCfg.clientCloseTime;
  }
}

/** Default of `now`: the current server time. All other negative values mean the same. */
const CURRENT_TIME = -1;
/** Returns whether a time is within a window. A start of 0 means that there is no window. */
function isInWindow(start: number, end: number, now: number): boolean {
  const time = now <= CURRENT_TIME ? DateUtil.getServerTimeInMs() : now;
  return start !== 0 && start < time && time < end;
}

/** Whether an activity is open, and the limits of its current window as timestamps. */
export class ActivityCheckTimeResult {
  isOpen = false;
  /** Index of the current window. -1: the activity is disabled or unknown. */
  loopIndex = 0;
  /** When the server accepts requests of the activity. */
  curLoopStartTime = 0;
  curLoopEndTime = 0;
  /** When the lobby shows the entry of the activity. */
  curLoopClientDisplayStartTime = 0;
  curLoopClientDisplayEndTime = 0;
  /** When players can open the screen of the activity. */
  curLoopClientOpenTime = 0;
  curLoopClientEndTime = 0;

  // Results of the three checks below at the last call of `flushCurStatus`. Compare them to detect changes.
  curCanDisplayEntry = false;
  curCanOpenActivityView = false;
  curIsActivityRealOpen = false;

  /** Clears everything but the results of `flushCurStatus`. */
  reset(): void {
    this.isOpen = false;
    this.loopIndex = 0;
    this.curLoopStartTime = this.curLoopEndTime = 0;
    this.curLoopClientDisplayStartTime = this.curLoopClientDisplayEndTime = 0;
    this.curLoopClientOpenTime = this.curLoopClientEndTime = 0;
  }
  /** Returns whether the lobby shows the entry. */
  canDisplayEntryNow(now = CURRENT_TIME): boolean {
    return (
      this.loopIndex >= 0 &&
      isInWindow(this.curLoopClientDisplayStartTime, this.curLoopClientDisplayEndTime, now)
    );
  }
  /** Returns whether players can open the screen. */
  canOpenActivityView(now = CURRENT_TIME): boolean {
    return this.loopIndex >= 0 && isInWindow(this.curLoopClientOpenTime, this.curLoopClientEndTime, now);
  }
  /** Returns whether the server accepts requests. */
  isActRealOpen(now = CURRENT_TIME): boolean {
    return this.isOpen && this.loopIndex >= 0 && isInWindow(this.curLoopStartTime, this.curLoopEndTime, now);
  }
  /** Stores the results of all checks. */
  flushCurStatus(now = CURRENT_TIME): void {
    this.curCanDisplayEntry = this.canDisplayEntryNow(now);
    this.curCanOpenActivityView = this.canOpenActivityView(now);
    this.curIsActivityRealOpen = this.isActRealOpen(now);
  }
}

/** Values of `openType`: the time to which the open times of an activity are relative. */
export const OpenType = {
  serverOpenDay: 1,
  registrationDay: 2,
  thisWeek: 3,
  thisMonth: 4,
  date: 5,
  serverOpenWeek: 6,
} as const;

/** Returns the time to which the open times are relative, or null if `openType` is unknown. */
function computeReferenceTime(
  item: ActivityOpenDataItem,
  { serverOpenTime, createTime }: ReferenceTimes,
): number | null {
  switch (item.openType) {
    case OpenType.serverOpenDay:
      return DateUtil.getLocalDayStartTime(serverOpenTime);
    case OpenType.registrationDay:
      return DateUtil.getLocalDayStartTime(createTime);
    case OpenType.thisWeek:
      return DateUtil.getCurWeekZeroTime();
    case OpenType.thisMonth:
      return DateUtil.getCurMonthZeroTime();
    case OpenType.date:
      return item.openParam;
    case OpenType.serverOpenWeek:
      return DateUtil.getCurWeekZeroTime(serverOpenTime);
    default:
      return null;
  }
}

type ItemSource = (id: number) => ActivityOpenDataItem | undefined;
let findItem: ItemSource = () => undefined;

export const ActivityDateCheckUtil = {
  setActivityData(source: ItemSource): void {
    findItem = source;
  },

  /** Finds the current window of an activity. Before the first one, it returns the first one. */
  checkUserActivityTime(
    id: number,
    result = new ActivityCheckTimeResult(),
    referenceTimes = getReferenceTimes(),
  ): ActivityCheckTimeResult {
    result.reset();
    const item = findItem(id);
    const referenceTime = item?.isOpen ? computeReferenceTime(item, referenceTimes) : null;
    if (!item || referenceTime === null) {
      result.loopIndex = -1;
      return result;
    }
    const { firstOpenTime, firstEndTime, firstOpenInterval, loopTimes, loopIntervalTime } = item;
    const elapsed = DateUtil.getServerTimeInMs() - referenceTime;
    const isRepeated = loopTimes !== 0;
    if (isRepeated && elapsed >= firstOpenTime) {
      result.loopIndex = Math.floor((elapsed - firstOpenTime) / loopIntervalTime);
      const timeInLoop = (elapsed - firstOpenTime) % loopIntervalTime;
      const hasLoopsLeft = loopTimes < 0 || result.loopIndex < loopTimes;
      result.isOpen = hasLoopsLeft && timeInLoop < firstOpenInterval;
    } else {
      result.isOpen = elapsed >= firstOpenTime && elapsed < firstEndTime;
    }
    // Activities that aren't repeated may have no interval.
    const timeOfEarlierLoops = isRepeated ? result.loopIndex * loopIntervalTime : 0;
    result.curLoopStartTime = referenceTime + firstOpenTime + timeOfEarlierLoops;
    result.curLoopEndTime = result.curLoopStartTime + firstOpenInterval;
    ActivityDateCheckUtil.resetActivityClientTime(result, item);
    return result;
  },

  resetActivityClientTime(result: ActivityCheckTimeResult, item: ActivityOpenDataItem): void {
    const loopReferenceTime = result.curLoopStartTime - item.firstOpenTime;
    result.curLoopClientDisplayStartTime = loopReferenceTime + item.firstClientDisplayTime;
    result.curLoopClientDisplayEndTime = loopReferenceTime + item.firstClientEndDisplayTime;
    result.curLoopClientOpenTime = loopReferenceTime + item.firstClientOpenTime;
    result.curLoopClientEndTime = loopReferenceTime + item.firstClientEndTime;
  },
};

/** For offers and their buttons in the lobby. These don't support `OpenType.thisMonth`: such activities stay closed. */
export const OfferDateCheckUtil = {
  ...ActivityDateCheckUtil,
  checkUserActivityTime(
    id: number,
    result = new ActivityCheckTimeResult(),
    referenceTimes?: ReferenceTimes,
  ): ActivityCheckTimeResult {
    if (findItem(id)?.openType !== OpenType.thisMonth)
      return ActivityDateCheckUtil.checkUserActivityTime(id, result, referenceTimes);
    result.reset();
    result.loopIndex = -1;
    return result;
  },
};
