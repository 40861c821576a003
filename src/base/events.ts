// Base class of everything that fires events: services, models, managers, display nodes, battles.
//
// There is a `HandlerList` for each event. Most listeners in long lists have a filter, so the list consists of parallel
// arrays, which are fast to search. Example with three listeners, of which the second only wants events about a role,
// { member: 'target', value: wolf }:
//
//   _listeners       listener 0   listener 1   listener 2   in the order of registration
//   _memberIndexes      -1            0           -1        index in _filterMembers, or -1 for all events
//   _filterValues      null         wolf         null
//   _filterMembers   ['target']                             members of the event data that are compared
//
// Removed listeners are only marked, until they are more than half of the list.

import { type AppListener, AppListenerPool } from './listenerPool';
import { reportError } from './report';

/** Argument of event handlers. Every event is a new object, because handlers may store it. */
export class AppEvent<T = unknown> {
  target: unknown = null;
  currentTarget: unknown = null;

  constructor(
    public type: string,
    public data: T,
  ) {}

  // All below is unused so far, meant for code that creates events itself, and can reuse them afterwards.
  private static readonly _appEventPool: AppEvent[] = [];

  static fromPool(type: string, data: unknown = null): AppEvent {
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

/** A handler for events of any type. */
export type EventHandler = (event: AppEvent<never>) => void;

/** Restricts a listener to events whose data contains `value` as its member `member`. */
export interface EventFilter {
  member: string;
  value: object;
}

/** Longer lists are indexed by `thisArg`, because battles add and remove thousands of listeners. */
const INDEX_THRESHOLD = 12;

const pool = AppListenerPool.getInstance();

/** Listeners of one event. */
class HandlerList {
  private readonly _listeners: AppListener[] = [];
  private readonly _filterMembers: string[] = [];
  private readonly _memberIndexes: number[] = [];
  private readonly _filterValues: (object | null)[] = [];
  /** Listeners by `thisArg`, or by handler if it is null. Null for short lists. */
  private _listenersByThisArg: Map<unknown, AppListener[]> | null = null;
  private _removedCount = 0;
  /** Number of nested dispatches, during which no listeners are deleted. */
  private _callDepth = 0;

  get count(): number {
    return this._listeners.length - this._removedCount;
  }

  add(handler: EventHandler, thisArg: unknown, once: boolean, filter: EventFilter | null = null): void {
    if (this.find(handler, thisArg)) return;
    const entry = pool.fromPool().reset(handler, thisArg, once ? 1 : -1);
    this._listeners.push(entry);
    this.addFilter(filter);
    if (this._listenersByThisArg) this.addToIndex(entry);
    else if (this._listeners.length > INDEX_THRESHOLD) {
      // Short lists are searched faster without an index.
      this._listenersByThisArg = new Map();
      for (const other of this._listeners) if (!other.markDeleted) this.addToIndex(other);
    }
  }

  remove(handler: EventHandler, thisArg: unknown): void {
    const entry = this.find(handler, thisArg);
    if (entry) this.markRemoved(entry);
  }

  removeAll(): void {
    for (const entry of this._listeners) entry.markDeleted = true;
    this._removedCount = this._listeners.length;
    this._listenersByThisArg = null;
  }

  /** Calls all listeners, except those that are added during the call. */
  call(event: AppEvent): void {
    const entries = this._listeners;
    const memberIndexes = this._memberIndexes;
    const filterValues = this._filterValues;
    const listenerCount = entries.length;
    const eventValues: unknown[] | null = this._filterMembers.length > 0 ? [] : null;
    this.readMembers(event.data, eventValues);
    this._callDepth++;
    for (let i = 0; i < listenerCount; i++) {
      if (eventValues !== null && memberIndexes[i] >= 0 && eventValues[memberIndexes[i]] !== filterValues[i])
        continue;
      const entry = entries[i];
      if (entry.markDeleted) continue;
      if (entry.times === 1) this.markRemoved(entry);
      try {
        entry.listener!.call(entry.thisObj, event as AppEvent<never>);
      } catch (error) {
        reportError(`event ${event.type}`, error);
      }
      // The listener may have changed the event's data.
      this.readMembers(event.data, eventValues);
    }
    this._callDepth--;
    this.compact();
  }

  private addFilter(filter: EventFilter | null): void {
    let memberIndex = filter ? this._filterMembers.indexOf(filter.member) : -1;
    if (filter && memberIndex < 0) memberIndex = this._filterMembers.push(filter.member) - 1;
    this._memberIndexes.push(memberIndex);
    this._filterValues.push(filter ? filter.value : null);
  }
  private readMembers(data: unknown, eventValues: unknown[] | null): void {
    if (eventValues === null) return;
    const members = this._filterMembers;
    for (let i = 0; i < members.length; i++)
      eventValues[i] = (data as Record<string, unknown> | null)?.[members[i]];
  }
  private find(handler: EventHandler, thisArg: unknown): AppListener | undefined {
    const entries = this._listenersByThisArg
      ? this._listenersByThisArg.get(thisArg ?? handler)
      : this._listeners;
    if (entries) {
      for (const entry of entries)
        if (entry.listener === handler && entry.thisObj === thisArg && !entry.markDeleted) return entry;
    }
    return undefined;
  }
  private addToIndex(entry: AppListener): void {
    const matchingListeners = this._listenersByThisArg!.get(entry.thisObj ?? entry.listener);
    if (matchingListeners) matchingListeners.push(entry);
    else this._listenersByThisArg!.set(entry.thisObj ?? entry.listener, [entry]);
  }
  private markRemoved(entry: AppListener): void {
    entry.markDeleted = true;
    this._removedCount++;
    const matchingListeners = this._listenersByThisArg?.get(entry.thisObj ?? entry.listener);
    if (matchingListeners) {
      if (matchingListeners.length === 1) this._listenersByThisArg!.delete(entry.thisObj ?? entry.listener);
      else matchingListeners.splice(matchingListeners.indexOf(entry), 1);
    }
    this.compact();
  }
  /** Deletes the removed listeners if they are more than half of the list. */
  private compact(): void {
    const entries = this._listeners;
    if (this._callDepth > 0 || this._removedCount === 0 || this._removedCount * 2 <= entries.length) return;
    let keptCount = 0;
    for (let i = 0; i < entries.length; i++) {
      const entry = entries[i];
      if (entry.markDeleted) {
        // Pooled listeners must not keep their receivers in memory.
        pool.toDeletedPool(entry.reset(null, null));
        continue;
      }
      entries[keptCount] = entry;
      this._memberIndexes[keptCount] = this._memberIndexes[i];
      this._filterValues[keptCount++] = this._filterValues[i];
    }
    entries.length = this._memberIndexes.length = this._filterValues.length = keptCount;
    this._removedCount = 0;
  }
}

/** An object that declares which events it fires. */
export interface HasEventTypes<E> {
  readonly eventTypes: E;
}
/** Events of a class by name. EventsOf<MailService>['GME_mailAdded'] is the type of that event's data. */
export type EventsOf<S> = S extends HasEventTypes<infer E> ? E : never;
/** A dispatcher whose events are only known at runtime. */
export type AnyDispatcher = AppEventDispatcher & HasEventTypes<Record<string, unknown>>;
/** Events that carry `null` are fired without data. */
export type EventArguments<D> = null extends D ? [data?: D] : [data: D];

/**
 * Fires events. Handlers run synchronously, in the order of registration. Registering the same handler and `thisArg`
 * again has no effect. Handlers that are added or removed during a dispatch aren't called by it.
 */
export class AppEventDispatcher {
  /** Event names with the types of their data, only for the compiler. Each subclass declares its own. */
  declare readonly eventTypes: object;
  private _handlers?: Map<string, HandlerList>;
  private _isDisposed = false;

  on<E, K extends keyof E & string>(
    this: HasEventTypes<E>,
    type: K,
    handler: (event: AppEvent<E[K]>) => void,
    thisArg?: unknown,
  ): void;
  on(type: string, handler: EventHandler, thisArg: unknown = null): void {
    this.addEventListener(type, handler, thisArg);
  }

  /** Adds a handler that is only called for events that match `filter`. */
  addFilteredListener(
    type: string,
    filter: EventFilter | null,
    handler: EventHandler,
    thisArg: unknown,
  ): void {
    this.getHandlerList(type).add(handler, thisArg, false, filter);
  }

  once<E, K extends keyof E & string>(
    this: HasEventTypes<E>,
    type: K,
    handler: (event: AppEvent<E[K]>) => void,
    thisArg?: unknown,
  ): void;
  once(type: string, handler: EventHandler, thisArg: unknown = null): void {
    this.getHandlerList(type).add(handler, thisArg, true);
  }

  off<E, K extends keyof E & string>(
    this: HasEventTypes<E>,
    type: K,
    handler: (event: AppEvent<E[K]>) => void,
    thisArg?: unknown,
  ): void;
  off(type: string, handler: EventHandler, thisArg: unknown = null): void {
    this.removeEventListener(type, handler, thisArg);
  }

  has<E>(this: HasEventTypes<E>, type: keyof E & string): boolean;
  has(type: string): boolean {
    return this.hasEventListener(type);
  }

  fire<E, K extends keyof E & string>(this: HasEventTypes<E>, type: K, ...data: EventArguments<E[K]>): void;
  fire(type: string, data: unknown = null): void {
    this.dispatchEventWith(type, data);
  }

  // The following are for code that doesn't know the type of the dispatcher, or gets the event's name from data.
  addEventListener(type: string, handler: EventHandler, thisArg: unknown = null): void {
    this.getHandlerList(type).add(handler, thisArg, false);
  }

  removeEventListener(type: string, handler: EventHandler, thisArg: unknown = null): void {
    this._handlers?.get(type)?.remove(handler, thisArg);
  }

  hasEventListener(type: string): boolean {
    return (this._handlers?.get(type)?.count ?? 0) > 0;
  }

  dispatchEventWith(type: string, data: unknown = null): void {
    const list = this._handlers?.get(type);
    if (!list || list.count === 0) return;
    const event = new AppEvent(type, data);
    event.target = event.currentTarget = this;
    list.call(event);
  }

  dispose(): void {
    for (const list of this._handlers?.values() ?? []) list.removeAll();
    this._handlers = undefined;
    this._isDisposed = true;
  }

  hasDisposed(): boolean {
    return this._isDisposed;
  }

  private getHandlerList(type: string): HandlerList {
    this._handlers ??= new Map();
    let list = this._handlers.get(type);
    if (!list) this._handlers.set(type, (list = new HandlerList()));
    return list;
  }
}
