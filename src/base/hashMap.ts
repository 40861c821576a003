interface Item<K, V> {
  key: K;
  value: V;
}

/**
 * A map in the order of insertion; keys are compared as texts, so 1 and "1" are the same. `forEach` walks a snapshot
 * of the keys: entries added meanwhile are not visited, removed ones are skipped. Setting null removes; replacing
 * keeps the place.
 */
export class HashMap<K = any, V = any> {
  private readonly _items = new Map<string, Item<K, V>>();
  /** Keys of the walk under way; walks inside it take a list of their own. */
  private readonly _keys: string[] = [];
  private _walking = false;

  get size(): number {
    return this._items.size;
  }

  get(key: K): V | null {
    return this._items.get(String(key))?.value ?? null;
  }

  set(key: K, value: V | null | undefined): void {
    const name = String(key);
    const item = this._items.get(name);
    if (value === null || value === undefined) this._items.delete(name);
    else if (item) item.value = value;
    else this._items.set(name, { key, value });
  }

  remove(key: K): void {
    this._items.delete(String(key));
  }

  /** Stops when the callback returns true. */
  forEach(callback: (key: K, value: V) => unknown): void {
    if (this._items.size === 0) return;
    const inner = this._walking;
    const keys = inner ? [] : this._keys;
    for (const key of this._items.keys()) keys.push(key);
    this._walking = true;
    try {
      for (const key of keys) {
        const item = this._items.get(key);
        if (item !== undefined && callback(item.key, item.value) === true) return;
      }
    } finally {
      keys.length = 0;
      this._walking = inner;
    }
  }

  dispose(): void {
    this._items.clear();
  }

  // Unused so far: for callers that announce a walk inside a walk. They needn't.
  _markNeedRecursive(): void {}
}
