import { afterAll, beforeAll, expect, it } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { testGame } from '../../../../server/testing/game';
import { openScreens, press } from '../../../../server/testing/screens';
import { Level } from '../../../data/cells';
import { ModuleOpenData } from '../../../data/featureData';
import { ModuleId } from '../../../data/features';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import type { LobbyMain } from '../../ui/Lobby';

let client: ReturnType<typeof startClient>;
let game: ReturnType<typeof testGame>;
beforeAll(() => {
  game = testGame();
  client = startClient(game);
  openScreens(game);
});
afterAll(() => client.stop());

it('month card and stamina pass tell a new player when they open', () => {
  const modules = GameModuleMgr.me;
  modules.openModule(ModuleId.Lobby);
  const { comp_monthcard, comp_permit } = modules.getModule<any>(ModuleId.Lobby).cntlr.ui as LobbyMain;
  const places = [
    [comp_monthcard, ModuleId.MonthCard],
    [comp_permit, ModuleId.PhysicalPermits],
  ] as const;
  for (const [place, id] of places) {
    press(place);
    expect([client.tips.at(-1), modules.isOpen(id)]).toEqual([ModuleOpenData.getInfoById(id)!.show, false]);
  }
  game.change(({ player }) => player.set(Level.passed, 12));
  client.wait();
  for (const [place, id] of places) {
    expect(place.img_lock.visible).toBe(false);
    press(place);
    expect(modules.isOpen(id)).toBe(true);
    modules.closeModuleAll();
  }
});
