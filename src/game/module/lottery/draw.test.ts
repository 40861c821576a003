import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { isLit } from '../../../../server/testing/badges';
import { startClient } from '../../../../server/testing/client';
import { testGame } from '../../../../server/testing/game';
import { openScreens, press } from '../../../../server/testing/screens';
import { playerSetups } from '../../../../tools/film/players';
import type { FeatureId } from '../../../base/ids';
import { Pools, Weekly } from '../../../data/cells';
import { LotteryData, LotteryType } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import { PackKind } from '../../../data/products';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import type { LotteryMain } from '../../ui/Lottery';
import type { LotteryShowMain } from '../../ui/LotteryShow';
import type { LotteryTreasureMain } from '../../ui/LotteryTreasure';
import { PlatformUtils } from '../../utils/platformUtils';

let client: ReturnType<typeof startClient>;
let game: ReturnType<typeof testGame>;
beforeAll(() => {
  game = testGame();
  game.change(playerSetups.late);
  game.change(({ player }) => player.set(Weekly.activity, PackKind.heroesWeek));
  client = startClient(game);
  openScreens(game);
});
afterAll(() => client.stop());

const uiOf = <U>(id: FeatureId): U => GameModuleMgr.me.getModule<any>(id).cntlr.ui;
function openVault(): LotteryTreasureMain {
  GameModuleMgr.me.closeModuleAll();
  GameModuleMgr.me.openModule(ModuleId.Summon);
  GameModuleMgr.me.openModule(ModuleId.LotteryTreasure);
  client.wait();
  return uiOf(ModuleId.LotteryTreasure);
}

it('gems are shown as a reward when their page is left while the chest opens', () => {
  const celebrate = vi.spyOn(PopupModuleMgr.me, 'showAnnouncement');
  press(openVault().btn_10);
  expect(celebrate).not.toHaveBeenCalled();
  GameModuleMgr.me.openModule(ModuleId.Lottery);
  expect(celebrate.mock.calls.map(([id]) => id)).toEqual([ModuleId.GetAward]);
});

it('whoever taps 再抽10次 twice draws once more, and can go on', () => {
  const drawn = (): number =>
    [LotteryType.Normal, LotteryType.Treasure]
      .map((pool) => game.player.get(Pools.at(pool)).drawCount)
      .reduce((sum, count) => sum + count);
  const before = drawn();
  GameModuleMgr.me.openModule(ModuleId.Summon);
  const { btn_10, btn_check } = uiOf<LotteryMain>(ModuleId.Lottery);
  press(btn_check);
  press(btn_10);
  client.wait();
  const again = uiOf<LotteryShowMain>(ModuleId.LotteryShow).btn_again;
  // The second tap hits the button that lies below the closed window.
  client.late(
    () => press(again),
    () => press(btn_10),
  );
  expect(drawn() - before).toBe(20);
  GameModuleMgr.me.closeModule(ModuleId.LotteryShow);
  press(btn_10);
  press(openVault().btn_10);
  expect(drawn() - before).toBe(40);
});

it('a day without draws has a word for whoever asks, and neither video nor badge', () => {
  const { limitTimes } = LotteryData.idlotteryConfig(LotteryType.Treasure)!;
  const pool = Pools.at(LotteryType.Treasure);
  const use = (drawCount: number): void =>
    game.change(({ player }) => player.set(pool, { ...player.get(pool), drawCount, freeDrawCount: 0 }));
  const video = vi.spyOn(PlatformUtils, 'playOrSkipAd');
  use(limitTimes - 1);
  const ui = openVault();
  expect(isLit('LOTTERY_TREASURE')).toBe(true);
  press(ui.btn_10);
  use(limitTimes);
  client.wait();
  expect(isLit('LOTTERY_TREASURE')).toBe(false);
  press(ui.btn_1);
  expect(client.tips.slice(-2)).toEqual(['今天还能抽取1次', '今天的抽取次数已用完']);
  expect(video).not.toHaveBeenCalled();
});
