import { EnterFrameDispatcher } from '../base/enterFrameDispatcher';

/** Work per frame in ms before the rest waits for the next one. */
const SHARE_MS = 6;
let frame = -1;
let spent = 0;

/** Spreads long work over frames: the call runs now while the frame has time left, else in a later one. */
export const FrameDivideHelper = {
  async frameDivideCall<T>(work: () => T): Promise<T> {
    const frames = EnterFrameDispatcher.instance;
    if (frames.frameCount !== frame) {
      frame = frames.frameCount;
      spent = 0;
    }
    if (spent > SHARE_MS) await new Promise<void>((next) => frames.callNextFrame(next));
    const start = performance.now();
    try {
      return work();
    } finally {
      spent += performance.now() - start;
    }
  },
};
