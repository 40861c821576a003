// The event source of everything that fires events: services, models, managers, display nodes, battles.
//
// A source has a list for each of its events. Most of a long list is passed over for each event, so a list is kept in
// columns; here of three listeners, the second of which hears only events about one role,
// { member: 'target', value: wolf }:
//
//   _entries     listener 0   listener 1   listener 2     in the order of registration; a removed one stays, marked,
//   _subjects       -1            0           -1          until half of the list is gone
//   _values        null         wolf         null
//   _members      ['target']                              what _subjects points into: the few names in use
//   _byOwner      receiver -> its listeners               only in lists longer than INDEXED

import { type AppListener, AppListenerPool } from './listenerPool';
import { reportError } from './report';

/** What handlers are called with. Each event is a new record, because handlers may keep it. */
export class AppEvent<T = any> {
  target: unknown = null;
  currentTarget: unknown = null;

  constructor(
    public type: string,
    public data: T,
  ) {}

  // Unused so far: for whoever sends events by himself and knows when they are over. Their records
  // are used again.
  private static readonly _appEventPool: AppEvent[] = [];

  static fromPool(type: string, data: any = null): AppEvent {
    return AppEvent._appEventPool.pop()?.reset(type, data) ?? new AppEvent(type, data);
  }
  static toPool(event: AppEvent): void {
    AppEvent._appEventPool.push(event.reset(event.type, null));
  }

  reset(type: string, data: T): this {
    this.type = type;
    this.data = data;
    this.target = null;
    this.currentTarget = null;
    return this;
  }
  setTarget(target: unknown): void {
    this.target = target;
  }
  setCurrentTarget(target: unknown): void {
    this.currentTarget = target;
  }
  setData(data: T): void {
    this.data = data;
  }
}

export type EventHandler = (event: AppEvent) => void;

/** Narrows a listener to events whose data hold this object under this name. */
export interface EventSubject {
  member: string;
  value: object;
}

/**
 * Longer lists find their entries by receiver, or by handler where there is none: thousands come and go in a battle.
 */
const INDEX_THRESHOLD = 12;

const pool = AppListenerPool.getInstance();

class HandlerList {
  private readonly _entries: AppListener[] = [];
  private readonly _members: string[] = [];
  private readonly _subjects: number[] = [];
  private readonly _values: (object | null)[] = [];
  private _byOwner: Map<unknown, AppListener[]> | null = null;
  private _removed = 0;
  private _busy = 0;

  get count(): number {
    return this._entries.length - this._removed;
  }

  add(handler: EventHandler, receiver: unknown, once: boolean, subject: EventSubject | null = null): void {
    if (this.find(handler, receiver)) return;
    const entry = pool.fromPool().reset(handler, receiver, once ? 1 : -1);
    this._entries.push(entry);
    this.addSubject(subject);
    if (this._byOwner) this.index(entry);
    else if (this._entries.length > INDEX_THRESHOLD) {
      this._byOwner = new Map();
      for (const each of this._entries) if (!each.markDeleted) this.index(each);
    }
  }

  remove(handler: EventHandler, receiver: unknown): void {
    const entry = this.find(handler, receiver);
    if (entry) this.markRemoved(entry);
  }

  removeAll(): void {
    for (const entry of this._entries) entry.markDeleted = true;
    this._removed = this._entries.length;
    this._byOwner = null;
  }

  /** Listeners that are added during the call stand behind `end`: they don't hear this event. */
  call(event: AppEvent): void {
    const entries = this._entries;
    const subjects = this._subjects;
    const values = this._values;
    const end = entries.length;
    const found = this._members.length > 0 && event.data !== null ? ([] as unknown[]) : null;
    this.findValues(event.data, found);
    this._busy++;
    for (let i = 0; i < end; i++) {
      if (found !== null && subjects[i] >= 0 && found[subjects[i]] !== values[i]) continue;
      const entry = entries[i];
      if (entry.markDeleted) continue;
      if (entry.times === 1) this.markRemoved(entry);
      try {
        entry.listener!.call(entry.thisObj, event);
      } catch (error) {
        reportError(`event ${event.type}`, error);
      }
      // The listener may have changed the event's data.
      this.findValues(event.data, found);
    }
    this._busy--;
    this.compact();
  }

  private addSubject(subject: EventSubject | null): void {
    let at = subject ? this._members.indexOf(subject.member) : -1;
    if (subject && at < 0) at = this._members.push(subject.member) - 1;
    this._subjects.push(at);
    this._values.push(subject ? subject.value : null);
  }
  private findValues(data: any, found: unknown[] | null): void {
    if (found === null) return;
    const members = this._members;
    for (let i = 0; i < members.length; i++) found[i] = data?.[members[i]];
  }
  private find(handler: EventHandler, receiver: unknown): AppListener | undefined {
    const entries = this._byOwner ? this._byOwner.get(receiver ?? handler) : this._entries;
    if (entries) {
      for (const entry of entries)
        if (entry.listener === handler && entry.thisObj === receiver && !entry.markDeleted) return entry;
    }
    return undefined;
  }
  private index(entry: AppListener): void {
    const own = this._byOwner!.get(entry.thisObj ?? entry.listener);
    if (own) own.push(entry);
    else this._byOwner!.set(entry.thisObj ?? entry.listener, [entry]);
  }
  private markRemoved(entry: AppListener): void {
    entry.markDeleted = true;
    this._removed++;
    const own = this._byOwner?.get(entry.thisObj ?? entry.listener);
    if (own) {
      if (own.length === 1) this._byOwner!.delete(entry.thisObj ?? entry.listener);
      else own.splice(own.indexOf(entry), 1);
    }
    this.compact();
  }
  private compact(): void {
    const entries = this._entries;
    if (this._busy > 0 || this._removed === 0 || this._removed * 2 <= entries.length) return;
    let kept = 0;
    for (let i = 0; i < entries.length; i++) {
      const entry = entries[i];
      if (entry.markDeleted) {
        // The free record must not keep the listener's object in memory.
        pool.toDeletedPool(entry.reset(null, null));
        continue;
      }
      entries[kept] = entry;
      this._subjects[kept] = this._subjects[i];
      this._values[kept++] = this._values[i];
    }
    entries.length = this._subjects.length = this._values.length = kept;
    this._removed = 0;
  }
}

/** An object that declares which events it fires. */
export interface FiresEvents<E> {
  readonly fires: E;
}
/** What a source fires: EventsOf<MailService>['GME_mailAdded'] is the data of that event. */
export type EventsOf<S> = S extends FiresEvents<infer E> ? E : never;
/** Events that carry `null` are fired without data. */
type EventArguments<D> = null extends D ? [data?: D] : [data: D];

/**
 * Handlers run at once, in the order of registration. The same handler and receiver count once. A handler that
 * is added during a dispatch is not called by it; one that is removed during it is not called any more.
 */
export class AppEventDispatcher {
  /**
   * Names of the events with the type of their data, for the compiler alone: a subclass declares its own, and then no
   * other name or data compiles. Who declares none may fire anything.
   */
  declare readonly fires: any;
  private _handlers?: Map<string, HandlerList>;
  private _disposed = false;

  on<E, K extends keyof E & string>(
    this: FiresEvents<E>,
    type: K,
    handler: (event: AppEvent<E[K]>) => void,
    receiver?: unknown,
  ): void;
  on(type: string, handler: EventHandler, receiver: unknown = null): void {
    this.listOf(type).add(handler, receiver, false);
  }

  /** Hears only events that are about this subject. */
  onSubject(type: string, subject: EventSubject | null, handler: EventHandler, receiver: unknown): void {
    this.listOf(type).add(handler, receiver, false, subject);
  }

  once<E, K extends keyof E & string>(
    this: FiresEvents<E>,
    type: K,
    handler: (event: AppEvent<E[K]>) => void,
    receiver?: unknown,
  ): void;
  once(type: string, handler: EventHandler, receiver: unknown = null): void {
    this.listOf(type).add(handler, receiver, true);
  }

  off<E, K extends keyof E & string>(
    this: FiresEvents<E>,
    type: K,
    handler: (event: AppEvent<E[K]>) => void,
    receiver?: unknown,
  ): void;
  off(type: string, handler: EventHandler, receiver: unknown = null): void {
    this._handlers?.get(type)?.remove(handler, receiver);
  }

  has<E>(this: FiresEvents<E>, type: keyof E & string): boolean;
  has(type: string): boolean {
    return (this._handlers?.get(type)?.count ?? 0) > 0;
  }

  fire<E, K extends keyof E & string>(this: FiresEvents<E>, type: K, ...data: EventArguments<E[K]>): void;
  fire(type: string, data: any = null): void {
    const list = this._handlers?.get(type);
    if (!list || list.count === 0) return;
    const event = new AppEvent(type, data);
    event.target = event.currentTarget = this;
    list.call(event);
  }

  dispose(): void {
    for (const list of this._handlers?.values() ?? []) list.removeAll();
    this._handlers = undefined;
    this._disposed = true;
  }

  hasDisposed(): boolean {
    return this._disposed;
  }

  private listOf(type: string): HandlerList {
    this._handlers ??= new Map();
    let list = this._handlers.get(type);
    if (!list) this._handlers.set(type, (list = new HandlerList()));
    return list;
  }

  // Unused so far: for code that knows `on`, `off`, `has` and `fire` by their longer names.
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
}
