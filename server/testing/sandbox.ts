// Runs rules on copies of the stored players, to see what a request changes and requires. All changes are rolled
// back.

import { isDeepStrictEqual } from 'node:util';
import type { StoredValueType } from '../../src/base/ids';
import type { MineCell } from '../../src/data/storedValues';
import { Clock } from '../clock';
import type { GameServer } from '../game';
import type { ServerContext, TransactionContext } from '../net/requestContext';
import { RequestError } from '../net/requestHandler';
import { Player } from '../player/player';
import type { PlayerRow, Store, StoredEntry } from '../player/store';
import { type NumericField, recordReads, replaceNumber } from './numericFields';
import { FIRST_TIME, nameOfValue, print } from './printValues';

export type Work = (context: TransactionContext) => unknown;
export interface Change {
  name: string;
  before: unknown;
  after: unknown;
}
export interface Outcome {
  /** Return value of the work, or the reason if it was rejected. */
  answer: unknown;
  isRejected: boolean;
  changes: Change[];
  pushes: string[];
  /** All numbers that the work has read. */
  read: NumericField[];
}

const YEAR_MS = 366 * 86_400_000;

/** Yields all fields that differ. */
function* compare(name: string, before: unknown, after: unknown): Generator<Change> {
  if (isDeepStrictEqual(before, after)) return;
  const isRecord = (value: unknown): value is Record<string, unknown> =>
    typeof value === 'object' && value !== null;
  if (!isRecord(before) || !isRecord(after) || Array.isArray(before) !== Array.isArray(after)) {
    yield { name, before, after };
    return;
  }
  for (const key of new Set([...Object.keys(before), ...Object.keys(after)]))
    yield* compare(name ? `${name}.${key}` : key, before[key], after[key]);
}

const isMineLine = (value: any): value is MineCell[] => value?.[0]?.brokenNum !== undefined;
/**
 * Formats a line of the mine as "3: 1×2 (4×1)": the depth, then kind and remaining hits of each cell, in parentheses if it
 * isn't reachable.
 */
function formatMineLine(cells: MineCell[]): string {
  const cellTexts = cells.map(({ configId, brokenNum, reachable }) =>
    reachable ? `${configId}×${brokenNum}` : `(${configId}×${brokenNum})`,
  );
  return `${cells[0].depth}: ${cellTexts.join(' ')}`;
}

/** Returns all data of a player by name, to compare them later. */
function getPlayerData(player: Player | null): Record<string, unknown> {
  if (!player) return {};
  const values: Record<string, unknown> = {};
  for (const [type, valuesOfType] of Object.entries(player.serializeValues()))
    for (const [id, text] of Object.entries(valuesOfType)) {
      const name = nameOfValue({ type: Number(type) as StoredValueType, id: Number(id) });
      const value: unknown = JSON.parse(text);
      values[name] = isMineLine(value) ? formatMineLine(value) : value;
    }
  return { ...values, state: structuredClone(player.state), nickname: player.nickname };
}

/** Returns the data that don't belong to a single player. */
function getSharedData({ db }: Store): Record<string, unknown> {
  const rows = db.all<{ collection: string; id: string; value: string }>('SELECT * FROM shared');
  return {
    shared: Object.fromEntries(
      rows.map(({ collection, id, value }) => [`${collection}:${id}`, JSON.parse(value)]),
    ),
    orders: db.all('SELECT uid, billId, price FROM orders'),
  };
}

/** Server of a single run. Lists push messages instead of sending them. */
class SandboxServer implements ServerContext {
  readonly store: Store;
  readonly settings: ServerContext['settings'];
  /** All players that the run has used. */
  readonly players = new Map<number, Player>();
  readonly pushes: string[] = [];

  constructor(
    { store, settings }: GameServer,
    private readonly _copyPlayer: (uid: number) => Player | null,
  ) {
    this.store = store;
    this.settings = settings;
  }
  contextOf(uid: number): TransactionContext {
    return { player: this.player(uid)!, now: Clock.now(), server: this, isTransaction: true };
  }

  player(uid: number): Player | null {
    const player = this.players.get(uid) ?? this._copyPlayer(uid);
    if (player) this.players.set(uid, player);
    return player;
  }
  isOnline(): boolean {
    return false;
  }
  push(uid: number, name: string, values: object): void {
    this.pushes.push(`${name} to ${uid} ${print(values)}`);
  }
  pushToAll(_zone: number | null, name: string, values: object): void {
    this.pushes.push(`${name} to all ${print(values)}`);
  }
  runForPlayer(uid: number, _name: string, callback: (context: TransactionContext) => void): object {
    callback(this.contextOf(uid));
    return {};
  }
}

/** Thrown to roll back a run that has succeeded. */
class Rollback<T> extends Error {
  constructor(readonly result: T) {
    super();
  }
}

/** Runs requests of one player. All runs start with the players as they were stored when they were first used. */
export class Sandbox {
  private readonly _rows = new Map<number, PlayerRow | undefined>();
  private readonly _entries = new Map<number, StoredEntry[]>();

  /** `resetRandom` is called before each run, so that all runs get the same random numbers. */
  constructor(
    private readonly _game: GameServer,
    private readonly _uid: number,
    private readonly _resetRandom: () => void = () => {},
  ) {}

  /** Prepares the player, runs the work and returns its consequences. */
  run(prepare: Work, work: Work): Outcome {
    return this.runAndRollBack(prepare, (context, { players, pushes, store }) => {
      const { player } = context;
      const dataBefore = getPlayerData(player);
      const sharedDataBefore = getSharedData(store);
      const read = recordReads(player);
      player.pushPublicField = (key, value) =>
        void pushes.push(`info ${key} to ${this._uid} ${print(value)}`);
      const reply = getReply(context, work);
      const changes = [
        ...compare('', dataBefore, getPlayerData(player)),
        ...compare('', sharedDataBefore, getSharedData(store)),
      ];
      for (const [uid, other] of players)
        if (uid !== this._uid)
          changes.push(
            ...compare(`player ${uid}`, getPlayerData(this.copyPlayer(uid)), getPlayerData(other)),
          );
      return { ...reply, changes, pushes, read: [...read.values()] };
    });
  }

  /** Finds the range of a number in which the work succeeds. Null means unlimited. */
  limitsOf(prepare: Work, work: Work, field: NumericField): { min: number | null; max: number | null } {
    const { value } = field;
    const isGranted = (number: number): boolean => this.isGrantedWith(number, field, prepare, work);
    const findLimit = (extreme: number): number | null =>
      extreme === value || isGranted(extreme) ? null : findLastGranted(value, extreme, isGranted);
    const isTime = value > FIRST_TIME;
    return {
      min: findLimit(isTime ? value - YEAR_MS : Math.min(value, 0)),
      max: findLimit(isTime ? value + YEAR_MS : 10 * value + 1000),
    };
  }
  /** Returns whether the work succeeds after a number of the player is changed. */
  private isGrantedWith(
    number: number,
    { storedValue, path }: NumericField,
    prepare: Work,
    work: Work,
  ): boolean {
    const prepareNumber: Work = (context) => {
      prepare(context);
      const { player } = context;
      player.set(storedValue, replaceNumber(player.get(storedValue), path, number));
    };
    return this.runAndRollBack(prepareNumber, (context) => {
      try {
        work(context);
        return true;
      } catch {
        return false;
      }
    });
  }

  private runAndRollBack<T>(
    prepare: Work,
    work: (context: TransactionContext, server: SandboxServer) => T,
  ): T {
    const server = new SandboxServer(this._game, (uid) => this.copyPlayer(uid));
    try {
      return server.store.transactions.savepoint(() => {
        const context = server.contextOf(this._uid);
        this._resetRandom();
        prepare(context);
        // The preparation must not influence the result by its messages, or by the random numbers that it has used.
        server.pushes.length = 0;
        this._resetRandom();
        throw new Rollback(work(context, server));
      });
    } catch (error) {
      if (error instanceof Rollback) return error.result;
      throw error;
    }
  }

  /** Returns a new copy of a stored player, or null for unknown IDs. Caches the data, because there are thousands of runs. */
  private copyPlayer(uid: number): Player | null {
    const { store } = this._game;
    if (!this._rows.has(uid)) this._rows.set(uid, store.findByUid(uid));
    const row = this._rows.get(uid);
    if (!row) return null;
    if (!this._entries.has(uid)) this._entries.set(uid, store.loadEntries(uid));
    return new Player(row, { loadEntries: () => this._entries.get(uid)! });
  }
}

/** Runs the work. Returns its reply, or the reason if it is rejected. */
function getReply(context: TransactionContext, work: Work): Pick<Outcome, 'answer' | 'isRejected'> {
  try {
    return { answer: work(context), isRejected: false };
  } catch (error) {
    if (!(error instanceof RequestError)) throw error;
    return { answer: error.message, isRejected: true };
  }
}

/** Returns the last number between a granted and a rejected one that is still granted, by binary search. */
function findLastGranted(granted: number, rejected: number, isGranted: (number: number) => boolean): number {
  let [lastGranted, firstRejected] = [granted, rejected];
  while (Math.abs(lastGranted - firstRejected) > 1) {
    const middle = Math.floor((firstRejected + lastGranted) / 2);
    if (isGranted(middle)) lastGranted = middle;
    else firstRejected = middle;
  }
  return lastGranted;
}
