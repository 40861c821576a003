import { afterAll, beforeAll, expect, it } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { testGame } from '../../../../server/testing/game';
import { openScreens, press } from '../../../../server/testing/screens';
import { playerSetups } from '../../../../tools/film/players';
import { BonusItem } from '../../../base/bonus';
import { ModuleId } from '../../../data/features';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import type { ItemWay, ItemWayMain } from '../../ui/ItemWay';
import { MatNotEnoughUtil } from '../../utils/matNotEnough';
import { ItemWayModule } from './itemWay';

const game = testGame();
let client: ReturnType<typeof startClient>;
beforeAll(() => {
  game.change(playerSetups.middle);
  client = startClient(game);
  openScreens(game);
});
afterAll(() => client.stop());

it('whoever goes to the shop for what is missing stands before it, with no window over it', () => {
  const modules = GameModuleMgr.me;
  for (const id of [ModuleId.Lobby, ModuleId.Task, ModuleId.BuyStamina]) modules.openModule(id);
  expect(MatNotEnoughUtil.tryShowMatWayNotEnough('1:2:999999')).toBe(true);
  const { list } = modules.getModule<any>(ModuleId.ItemWay).cntlr.ui as ItemWayMain;
  press((list.getChildAt(0) as ItemWay).btn);
  client.wait();
  const { Shop, ItemWay, BuyStamina, Task } = ModuleId;
  expect([Shop, ItemWay, BuyStamina, Task].filter((id) => modules.isOpen(id))).toEqual([Shop]);
});

it('no way leads to where the player stands, but one to the shop that lies below another window', () => {
  const modules = GameModuleMgr.me;
  const { Lobby, Shop, BuyStamina, ItemWay } = ModuleId;
  const waysOver = (...windows: (typeof BuyStamina)[]): number => {
    modules.closeModuleAll();
    for (const id of [Lobby, Shop, ...windows]) modules.openModule(id);
    MatNotEnoughUtil.tryShowMatWayNotEnough('1:2:999999');
    return (modules.getModule<any>(ItemWay).cntlr.ui as ItemWayMain).list.numItems;
  };
  expect(waysOver(BuyStamina) - waysOver()).toBe(1);
});

it('a price is a text, records or three numbers; screens that the caller names close on the way', () => {
  const modules = GameModuleMgr.me;
  const { Lobby, Adventure, Shop, ItemWay } = ModuleId;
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
  press((list.getChildAt(0) as ItemWay).btn);
  client.wait();
  expect([Shop, ItemWay, Adventure].filter((id) => modules.isOpen(id))).toEqual([Shop]);
  expect(ItemWayModule.ItemWay).toEqual([]);
});
