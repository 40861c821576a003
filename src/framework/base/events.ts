// The event source of everything that fires events: services, models, managers, display nodes, battles.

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

/** Narrows a listener to events whose data hold this object under this name. */
export interface EventSubject {
  member: string;
  value: object;
}

interface Entry {
  handler: EventHandler;
  receiver: unknown;
  subject: EventSubject | null;
  once: boolean;
  removed: boolean;
}

/** Longer lists find their entries by receiver: a battle has thousands of listeners that come and go. */
const INDEXED = 12;

class HandlerList {
  private _entries: Entry[] = [];
  // What the entries are narrowed to, in lists of their own: most of a long list is passed over for each event.
  /** Names in the events' data. */
  private readonly _members: string[] = [];
  /** For each entry the place of its name, or -1. */
  private _subjects: number[] = [];
  private _values: (object | null)[] = [];
  private _byReceiver: Map<unknown, Entry[]> | null = null;
  private _removed = 0;
  private _busy = 0;

  get count(): number {
    return this._entries.length - this._removed;
  }

  add(handler: EventHandler, receiver: unknown, once: boolean, subject: EventSubject | null = null): void {
    if (this.find(handler, receiver)) return;
    const entry = { handler, receiver, subject, once, removed: false };
    this._entries.push(entry);
    this.addSubject(subject);
    if (this._byReceiver) this.index(entry);
    else if (this._entries.length > INDEXED) {
      this._byReceiver = new Map();
      for (const each of this._entries) if (!each.removed) this.index(each);
    }
  }

  remove(handler: EventHandler, receiver: unknown): void {
    const entry = this.find(handler, receiver);
    if (entry) this.drop(entry);
  }

  removeAll(): void {
    for (const entry of this._entries) entry.removed = true;
    this._removed = this._entries.length;
    this._byReceiver = null;
  }

  /** Entries added meanwhile stand behind `end` and are not called. */
  call(event: AppEvent): void {
    const entries = this._entries;
    const subjects = this._subjects;
    const values = this._values;
    const end = entries.length;
    let found = this.findValues(event.data);
    this._busy++;
    for (let i = 0; i < end; i++) {
      if (found !== null && subjects[i] >= 0 && found[subjects[i]] !== values[i]) continue;
      const entry = entries[i];
      if (entry.removed) continue;
      if (entry.once) this.drop(entry);
      try {
        entry.handler.call(entry.receiver, event);
      } catch (error) {
        reportError(`event ${event.type}`, error);
      }
      // It may have changed the data.
      if (found !== null) found = this.findValues(event.data);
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
  private findValues(data: any): unknown[] | null {
    return this._members.length > 0 && data !== null ? this._members.map((member) => data[member]) : null;
  }
  private find(handler: EventHandler, receiver: unknown): Entry | undefined {
    const same = (entry: Entry): boolean =>
      !entry.removed && entry.handler === handler && entry.receiver === receiver;
    return this._byReceiver ? this._byReceiver.get(receiver)?.find(same) : this._entries.find(same);
  }
  private index(entry: Entry): void {
    const own = this._byReceiver!.get(entry.receiver);
    if (own) own.push(entry);
    else this._byReceiver!.set(entry.receiver, [entry]);
  }
  private drop(entry: Entry): void {
    entry.removed = true;
    this._removed++;
    const own = this._byReceiver?.get(entry.receiver);
    if (own) {
      if (own.length === 1) this._byReceiver!.delete(entry.receiver);
      else own.splice(own.indexOf(entry), 1);
    }
    this.compact();
  }
  private compact(): void {
    if (this._busy > 0 || this._removed * 2 <= this._entries.length || this._removed === 0) return;
    this._entries = this._entries.filter((entry) => !entry.removed);
    this._subjects = [];
    this._values = [];
    for (const { subject } of this._entries) this.addSubject(subject);
    this._removed = 0;
  }
}

/**
 * Handlers run at once, in the order of registration. The same handler and receiver count once. A handler that
 * is added during a dispatch is not called by it; one that is removed during it is not called any more.
 */
export class AppEventDispatcher {
  private _handlers?: Map<string, HandlerList>;
  private _disposed = false;

  on(
    type: string,
    handler: EventHandler,
    receiver: unknown = null,
    subject: EventSubject | null = null,
  ): void {
    this.listOf(type).add(handler, receiver, false, subject);
  }

  once(type: string, handler: EventHandler, receiver: unknown = null): void {
    this.listOf(type).add(handler, receiver, true);
  }

  off(type: string, handler: EventHandler, receiver: unknown = null): void {
    this._handlers?.get(type)?.remove(handler, receiver);
  }

  has(type: string): boolean {
    return (this._handlers?.get(type)?.count ?? 0) > 0;
  }

  fire(type: string, data: any = null): void {
    const list = this._handlers?.get(type);
    if (!list || list.count === 0) return;
    const event = new AppEvent(type, data);
    event.target = event.currentTarget = this;
    list.call(event);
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
}
