import type { AppEvent } from '../../../base/events';
import { slotOf, type Variables } from '../expression';
import { isPlainObject } from '../expression/scriptAccess';

export type Values = Record<string, unknown>;

const EVENT_TYPE_SLOT = slotOf('_eventType_');
const EVENT_DATA_SLOT = slotOf('_eventData_');

const isSet = (value: unknown): boolean => value !== null && value !== undefined;

/** Variables of one run. They are so few that a list is faster than a map. */
export class VarScope {
  /** Alternating slots and values: [slot, value, slot, value]. */
  private readonly _entries: unknown[] = [];

  static of(values: Values): VarScope {
    const scope = new VarScope();
    for (const name of Object.keys(values)) scope._entries.push(slotOf(name), values[name]);
    return scope;
  }
  static ofEvent(event: AppEvent): VarScope {
    const scope = new VarScope();
    scope._entries.push(EVENT_TYPE_SLOT, event.type, EVENT_DATA_SLOT, event.data);
    return scope;
  }
  get(slot: number): unknown {
    const entries = this._entries;
    for (let i = 0; i < entries.length; i += 2) if (entries[i] === slot) return entries[i + 1];
    return undefined;
  }
  set(slot: number, value: unknown): void {
    const entries = this._entries;
    for (let i = 0; i < entries.length; i += 2) {
      if (entries[i] !== slot) continue;
      entries[i + 1] = value;
      return;
    }
    entries.push(slot, value);
  }
}

/** Variables of one script: global ones, those of single runs, and those of an event while it is filtered. */
export class TimelineVarScope implements Variables {
  /** Set while an event is filtered. `_eventType_` and `_eventData_` then refer to this event. */
  event: AppEvent | null = null;
  private readonly _global: unknown[] = [];
  private readonly _readonlySlots = new Set<number>();
  private _runScope: VarScope | null = null;

  /** Returns the variable from the innermost scope that sets it: the event, the current run, or the whole script. */
  read(slot: number): unknown {
    if (this.event !== null && (slot === EVENT_DATA_SLOT || slot === EVENT_TYPE_SLOT)) {
      const value = slot === EVENT_DATA_SLOT ? this.event.data : this.event.type;
      if (isSet(value)) return value;
    }
    if (this._runScope !== null) {
      const scopedValue = this._runScope.get(slot);
      if (isSet(scopedValue)) return scopedValue;
    }
    return this._global[slot];
  }
  /** Writes the variable of the current run, unless only a global one is set. */
  write(slot: number, value: unknown): void {
    const runScope = this._runScope;
    const globalValues = this._global;
    if (runScope !== null) {
      const isOnlyGlobal = isSet(globalValues[slot]) && !isSet(runScope.get(slot));
      if (!isOnlyGlobal) {
        runScope.set(slot, value);
        return;
      }
    }
    if (typeof globalValues[slot] === 'object' && this._readonlySlots.has(slot))
      throw new Error("scripts can't replace game objects");
    // Fill the gap before the slot, because arrays with holes are slower to read.
    while (globalValues.length < slot) globalValues.push(undefined);
    globalValues[slot] = value;
  }
  /** Prevents scripts from replacing the objects passed so far (role, skill), because the game relies on them. */
  protectGameObjects(): void {
    this._global.forEach((value, slot) => {
      if (typeof value === 'object' && value !== null && !isPlainObject(value)) this._readonlySlots.add(slot);
    });
  }
  getValue(name: string): unknown {
    return this.read(slotOf(name));
  }
  setValue(name: string, value: unknown): void {
    this.write(slotOf(name), value);
  }

  /** Variables of the current run, or null. */
  get activeScope(): VarScope | null {
    return this._runScope;
  }
  changeScope(scope: VarScope | null): void {
    this._runScope = scope;
  }

  // All below is unused so far, meant for code that removes variables of a script.
  removeValue(name: string): void {
    const slot = slotOf(name);
    if (isSet(this._runScope?.get(slot))) this._runScope!.set(slot, undefined);
    if (isSet(this._global[slot])) this._global[slot] = undefined;
  }
}
