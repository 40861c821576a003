// Functions that scripts can call: "util.name(…)", and safe parts of Math and JSON.

import { exposeToScripts, isPlainObject } from '../expression/scriptAccess';
import type { TimelinePlayer } from './timelinePlayer';

/** Object on which scripts call the registered functions. */
export class TimelineUtil {
  constructor(readonly timelinePlayer: TimelinePlayer) {}
}
export type UtilFunction = (this: TimelineUtil, ...values: never[]) => unknown;

export const TimelineUtilFunc = {
  registerFunc(name: string, func: UtilFunction): void {
    Object.defineProperty(TimelineUtil.prototype, name, { value: func, configurable: true });
    exposeToScripts(TimelineUtil, [name]);
  },
  createUtil(timelinePlayer: TimelinePlayer): TimelineUtil {
    return new TimelineUtil(timelinePlayer);
  },
};

const { abs, floor, ceil, round, min, max, sqrt, sign, trunc } = Math;
/** Includes only functions with identical results on all machines, to the last bit. */
export const SCRIPT_MATH = Object.freeze({ abs, floor, ceil, round, min, max, sqrt, sign, trunc });

export const SCRIPT_JSON = Object.freeze({
  parse: (text: string): unknown => JSON.parse(text),
  stringify: (value: unknown): string =>
    JSON.stringify(value, (key, part) => {
      if (typeof part === 'object' && part !== null && !isPlainObject(part))
        throw new Error(`"${key}" is not open to scripts`);
      return part;
    }),
});
