// One player's data while a request works on it. Changes are collected, to be kept together at its end.

import type { Cell, CellFamily, CellReader, CellType, DeepReadonly } from '../../src/base/ids';
import type { CellRow, PlayerRow, Store } from './store';

export interface Profile {
  headPortrait?: string;
  headPortraitFrame?: string;
  level?: number;
  power?: number;
  fashionId?: number;
  inviter?: number;
  /** Start of the last day whose resets were made. */
  day?: number;
  /** A day of the month to which the pass belongs, while the clock is behind that month. */
  passDay?: number;
  muted?: boolean;
  /** Materials that ran out last: the player gets them back when the clock was only ahead. */
  ended?: { type: number; mId: number; expiredTime: number }[];
  /** The last battle that was started. */
  battle?: BattleState;
  /** Seed of a run up the tower. It decides which cards are offered, and the chance in the battle on each floor. */
  towerSeed?: number;
  /** Orders that wait for their payment, and the number of the last one. */
  orders?: Order[];
  lastOrder?: number;
}

export interface Order {
  id: number;
  billId: number;
  sign: string;
  /** The price that the player has seen, whatever the product costs by now. Older orders have none. */
  price?: number;
}

export interface BattleState {
  id: number;
  /** When it began; battles of earlier versions don't tell. */
  began?: number;
  mode: number;
  /** Power of the team that fights. */
  power?: number;
  /** What it has cost, and by which rules it is fought. */
  stamina?: number;
  version?: string;
  /** Once it is over: what the player was told, and is told again when the end is sent again. */
  verdict?: { rewards: string; winCamp: number; doubled?: boolean };
  /** The battle before this one, whose end another device may send again. */
  before?: Pick<BattleState, 'id' | 'verdict'>;
}

const keyOf = (type: number, id: number): string => `${type}:${id}`;

/** Fails for NaN, which comes of fields that older data don't have: it would be written as null, and stay for ever. */
function toJson(value: unknown, key: string): string {
  const text = JSON.stringify(value);
  if (text.includes('null'))
    JSON.stringify(value, (name, part) => {
      if (Number.isNaN(part)) throw new Error(`${name || 'the value'} of cell ${key} is no number`);
      return part;
    });
  return text;
}

export class Player implements CellReader {
  readonly uid: number;
  readonly account: string;
  readonly zone: number;
  readonly created: number;
  nickname: string;
  profile: Profile;
  /** The time of the last turn. Before the first one nobody knows which clock has written the data. */
  lastRequestAt = Number.POSITIVE_INFINITY;
  private readonly _cells = new Map<string, string>();
  private readonly _ids = new Map<number, Set<number>>();
  /** The values that the running request has changed, as they were before. */
  private readonly _before = new Map<string, string>();
  private _stateBefore: string;
  private readonly _infos = new Map<number, string>();
  /** Cells that the last `recompute` has read: keys of single ones, and types that were listed. */
  private _dependencies: Set<string> | null = null;
  private _isComputing = false;

  constructor(row: PlayerRow, store: Store) {
    this.uid = row.uid;
    this.account = row.account;
    this.zone = row.zone;
    this.created = row.created;
    this.nickname = row.nickname;
    this.profile = JSON.parse(row.profile);
    for (const [type, id, value] of store.cellsOf(row.uid)) this.write(type, id, value);
    this._before.clear();
    this._stateBefore = this.publicState();
  }

  /** A copy: only `set` changes what is stored. */
  get<T>({ type, id, defaultValue }: Cell<T>): DeepReadonly<T> {
    const key = keyOf(type, id);
    if (this._isComputing) this._dependencies!.add(key);
    const text = this._cells.get(key);
    return text === undefined ? (defaultValue() as DeepReadonly<T>) : JSON.parse(text);
  }
  has({ type, id }: Cell<unknown>): boolean {
    if (this._isComputing) this._dependencies!.add(keyOf(type, id));
    return this._cells.has(keyOf(type, id));
  }
  /** Ascending. */
  ids({ type }: { type: CellType }): number[] {
    if (this._isComputing) this._dependencies!.add(String(type));
    return [...(this._ids.get(type) ?? [])].sort((a, b) => a - b);
  }
  all<T>(cells: CellFamily<T>): [id: number, value: DeepReadonly<NonNullable<T>>][] {
    return this.ids(cells).map((id) => [id, this.get(cells.at(id)) as DeepReadonly<NonNullable<T>>]);
  }
  /** Null deletes. */
  set<T>({ type, id }: Cell<T>, value: DeepReadonly<NoInfer<T>> | null): void {
    this.setText(type, id, value === null ? '' : toJson(value, keyOf(type, id)));
  }
  private setText(type: number, id: number, text: string): void {
    const key = keyOf(type, id);
    if (!this._before.has(key)) this._before.set(key, this._cells.get(key) ?? '');
    this.write(type, id, text);
  }
  /** An id that no cell of the type has. */
  freeId(cells: { type: CellType }): number {
    return (this.ids(cells).at(-1) ?? 0) + 1;
  }
  copy(other: Player): void {
    for (const [key, text] of other._cells) {
      const [type, id] = key.split(':').map(Number);
      this.setText(type, id, text);
    }
  }
  allCells(): Record<string, Record<string, string>> {
    const all: Record<string, Record<string, string>> = {};
    for (const [key, value] of this._cells) {
      const [type, id] = key.split(':');
      all[type] ??= {};
      all[type][id] = value;
    }
    return all;
  }

  /** Whether the running request has written anything. */
  get hasChanged(): boolean {
    return this._before.size > 0;
  }

  /** Calls `compute` if the running request has written a cell that it read the last time. */
  recompute(compute: () => void): void {
    const known = this._dependencies;
    const isCurrent = (key: string): boolean => !known!.has(key) && !known!.has(key.split(':')[0]);
    if (known && [...this._before.keys()].every(isCurrent)) return;
    this._dependencies = new Set();
    this._isComputing = true;
    try {
      compute();
    } finally {
      this._isComputing = false;
    }
  }

  /** Tells the client of a change in the public record. */
  pushInfo(key: number, value: string): void {
    this._infos.set(key, value);
  }

  /** Keeps what the running request has changed, and answers it. */
  save(store: Store): { cells: CellRow[]; infos: [number, string][] } {
    const cells: CellRow[] = [];
    for (const [key, before] of this._before) {
      const value = this._cells.get(key) ?? '';
      if (value === before) continue;
      const [type, id] = key.split(':').map(Number);
      cells.push([type, id, value]);
      store.saveCell(this.uid, type, id, value);
    }
    const state = this.publicState();
    if (state !== this._stateBefore) store.saveProfile(this.uid, this.nickname, this.profile);
    const infos = [...this._infos];
    this._before.clear();
    this._infos.clear();
    this._stateBefore = state;
    return { cells, infos };
  }
  private publicState(): string {
    return this.nickname + JSON.stringify(this.profile);
  }

  private write(type: number, id: number, value: string): void {
    let ids = this._ids.get(type);
    if (!ids) this._ids.set(type, (ids = new Set()));
    if (value === '') {
      this._cells.delete(keyOf(type, id));
      ids.delete(id);
    } else {
      this._cells.set(keyOf(type, id), value);
      ids.add(id);
    }
  }
}
