/** Compares an item with the searched position: 0 if equal, above 0 if the position is after the item, or below 0. */
type Comparator<T> = (item: T) => number;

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

  /** Returns the first matching item, or null instead of undefined. */
  find<T>(list: readonly T[], test: (item: T) => boolean): T | null {
    return list.find(test) ?? null;
  },

  filter<T>(list: readonly T[], test: (item: T) => boolean): T[] {
    return list.filter(test);
  },

  /** Returns the index of the matching item, or -1. */
  binarySearch<T>(list: readonly T[], compareTo: Comparator<T>): number {
    let low = 0;
    let high = list.length - 1;
    while (low < high) {
      const mid = (low + high) >> 1;
      const order = compareTo(list[mid]);
      if (order === 0) return mid;
      // Above 0: the searched position is after `mid`.
      if (order > 0) low = mid + 1;
      else high = mid;
    }
    return low < list.length && compareTo(list[low]) === 0 ? low : -1;
  },

  /** Returns where to insert an item: before all equal ones, or after them if `first` is false. */
  binarySearchForInsert<T>(list: readonly T[], compareTo: Comparator<T>, first = true): number {
    let low = 0;
    let high = list.length;
    while (low < high) {
      const mid = (low + high) >> 1;
      const order = compareTo(list[mid]);
      if (order > 0 || (order === 0 && !first)) low = mid + 1;
      else high = mid;
    }
    return low;
  },

  removeAt<T>(list: T[], index: number): void {
    list.splice(index, 1);
  },

  remove<T>(list: T[], item: T): void {
    const index = list.indexOf(item);
    if (index >= 0) list.splice(index, 1);
  },

  /** Maps the items by key. Later items replace earlier ones. */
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
      const group = map.get(key) ?? new Map<S, T>();
      group.set(subKeyOf(item), item);
      map.set(key, group);
    }
    return map;
  },
};
