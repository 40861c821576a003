/** Named locks: locked while any key is held. The change callback hears every key that comes or goes. */
export class StateLock {
  private _keys = new Set<unknown>();

  constructor(
    private _onChange: ((lock: StateLock) => void) | null = null,
    private _target: unknown = null,
  ) {}

  setLock(key: unknown, on: boolean): void {
    if (this._keys.has(key) === on) return;
    if (on) this._keys.add(key);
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

  // Unused so far: for whoever opens a lock whatever keys are held.
  clearLock(): void {
    if (!this.isLock()) return;
    this._keys.clear();
    this._onChange?.call(this._target, this);
  }
}
