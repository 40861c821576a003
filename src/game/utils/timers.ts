import { DateUtil } from '../../base/dateUtil';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';

/** Object with a countdown. */
export interface SecondListener {
  onSecond(): void;
}
class SecondTimer implements IFrameListener {
  constructor(private readonly _listener: SecondListener) {}
  onEnterFrame(): void {
    this._listener.onSecond();
  }
}
const timers = new WeakMap<SecondListener, SecondTimer>();
/** Starts or stops calling the listener's `onSecond` every second. */
export function setOneSecondTimer(listener: SecondListener, method: 'on' | 'off'): void {
  const timer = timers.get(listener) ?? new SecondTimer(listener);
  timers.set(listener, timer);
  if (method === 'on') EnterFrameDispatcher.instance.addTimeListener(timer, 1000);
  else EnterFrameDispatcher.instance.removeEventListener(timer);
}

/**
 * Returns a function that calls `callback` once at the next frame, because a single response may change hundreds of
 * records.
 */
export function oncePerFrame(callback: () => void): () => void {
  let isScheduled = false;
  return () => {
    if (isScheduled) return;
    isScheduled = true;
    EnterFrameDispatcher.instance.callNextFrame(() => {
      isScheduled = false;
      callback();
    });
  };
}

/**
 * Calls `callback` when the server time has passed one of the times, or was set back before one. Checks every
 * second, because long timers stop while the device sleeps.
 */
export function onTimePassed(getTimes: () => readonly number[], callback: () => void): void {
  let previousTime = DateUtil.getServerTimeInMs();
  const onSecond = (): void => {
    const now = DateUtil.getServerTimeInMs();
    const earlier = Math.min(previousTime, now);
    const later = Math.max(previousTime, now);
    previousTime = now;
    // Exclude `now`, because some records only expire after this exact time.
    if (getTimes().some((time) => time >= earlier && time < later)) callback();
  };
  setOneSecondTimer({ onSecond }, 'on');
}

/** Formats the duration of a battle, rounded up like the clock on the battlefield. */
export const formatBattleTime = (ms: number): string =>
  DateUtil.formatDeltTime('mm:ss', Math.ceil(ms / 1000) * 1000);

/** Splits a duration into its units. Negative durations are treated as 0. */
export function splitDuration(ms: number): { days: number; hours: number; minutes: number; seconds: number } {
  const totalSeconds = Math.max(0, Math.floor(ms / 1000));
  return {
    days: Math.floor(totalSeconds / 86_400),
    hours: Math.floor(totalSeconds / 3600) % 24,
    minutes: Math.floor(totalSeconds / 60) % 60,
    seconds: totalSeconds % 60,
  };
}
/** Formats a duration, such as "02:03:04" or "1天02:03:04" (a day and two hours). */
export function formatDuration(ms: number): string {
  const { days, hours, minutes, seconds } = splitDuration(ms);
  const time = formatClock(hours, minutes, seconds);
  return days > 0 ? `${days}天${time}` : time;
}
/** Formats a time, such as "02:03:04". */
export const formatClock = (...parts: number[]): string =>
  parts.map((part) => String(part).padStart(2, '0')).join(':');
