// The event source of everything that fires events: services, models, managers, display nodes.

import { reportError } from './report';

export class AppEvent<T = any> {
  type = '';
  data: T | null = null;
  target: unknown = null;
  currentTarget: unknown = null;

  constructor(type: string, data: T | null = null) {
    this.type = type;
    this.data = data;
  }
}

export type EventHandler = (event: AppEvent) => void;

interface Entry {
  handler: EventHandler;
  receiver: unknown;
  once: boolean;
  removed: boolean;
}

/**
 * Handlers run at once, in the order of registration. The same handler and receiver count once. A handler that
 * is added during a dispatch is not called by it; one that is removed during it is not called any more.
 */
export class AppEventDispatcher {
  private _lists?: Map<string, Entry[]>;
  /** Dispatches under way per list: a list in use is copied before it changes. */
  private _busy?: Set<Entry[]>;
  private _disposed = false;

  on(type: string, handler: EventHandler, receiver: unknown = null): void {
    this.add(type, handler, receiver, false);
  }

  once(type: string, handler: EventHandler, receiver: unknown = null): void {
    this.add(type, handler, receiver, true);
  }

  off(type: string, handler: EventHandler, receiver: unknown = null): void {
    const list = this._lists?.get(type);
    const at = list?.findIndex((e) => e.handler === handler && e.receiver === receiver) ?? -1;
    if (!list || at < 0) return;
    list[at].removed = true;
    this.writable(type, list).splice(at, 1);
  }

  has(type: string): boolean {
    return (this._lists?.get(type)?.length ?? 0) > 0;
  }

  fire(type: string, data: any = null): void {
    const list = this._lists?.get(type);
    if (!list || list.length === 0) return;
    const event = new AppEvent(type, data);
    event.target = event.currentTarget = this;
    this._busy ??= new Set();
    const outermost = !this._busy.has(list);
    this._busy.add(list);
    try {
      for (const entry of list) {
        if (entry.removed) continue;
        if (entry.once) this.off(type, entry.handler, entry.receiver);
        try {
          entry.handler.call(entry.receiver, event);
        } catch (error) {
          reportError(`event ${type}`, error);
        }
      }
    } finally {
      if (outermost) this._busy.delete(list);
    }
  }

  addEventListener(type: string, handler: EventHandler, receiver: unknown = null): void {
    this.on(type, handler, receiver);
  }

  removeEventListener(type: string, handler: EventHandler, receiver: unknown = null): void {
    this.off(type, handler, receiver);
  }

  hasEventListener(type: string): boolean {
    return this.has(type);
  }

  dispatchEventWith(type: string, data: any = null): void {
    this.fire(type, data);
  }

  dispose(): void {
    for (const list of this._lists?.values() ?? []) for (const entry of list) entry.removed = true;
    this._lists = undefined;
    this._disposed = true;
  }

  hasDisposed(): boolean {
    return this._disposed;
  }

  private add(type: string, handler: EventHandler, receiver: unknown, once: boolean): void {
    this._lists ??= new Map();
    const list = this._lists.get(type);
    const entry = { handler, receiver, once, removed: false };
    if (!list) this._lists.set(type, [entry]);
    else if (!list.some((e) => e.handler === handler && e.receiver === receiver)) {
      this.writable(type, list).push(entry);
    }
  }

  private writable(type: string, list: Entry[]): Entry[] {
    if (!this._busy?.has(list)) return list;
    const copy = [...list];
    this._lists?.set(type, copy);
    return copy;
  }
}
