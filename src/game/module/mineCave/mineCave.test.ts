import { expect, it, vi } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { click, openScreens } from '../../../../server/testing/screens';
import { playerSetups } from '../../../../tools/screens/players';
import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import { Items, Mine } from '../../../data/storedValues';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import type { MineCaveMain } from '../../ui/MineCave';
import { AdTypeEnum, PlatformUtils } from '../../utils/platformUtils';

const game = createTestGame();
game.change(playerSetups.endgame);
const client = startClient(game);
openScreens(game);

it('refills each used-up tool with its own ad', () => {
  game.change(({ player, now }) => {
    player.set(Mine.recoverTime, now);
    for (const tool of [Item.pickaxe, Item.sparePickaxe, Item.bomb, Item.drill])
      player.set(Items.byId(tool), 0);
  });
  GameModuleMgr.me.openModule(FeatureId.MineCave);
  client.wait();
  const ui: MineCaveMain = GameModuleMgr.me.getModule<any>(FeatureId.MineCave).cntlr.ui;
  const playAd = vi.spyOn(PlatformUtils, 'playOrSkipAd').mockImplementation((succeeded) => succeeded?.());
  for (const [button, tool, type] of [
    [ui.btn1, Item.drill, AdTypeEnum.CAVE_DRILL],
    [ui.btn3, Item.bomb, AdTypeEnum.CAVE_BOOM],
    [ui.btn2, Item.sparePickaxe, AdTypeEnum.CAVE_HOE],
  ] as const) {
    click(button);
    expect(playAd.mock.lastCall?.[2]).toBe(type);
    expect(game.player.get(Items.byId(tool))).toBeGreaterThan(0);
  }
});
