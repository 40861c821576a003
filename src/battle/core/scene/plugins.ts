// Plugins contain the rules of a battle. They run in the order of their registration.

import { AppPluginBase } from '../../../base/plugin';
import { reportError } from '../../../base/report';
import type { BattleDispatcher } from './battleDispatcher';
import type { BattleModel } from './battleModel';

/** Base class for a rule of the battle. */
export class BattlePluginBase extends AppPluginBase {
  private _dispatcher: BattleDispatcher;

  constructor(private _model: BattleModel) {
    super();
    this._dispatcher = _model.dispatcher;
  }
  get model(): BattleModel {
    return this._model;
  }
  get dispatcher(): BattleDispatcher {
    return this._dispatcher;
  }
}

export type PluginClass<T extends BattlePluginBase = BattlePluginBase> = new (model: BattleModel) => T;

/** Creates, activates and disposes the plugins of a battle. */
export class BattlePluginMediator {
  private _classes: PluginClass[] = [];
  private _plugins: BattlePluginBase[] | null = [];

  addPlugin(cls: PluginClass, index = -1): void {
    if (this._classes.includes(cls)) reportError(`plugin existed!${cls.name}`);
    else if (index < 0) this._classes.push(cls);
    else this._classes.splice(index, 0, cls);
  }
  replacePlugin(oldPlugin: PluginClass, newPlugin: PluginClass): void {
    const index = this._classes.indexOf(oldPlugin);
    if (this._classes.includes(newPlugin)) reportError(`plugin existed!${newPlugin.name}`);
    else if (index >= 0) this._classes[index] = newPlugin;
    else console.log(`no plugin:${newPlugin.name}`);
  }

  initPlugins(model: BattleModel): void {
    for (const cls of this._classes) {
      try {
        const plugin = new cls(model);
        plugin.onInit();
        this._plugins!.push(plugin);
      } catch (error) {
        reportError(`init plugin fail!${cls.name}`, error);
      }
    }
    this._classes = [];
  }
  activePlugins(): void {
    this.forEachPlugin('active plugin fail!', (plugin) => plugin.onActive());
  }
  deactivePlugins(): void {
    this.forEachPlugin('deactive plugin fail!', (plugin) => plugin.onDeactive());
  }
  disposePlugins(): void {
    const plugins = this._plugins;
    if (!plugins) return;
    for (let i = plugins.length - 1; i >= 0; i--) {
      const plugin = plugins[i];
      try {
        plugin.dispose();
        if (!plugin.hasDisposed()) console.log(`plugin super.dispose not called!${plugin.constructor.name}`);
      } catch (error) {
        reportError(`dispose plugin fail!${i}${plugin.constructor.name}`, error);
      }
    }
    this._plugins = null;
  }
  getPlugin<T extends BattlePluginBase>(cls: PluginClass<T>): T | undefined {
    return this._plugins?.find((plugin) => plugin instanceof cls) as T | undefined;
  }

  private forEachPlugin(errorPrefix: string, callback: (plugin: BattlePluginBase) => void): void {
    for (const plugin of this._plugins ?? []) {
      // An earlier plugin may have left the battle.
      if (plugin.hasDisposed()) continue;
      try {
        callback(plugin);
      } catch (error) {
        reportError(`${errorPrefix}${plugin.constructor.name}`, error);
      }
    }
  }

  // All below is unused so far, meant for modes that omit a rule or insert their own.
  getPluginIndex(cls: PluginClass): number {
    return this._classes.indexOf(cls);
  }
  removePlugin(cls: PluginClass): void {
    const index = this._classes.indexOf(cls);
    if (index >= 0) this._classes.splice(index, 1);
  }
}
