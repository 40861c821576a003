// Runs rules on copies of the stored players, to see what a request changes and requires. All changes are rolled
// back.

import { isDeepStrictEqual } from 'node:util';
import type { DeepReadonly, StoredValue, StoredValueType } from '../../src/base/ids';
import type { MineCell } from '../../src/data/storedValues';
import * as families from '../../src/data/storedValues';
import { Clock } from '../clock';
import type { ServerContext, TransactionContext } from '../net/requestContext';
import { RequestError } from '../net/requestHandler';
import { Player } from '../player/player';
import type { PlayerRow, StoredEntry } from '../player/store';
import type { createTestGame } from './game';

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
/** A number in a stored value, or in an object inside of it. */
export interface NumericField {
  storedValue: StoredValue<unknown>;
  path: readonly string[];
  value: number;
}

/** Greater numbers are timestamps. */
export const FIRST_TIME = 1e11;
const YEAR_MS = 366 * 86_400_000;
const MAX_PRINTED_LENGTH = 1500;
/** Limit for the parts of longer values. */
const MAX_PART_LENGTH = 150;
/** Nesting depth of the parts that are printed. */
const MAX_DEPTH = 3;
const SECRET = /\b[0-9a-f]{24}\b/g;
/** Longer lists contain IDs, not amounts. */
const MAX_PROBED_LENGTH = 3;
/** Fields that contain IDs or enum values instead of amounts. */
const IDS = /(id|type|index|state)$/i;

/** Returns a name such as "Camps:6", or "Sign.count" if the value has one. */
export function nameOfValue({ type, id }: Pick<StoredValue<unknown>, 'type' | 'id'>): string {
  for (const [name, family] of Object.entries(families)) {
    if (typeof family !== 'object' || !('type' in family) || family.type !== type) continue;
    const member = Object.entries(family).find(
      ([, storedValue]) => typeof storedValue === 'object' && (storedValue as StoredValue<unknown>).id === id,
    );
    return member ? `${name}.${member[0]}` : `${name}:${id}`;
  }
  return `${type}:${id}`;
}

export const nameOfField = ({ storedValue, path }: Pick<NumericField, 'storedValue' | 'path'>): string =>
  [nameOfValue(storedValue), ...path].join('.');

/**
 * Formats a value for snapshots: times as seconds from now, players by ID. Omits secrets, and power, which changes
 * with the balance. Shortens long values.
 */
export function print(value: unknown, maxLength = MAX_PRINTED_LENGTH, depth = MAX_DEPTH): string {
  if (value === undefined) return 'none';
  const text = JSON.stringify(value, (name, part) => {
    if (/^(force|battleNumber|power|propValue)$/.test(name)) return undefined;
    if (/^(senderInfo|recverInfo)$/.test(name)) return part && `player ${part.userUID}`;
    return typeof part === 'number' && part > FIRST_TIME ? printTime(part) : part;
  })
    .replace(/"(now[^"]*)"/g, '$1')
    .replace(SECRET, '…');
  if (text.length <= maxLength) return text;
  if (typeof value !== 'object' || value === null || depth === 0) return '…';
  const printPart = (part: unknown): string => print(part, MAX_PART_LENGTH, depth - 1);
  if (Array.isArray(value)) return `[${value.length}: ${printPart(value[0])}, …]`;
  const parts = Object.entries(value).map(([name, part]) => `"${name}":${printPart(part)}`);
  return `{${parts.join()}}`;
}
const printTime = (time: number): string => {
  const seconds = (time - Clock.now()) / 1000;
  return seconds === 0 ? 'now' : `now${seconds > 0 ? '+' : ''}${seconds}s`;
};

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

/** Yields all numbers in a value that can be amounts. */
function* numbersIn(
  value: unknown,
  path: readonly string[] = [],
): Generator<Omit<NumericField, 'storedValue'>> {
  if (typeof value === 'number') yield { path, value };
  if (typeof value !== 'object' || value === null) return;
  if (Array.isArray(value) && value.length > MAX_PROBED_LENGTH) return;
  for (const [key, part] of Object.entries(value)) if (!IDS.test(key)) yield* numbersIn(part, [...path, key]);
}
/** Records all numbers that are read from a player from now on. Ignores values that were written before. */
function recordReads(player: Player): Map<string, NumericField> {
  const read = new Map<string, NumericField>();
  const written = new Set<string>();
  const { get, set } = player;
  player.get = (storedValue) => {
    const value = get.call(player, storedValue) as DeepReadonly<any>;
    const name = nameOfValue(storedValue);
    if (!written.has(name))
      for (const field of numbersIn(value)) read.set(`${name}.${field.path}`, { storedValue, ...field });
    return value;
  };
  player.set = (storedValue, value) => {
    written.add(nameOfValue(storedValue));
    set.call(player, storedValue, value as never);
  };
  return read;
}

/** Returns a copy of a value in which the number at `path` is replaced. */
export function replaceNumber(value: unknown, [key, ...path]: readonly string[], number: number): unknown {
  if (key === undefined) return number;
  const copy: any = Array.isArray(value) ? [...value] : { ...(value as object) };
  copy[key] = replaceNumber(copy[key], path, number);
  return copy;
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

/** Thrown to roll back a run that has succeeded. */
class Rollback extends Error {}

/** Creates a sandbox with the players as they are stored now. `resetRandom` is called before each run. */
export function createSandbox({ uid, game }: ReturnType<typeof createTestGame>, resetRandom: () => void) {
  const { store, settings } = game;
  const rows = new Map<number, PlayerRow | undefined>();
  const entriesByPlayer = new Map<number, StoredEntry[]>();
  const cachedStore = {
    loadEntries(id: number): StoredEntry[] {
      if (!entriesByPlayer.has(id)) entriesByPlayer.set(id, store.loadEntries(id));
      return entriesByPlayer.get(id)!;
    },
  };
  const copyOf = (id: number): Player | null => {
    if (!rows.has(id)) rows.set(id, store.findByUid(id));
    const row = rows.get(id);
    return row ? new Player(row, cachedStore) : null;
  };

  /** Prepares the player, runs the work and rolls everything back. */
  function runAndRollBack<T>(
    prepare: Work,
    work: (context: TransactionContext, players: Map<number, Player>, pushes: string[]) => T,
  ): T {
    const players = new Map<number, Player>();
    const pushes: string[] = [];
    const contextOf = (id: number): TransactionContext => ({
      player: server.player(id)!,
      now: Clock.now(),
      server,
      isTransaction: true,
    });
    const server: ServerContext = {
      store,
      settings,
      player(id) {
        const player = players.get(id) ?? copyOf(id);
        if (player) players.set(id, player);
        return player;
      },
      isOnline: () => false,
      push: (to, name, values) => void pushes.push(`${name} to ${to} ${print(values)}`),
      pushToAll: (_zone, name, values) => void pushes.push(`${name} to all ${print(values)}`),
      runForPlayer(id, _name, callback) {
        callback(contextOf(id));
        return {};
      },
    };
    let result: T;
    try {
      store.transactions.savepoint(() => {
        const context = contextOf(uid);
        resetRandom();
        prepare(context);
        pushes.length = 0;
        resetRandom();
        result = work(context, players, pushes);
        throw new Rollback();
      });
    } catch (error) {
      if (!(error instanceof Rollback)) throw error;
    }
    return result!;
  }

  const sharedData = (): Record<string, unknown> =>
    Object.fromEntries(
      store.db
        .all<{ collection: string; id: string; value: string }>('SELECT * FROM shared')
        .map(({ collection, id, value }) => [`${collection}:${id}`, JSON.parse(value)]),
    );
  const getOrders = (): object[] => store.db.all('SELECT uid, billId, price FROM orders');
  const stateOf = (player: Player | null): Record<string, unknown> => {
    if (!player) return {};
    const values: Record<string, unknown> = {};
    for (const [type, valuesOfType] of Object.entries(player.serializeValues()))
      for (const [id, text] of Object.entries(valuesOfType)) {
        const name = nameOfValue({ type: Number(type) as StoredValueType, id: Number(id) });
        const value: unknown = JSON.parse(text);
        values[name] = isMineLine(value) ? formatMineLine(value) : value;
      }
    return { ...values, state: structuredClone(player.state), nickname: player.nickname };
  };

  const run = (prepare: Work, work: Work): Outcome =>
    runAndRollBack(prepare, (context, players, pushes) => {
      const { player } = context;
      const [before, shared, orders] = [stateOf(player), sharedData(), getOrders()];
      const read = recordReads(player);
      player.pushPublicField = (key, value) => void pushes.push(`info ${key} to ${uid} ${print(value)}`);
      let answer: unknown;
      let isRejected = false;
      try {
        answer = work(context);
      } catch (error) {
        if (!(error instanceof RequestError)) throw error;
        isRejected = true;
        answer = error.message;
      }
      const changes = [
        ...compare('', before, stateOf(player)),
        ...compare('shared', shared, sharedData()),
        ...compare('orders', orders, getOrders()),
      ];
      for (const [id, other] of players)
        if (id !== uid) changes.push(...compare(`player ${id}`, stateOf(copyOf(id)), stateOf(other)));
      return { answer, isRejected, changes, pushes, read: [...read.values()] };
    });

  /** Returns whether the work succeeds after a number of the player is changed. */
  const isGranted = (
    prepare: Work,
    work: Work,
    { storedValue, path }: NumericField,
    number: number,
  ): boolean =>
    runAndRollBack(
      (context) => {
        prepare(context);
        context.player.set(storedValue, replaceNumber(context.player.get(storedValue), path, number));
      },
      (context) => {
        try {
          work(context);
          return true;
        } catch {
          return false;
        }
      },
    );

  /** Finds the range of a number in which the work succeeds, by binary search. Null means unlimited. */
  function limitsOf(
    prepare: Work,
    work: Work,
    field: NumericField,
  ): { min: number | null; max: number | null } {
    const { value } = field;
    const isTime = value > FIRST_TIME;
    const search = (rejected: number): number | null => {
      if (rejected === value || isGranted(prepare, work, field, rejected)) return null;
      let [rejectedValue, grantedValue] = [rejected, value];
      while (Math.abs(grantedValue - rejectedValue) > 1) {
        const middle = Math.floor((rejectedValue + grantedValue) / 2);
        if (isGranted(prepare, work, field, middle)) grantedValue = middle;
        else rejectedValue = middle;
      }
      return grantedValue;
    };
    return {
      min: search(isTime ? value - YEAR_MS : Math.min(value, 0)),
      max: search(isTime ? value + YEAR_MS : 10 * value + 1000),
    };
  }

  return { run, limitsOf };
}
