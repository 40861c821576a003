import { EnterFrameDispatcher } from './enterFrameDispatcher';
import { getTimer } from './getTimer';

/** Time per frame for divided work. The rest waits for the next frame. */
const BUDGET_MS = 6;
/** Timeout after which the work continues if there are no frames, because the page is hidden or still loading. */
const FALLBACK_MS = 100;

const pendingCalls: (() => void)[] = [];
/** Number of the frame in which `spentMs` was spent. */
let budgetFrame = -1;
let spentMs = 0;
let timer: ReturnType<typeof setTimeout> | null = null;

function runNextSlice(): void {
  // Both the next frame and the timeout call this function. Only the earlier call has an effect.
  if (timer === null) return;
  clearTimeout(timer);
  timer = null;
  budgetFrame = EnterFrameDispatcher.instance.frameCount;
  spentMs = 0;
  while (pendingCalls.length > 0 && spentMs <= BUDGET_MS) pendingCalls.shift()!();
  if (pendingCalls.length > 0) scheduleSlice();
}

function scheduleSlice(): void {
  if (timer !== null) return;
  timer = setTimeout(runNextSlice, FALLBACK_MS);
  EnterFrameDispatcher.instance.callNextFrame(runNextSlice);
}

/**
 * Spreads long work over several frames. A call runs immediately if the frame has time left, or else in a later one.
 */
export const FrameDivideHelper = {
  frameDivideCall<T>(callback: () => T): Promise<T> {
    return new Promise((resolve, reject) => {
      const run = (): void => {
        const start = getTimer();
        try {
          resolve(callback());
        } catch (error) {
          reject(error);
        }
        spentMs += getTimer() - start;
      };
      const { frameCount } = EnterFrameDispatcher.instance;
      if (frameCount !== budgetFrame && pendingCalls.length === 0) {
        budgetFrame = frameCount;
        spentMs = 0;
      }
      if (pendingCalls.length === 0 && spentMs <= BUDGET_MS) {
        run();
        return;
      }
      pendingCalls.push(run);
      scheduleSlice();
    });
  },
};
