import { FrameListener, type IFrameListener } from './frameListener';
import { getTimer } from './getTimer';

/** Drives everything that happens by itself. The stage's frame loop calls `tick`, at `frameRate` times a second. */
export class EnterFrameDispatcher {
  static readonly instance = new EnterFrameDispatcher();

  /** 60 or 30 calls a second; the stage follows it. */
  frameRate = 60;
  frameCount = 0;
  private _listeners: FrameListener[] = [];
  private readonly _byListener = new Map<IFrameListener, FrameListener>();
  private _next: (() => void)[] = [];
  private _now = getTimer();

  /** The first two values choose among ways to drive the frames; there is one. */
  init(_modes: number[], _driver: unknown, frameRate: number): void {
    this.frameRate = frameRate < 60 ? 30 : 60;
  }

  addEventListener(listener: IFrameListener, frameInterval = 1, type = 0): void {
    this.add(listener, Math.max(1, Math.floor(frameInterval)), 0, type);
  }

  on(listener: IFrameListener, frameInterval = 1, type = 0): void {
    this.addEventListener(listener, frameInterval, type);
  }

  addTimeListener(listener: IFrameListener, ms: number, type = 0): void {
    this.add(listener, 1, Math.max(1, ms), type);
  }

  removeEventListener(listener: IFrameListener): void {
    const entry = this._byListener.get(listener);
    if (!entry) return;
    entry.markDeleted = true;
    this._byListener.delete(listener);
    this._listeners = this._listeners.filter((e) => e !== entry);
  }

  off(listener: IFrameListener): void {
    this.removeEventListener(listener);
  }

  hasEventListener(listener: IFrameListener): boolean {
    return this._byListener.has(listener);
  }

  /** Runs the callback once, at the next frame. */
  callNextFrame(callback: () => void): void {
    this._next.push(callback);
  }

  tick(now: number): void {
    this._now = now;
    this.frameCount++;
    if (this._next.length > 0) {
      const calls = this._next;
      this._next = [];
      for (const call of calls)
        new FrameListener().reset({ onEnterFrame: call }, 1, 0, now).onEnterFrame(now);
    }
    for (const entry of this._listeners) if (!entry.markDeleted) entry.onEnterFrame(now);
  }

  private add(listener: IFrameListener, frameInterval: number, timeInterval: number, type: number): void {
    if (this._byListener.has(listener)) return;
    const entry = new FrameListener().reset(listener, frameInterval, timeInterval, this._now, type);
    this._byListener.set(listener, entry);
    this._listeners = [...this._listeners, entry];
  }
}
