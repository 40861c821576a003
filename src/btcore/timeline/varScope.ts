// The variables of one script: global ones, those of single runs, and for a moment an event's on top of them.

import type { Variables } from '../expression';

export type Values = Record<string, unknown>;
type Scope = Map<string, unknown>;

const isSet = (value: unknown): boolean => value !== null && value !== undefined;

export class TimelineVarScope implements Variables {
  /** Looked at first, never written. */
  readonlyObj: Values | null = null;
  private readonly _global: Scope = new Map();
  private readonly _scopes = new Map<number, Scope>();
  private _nextId = 1;
  private _active: Scope | null = null;
  private _activeId = 0;

  getValue(name: string): any {
    if (this.readonlyObj) {
      const value = Object.hasOwn(this.readonlyObj, name) ? this.readonlyObj[name] : null;
      if (isSet(value)) return value;
    }
    const own = this._active?.get(name);
    return isSet(own) ? own : this._global.get(name);
  }
  /** A run's own value stays its own; a global one is changed for all. */
  setValue(name: string, value: unknown): void {
    const active = this._active;
    if (active && (isSet(active.get(name)) || !isSet(this._global.get(name)))) active.set(name, value);
    else this._global.set(name, value);
  }
  removeValue(name: string): void {
    this._active?.delete(name);
    this._global.delete(name);
  }

  getScopeId(): number {
    return this._active ? this._activeId : 0;
  }
  addScope(values: Values | null = null): number {
    const id = this._nextId++;
    this._scopes.set(id, new Map(values ? Object.entries(values) : []));
    return id;
  }
  changeScope(id: number): void {
    this._active = this._scopes.get(id) ?? null;
    this._activeId = id;
  }
  removeScope(id: number): void {
    if (this._active && this._activeId === id) this._active = null;
    this._scopes.delete(id);
  }
}
