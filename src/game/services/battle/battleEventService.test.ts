import { afterEach, expect, it, vi } from 'vitest';
import { AppCommandGroup, AppSimpleCommand } from '../../../base/commands';
import { BattleModeFactory } from '../../../battle/core/scene/battleCommands';
import { BattleScene } from '../../../battle/core/scene/battleScene';
import { RESULT_PENDING } from '../../../data/levelData';
import { FloatTipsManager } from '../../../framework/panels/floatTips';
import { SystemPanels } from '../../../framework/panels/systemPanels';
import { GZipInfoData } from '../../../protocol/records/gzipInfoData';
import { ServiceKit } from '../testing/serviceKit';
import { BattleEventService } from './battleEventService';
import { ChallengeService } from './challengeService';
import { ChallengeAbyssService } from './towerServices';

afterEach(() => vi.restoreAllMocks());

class Steps extends AppCommandGroup {
  constructor(private readonly _step: AppSimpleCommand) {
    super();
  }
  override initCommand(): void {
    this.registerCommand(this._step);
  }
}

it.each<[string, (scene: BattleScene) => void]>([
  ['is left', (scene) => scene.leaveBattle()],
  ['is broken off to begin anew', (scene) => scene.dispatcher.fire('BRE_battleRestart')],
])('one battle at a time, however often and wherever the player presses, until it %s', (_how, end) => {
  const kit = new ServiceKit();
  const battles = kit.start(new BattleEventService());
  const [levels, tower] = [kit.start(new ChallengeService()), kit.start(new ChallengeAbyssService())];
  const press = (): number => {
    levels.startBattle(1);
    tower.gameBattleStart((param) => battles.enterBattle(param));
    levels.startBattle(2);
    return kit.sent.length;
  };
  const loading = new AppSimpleCommand();
  loading.execute = () => {};
  const leaving = new AppSimpleCommand();
  leaving.execute = () => leaving.success();
  const scene = new BattleScene(99);
  scene.setupBattleScene(new Steps(loading), new Steps(leaving));
  vi.spyOn(BattleModeFactory, 'buildBattleScene').mockReturnValue(scene);

  vi.spyOn(console, 'warn').mockImplementation(() => {});
  expect(press()).toBe(1);
  SystemPanels._clearLoadings();
  const sign = vi.spyOn(SystemPanels, 'showLoading');
  expect(press()).toBe(1);
  expect(sign).toHaveBeenCalled();
  const told = vi.spyOn(FloatTipsManager.instance, 'addCustomTips').mockImplementation(() => {});
  kit.sent[0].answer({ result: RESULT_PENDING });
  expect(told).toHaveBeenCalledWith('上一场战斗还在结算，请稍候');
  expect(press()).toBe(2);
  const param = JSON.stringify({ modeType: 99, battleId: 5 });
  kit.sent[1].answer({ result: 0, fightStartParam: new GZipInfoData().setJsonStr(param) });
  sign.mockClear();
  expect([press(), battles.hasBattle, battles.hasEntered]).toEqual([2, true, false]);
  expect(sign).toHaveBeenCalled();
  loading.success();
  sign.mockClear();
  expect([press(), battles.hasEntered]).toEqual([2, true]);
  expect(sign).not.toHaveBeenCalled();
  end(scene);
  expect([battles.hasBattle, battles.hasEntered, press()]).toEqual([false, false, 3]);
});
