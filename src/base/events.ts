// Base class of everything that fires events: services, models, managers, display nodes, battles.

import { AppListener } from './listenerPool';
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

/** A handler for events with any type of data. `never` accepts all of them. */
export type EventHandler = (event: AppEvent<never>) => void;

/** Listeners of one event. Changes replace the array, so that they don't affect a running dispatch. */
class HandlerList {
  private _listeners: readonly AppListener[] = [];

  get count(): number {
    return this._listeners.length;
  }

  add(handler: EventHandler, thisArg: unknown, once: boolean): void {
    if (this.find(handler, thisArg)) return;
    this._listeners = [...this._listeners, new AppListener().reset(handler, thisArg, once ? 1 : -1)];
  }

  remove(handler: EventHandler, thisArg: unknown): void {
    const entry = this.find(handler, thisArg);
    if (entry) this.delete(entry);
  }

  removeAll(): void {
    for (const entry of this._listeners) entry.markDeleted = true;
    this._listeners = [];
  }

  /** Calls all listeners, except those that are added or removed during the call. */
  call(event: AppEvent): void {
    for (const entry of this._listeners) {
      if (entry.markDeleted) continue;
      if (entry.times === 1) this.delete(entry);
      try {
        entry.listener!.call(entry.thisObj, event as AppEvent<never>);
      } catch (error) {
        reportError(`event ${event.type}`, error);
      }
    }
  }

  private find(handler: EventHandler, thisArg: unknown): AppListener | undefined {
    return this._listeners.find(({ listener, thisObj }) => listener === handler && thisObj === thisArg);
  }
  private delete(entry: AppListener): void {
    entry.markDeleted = true;
    this._listeners = this._listeners.filter((other) => other !== entry);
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

  // The first signature of each method takes the event names and the types of their data from `eventTypes`.
  on<E, K extends keyof E & string>(
    this: HasEventTypes<E>,
    type: K,
    handler: (event: AppEvent<E[K]>) => void,
    thisArg?: unknown,
  ): void;
  on(type: string, handler: EventHandler, thisArg: unknown = null): void {
    this.addEventListener(type, handler, thisArg);
  }

  once<E, K extends keyof E & string>(
    this: HasEventTypes<E>,
    type: K,
    handler: (event: AppEvent<E[K]>) => void,
    thisArg?: unknown,
  ): void;
  once(type: string, handler: EventHandler, thisArg: unknown = null): void {
    this.getHandlerList(type).add(handler, thisArg, /* once */ true);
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

  // The following do the same for code that doesn't know the type of the dispatcher, or gets the event's name from data.
  addEventListener(type: string, handler: EventHandler, thisArg: unknown = null): void {
    this.getHandlerList(type).add(handler, thisArg, /* once */ false);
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
    event.target = this;
    event.currentTarget = this;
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
    if (!list) {
      list = new HandlerList();
      this._handlers.set(type, list);
    }
    return list;
  }
}
