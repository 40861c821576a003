interface Entry<K, V> {
  key: K;
  value: V;
}

/**
 * A map in insertion order. Keys are compared as strings, so 1 and "1" are the same. Setting null removes an entry.
 * `forEach` iterates over a snapshot of the keys: added entries aren't visited, and removed ones are skipped.
 */
export class HashMap<K, V> {
  private readonly _entries = new Map<string, Entry<K, V>>();
  /**
   * Keys of the current `forEach`. Reused, because battles iterate in every tick. Nested calls create their own array.
   */
  private readonly _keys: string[] = [];
  private _isIterating = false;

  get size(): number {
    return this._entries.size;
  }

  get(key: K): V | null {
    return this._entries.get(String(key))?.value ?? null;
  }

  set(key: K, value: V | null | undefined): void {
    const textKey = String(key);
    const entry = this._entries.get(textKey);
    if (value === null || value === undefined) this._entries.delete(textKey);
    else if (entry) entry.value = value;
    else this._entries.set(textKey, { key, value });
  }

  remove(key: K): void {
    this._entries.delete(String(key));
  }

  /** Stops when the callback returns true. */
  forEach(callback: (key: K, value: V) => unknown): void {
    if (this._entries.size === 0) return;
    const isNested = this._isIterating;
    const keys = isNested ? [] : this._keys;
    for (const key of this._entries.keys()) keys.push(key);
    this._isIterating = true;
    try {
      for (const key of keys) {
        const entry = this._entries.get(key);
        if (entry !== undefined && callback(entry.key, entry.value) === true) return;
      }
    } finally {
      keys.length = 0;
      this._isIterating = isNested;
    }
  }

  dispose(): void {
    this._entries.clear();
  }

  // All below is unused so far, meant for callers that announce nested iterations. Does nothing, because `forEach`
  // detects them.
  _markNeedRecursive(): void {}
}
