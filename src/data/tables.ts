import type { ConfigParser } from './configParser';
import type { TableName, TableRow, TableWithIds } from './rows';

/** Access to all configuration tables. Lookups are built on first use, and cached. */
export class DataService {
  static readonly instance = new DataService();
  private _parser: ConfigParser | null = null;
  /** Incremented when the tables are replaced, which invalidates all cached lookups. */
  version = 0;

  setupData(parser: ConfigParser): void {
    this._parser = parser;
    this.version++;
  }
  getConfigData<K extends TableName>(table: K): readonly TableRow<K>[] | null {
    return this._parser?.getData(table) ?? null;
  }
}

export function rowsOf<K extends TableName>(table: K): readonly TableRow<K>[] {
  return DataService.instance.getConfigData(table) ?? [];
}

/** Returns the only row of a settings table. */
export function settingsOf<K extends TableName>(table: K): TableRow<K> {
  return rowsOf(table)[0];
}

/** Caches the result of `build` until the tables are replaced. */
export function cacheByTables<T>(build: () => T): () => Readonly<T> {
  let version = -1;
  let value: T;
  return () => {
    const { version: currentVersion } = DataService.instance;
    if (version !== currentVersion) {
      value = build();
      version = currentVersion;
    }
    return value;
  };
}

export type Key = number | string;

/** Returns a function that finds a row by its key. Later rows replace earlier ones with the same key. */
export function indexBy<K extends TableName>(
  table: K,
  keyOf: (row: TableRow<K>) => Key,
): (id: Key) => TableRow<K> | undefined {
  const map = cacheByTables(() => new Map(rowsOf(table).map((row) => [String(keyOf(row)), row])));
  return (id) => map().get(String(id));
}

/** Returns a function that finds a row by its column `id`. */
export function byId<K extends TableWithIds>(table: K): (id: Key) => TableRow<K> | undefined {
  return indexBy(table, ({ id }) => id);
}

/** Returns a function that finds all rows with a key, in table order or sorted. */
export function groupBy<K extends TableName>(
  table: K,
  keyOf: (row: TableRow<K>) => Key,
  sort?: (a: TableRow<K>, b: TableRow<K>) => number,
): (id: Key) => readonly TableRow<K>[] | undefined {
  const map = cacheByTables(() => {
    const groups = new Map<string, TableRow<K>[]>();
    for (const row of rowsOf(table)) {
      const id = String(keyOf(row));
      const group = groups.get(id);
      if (group) group.push(row);
      else groups.set(id, [row]);
    }
    if (sort) for (const group of groups.values()) group.sort(sort);
    return groups;
  });
  return (id) => map().get(String(id));
}

/** Splits a list, and drops empty parts. */
export function splitList(text: string | number | null | undefined, separator = '#'): string[] {
  return text === null || text === undefined || text === ''
    ? []
    : String(text)
        .split(separator)
        .filter((part) => part !== '');
}
export function splitNumbers(text: string | number | null | undefined, separator = '#'): number[] {
  return splitList(text, separator).map(Number);
}
