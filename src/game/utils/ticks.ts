import { DateUtil } from '../../base/dateUtil';
import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';

/** For texts that count down. */
export function everySecond(listener: IFrameListener, flag: boolean): void {
  if (flag) EnterFrameDispatcher.instance.addTimeListener(listener, 1000);
  else EnterFrameDispatcher.instance.removeEventListener(listener);
}

/**
 * Tells as soon as one of these moments has passed by the server's clock, or lies ahead again: it may be set back. A
 * long timer would stand still in sleep.
 */
export function whenPassed(moments: () => readonly number[], tell: () => void): void {
  let last = DateUtil.getServerTimeInMs();
  const onEnterFrame = (): void => {
    const now = DateUtil.getServerTimeInMs();
    const [from, to] = [Math.min(last, now), Math.max(last, now)];
    last = now;
    // At the moment itself some things still count.
    if (moments().some((moment) => moment >= from && moment < to)) tell();
  };
  everySecond({ onEnterFrame }, true);
}

/** 02:03:04 */
export const clock = (...parts: number[]): string =>
  parts.map((part) => String(part).padStart(2, '0')).join(':');
