import { expect, it, vi } from 'vitest';
import { startClient } from '../../../../server/testing/client';
import { createTestGame } from '../../../../server/testing/game';
import { VentureType } from '../../../data/adventureData';
import { careers, HeroCareer, HOUSE } from '../../../data/careers';
import { Item } from '../../../data/items';
import { MaterialType } from '../../../data/materialType';
import { CHEST_CONFIG_ID, MineTool } from '../../../data/mine';
import { countedMaterials, Level, Mine } from '../../../data/storedValues';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import type { UserHeroMaterial } from '../hero/userHeroMaterial';

const game = createTestGame();
game.change(({ player }) => player.set(Level.lastWonLevel, 200));
const client = startClient(game);

const setOwned = (type: number, id: number, count: number): void =>
  game.change(({ player }) => player.set(countedMaterials[type]!.byId(id), count));

it('upgrading a camp shows a single level immediately, and several after the response', () => {
  const castle = serviceOf('CastleService');
  const camp = 1;
  const { costExp, costGold } = castle.castleMapInfo[camp];
  for (const item of [costExp!, costGold!]) setOwned(item.materialType, item.materialId, item.count * 5);
  const levels: number[] = [];
  const recordLevel = () => void levels.push(castle.getHeroLvByJob(camp));
  for (const oneKey of [0, 1]) client.late(() => castle.levelUp(camp, oneKey, recordLevel), recordLevel);
  expect(levels.slice(0, 3)).toEqual([2, 2, 2]);
  expect(levels[3]).toBeGreaterThan(3);
});

it('badges check each building once, however many items a reward contains', () => {
  client.frames(1);
  const findInfoSpy = vi.spyOn(serviceOf('CastleService'), 'findBuildingInfo');
  for (const item of [Item.pickaxe, Item.bomb, Item.drill]) setOwned(MaterialType.ITEM, item, 7);
  client.frames(1);
  const buildings = findInfoSpy.mock.calls.map(([building]) => building);
  expect(buildings.sort()).toEqual([...careers, HOUSE]);
});

it('the last pickaxe fires an event after its find, other tools never do', () => {
  const mine = serviceOf('MineCaveService');
  const events: string[] = [];
  for (const name of ['GAIN_REWARD', 'PICKAXE_COUNT_OVER'] as const) mine.on(name, () => events.push(name));
  const dig = (tool: number, isHole: boolean): string[] => {
    const target = [...mine.getGridsData().values()]
      .flat()
      .find(
        (cell) => cell.reachable && cell.configId !== CHEST_CONFIG_ID && (cell.brokenNum === 0) === isHole,
      )!;
    mine.reqMineBlock(tool, target.depth, target.index, (result) => events.push(`${result}`));
    return events.splice(0);
  };
  vi.spyOn(GameModuleMgr.me, 'isOpen').mockReturnValue(true);
  game.change(({ player, now }) => player.set(Mine.recoverTime, now));
  setOwned(MaterialType.ITEM, Item.pickaxe, 2);
  setOwned(MaterialType.ITEM, Item.bomb, 1);
  expect(dig(MineTool.PICKAXE, false)).toEqual(['GAIN_REWARD', '0']);
  expect(dig(MineTool.PICKAXE, false)).toEqual(['GAIN_REWARD', 'PICKAXE_COUNT_OVER', '0']);
  expect(dig(MineTool.BOMB, true)).toEqual(['GAIN_REWARD', '0']);
});

it('heroes stay at an outpost unless an idle one of the selected career replaces them', () => {
  const outposts = serviceOf('AdventureService');
  const { ALL, Archer, Cavalry, Pike } = HeroCareer;
  // The only pikeman is at the outpost, and nobody is a cavalryman.
  const [strongestIds, ...others] = [ALL, Pike, Cavalry, Archer].map((career) => {
    outposts.oneKeySettingVentureHero(VentureType.FMC, career);
    return outposts.getOutpostHeroes(VentureType.FMC).map(({ id }) => id);
  });
  expect(strongestIds).toHaveLength(3);
  expect(others).toEqual([strongestIds, strongestIds, [301]]);
});

it('a new hero replaces the weakest one of a full outpost, unless that is stronger', () => {
  const outposts = serviceOf('AdventureService');
  const slots = [5, 3, 4].map((power) => ({ hero: { power } as UserHeroMaterial, unlock: true }));
  vi.spyOn(outposts, 'getHouseHeroSeatInfo').mockReturnValue([...slots, { hero: null, unlock: false }]);
  expect([3, 4].map((power) => outposts.getHouseHeroSeatIndex(1, power))).toEqual([-1, 1]);
});
