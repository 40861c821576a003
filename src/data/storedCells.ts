// Functions that define the stored values of a player, called cells: see cells.ts.

import { createDuplicateCheck } from '../base/duplicateCheck';
import type { StoredCell, StoredCellType } from '../base/ids';

/** Creates a cell, or a function that does. `defineStoredCells` calls it with the type. */
type CellFactory<T> = (type: StoredCellType) => T;

/** Creates a single cell. `id` is unique within its type. */
export const singleCell =
  <T>(id: number, getDefault: () => T): CellFactory<StoredCell<T>> =>
  (type) => ({ type, id, defaultValue: getDefault });
export const numberCell = (id: number, defaultValue = 0) => singleCell(id, () => defaultValue);
export const listCell = <T = number>(id: number) => singleCell<T[]>(id, () => []);
/** Creates a cell for each hero, shop, mail … `toCellId` converts the key to the cell's ID if they differ. */
export const cellPerId =
  <T>(
    getDefault: (key: number) => T,
    toCellId = (key: number): number => key,
  ): CellFactory<(key: number) => StoredCell<T>> =>
  (type) =>
  (key) => ({ type, id: toCellId(key), defaultValue: getDefault.bind(null, key) });
/** Creates a counter for each key. */
export const counterPerId = cellPerId(() => 0);
/** Creates a cell for each key, which is null by default. */
export const nullableCellPerId = <T>() => cellPerId<T | null>(() => null);

/**
 * Cells that are reset every day. server/rules/common/dailyReset.ts resets parts of others, such as `LotteryPools`.
 */
export const dailyCells: StoredCell<any>[] = [];
export const resetDaily =
  <T>(factory: CellFactory<StoredCell<T>>): CellFactory<StoredCell<T>> =>
  (type) => {
    const cell = factory(type);
    dailyCells.push(cell);
    return cell;
  };

const checkType = createDuplicateCheck('type');

/** Defines stored values of the same type. Throws if the type or an ID is used twice. */
export function defineStoredCells<M extends Record<string, CellFactory<unknown>>>(type: number, members: M) {
  checkType(type, `{ ${Object.keys(members).join(', ')} }`);
  const checkId = createDuplicateCheck('id');
  const entries = Object.entries(members).map(([name, factory]) => {
    const cell = factory(type as StoredCellType);
    if (typeof cell === 'object') checkId((cell as StoredCell<unknown>).id, name);
    return [name, cell];
  });
  return { type, ...Object.fromEntries(entries) } as { readonly type: StoredCellType } & {
    readonly [Name in keyof M]: ReturnType<M[Name]>;
  };
}
