import { expect, it, vi } from 'vitest';
import { isLit } from '../../../../server/testing/badges';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { click, openScreens } from '../../../../server/testing/screens';
import { playerSetups } from '../../../../tools/screens/players';
import { LotteryData, LotteryType } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { WeeklyTargetKind } from '../../../data/products';
import { LotteryPools, WeeklyTarget } from '../../../data/storedValues';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import type { LotteryMain } from '../../ui/Lottery';
import type { LotteryShowMain } from '../../ui/LotteryShow';
import type { LotteryTreasureMain } from '../../ui/LotteryTreasure';
import { PlatformUtils } from '../../utils/platformUtils';

const game = createTestGame();
game.change(playerSetups.endgame);
game.change(({ player }) => player.set(WeeklyTarget.targetId, WeeklyTargetKind.heroes));
const client = startClient(game);
openScreens(game);

const uiOf = <U>(id: FeatureId): U => GameModuleMgr.me.getModule<any>(id).cntlr.ui;
function openGemPage(): LotteryTreasureMain {
  GameModuleMgr.me.closeModuleAll();
  GameModuleMgr.me.openModule(FeatureId.Summon);
  GameModuleMgr.me.openModule(FeatureId.LotteryTreasure);
  client.wait();
  return uiOf(FeatureId.LotteryTreasure);
}

it('shows drawn gems as a reward if the player leaves the page during the animation', () => {
  const showAnnouncement = vi.spyOn(PopupModuleMgr.me, 'showAnnouncement');
  click(openGemPage().btn_10);
  expect(showAnnouncement).not.toHaveBeenCalled();
  GameModuleMgr.me.openModule(FeatureId.Lottery);
  expect(showAnnouncement.mock.calls.map(([id]) => id)).toEqual([FeatureId.GetAward]);
});

it('draws once after a double click on 再抽10次, and allows further draws', () => {
  const countDraws = (): number =>
    [LotteryType.Normal, LotteryType.Treasure]
      .map((pool) => game.player.get(LotteryPools.byId(pool)).drawCount)
      .reduce((sum, count) => sum + count);
  const previousCount = countDraws();
  GameModuleMgr.me.openModule(FeatureId.Summon);
  const { btn_10, btn_check } = uiOf<LotteryMain>(FeatureId.Lottery);
  click(btn_check);
  click(btn_10);
  client.wait();
  const againButton = uiOf<LotteryShowMain>(FeatureId.LotteryShow).btn_again;
  // The second click hits the button behind the closed dialog.
  client.late(
    () => click(againButton),
    () => click(btn_10),
  );
  expect(countDraws() - previousCount).toBe(20);
  GameModuleMgr.me.closeModule(FeatureId.LotteryShow);
  click(btn_10);
  click(openGemPage().btn_10);
  expect(countDraws() - previousCount).toBe(40);
});

it('shows a message instead of an ad and a badge once the daily draws are used up', () => {
  const { limitTimes } = LotteryData.idlotteryConfig(LotteryType.Treasure)!;
  const pool = LotteryPools.byId(LotteryType.Treasure);
  const setDrawCount = (drawCount: number): void =>
    game.change(({ player }) => player.set(pool, { ...player.get(pool), drawCount, freeDrawCount: 0 }));
  const playAd = vi.spyOn(PlatformUtils, 'playOrSkipAd');
  setDrawCount(limitTimes - 1);
  const ui = openGemPage();
  expect(isLit('LOTTERY_TREASURE')).toBe(true);
  click(ui.btn_10);
  setDrawCount(limitTimes);
  client.wait();
  expect(isLit('LOTTERY_TREASURE')).toBe(false);
  click(ui.btn_1);
  expect(client.toasts.slice(-2)).toEqual(['今天还能抽取1次', '今天的抽取次数已用完']);
  expect(playAd).not.toHaveBeenCalled();
});
