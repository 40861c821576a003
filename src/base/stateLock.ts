/** A lock that is closed while any key is set. Calls `_onChange` whenever a key is set or removed. */
export class StateLock {
  /** Created with the first key, because most locks are never closed. */
  private _keys: Set<unknown> | null = null;

  constructor(
    private _onChange: ((lock: StateLock) => void) | null = null,
    private _target: unknown = null,
  ) {}

  setLock(key: unknown, isLocked: boolean): void {
    this._keys ??= new Set();
    if (this._keys.has(key) === isLocked) return;
    if (isLocked) this._keys.add(key);
    else this._keys.delete(key);
    this._onChange?.call(this._target, this);
  }

  /** True while any key is set. */
  isLock(): boolean {
    return this._keys !== null && this._keys.size > 0;
  }

  dispose(): void {
    this._keys = null;
    this._onChange = null;
    this._target = null;
  }

  // All below is unused so far, meant for code that removes all keys.
  clearLock(): void {
    if (!this.isLock()) return;
    this._keys = null;
    this._onChange?.call(this._target, this);
  }
}
