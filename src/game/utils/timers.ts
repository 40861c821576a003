import { DateUtil } from '../../base/dateUtil';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';

/** Calls the listener every second, or no longer. For texts that count down. */
export function listenEverySecond(listener: IFrameListener, flag: boolean): void {
  if (flag) EnterFrameDispatcher.instance.addTimeListener(listener, 1000);
  else EnterFrameDispatcher.instance.removeEventListener(listener);
}

/** Gives a function that calls `tell` once at the next frame, since one answer may change hundreds of things. */
export function oncePerFrame(tell: () => void): () => void {
  let isDue = false;
  return () => {
    if (isDue) return;
    isDue = true;
    EnterFrameDispatcher.instance.callNextFrame(() => {
      isDue = false;
      tell();
    });
  };
}

/**
 * Calls `tell` as soon as the server's clock has passed one of these moments, or was set back before one. It looks
 * every second, since a single long timer would stand still while the device sleeps.
 */
export function onMomentPassed(moments: () => readonly number[], tell: () => void): void {
  let last = DateUtil.getServerTimeInMs();
  const onEnterFrame = (): void => {
    const now = DateUtil.getServerTimeInMs();
    const [from, to] = [Math.min(last, now), Math.max(last, now)];
    last = now;
    // At the moment itself some things still count, so the next second tells.
    if (moments().some((moment) => moment >= from && moment < to)) tell();
  };
  listenEverySecond({ onEnterFrame }, true);
}

/** Formats the duration of a battle, rounded up like the clock on the battlefield. */
export const formatBattleTime = (ms: number): string =>
  DateUtil.formatDeltTime('mm:ss', Math.ceil(ms / 1000) * 1000);

/** Writes a time such as "02:03:04". */
export const formatClock = (...parts: number[]): string =>
  parts.map((part) => String(part).padStart(2, '0')).join(':');
