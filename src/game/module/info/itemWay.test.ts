import { expect, it } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { click, openScreens } from '../../../../server/testing/screens';
import { playerSetups } from '../../../../tools/screens/players';
import { BonusItem } from '../../../base/bonus';
import { FeatureId } from '../../../data/features';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import type { ItemWay, ItemWayMain } from '../../ui/ItemWay';
import { MatNotEnoughUtil } from '../../utils/costs';
import { ItemWayModule } from './itemWay';

const game = createTestGame();
game.change(playerSetups.midgame);
const client = startClient(game);
openScreens(game);

it('closes all other dialogs when the player goes to the shop for a missing item', () => {
  const modules = GameModuleMgr.me;
  for (const id of [FeatureId.Lobby, FeatureId.Task, FeatureId.BuyStamina]) modules.openModule(id);
  expect(MatNotEnoughUtil.tryShowMatWayNotEnough('1:2:999999')).toBe(true);
  const { list } = modules.getModule<any>(FeatureId.ItemWay).cntlr.ui as ItemWayMain;
  click((list.getChildAt(0) as ItemWay).btn);
  client.wait();
  const { Shop, ItemWay, BuyStamina, Task } = FeatureId;
  expect([Shop, ItemWay, BuyStamina, Task].filter((id) => modules.isOpen(id))).toEqual([Shop]);
});

it('omits the visible screen from the sources, but lists it if a dialog covers it', () => {
  const modules = GameModuleMgr.me;
  const { Lobby, Shop, BuyStamina, ItemWay } = FeatureId;
  const countSources = (...dialogs: (typeof BuyStamina)[]): number => {
    modules.closeModuleAll();
    for (const id of [Lobby, Shop, ...dialogs]) modules.openModule(id);
    MatNotEnoughUtil.tryShowMatWayNotEnough('1:2:999999');
    return (modules.getModule<any>(ItemWay).cntlr.ui as ItemWayMain).list.numItems;
  };
  expect(countSources(BuyStamina) - countSources()).toBe(1);
});

it('accepts prices in all formats, and closes the given screens on the way to a source', () => {
  const modules = GameModuleMgr.me;
  const { Lobby, Adventure, Shop, ItemWay } = FeatureId;
  const { checkMatEnough, tryShowMatWayNotEnough, tryShowMatWayNotEnoughEx } = MatNotEnoughUtil;
  modules.closeModuleAll();
  for (const id of [Lobby, Adventure]) modules.openModule(id);
  expect([checkMatEnough(1, 2, 0), checkMatEnough(1, 2, 999999)]).toEqual([true, false]);
  expect(tryShowMatWayNotEnough(1, 2, 0)).toBe(false);
  expect(tryShowMatWayNotEnoughEx([Adventure], new BonusItem(1, 2, 0), new BonusItem(1, 2, 999999))).toBe(
    true,
  );
  expect([modules.isOpen(ItemWay), [...ItemWayModule.ItemWay]]).toEqual([true, [Adventure]]);
  const { list } = modules.getModule<any>(ItemWay).cntlr.ui as ItemWayMain;
  click((list.getChildAt(0) as ItemWay).btn);
  client.wait();
  expect([Shop, ItemWay, Adventure].filter((id) => modules.isOpen(id))).toEqual([Shop]);
  expect(ItemWayModule.ItemWay).toEqual([]);
});
