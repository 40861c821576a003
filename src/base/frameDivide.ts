import { EnterFrameDispatcher } from './enterFrameDispatcher';
import { getTimer } from './getTimer';

/** A frame gives so many ms to such work; the rest waits for the next frame. */
const BUDGET_MS = 6;
/** Without frames (the page is hidden, or has not started to draw) the work goes on after this time. */
const FALLBACK_MS = 100;

const pendingCalls: (() => void)[] = [];
let frame = -1;
let spentMs = 0;
let timer: ReturnType<typeof setTimeout> | null = null;

function runNextSlice(): void {
  if (timer === null) return;
  clearTimeout(timer);
  timer = null;
  frame = EnterFrameDispatcher.instance.frameCount;
  spentMs = 0;
  while (pendingCalls.length > 0 && spentMs <= BUDGET_MS) pendingCalls.shift()!();
  if (pendingCalls.length > 0) scheduleSlice();
}

function scheduleSlice(): void {
  if (timer !== null) return;
  timer = setTimeout(runNextSlice, FALLBACK_MS);
  EnterFrameDispatcher.instance.callNextFrame(runNextSlice);
}

/** Spreads long work over frames: a call runs now while the frame has time left for it, else in a later one. */
export const FrameDivideHelper = {
  frameDivideCall<T>(work: () => T): Promise<T> {
    return new Promise((resolve, reject) => {
      const run = (): void => {
        const start = getTimer();
        try {
          resolve(work());
        } catch (error) {
          reject(error);
        }
        spentMs += getTimer() - start;
      };
      const { frameCount } = EnterFrameDispatcher.instance;
      if (frameCount !== frame && pendingCalls.length === 0) {
        frame = frameCount;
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
