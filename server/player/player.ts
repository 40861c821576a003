// A player's data in memory. They consist of JSON values, each with a type and an ID: `player.get(Heroes.byId(101))` reads
// the value "5:101". Changes are collected during a request and saved at its end.

import type {
  DeepReadonly,
  PlayerDataReader,
  StoredValue,
  StoredValues,
  StoredValueType,
} from '../../src/base/ids';
import type { PlayerRow, Store, StoredEntry } from './store';

export interface PlayerState {
  headPortrait?: string;
  headPortraitFrame?: string;
  level?: number;
  power?: number;
  /** Copies of stored values, for the rankings. */
  lastWonLevel?: number;
  highestFloor?: number;
  costumeId?: number;
  /** User ID of the player whose invitation was opened. */
  inviter?: number;
  /** Start of the last day for which the daily reset has run. */
  day?: number;
  /** The last battle that was started. */
  battle?: BattleState;
  /** End of the chat cooldown, by channel. Each message extends it. */
  chatCooldownEnds?: Record<number, number>;
  /** Random seed of a tower run, for the offered cards and the battle on each floor. */
  towerSeed?: number;
}

export interface BattleState {
  id: number;
  /** Start time. Battles of earlier versions have none. */
  startedAt?: number;
  mode: number;
  /** Power of the player's team. */
  power?: number;
  /** Stamina that the battle has cost. */
  stamina?: number;
  /** Rules version at the start. */
  version?: string;
  /** How often the client has resumed the battle after a reload. */
  resumeCount?: number;
  /** Verified result. It is sent again if the client reports the end again. */
  outcome?: { rewards: string; winCamp: number; doubled?: boolean };
  /** Previous battle, whose end another device may still report. */
  previousBattle?: Pick<BattleState, 'id' | 'outcome'>;
}

/** Returns the key of a stored value in memory, such as "5:101". */
const keyOf = (type: number, id: number): string => `${type}:${id}`;
const parseKey = (key: string): number[] => key.split(':').map(Number);

/** Serializes a value. Throws for NaN and Infinity, which JSON would silently store as null. */
function toJson(value: unknown, key: string): string {
  const text = JSON.stringify(value);
  // Without "null" in the text there are no such numbers, so most values needn't be searched.
  if (text.includes('null'))
    JSON.stringify(value, (name, part) => {
      if (typeof part === 'number' && !Number.isFinite(part))
        throw new Error(`${name || 'the content'} of stored value ${key} is ${part}`);
      return part;
    });
  return text;
}

export class Player implements PlayerDataReader {
  readonly uid: number;
  readonly account: string;
  readonly zone: number;
  readonly createdAt: number;
  nickname: string;
  state: PlayerState;
  /** Time of the last request. Infinity at first, so that the first request corrects stored times in the future. */
  lastRequestAt = Number.POSITIVE_INFINITY;
  /** Values as JSON, by `keyOf`. */
  private readonly _valuesByKey = new Map<string, string>();
  /** IDs of the existing values, by type. */
  private readonly _ids = new Map<number, Set<number>>();
  /** Previous JSON of the values that the current request has changed. Empty for new values. */
  private readonly _originalValues = new Map<string, string>();
  private _originalState: string;
  private readonly _changedPublicFields = new Map<number, string>();
  /**
   * What the last `recompute` has read: keys of values such as "5:101", and types such as "5" whose IDs were listed. Null
   * before the first call.
   */
  private _dependencies: Set<string> | null = null;
  /** While `recompute` is running, the same set as `_dependencies`, to which everything that is read is added. */
  private _recordedReads: Set<string> | null = null;

  constructor(row: PlayerRow, store: Pick<Store, 'loadEntries'>) {
    this.uid = row.uid;
    this.account = row.account;
    this.zone = row.zone;
    this.createdAt = row.createdAt;
    this.nickname = row.nickname;
    this.state = JSON.parse(row.state);
    for (const [type, id, value] of store.loadEntries(row.uid)) this.write(type, id, value);
    this._originalState = this.serializeState();
  }

  /** Returns a copy of the value. Call `set` to change it. */
  get<T>({ type, id, defaultValue }: StoredValue<T>): DeepReadonly<T> {
    const key = keyOf(type, id);
    this._recordedReads?.add(key);
    const text = this._valuesByKey.get(key);
    return text === undefined ? (defaultValue() as DeepReadonly<T>) : JSON.parse(text);
  }
  has({ type, id }: StoredValue<unknown>): boolean {
    const key = keyOf(type, id);
    this._recordedReads?.add(key);
    return this._valuesByKey.has(key);
  }
  /** Returns the IDs of the existing values of a type in ascending order. */
  ids({ type }: { type: StoredValueType }): number[] {
    this._recordedReads?.add(String(type));
    return [...(this._ids.get(type) ?? [])].sort((a, b) => a - b);
  }
  /** Returns the existing values of a type in ascending order of their IDs. */
  entries<T>(storedValues: StoredValues<T>): [id: number, value: DeepReadonly<NonNullable<T>>][] {
    return this.ids(storedValues).map((id) => [
      id,
      this.get(storedValues.byId(id)) as DeepReadonly<NonNullable<T>>,
    ]);
  }
  /** Changes a stored value, or deletes it if `value` is null. */
  set<T>({ type, id }: StoredValue<T>, value: DeepReadonly<NoInfer<T>> | null): void {
    this.setText(type, id, value === null ? '' : toJson(value, keyOf(type, id)));
  }
  /** Writes a value, and remembers the previous one until the changes are saved. An empty text deletes the value. */
  private setText(type: number, id: number, text: string): void {
    const key = keyOf(type, id);
    if (!this._originalValues.has(key)) this._originalValues.set(key, this._valuesByKey.get(key) ?? '');
    this.write(type, id, text);
  }
  /** Returns an unused ID for a new value of this type. */
  getUnusedId(storedValues: { type: StoredValueType }): number {
    return (this.ids(storedValues).at(-1) ?? 0) + 1;
  }
  /** Copies all values of another player into this one. */
  copyValues(other: Player): void {
    for (const [key, text] of other._valuesByKey) {
      const [type, id] = parseKey(key);
      this.setText(type, id, text);
    }
  }
  /** Returns all values as JSON, by type and ID. */
  serializeValues(): Record<string, Record<string, string>> {
    const valuesByType: Record<string, Record<string, string>> = {};
    for (const [key, value] of this._valuesByKey) {
      const [type, id] = parseKey(key);
      valuesByType[type] ??= {};
      valuesByType[type][id] = value;
    }
    return valuesByType;
  }

  /** Calls `compute` if the current request has changed a value that `compute` read the last time. */
  recompute(compute: () => void): void {
    if (this._dependencies && !this.hasChangedAny(this._dependencies)) return;
    this._dependencies = new Set();
    this._recordedReads = this._dependencies;
    try {
      compute();
    } finally {
      this._recordedReads = null;
    }
  }
  private hasChangedAny(dependencies: Set<string>): boolean {
    for (const key of this._originalValues.keys()) {
      const [type] = key.split(':');
      if (dependencies.has(key) || dependencies.has(type)) return true;
    }
    return false;
  }

  /** Notifies the client of a change in the player's public data. */
  pushPublicField(key: number, value: string): void {
    this._changedPublicFields.set(key, value);
  }

  /** Saves the changes of the current request, and returns them for the client. */
  save(store: Store): { changedEntries: StoredEntry[]; changedPublicFields: [number, string][] } {
    const changedEntries: StoredEntry[] = [];
    for (const [key, originalValue] of this._originalValues) {
      const value = this._valuesByKey.get(key) ?? '';
      if (value === originalValue) continue;
      const [type, id] = parseKey(key);
      changedEntries.push([type, id, value]);
      store.saveEntry(this.uid, type, id, value);
    }
    const state = this.serializeState();
    if (state !== this._originalState) store.saveState(this.uid, this.nickname, this.state);
    const changedPublicFields = [...this._changedPublicFields];
    this._originalValues.clear();
    this._changedPublicFields.clear();
    this._originalState = state;
    return { changedEntries, changedPublicFields };
  }
  private serializeState(): string {
    return this.nickname + JSON.stringify(this.state);
  }

  /** Updates the maps only. An empty text deletes the value. */
  private write(type: number, id: number, value: string): void {
    let ids = this._ids.get(type);
    if (!ids) {
      ids = new Set();
      this._ids.set(type, ids);
    }
    if (value === '') {
      this._valuesByKey.delete(keyOf(type, id));
      ids.delete(id);
    } else {
      this._valuesByKey.set(keyOf(type, id), value);
      ids.add(id);
    }
  }
}
