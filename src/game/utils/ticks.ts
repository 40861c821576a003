import { EnterFrameDispatcher } from '../../base/enterFrameDispatcher';
import type { IFrameListener } from '../../base/frameListener';

/** For texts that count down. */
export function everySecond(listener: IFrameListener, flag: boolean): void {
  if (flag) EnterFrameDispatcher.instance.addTimeListener(listener, 1000);
  else EnterFrameDispatcher.instance.removeEventListener(listener);
}

/** 02:03:04 */
export const clock = (...parts: number[]): string =>
  parts.map((part) => String(part).padStart(2, '0')).join(':');
