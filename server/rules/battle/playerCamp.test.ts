import { afterEach, beforeEach, expect, it } from 'vitest';
import { Attr } from '../../../src/data/props';
import { Teams } from '../../../src/data/storedValues';
import { installBuiltContent } from '../../../tools/battle/content';
import { createTestGame, type TestGame } from '../../testing/game';
import { grant } from '../common/materials';
import { teamOf } from '../common/strength';
import { createCampInfo } from './playerCamp';

let game: TestGame;
beforeEach(() => {
  installBuiltContent();
  game = createTestGame();
});
afterEach(() => game.close());

const mythicHero = 106;
const legendaryHeroes = [105, 205, 305];

it('strong heroes in any team strengthen everyone in battle', () => {
  const getStrength = (otherTeam: number[]): number[] => {
    game.change((context) => {
      grant(context, [mythicHero, ...legendaryHeroes].map((id) => `6:${id}:1`).join('#'));
      context.player.set(Teams.byId(0), { ...teamOf(context.player, 0), heroIdList: [101] });
      context.player.set(Teams.byId(1), { ...teamOf(context.player, 1), heroIdList: otherTeam });
    });
    const { propValues } = createCampInfo(game.player).roleInfoList!.find(
      ({ heroInfo }) => heroInfo?.defineId === 101,
    )!.propInfo;
    return [propValues[Attr.atk], propValues[Attr.damageUp]];
  };
  const [baseAttack] = getStrength([]);
  // A mythic hero also counts as a legendary one.
  expect(getStrength([mythicHero])[0] / baseAttack).toBeCloseTo(1.07, 1);
  expect(getStrength(legendaryHeroes)[1]).toBe(300);
});
