// The records of event listeners. A battle adds and removes them by the thousand, so they are used again.

import { EnterFrameDispatcher } from './enterFrameDispatcher';
import type { IFrameListener } from './frameListener';

export class AppListener {
  private _listener: ((event: any) => void) | null = null;
  private _thisObj: unknown = null;
  /** Calls that are left; -1: endless. */
  times = -1;
  private _markDeleted = false;

  get listener(): ((event: any) => void) | null {
    return this._listener;
  }
  get thisObj(): unknown {
    return this._thisObj;
  }
  get markDeleted(): boolean {
    return this._markDeleted;
  }
  set markDeleted(value: boolean) {
    this._markDeleted = value;
  }

  reset(listener: ((event: any) => void) | null, thisObj: unknown, times = -1): this {
    this._markDeleted = false;
    this._listener = listener;
    this._thisObj = thisObj;
    this.times = times;
    return this;
  }
}

const RECYCLE_FRAMES = 10;
const MAX_POOLED = 10000;

export class AppListenerPool implements IFrameListener {
  static usePool = true;
  private static _instance: AppListenerPool | null = null;
  private readonly _free: AppListener[] = [];
  private readonly _deleted: AppListener[] = [];

  static getInstance(): AppListenerPool {
    if (!AppListenerPool._instance) {
      AppListenerPool._instance = new AppListenerPool();
      EnterFrameDispatcher.instance.addEventListener(AppListenerPool._instance, RECYCLE_FRAMES);
    }
    return AppListenerPool._instance;
  }

  fromPool(): AppListener {
    return (AppListenerPool.usePool && this._free.pop()) || new AppListener();
  }

  /** The record is handed out again some frames later. On the server no frames run: only the first ones are kept. */
  toDeletedPool(record: AppListener): void {
    if (AppListenerPool.usePool && this._deleted.length < MAX_POOLED) this._deleted.push(record);
  }

  onEnterFrame(): void {
    for (const record of this._deleted) {
      if (this._free.length >= MAX_POOLED) break;
      this._free.push(record.reset(null, null));
    }
    this._deleted.length = 0;
  }
}
