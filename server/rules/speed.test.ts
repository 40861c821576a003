// The speed button of a real battle: who has no card is offered one, and has what was paid for at once.

import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import type { ClockModelBase } from '../../src/battle/core/clock/clockModelBase';
import { Level } from '../../src/data/cells';
import { ModuleId } from '../../src/data/features';
import { FloatTipsManager } from '../../src/framework/panels/floatTips';
import { registerModeFactory } from '../../src/game/battle/modes';
import type { UIModel } from '../../src/game/battle/uiModel';
import { GameModuleMgr } from '../../src/game/framework/gameModuleMgr';
import { serviceOf } from '../../src/game/framework/serviceMgr';
import { ProtoSendHelper } from '../../src/projectCore/net/sendHelpers';
import { useBuiltContent } from '../../tools/battle/content';
import { startClient } from '../testing/client';
import { testGame } from '../testing/game';
import { openScreens, press } from '../testing/screens';

const PASSED = 5;

let game: ReturnType<typeof testGame>;
let client: ReturnType<typeof startClient>;
beforeAll(() => {
  for (const method of ['warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {});
  useBuiltContent();
  game = testGame();
  game.change(({ player }) => player.set(Level.passed, PASSED));
  client = startClient(game);
  openScreens(game);
  registerModeFactory();
  GameModuleMgr.me.openModule(ModuleId.Lobby);
});
afterAll(() => client.stop());

async function fight(level: number) {
  const battles = serviceOf('BattleEventService');
  battles.askForBattle((done) => ProtoSendHelper.instance.MainLevelFightStart('', level, done));
  // What it is drawn with comes later.
  await expect
    .poll(() => {
      client.wait();
      return battles.hasEntered;
    })
    .toBe(true);
  const scene = battles.getCurBattleScene()!;
  const clock = scene.battleModel.getModel<ClockModelBase>('clockModel')!;
  const ui = scene.battleModel.getModel<UIModel>('uiModel')!;
  return { scene, clock, press: () => press(ui.getBattleUI()!.btn_speed) };
}

it('offers the card where a level is known, and lets time run faster once it is bought', async () => {
  const first = await fight(PASSED + 1);
  const tip = vi.spyOn(FloatTipsManager.instance, 'addCustomTips').mockReturnValue();
  first.press();
  expect(first.clock.getTimeScale()).toBe(1);
  expect(tip).toHaveBeenCalledWith('通关且开通特权月卡后开启加速');
  first.scene.leaveBattle();
  client.wait();

  const known = await fight(PASSED);
  expect(known.clock.getTimeScale()).toBe(1);
  known.press();
  expect(GameModuleMgr.me.isOpen(ModuleId.PrivilegeCard)).toBe(true);
  press(GameModuleMgr.me.getModule(ModuleId.PrivilegeCard)!.cntlr!.ui.btn_buy);
  client.wait();
  expect(GameModuleMgr.me.isOpen(ModuleId.PrivilegeCard)).toBe(false);
  expect(known.clock.getTimeScale()).toBe(2);
});
