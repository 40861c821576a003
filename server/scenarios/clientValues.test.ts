import fs from 'node:fs';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { DAY_MS, MINUTE_MS } from '../../src/base/dateUtil';
import { gunzipText } from '../../src/base/gzipUtils';
import { HOUSE } from '../../src/data/careers';
import { Attr } from '../../src/data/props';
import {
  Camps,
  EquipmentSlots,
  Guests,
  Heroes,
  Level,
  Medal,
  PaidCards,
  PlayerValues,
  ResearchLevels,
} from '../../src/data/storedValues';
import { getCampStrength } from '../../src/data/strength';
import { LevelService } from '../../src/game/services/battle/levelService';
import { EquipService } from '../../src/game/services/equip/equipService';
import { HandbookService } from '../../src/game/services/growth/handbookService';
import { MedalService } from '../../src/game/services/growth/medalService';
import { HeroService } from '../../src/game/services/hero/heroService';
import { AdventureService } from '../../src/game/services/home/adventureService';
import { BartenderService } from '../../src/game/services/home/bartenderService';
import { CastleService } from '../../src/game/services/home/castleService';
import { FashionService } from '../../src/game/services/material/fashionService';
import { FurnaceService } from '../../src/game/services/research/furnaceService';
import { PrivilegeCardService } from '../../src/game/services/shop/privilegeCardService';
import { ServiceKit } from '../../src/game/services/testing/serviceKit';
import { Clock } from '../clock';
import { setQuiet } from '../log';
import { grant } from '../rules/common/materials';
import { getHeroStrength } from '../rules/common/strength';
import { createTestGame, getLastLevel, type TestGame } from '../testing/game';

/** Outposts stop producing after this time. */
const FULL_MINUTES = DAY_MS / MINUTE_MS;

const readBuiltTables = (): any => JSON.parse(gunzipText(fs.readFileSync('res/config.data')));

let game: TestGame;
beforeAll(() => {
  setQuiet(true);
  game = createTestGame();
});
afterAll(() => {
  game.close();
  setQuiet(false);
  vi.restoreAllMocks();
});

it('the client shows the same strength of heroes and output of outposts as the server', () => {
  game.change((context) => {
    const { player, now } = context;
    grant(context, '6:404:1#6:206:1#9:2:1#10:15:1#10:33:1');
    player.set(Level.lastWonLevel, getLastLevel());
    player.set(Camps.byId(1), { campLevel: 17 });
    player.set(Camps.byId(2), { campLevel: 9 });
    player.set(Heroes.byId(101), { mId: 101, heroStar: 8, heroPiece: 0, force: 0 });
    player.set(Heroes.byId(206), { mId: 206, heroStar: 12, heroPiece: 0, force: 0 });
    player.set(EquipmentSlots.byId(1), { equipmentId: 1, equipmentType: 1, equipmentLevel: 7 });
    player.set(Medal.level, 6);
    player.set(PlayerValues.handbookRewardCount, 3);
    for (const guest of [2, 7]) player.set(Guests.byId(guest), { level: 5, exp: 0 });
    for (const [id, level] of [
      [101, 3],
      [111, 2],
      [202, 4],
      [211, 5],
      [205, 1],
    ])
      player.set(ResearchLevels.byId(id), level);
    player.set(PaidCards.byId(2), { endTime: now + 1e9, lastTakeRewardTime: 0 });
  });
  game.ask('ChangeUsingFormationId', { formationId: 1 });
  game.ask('FormationUpdate', {
    formationId: 1,
    formationName: '',
    heroIdList: [101, 206, 301, 404],
    skillIdList: [],
  });
  game.ask('EquipmentEquip', { oneKeyFlag: 1, equipmentId: -1 });
  game.ask('AdventureAutoSendHero');

  const valuesByType = Object.entries(game.player.serializeValues()).map(([type, ids]) => [
    type,
    Object.fromEntries(Object.entries(ids).map(([id, text]) => [id, JSON.parse(text)])),
  ]);
  const kit = new ServiceKit(readBuiltTables(), Object.fromEntries(valuesByType));
  const services = [LevelService, FurnaceService, MedalService, PrivilegeCardService, BartenderService];
  for (const Service of [...services, EquipService, FashionService, HandbookService])
    kit.start(new Service() as never);
  const heroes = kit.start(new HeroService());
  const castle = kit.start(new CastleService());
  const outposts = kit.start(new AdventureService());

  for (const { gId, attrMap, power } of heroes.allHeroList)
    expect({ atk: attrMap[Attr.atk], hp: attrMap[Attr.hp], power }, `hero ${gId}`).toEqual(
      getHeroStrength(game.player, gId),
    );

  for (const { id, attr } of castle.castleInfo) {
    const shown = Object.fromEntries(attr.map(({ propType, propValue }) => [propType, propValue]));
    expect({ atk: shown[Attr.atk], hp: shown[Attr.hp] }).toEqual(getCampStrength(game.player, id));
  }

  const expected = [1, 2, 3, 4].map((id) =>
    Math.floor((Math.round(100 * outposts.getHouseMinuteResOutput(id)) * FULL_MINUTES) / 100),
  );
  Clock.move(DAY_MS);
  const rewards = [1, 2, 3, 4].map((adventureId) => game.ask('AdventureTakeReward', { adventureId }).reward);
  expect(rewards.map((reward) => Number(reward.split(':')[2]))).toEqual(expected);
  expect(expected.every((count) => count > 0)).toBe(true);
});

it.each([1, 60, 200])('house and camps of level %i have the same power on client and server', (campLevel) => {
  const kit = new ServiceKit(readBuiltTables(), {
    [Camps.type]: { 1: { campLevel }, [HOUSE]: { campLevel } },
  });
  for (const Service of [LevelService, FurnaceService, MedalService]) kit.start(new Service() as never);
  const { castleInfo } = kit.start(new CastleService());
  const [house, camp] = [HOUSE, 1].map((id) => castleInfo.find((info) => info.id === id)!.power);
  expect(house / camp).toBeCloseTo(1, 2);
});
