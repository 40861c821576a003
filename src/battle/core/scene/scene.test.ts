import { afterEach, describe, expect, it, vi } from 'vitest';
import { AppSimpleCommand } from '../../../base/commands';
import { setErrorSink } from '../../../base/report';
import { BaseLoadBattleCommand, BattleModeFactory, RegisterPluginCommand } from './battleCommands';
import { BattleModelBase } from './battleModel';
import type { BattleScene } from './battleScene';
import { BattlePluginBase, BattlePluginMediator, type PluginClass } from './plugins';

const log: string[] = [];
const errors: string[] = [];
setErrorSink((title) => void errors.push(title));

class Model extends BattleModelBase {
  override init(): void {
    log.push(`init ${this.modelName}`);
    if (this.modelName === 'recordModel') throw new Error();
  }
  override afterInit(): void {
    log.push(`after ${this.modelName}`);
  }
  override dispose(): void {
    log.push(`drop ${this.modelName}`);
    super.dispose();
  }
}
const createPlugin = (name: string, onInit = (): void => {}): PluginClass =>
  class extends BattlePluginBase {
    override onInit(): void {
      log.push(`+${name}`);
      onInit();
    }
    override onActive = (): void => void log.push(`on ${name}`);
    override onDeactive = (): void => void log.push(`off ${name}`);
    override dispose(): void {
      log.push(`-${name}`);
      super.dispose();
    }
  };
const [A, B, C] = ['a', 'b', 'c'].map((name) => createPlugin(name));
const Broken = createPlugin('x', () => {
  throw new Error();
});

function createScene(
  register: (command: RegisterPluginCommand) => void,
  preHandleCommand?: AppSimpleCommand,
): BattleScene {
  class Plugins extends RegisterPluginCommand {
    protected override initPlugins(): void {
      register(this);
    }
  }
  class Enter extends BaseLoadBattleCommand {
    protected override initPreHandleCmd(): void {
      if (preHandleCommand) this.registerCommand(preHandleCommand);
    }
    protected override initModelsCmd(): void {
      const models = new AppSimpleCommand();
      models.execute = () => {
        for (const name of ['clockModel', 'recordModel', 'userCtlModel'] as const)
          this.content.battleScene.battleModel.registerModel(new Model(name));
        models.success();
      };
      this.registerCommand(models);
    }
    protected override initPluginsCmd(): void {
      this.registerCommand(new Plugins());
    }
  }
  BattleModeFactory.registerMode(99, Enter);
  const scene = BattleModeFactory.buildBattleScene(99);
  for (const type of ['enterSceneSucc', 'leaveSceneSucc'] as const)
    scene.on(type, ({ data }) => void log.push(`${type} ${data.succ} ${data.reason ?? ''}`.trim()));
  return scene;
}
const param = { battleId: 1, modeType: 99, campInfo: {}, randInfo: { a: 5, c: 3, m: 97, s: 1 } };

describe('battle scene', () => {
  afterEach(() => {
    log.length = errors.length = 0;
  });

  it('enters in order, leaves in reverse, and survives failing plugins and models', () => {
    const scene = createScene((command) => {
      for (const cls of [A, Broken, B, A]) command.registerPlugin(cls);
      command.replacePlugin(B, C);
      command.registerPlugin(B, 0);
    });
    scene.enterBattle(param);
    scene.leaveBattle();
    scene.dispose();
    expect(log.join(',')).toBe(
      'init clockModel,init recordModel,init userCtlModel,after clockModel,after recordModel,after userCtlModel,' +
        '+b,+a,+x,+c,on b,on a,on c,enterSceneSucc true,' +
        'off b,off a,off c,-c,-a,-b,drop clockModel,drop recordModel,drop userCtlModel,leaveSceneSucc true',
    );
    expect(errors.map((title) => title.replace(/!.*/, ''))).toEqual([
      'plugin existed',
      'init model:recordModelfailed',
      'init plugin fail',
    ]);
  });

  it('also initializes and disposes models that a later one of the same name has replaced', () => {
    const scene = createScene(() => {});
    const { battleModel } = scene;
    const replacement = new Model('clockModel');
    battleModel.registerModel(new Model('clockModel'));
    battleModel.registerModel(replacement);
    expect(battleModel.getModel('clockModel')).toBe(replacement);
    battleModel.initSubModel({ battleScene: scene, enterParam: param });
    battleModel.dispose();
    expect(log.join(',')).toBe(
      'init clockModel,init clockModel,after clockModel,after clockModel,drop clockModel,drop clockModel',
    );
  });

  it('logs a plugin that should replace a missing one', () => {
    class Missing extends BattlePluginBase {}
    class Replacement extends BattlePluginBase {}
    const log = vi.spyOn(console, 'log').mockImplementation(() => {});
    new BattlePluginMediator().replacePlugin(Missing, Replacement);
    expect(log.mock.calls).toEqual([['no plugin:Replacement']]);
    log.mockRestore();
  });

  it('leaves the battle if a step fails', () => {
    const preHandleCommand = new AppSimpleCommand();
    preHandleCommand.execute = () => preHandleCommand.fail('no way');
    createScene(() => {}, preHandleCommand).enterBattle(param);
    expect(log).toEqual(['enterSceneSucc false no way', 'leaveSceneSucc true']);
  });

  it('creates nothing more if the battle is left while it loads', () => {
    const pendingCommand = new AppSimpleCommand();
    pendingCommand.execute = () => {};
    const scene = createScene((command) => command.registerPlugin(A), pendingCommand);
    scene.enterBattle(param);
    scene.enterBattle(param);
    expect(errors).toEqual(['already entering battle... 99']);
    scene.leaveBattle();
    pendingCommand.success();
    expect(log).toEqual(['leaveSceneSucc true']);
  });
});
