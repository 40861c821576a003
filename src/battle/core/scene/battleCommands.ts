// Commands that enter and leave a battle. The order of the steps is fixed, and game modes override single steps.

import { AppCommandGroup, AppSimpleCommand } from '../../../base/commands';
import type { BattleModel, BattleModelBase, EnterBattleParam } from './battleModel';
import { BattleScene } from './battleScene';
import type { BattlePluginMediator, PluginClass } from './plugins';

export class BattleCommandBase extends AppSimpleCommand<EnterBattleParam> {
  protected get _battleScene(): BattleScene {
    return this.content.battleScene;
  }
  protected get _model(): BattleModel {
    return this.content.battleScene.battleModel;
  }
}

/** Registers the rules (plugins) of a battle. Game modes override `initPlugins`. */
export class RegisterPluginCommand extends BattleCommandBase {
  override execute(): void {
    this.initPlugins();
    this.success();
  }
  /** Registers the plugin classes in the order in which they run. */
  protected initPlugins(): void {}
  getPluginMediator(): BattlePluginMediator {
    return this._battleScene.getPluginMediator();
  }
  registerPlugin(cls: PluginClass, index = -1): void {
    this.getPluginMediator().addPlugin(cls, index);
  }
  replacePlugin(oldPlugin: PluginClass, newPlugin: PluginClass): void {
    this.getPluginMediator().replacePlugin(oldPlugin, newPlugin);
  }

  // All below is unused so far, meant for modes that omit a rule or insert their own.
  getPluginIndex(cls: PluginClass): number {
    return this.getPluginMediator().getPluginIndex(cls);
  }
  removePlugin(cls: PluginClass): void {
    this.getPluginMediator().removePlugin(cls);
  }
}

export abstract class RegisterModelCommandBase extends BattleCommandBase {
  protected abstract models(): BattleModelBase[];
  override execute(): void {
    for (const model of this.models()) this._model.registerModel(model);
    this.success();
  }
}

/** Initializes the models with the configuration, and then the plugins. */
export class EnterBattleCommand extends BattleCommandBase {
  override execute(): void {
    const mediator = this._battleScene.getPluginMediator();
    this._model.initBattleModel(this.content);
    this._model.initSubModel(this.content);
    mediator.initPlugins(this._model);
    mediator.activePlugins();
    this.success();
  }
}

/** Base class for the start of a battle. Each game mode overrides the steps that differ. */
export abstract class BaseLoadBattleCommand extends AppCommandGroup<EnterBattleParam> {
  override initCommand(): void {
    this.initPreHandleCmd();
    this.initCollectResCmd();
    this.initModelsCmd();
    this.initPluginsCmd();
    this.initCustomCmd();
    this.enterBattleCmd();
  }
  // The hooks register commands, in the order in which `initCommand` calls them.
  protected initPreHandleCmd(): void {}
  protected initCollectResCmd(): void {}
  protected abstract initModelsCmd(): void;
  protected initPluginsCmd(): void {
    this.registerCommand(new RegisterPluginCommand());
  }
  protected initCustomCmd(): void {}
  protected enterBattleCmd(): void {
    this.registerCommand(new EnterBattleCommand());
  }
}

class DisposePluginsCommand extends BattleCommandBase {
  override execute(): void {
    const mediator = this._battleScene.getPluginMediator();
    mediator.deactivePlugins();
    mediator.disposePlugins();
    this.success();
  }
}
class DisposeModelCommand extends BattleCommandBase {
  override execute(): void {
    this._model.dispose();
    this.success();
  }
}
export class LeaveBattleCommand extends AppCommandGroup<EnterBattleParam> {
  override initCommand(): void {
    this.registerCommand(new DisposePluginsCommand());
    this.registerCommand(new DisposeModelCommand());
  }
}

type GroupClass = new () => AppCommandGroup<EnterBattleParam>;
/** A mode that players can start, and the modes that replay its battles and verify them on the server. */
interface ModeCfg {
  modeType: number;
  replayModeType: number;
  verifyModeType: number;
}
const commandsByMode = new Map<number, { enterCmd: GroupClass; leaveCmd: GroupClass }>();
const modeConfigs = new Map<number, ModeCfg>();

/** Creates battles by mode. Each mode registers the commands that enter and leave it. */
export const BattleModeFactory = {
  registerMode(modeType: number, enterCmd: GroupClass, leaveCmd: GroupClass = LeaveBattleCommand): void {
    commandsByMode.set(modeType, { enterCmd, leaveCmd });
  },
  registerModeCfg(cfg: ModeCfg): void {
    modeConfigs.set(cfg.modeType, cfg);
  },
  getModeCfg(modeType: number): ModeCfg | undefined {
    return modeConfigs.get(modeType);
  },
  buildBattleScene(modeType: number): BattleScene {
    const commands = commandsByMode.get(modeType);
    if (!commands) throw new Error(`unknown battle mode ${modeType}`);
    const scene = new BattleScene(modeType);
    scene.setupBattleScene(new commands.enterCmd(), new commands.leaveCmd());
    return scene;
  },
};
