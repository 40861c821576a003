import { afterAll, beforeAll, expect, it } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { testGame } from '../../../../server/testing/game';
import { openScreens, press } from '../../../../server/testing/screens';
import { BonusWrapper } from '../../../base/bonus';
import { PLAYER } from '../../../battle/define/camps';
import { Level } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { diamonds } from '../../../data/items';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import type { BattleResultMain } from '../../ui/BattleResult';
import type { C_ItemB } from '../../ui/Common';

let client: ReturnType<typeof startClient>;
let game: ReturnType<typeof testGame>;
beforeAll(() => {
  game = testGame();
  client = startClient(game);
  openScreens(game);
});
afterAll(() => client.stop());

it('doubled rewards are seen, whichever page was open', () => {
  const rewards = diamonds(30);
  game.change(({ player }) => {
    player.set(Level.passed, 10);
    player.profile.battle = { id: 1, mode: 1, verdict: { rewards, winCamp: PLAYER } };
  });
  GameModuleMgr.me.openModule(ModuleId.BattleResult, {
    type: 1,
    win: true,
    star: 3,
    endTime: 60_000,
    houseHpPer: 100,
    rewards: BonusWrapper.parseFromString(rewards, true),
    callback() {},
    rogueJobSkillCards: {},
    record: {},
  });
  client.wait();
  const ui: BattleResultMain = GameModuleMgr.me.getModule<any>(ModuleId.BattleResult).cntlr.ui;
  press(ui.btn_skill);
  expect(ui.list_reward.finalVisible).toBe(false);
  press(ui.btn_doub);
  client.wait();
  expect(ui.list_reward.finalVisible).toBe(true);
  expect((ui.list_reward.children[0] as C_ItemB).lb_num.text).toBe('60');
});
