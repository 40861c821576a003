import { EnterFrameDispatcher } from './enterFrameDispatcher';
import type { EventHandler } from './events';
import type { IFrameListener } from './frameListener';

/** A callback with its `thisArg`, and the number of its remaining calls. */
export class AppListener {
  private _listener: EventHandler | null = null;
  private _thisObj: unknown = null;
  /** Remaining calls. -1: unlimited. */
  times = -1;
  private _isDeleted = false;

  get listener(): EventHandler | null {
    return this._listener;
  }
  get thisObj(): unknown {
    return this._thisObj;
  }
  get markDeleted(): boolean {
    return this._isDeleted;
  }
  set markDeleted(value: boolean) {
    this._isDeleted = value;
  }

  reset(listener: EventHandler | null, thisObj: unknown, times = -1): this {
    this._isDeleted = false;
    this._listener = listener;
    this._thisObj = thisObj;
    this.times = times;
    return this;
  }
}

// All below is unused so far, meant for code that adds and removes many listeners.
/** Interval at which removed listeners are returned to the pool, in frames. */
const RECYCLE_FRAMES = 10;
/** Memory limit: further removed listeners aren't reused. */
const MAX_POOLED = 10000;

/** Pool of event listeners. */
export class AppListenerPool implements IFrameListener {
  static usePool = true;
  private static _instance: AppListenerPool | null = null;
  private readonly _reusableListeners: AppListener[] = [];
  private readonly _deletedListeners: AppListener[] = [];

  static getInstance(): AppListenerPool {
    if (!AppListenerPool._instance) {
      AppListenerPool._instance = new AppListenerPool();
      EnterFrameDispatcher.instance.addEventListener(AppListenerPool._instance, RECYCLE_FRAMES);
    }
    return AppListenerPool._instance;
  }

  fromPool(): AppListener {
    return (AppListenerPool.usePool && this._reusableListeners.pop()) || new AppListener();
  }

  /** Returns a listener to the pool, which reuses it some frames later. */
  toDeletedPool(listener: AppListener): void {
    if (AppListenerPool.usePool && this._deletedListeners.length < MAX_POOLED)
      this._deletedListeners.push(listener);
  }

  onEnterFrame(): void {
    for (const listener of this._deletedListeners) {
      if (this._reusableListeners.length >= MAX_POOLED) break;
      this._reusableListeners.push(listener.reset(null, null));
    }
    this._deletedListeners.length = 0;
  }
}
