import { EnterFrameDispatcher } from './enterFrameDispatcher';
import { getTimer } from './getTimer';

/** A frame gives so many ms to such work; the rest waits for the next frame. */
const SHARE_MS = 6;
/** Without frames (the page is hidden, or has not started to draw) the work goes on after this time. */
const NO_FRAME_MS = 100;

const waiting: (() => void)[] = [];
let frame = -1;
let spent = 0;
let timer: ReturnType<typeof setTimeout> | null = null;

function nextShare(): void {
  if (timer === null) return;
  clearTimeout(timer);
  timer = null;
  frame = EnterFrameDispatcher.instance.frameCount;
  spent = 0;
  while (waiting.length > 0 && spent <= SHARE_MS) waiting.shift()!();
  if (waiting.length > 0) waitForShare();
}

function waitForShare(): void {
  if (timer !== null) return;
  timer = setTimeout(nextShare, NO_FRAME_MS);
  EnterFrameDispatcher.instance.callNextFrame(nextShare);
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
        spent += getTimer() - start;
      };
      const { frameCount } = EnterFrameDispatcher.instance;
      if (frameCount !== frame && waiting.length === 0) {
        frame = frameCount;
        spent = 0;
      }
      if (waiting.length === 0 && spent <= SHARE_MS) {
        run();
        return;
      }
      waiting.push(run);
      waitForShare();
    });
  },
};
