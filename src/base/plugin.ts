/** Base class of plugins, which are activated and deactivated: the rules and views of a battle. */
export abstract class AppPluginBase {
  private _disposed = false;

  // Hooks for subclasses. Each runs for all plugins before the next one.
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
