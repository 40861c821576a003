import { afterAll, beforeAll, expect, it } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { testGame } from '../../../../server/testing/game';
import { openScreens, press } from '../../../../server/testing/screens';
import { players } from '../../../../tools/film/players';
import { ModuleId } from '../../../data/features';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import type { ItemWay, ItemWayMain } from '../../ui/ItemWay';
import { MatNotEnoughUtil } from '../../utils/matNotEnough';

const game = testGame();
let client: ReturnType<typeof startClient>;
beforeAll(() => {
  game.change(players.middle);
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
