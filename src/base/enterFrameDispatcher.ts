import { FrameListener, type IFrameListener } from './frameListener';
import { getTimer } from './getTimer';
import { reportError } from './report';

/** Drives everything that happens by itself. The stage's frame loop calls `tick`, at `frameRate` times a second. */
export class EnterFrameDispatcher {
  static readonly instance = new EnterFrameDispatcher();

  /** 60 or 30 calls a second; the stage follows it. */
  frameRate = 60;
  frameCount = 0;
  /** Types of listeners in the order in which a frame calls them; all others come last. */
  private _order: readonly number[] = [];
  private _listeners: FrameListener[] = [];
  /** Listeners that are called from the next frame on. */
  private _added: FrameListener[] = [];
  private _changed = false;
  private readonly _byListener = new Map<IFrameListener, FrameListener[]>();
  private _next: (() => void)[] = [];
  private _now = getTimer();

  /** The driver is always the stage's own loop. */
  init(order: readonly number[], _driver: unknown, frameRate: number): void {
    this._order = order;
    this._changed = true;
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

  /** Ends every registration of the listener. */
  removeEventListener(listener: IFrameListener): void {
    const own = this._byListener.get(listener);
    if (!own) return;
    for (const entry of own) entry.markDeleted = true;
    this._byListener.delete(listener);
    this._changed = true;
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
    const calls = this._next;
    if (calls.length > 0) {
      this._next = [];
      for (const call of calls) {
        try {
          call();
        } catch (error) {
          reportError('next frame', error);
        }
      }
    }
    if (this._changed) this.arrange();
    for (const entry of this._listeners) if (!entry.markDeleted) entry.onEnterFrame(now);
  }

  /** The same registration again changes nothing; one with another interval or type stands beside the first. */
  private add(listener: IFrameListener, frameInterval: number, timeInterval: number, type: number): void {
    const own = this._byListener.get(listener) ?? [];
    const same = (entry: FrameListener): boolean =>
      entry.frameInterval === frameInterval && entry.timeInterval === timeInterval && entry.type === type;
    if (own.some(same)) return;
    const entry = new FrameListener().reset(listener, frameInterval, timeInterval, this._now, type);
    own.push(entry);
    this._byListener.set(listener, own);
    this._added.push(entry);
    this._changed = true;
  }

  private arrange(): void {
    const rank = ({ type }: FrameListener): number => {
      const at = this._order.indexOf(type);
      return at < 0 ? this._order.length : at;
    };
    this._listeners = [...this._listeners, ...this._added]
      .filter((entry) => !entry.markDeleted)
      .sort((a, b) => rank(a) - rank(b));
    this._added = [];
    this._changed = false;
  }
}
