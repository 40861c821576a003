/** Base class of plugins, which are activated and deactivated: the rules and views of a battle. */
export abstract class AppPluginBase {
  private _isDisposed = false;

  // Hooks for subclasses. Each runs for all plugins before the next one.
  onInit(): void {}
  onActive(): void {}
  onDeactive(): void {}

  dispose(): void {
    this._isDisposed = true;
  }

  hasDisposed(): boolean {
    return this._isDisposed;
  }
}
