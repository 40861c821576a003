import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { testGame } from '../../../../server/testing/game';
import { openScreens } from '../../../../server/testing/screens';
import { playerSetups } from '../../../../tools/film/players';
import { Items } from '../../../data/cells';
import { ModuleId } from '../../../data/features';
import { Item } from '../../../data/items';
import { GameModuleMgr } from '../../framework/gameModuleMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';

let client: ReturnType<typeof startClient>;
let game: ReturnType<typeof testGame>;
beforeAll(() => {
  game = testGame();
  game.change(playerSetups.late);
  client = startClient(game);
  openScreens(game);
});
afterAll(() => client.stop());

it('redraws the map once per frame, and not while a screen covers it', () => {
  const icons = vi.spyOn(ImagePathUtils, 'getAdventureIcon2');
  const countRedraws = (): number => {
    client.frames(1);
    const count = icons.mock.calls.filter(([name]) => name === 'venture_1').length;
    icons.mockClear();
    return count;
  };
  const win = (): void =>
    game.change(({ player }) => {
      for (const id of [Item.sunIron, Item.moonSilver, Item.pick]) player.set(Items.at(id), 900 + id + ++won);
    });
  let won = 0;
  for (const id of [ModuleId.Lobby, ModuleId.Adventure] as const) GameModuleMgr.me.openModule(id);
  countRedraws();
  win();
  const seen = countRedraws();
  GameModuleMgr.me.openModule(ModuleId.MineCave);
  countRedraws();
  win();
  const covered = countRedraws();
  GameModuleMgr.me.closeModule(ModuleId.MineCave);
  expect([seen, covered, countRedraws()]).toEqual([1, 0, 1]);
});
