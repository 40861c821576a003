// When an activity is open: a base moment, a first window after it, and perhaps repetitions.

import { DateUtil } from '../base/dateUtil';

/** Row of the table of open times; times in ms, offsets from the base moment. */
interface ActivityOpenTimeRow {
  id: number;
  severOpen: number;
  openType: number;
  type: string;
  severOpenTime: number;
  severCloseTime: number;
  isLoop: number;
  loopTime: number;
  intervalLoopTime: number;
  clientDisplayBegin: number;
  clientDisplayEnd: number;
  clientOpenTime: number;
  clientCloseTime: number;
}

/** Moments of the player that windows are counted from. */
interface ActivityBases {
  zoneOpenTime: number;
  createTime: number;
}
let getActivityBases: () => ActivityBases = () => ({ zoneOpenTime: 0, createTime: 0 });
export function setActivityBases(read: () => ActivityBases): void {
  getActivityBases = read;
}

export class ActivityOpenDataItem {
  readonly isOpen: boolean;
  readonly openType: number;
  readonly openParam: number;
  readonly firstOpenTime: number;
  readonly firstEndTime: number;
  /** 0 one window, -1 without end. */
  readonly loopTimes: number;
  /** From the beginning of one window to that of the next. */
  readonly loopIntervalTime: number;
  /** How long each window is open. */
  readonly firstOpenInterval: number;
  readonly firstClientDisplayTime: number;
  readonly firstClientEndDisplayTime: number;
  readonly firstClientOpenTime: number;
  readonly firstClientEndTime: number;

  constructor(readonly openCfg: ActivityOpenTimeRow) {
    this.isOpen = openCfg.severOpen === 1;
    this.openType = openCfg.openType;
    this.openParam =
      openCfg.type && openCfg.type.indexOf('-') > 0 ? (DateUtil.parse(openCfg.type)?.getTime() ?? 0) : 0;
    this.firstOpenTime = openCfg.severOpenTime;
    this.firstEndTime = openCfg.severCloseTime;
    // Without a distance between them there can be only one window.
    const loops = openCfg.isLoop !== 0 && openCfg.intervalLoopTime > 0;
    this.loopTimes = loops ? (openCfg.loopTime > 0 ? openCfg.loopTime : -1) : 0;
    this.loopIntervalTime = openCfg.intervalLoopTime;
    this.firstOpenInterval = this.firstEndTime - this.firstOpenTime;
    this.firstClientDisplayTime = openCfg.clientDisplayBegin;
    this.firstClientEndDisplayTime = openCfg.clientDisplayEnd;
    this.firstClientOpenTime = openCfg.clientOpenTime;
    this.firstClientEndTime = openCfg.clientCloseTime;
  }
}

const isInWindow = (start: number, end: number, now: number): boolean => {
  const time = now <= -1 ? DateUtil.getServerTimeInMs() : now;
  return start !== 0 && start < time && time < end;
};

export class ActivityCheckTimeResult {
  isOpen = false;
  /** -1: closed for good. */
  loopIndex = 0;
  curLoopStartTime = 0;
  curLoopEndTime = 0;
  curLoopClientDisplayStartTime = 0;
  curLoopClientDisplayEndTime = 0;
  curLoopClientOpenTime = 0;
  curLoopClientEndTime = 0;
  curCanDisplayEntry = false;
  curCanOpenActivityView = false;
  curIsActivityRealOpen = false;

  reset(): void {
    this.isOpen = false;
    this.loopIndex = 0;
    this.curLoopStartTime = this.curLoopEndTime = 0;
    this.curLoopClientDisplayStartTime = this.curLoopClientDisplayEndTime = 0;
    this.curLoopClientOpenTime = this.curLoopClientEndTime = 0;
  }
  canDisplayEntryNow(now = -1): boolean {
    return (
      this.loopIndex >= 0 &&
      isInWindow(this.curLoopClientDisplayStartTime, this.curLoopClientDisplayEndTime, now)
    );
  }
  canOpenActivityView(now = -1): boolean {
    return this.loopIndex >= 0 && isInWindow(this.curLoopClientOpenTime, this.curLoopClientEndTime, now);
  }
  isActRealOpen(now = -1): boolean {
    return this.isOpen && this.loopIndex >= 0 && isInWindow(this.curLoopStartTime, this.curLoopEndTime, now);
  }
  flushCurStatus(now = -1): void {
    this.curCanDisplayEntry = this.canDisplayEntryNow(now);
    this.curCanOpenActivityView = this.canOpenActivityView(now);
    this.curIsActivityRealOpen = this.isActRealOpen(now);
  }
}

/** What the windows of an activity are counted from: the `openType` of its row. */
export const OpenType = {
  zoneDay: 1,
  firstDay: 2,
  thisWeek: 3,
  thisMonth: 4,
  date: 5,
  zoneWeek: 6,
} as const;

/** The moment that the offsets count from. Null for an `openType` that does not exist. */
function baseOf(item: ActivityOpenDataItem, { zoneOpenTime, createTime }: ActivityBases): number | null {
  switch (item.openType) {
    case OpenType.zoneDay:
      return DateUtil.getLocalDayStartTime(zoneOpenTime);
    case OpenType.firstDay:
      return DateUtil.getLocalDayStartTime(createTime);
    case OpenType.thisWeek:
      return DateUtil.getCurWeekZeroTime();
    case OpenType.thisMonth:
      return DateUtil.getCurMonthZeroTime();
    case OpenType.date:
      return item.openParam;
    case OpenType.zoneWeek:
      return DateUtil.getCurWeekZeroTime(zoneOpenTime);
    default:
      return null;
  }
}

type ItemSource = (id: number) => ActivityOpenDataItem | undefined;
let itemOf: ItemSource = () => undefined;

export const ActivityDateCheckUtil = {
  setActivityData(source: ItemSource): void {
    itemOf = source;
  },

  checkUserActivityTime(
    id: number,
    result = new ActivityCheckTimeResult(),
    bases = getActivityBases(),
  ): ActivityCheckTimeResult {
    result.reset();
    const item = itemOf(id);
    const base = item?.isOpen ? baseOf(item, bases) : null;
    if (!item || base === null) {
      result.loopIndex = -1;
      return result;
    }
    const { firstOpenTime, firstEndTime, firstOpenInterval, loopTimes, loopIntervalTime } = item;
    const elapsed = DateUtil.getServerTimeInMs() - base;
    if (elapsed < firstOpenTime || loopTimes === 0) {
      result.isOpen = elapsed >= firstOpenTime && elapsed < firstEndTime;
    } else {
      result.loopIndex = Math.floor((elapsed - firstOpenTime) / loopIntervalTime);
      const phase = (elapsed - firstOpenTime) % loopIntervalTime;
      result.isOpen = phase < firstOpenInterval && (loopTimes < 0 || result.loopIndex < loopTimes);
    }
    result.curLoopStartTime =
      base + firstOpenTime + result.loopIndex * (loopTimes === 0 ? 0 : loopIntervalTime);
    result.curLoopEndTime = result.curLoopStartTime + firstOpenInterval;
    ActivityDateCheckUtil.resetActivityClientTime(result, item);
    return result;
  },

  resetActivityClientTime(result: ActivityCheckTimeResult, item: ActivityOpenDataItem): void {
    const first = result.curLoopStartTime - item.firstOpenTime;
    result.curLoopClientDisplayStartTime = first + item.firstClientDisplayTime;
    result.curLoopClientDisplayEndTime = first + item.firstClientEndDisplayTime;
    result.curLoopClientOpenTime = first + item.firstClientOpenTime;
    result.curLoopClientEndTime = first + item.firstClientEndTime;
  },
};

/** For offers and their entries in the lobby: here activities that count from the first of the month are closed. */
export const LobbyDateCheckUtil = {
  ...ActivityDateCheckUtil,
  checkUserActivityTime(
    id: number,
    result = new ActivityCheckTimeResult(),
    bases?: ActivityBases,
  ): ActivityCheckTimeResult {
    if (itemOf(id)?.openType !== OpenType.thisMonth)
      return ActivityDateCheckUtil.checkUserActivityTime(id, result, bases);
    result.reset();
    result.loopIndex = -1;
    return result;
  },
};
