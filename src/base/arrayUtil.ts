// Unused so far: for code that searches and changes lists. A search comparison tells where the
// sought place lies, seen from an item: 0 here, positive behind it, negative before it.

type Locate<T> = (item: T) => number;

export const ArrayUtil = {
  copyArray<T>(source: readonly T[], destination: T[]): void {
    destination.length = source.length;
    for (let i = 0; i < source.length; i++) destination[i] = source[i];
  },

  getFloatArray(texts: readonly string[]): number[] {
    return texts.map((text) => Number.parseFloat(text));
  },

  getIntArray(texts: readonly string[]): number[] {
    return texts.map((text) => Number.parseInt(text, 10));
  },

  find<T>(list: readonly T[], test: (item: T) => boolean): T | null {
    return list.find(test) ?? null;
  },

  filter<T>(list: readonly T[], test: (item: T) => boolean): T[] {
    return list.filter(test);
  },

  /** Index of the sought item, or -1. */
  binarySearch<T>(list: readonly T[], locate: Locate<T>): number {
    let low = 0;
    let high = list.length - 1;
    while (low < high) {
      const mid = (low + high) >> 1;
      const side = locate(list[mid]);
      if (side === 0) return mid;
      if (side > 0) low = mid + 1;
      else high = mid;
    }
    return low < list.length && locate(list[low]) === 0 ? low : -1;
  },

  /** Where to insert a new item: before all equal ones, or with `first` off behind them. */
  binarySearchForInsert<T>(list: readonly T[], locate: Locate<T>, first = true): number {
    let low = 0;
    let high = list.length;
    while (low < high) {
      const mid = (low + high) >> 1;
      const side = locate(list[mid]);
      if (side > 0 || (side === 0 && !first)) low = mid + 1;
      else high = mid;
    }
    return low;
  },

  removeAt<T>(list: T[], index: number): void {
    list.splice(index, 1);
  },

  remove<T>(list: T[], item: T): void {
    const at = list.indexOf(item);
    if (at >= 0) list.splice(at, 1);
  },

  /** A later item replaces an earlier one of the same key. */
  list2map<T, K>(list: readonly T[], keyOf: (item: T) => K): Map<K, T> {
    return new Map(list.map((item) => [keyOf(item), item]));
  },

  list2listMap<T, K>(list: readonly T[], keyOf: (item: T) => K, sort?: (a: T, b: T) => number): Map<K, T[]> {
    const map = new Map<K, T[]>();
    for (const item of list) {
      const key = keyOf(item);
      const group = map.get(key);
      if (group) group.push(item);
      else map.set(key, [item]);
    }
    if (sort) for (const group of map.values()) group.sort(sort);
    return map;
  },

  list2subKeyMap<T, K, S>(
    list: readonly T[],
    keyOf: (item: T) => K,
    subKeyOf: (item: T) => S,
  ): Map<K, Map<S, T>> {
    const map = new Map<K, Map<S, T>>();
    for (const item of list) {
      const key = keyOf(item);
      let group = map.get(key);
      if (!group) map.set(key, (group = new Map()));
      group.set(subKeyOf(item), item);
    }
    return map;
  },
};
