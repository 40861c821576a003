/** A lock that is closed while any key is set. Calls `_onChange` whenever a key is set or removed. */
export class StateLock {
  private _keys = new Set<unknown>();

  constructor(
    private _onChange: ((lock: StateLock) => void) | null = null,
    private _target: unknown = null,
  ) {}

  setLock(key: unknown, isLocked: boolean): void {
    if (this._keys.has(key) === isLocked) return;
    if (isLocked) this._keys.add(key);
    else this._keys.delete(key);
    this._onChange?.call(this._target, this);
  }

  isLock(): boolean {
    return this._keys.size > 0;
  }

  dispose(): void {
    this._keys.clear();
    this._onChange = null;
    this._target = null;
  }

  // All below is unused so far, meant for code that removes all keys.
  clearLock(): void {
    if (!this.isLock()) return;
    this._keys.clear();
    this._onChange?.call(this._target, this);
  }
}
