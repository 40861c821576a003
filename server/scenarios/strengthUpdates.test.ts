import { expect, it } from 'vitest';
import {
  Camps,
  EquipmentSlots,
  Guests,
  Heroes,
  Level,
  Medal,
  PlayerValues,
  ResearchLevels,
  Teams,
} from '../../src/data/storedValues';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import type { RequestContext } from '../net/requestContext';
import { grant } from '../rules/common/materials';
import { getHeroStrength } from '../rules/common/strength';
import { startClient } from '../testing/client';
import { createTestGame } from '../testing/game';

const game = createTestGame();
game.change((context) => {
  grant(context, '6:404:1#6:206:1#9:2:1#10:15:1#10:33:1');
  context.player.set(Level.lastWonLevel, 50);
});
startClient(game);

const growth: Record<string, (context: RequestContext) => void> = {
  'a camp is upgraded': ({ player }) => player.set(Camps.byId(1), { campLevel: 17 }),
  'a hero gets stars': ({ player }) =>
    player.set(Heroes.byId(101), { mId: 101, heroStar: 8, heroPiece: 0, force: 0 }),
  'a medal is reached': ({ player }) => player.set(Medal.level, 6),
  'research is completed': ({ player }) => player.set(ResearchLevels.byId(202), 4),
  'a handbook reward is claimed': ({ player }) => player.set(PlayerValues.handbookRewardCount, 3),
  'a guest is upgraded': ({ player }) => player.set(Guests.byId(2), { level: 5, exp: 0 }),
  'an equipment slot is upgraded': ({ player }) =>
    player.set(EquipmentSlots.byId(1), { equipmentId: 1, equipmentType: 1, equipmentLevel: 7 }),
  'heroes join the team': ({ player }) =>
    player.set(Teams.byId(0), { ...player.get(Teams.byId(0)), heroIdList: [101, 206, 301, 404] }),
  'a hero of the team gets stars': ({ player }) =>
    player.set(Heroes.byId(206), { mId: 206, heroStar: 12, heroPiece: 0, force: 0 }),
  'another team is selected': ({ player }) => player.set(PlayerValues.selectedTeam, 1),
};
it.each(Object.entries(growth))(
  'when %s, the client immediately shows the new strength of the heroes',
  (_what, change) => {
    game.change(change);
    const shown = serviceOf('HeroService').allHeroList.map(({ gId, power }) => [gId, power]);
    expect(shown).toEqual(shown.map(([gId]) => [gId, getHeroStrength(game.player, gId).power]));
  },
);
