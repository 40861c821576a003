/** Base of everything that is switched on for a while: a battle's rules and its views. */
export abstract class AppPluginBase {
  private _disposed = false;

  onInit(): void {}
  onActive(): void {}
  onDeactive(): void {}

  dispose(): void {
    this._disposed = true;
  }

  hasDisposed(): boolean {
    return this._disposed;
  }
}
