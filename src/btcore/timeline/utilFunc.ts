import type { TimelinePlayer } from './timelinePlayer';

/** What scripts call as "util.name(…)". Functions run with the calling script's object as `this`. */
export interface TimelineUtil {
  readonly timelinePlayer: TimelinePlayer;
}
export type UtilFunction = (this: TimelineUtil, ...values: any[]) => any;

const functions = new Map<string, UtilFunction>();

export const TimelineUtilFunc = {
  registerFunc(name: string, func: UtilFunction): void {
    functions.set(name, func);
  },
  createUtil(timelinePlayer: TimelinePlayer): TimelineUtil {
    const util = Object.fromEntries(functions) as unknown as TimelineUtil;
    // Not among the members that a script can reach.
    Object.defineProperty(util, 'timelinePlayer', { value: timelinePlayer, enumerable: false });
    return util;
  },
};
