import { expect, it, vi } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { openScreens } from '../../../../server/testing/screens';
import { playerSetups } from '../../../../tools/screens/players';
import { FeatureId } from '../../../data/features';
import { Item } from '../../../data/items';
import { Items } from '../../../data/storedValues';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';

const game = createTestGame();
game.change(playerSetups.endgame);
const client = startClient(game);
openScreens(game);

it('redraws the map once per frame, and not while a screen covers it', () => {
  const getIcon = vi.spyOn(ImagePathUtils, 'getAdventureIcon2');
  const countRedraws = (): number => {
    client.frames(1);
    const count = getIcon.mock.calls.filter(([name]) => name === 'venture_1').length;
    getIcon.mockClear();
    return count;
  };
  const addMaterials = (): void =>
    game.change(({ player }) => {
      // Each call sets other counts, so that the client gets an update.
      for (const id of [Item.sunIron, Item.moonSilver, Item.pickaxe])
        player.set(Items.byId(id), 900 + id + ++updateCount);
    });
  let updateCount = 0;
  for (const id of [FeatureId.Lobby, FeatureId.Adventure] as const) GameModuleMgr.me.openModule(id);
  countRedraws();
  addMaterials();
  const visibleRedraws = countRedraws();
  GameModuleMgr.me.openModule(FeatureId.MineCave);
  countRedraws();
  addMaterials();
  const coveredRedraws = countRedraws();
  GameModuleMgr.me.closeModule(FeatureId.MineCave);
  expect([visibleRedraws, coveredRedraws, countRedraws()]).toEqual([1, 0, 1]);
});
