/**
 * A map in the order of insertion. `forEach` walks a snapshot of its keys: entries added meanwhile are not
 * visited, removed ones are skipped. Setting null removes; replacing keeps the place.
 */
export class HashMap<K = any, V = any> {
  private _items = new Map<K, V>();

  get size(): number {
    return this._items.size;
  }

  get(key: K): V | null {
    return this._items.get(key) ?? null;
  }

  set(key: K, value: V | null | undefined): void {
    if (value === null || value === undefined) this._items.delete(key);
    else this._items.set(key, value);
  }

  remove(key: K): void {
    this._items.delete(key);
  }

  /** Stops when the callback returns true. */
  forEach(callback: (key: K, value: V) => unknown): void {
    for (const key of [...this._items.keys()]) {
      const value = this._items.get(key);
      if (value !== undefined && callback(key, value) === true) return;
    }
  }

  /** Every walk has its own snapshot, so nested walks need no announcement; kept for callers that announce. */
  _markNeedRecursive(): void {}

  dispose(): void {
    this._items.clear();
  }
}
