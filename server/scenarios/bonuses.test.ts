import { expect, it } from 'vitest';
import { HOUSE } from '../../src/data/careers';
import { getEconomyBonus } from '../../src/data/economy';
import { EconomyEffect } from '../../src/data/economyEffects';
import { HeroData } from '../../src/data/heroData';
import { RoleData } from '../../src/data/roleData';
import { ChatChannel } from '../../src/data/social';
import {
  Buffs,
  Camps,
  Equipment,
  EquipmentSlots,
  Fashions,
  Gems,
  Guests,
  Heroes,
  Level,
  Medal,
  PaidCards,
  PlayerValues,
  ResearchLevels,
  Teams,
} from '../../src/data/storedValues';
import { rowsOf, splitList, splitNumbers } from '../../src/data/tables';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { Clock } from '../clock';
import type { TransactionContext } from '../net/requestContext';
import { createCampInfo } from '../rules/battle/playerCamp';
import { grant } from '../rules/common/materials';
import { broadcastNotice, Notice } from '../rules/common/notices';
import { getHeroStrength, researchRulesOf } from '../rules/common/strength';
import { startClient } from '../testing/client';
import { createTestGame, getLastLevel } from '../testing/game';

const game = createTestGame();
startClient(game);

/** Returns all economy values that screens show. */
function getEconomyValues(): string {
  const research = serviceOf('FurnaceService');
  return JSON.stringify([
    [1, 2, 3, 4].map((id) => serviceOf('AdventureService').getHouseMinuteResOutput(id)),
    serviceOf('MineCaveService').pickaxeLimit,
    serviceOf('BuyStaminaService').physicalMaxValue,
    serviceOf('SoldierStoreService').refreshTimeGap,
    [EconomyEffect.researchSpeed, EconomyEffect.pickaxeSpeed].map((effect) =>
      research.getAttrAddValue(effect),
    ),
    getEconomyBonus(game.player, EconomyEffect.sweepReward, Clock.now()),
  ]);
}
/** Returns all values that a bonus can change. */
const getAllValues = (): string =>
  JSON.stringify([createCampInfo(game.player), researchRulesOf(game.player)]) + getEconomyValues();

/** Returns the attributes of all heroes, the house and the leader in a battle. */
const getBattleAttrs = (): Record<number, number>[] =>
  createCampInfo(game.player).roleInfoList!.map(({ propInfo }) => propInfo.propValues);

/** A step that adds a bonus. `forPurse` requires that it changes the economy, even if it also strengthens heroes. */
type Step = [name: string, raise: (context: TransactionContext) => void, forPurse?: boolean];
const rangeFromOne = (count: number): number[] => Array.from({ length: count }, (_, i) => i + 1);
const GEM = 1;

/** All sources of bonuses, level by level. */
const steps = (): Step[] => [
  ...rowsOf('forgeSetting').flatMap(({ id, name, costTime }) =>
    rangeFromOne(splitList(costTime).length).map(
      (level): Step => [`${name} ${level}`, ({ player }) => player.set(ResearchLevels.byId(id), level)],
    ),
  ),
  ...rowsOf('medalBasicSetting').map(
    ({ id, name, buildingAdd1 }): Step => [
      name,
      ({ player }) => player.set(Medal.level, id),
      Boolean(buildingAdd1),
    ],
  ),
  ...rowsOf('handbookRewardSetting').map(
    ({ id }): Step => [`handbook ${id}`, ({ player }) => player.set(PlayerValues.handbookRewardCount, id)],
  ),
  ...rowsOf('barGuestSetting').flatMap(({ id, ani, maxLevel }) =>
    rangeFromOne(maxLevel)
      .slice(1)
      .map(
        (level): Step => [
          `${ani} ${level}`,
          ({ player }) => player.set(Guests.byId(id), { level, exp: 0 }),
          level === maxLevel,
        ],
      ),
  ),
  ...rowsOf('fashionSetting')
    .filter(({ id }) => !game.player.has(Fashions.byId(id)))
    .map(({ id, name }): Step => [name, (context) => void grant(context, `9:${id}:1`)]),
  ...rowsOf('buffItems').map(
    ({ id, name }): Step => [
      name,
      ({ player, now }) => player.set(Buffs.byId(id), { mId: id, expiredTime: now + 1e9 }),
    ],
  ),
  ...rangeFromOne(2).map(
    (id): Step => [
      `card ${id}`,
      ({ player, now }) => player.set(PaidCards.byId(id), { endTime: now + 1e9, lastTakeRewardTime: 0 }),
      true,
    ],
  ),
  ...rangeFromOne(HOUSE).map(
    (id): Step => [`building ${id}`, ({ player }) => player.set(Camps.byId(id), { campLevel: 100 })],
  ),
  ...rowsOf('towerUnlockSetting')
    .filter(({ unitType }) => unitType)
    .map(
      ({ id, des }): Step => [
        des,
        ({ player }) => player.set(Camps.byId(HOUSE), { campLevel: 100, campType: id }),
      ],
    ),
  ...rowsOf('equipItems').map(
    ({ id, name, type }): Step => [
      name,
      ({ player }) => {
        player.set(Equipment.byId(id), { mId: id, wearState: 1 });
        player.set(EquipmentSlots.byId(type), { ...player.get(EquipmentSlots.byId(type)), equipmentId: id });
      },
    ],
  ),
  ...rowsOf('gemItems')
    .slice(0, 1)
    .flatMap(({ id: mId }) =>
      rowsOf('entrySetting').map(
        ({ id: entryId }): Step => [
          `gem with ${entryId}`,
          ({ player }) =>
            player.set(Gems.byId(GEM), { mId, count: 1, newFlag: 0, entryId, wearFlag: 1, lockFlag: 0 }),
        ],
      ),
    ),
];

it('every bonus changes a value and the public power, and lowers no attribute', () => {
  const team = rangeFromOne(5).map(
    (career) => rowsOf('heroBasicSetting').find((row) => row.heroType === career)!.id,
  );
  game.change((context) => {
    context.player.set(Level.lastWonLevel, getLastLevel());
    for (const id of team) grant(context, `6:${id}:1`);
    for (const id of rangeFromOne(HOUSE)) context.player.set(Camps.byId(id), { campLevel: 50 });
    for (const id of context.player.ids(EquipmentSlots)) context.player.set(EquipmentSlots.byId(id), null);
  });
  game.ask('FormationUpdate', { formationId: 0, formationName: '', heroIdList: team, skillIdList: [] });
  game.ask('AdventureAutoSendHero');
  const ineffective: string[] = [];
  for (const [name, raise, forPurse] of steps()) {
    const getValues = forPurse ? getEconomyValues : getAllValues;
    const before = getValues();
    const attrsBefore = getBattleAttrs();
    game.change(raise);
    if (getValues() === before) ineffective.push(name);
    const lowered = getBattleAttrs().flatMap((attrs, i) =>
      Object.keys(attrs).filter((id) => attrs[+id] < attrsBefore[i][+id]),
    );
    // Each gem replaces the one before.
    if (lowered.length > 0 && !name.startsWith('gem'))
      ineffective.push(`${name}: lower attributes ${[...new Set(lowered)]}`);
    const power = team.reduce((sum, id) => sum + getHeroStrength(game.player, id).power, 0);
    if (game.player.state.power !== power) ineffective.push(`${name}: stored power`);
  }
  expect(ineffective).toEqual([]);
});

it('team bonuses of stars apply to every hero in the team', () => {
  const rows = rowsOf('heroBasicSetting');
  const ineffective = rows.flatMap(({ id, lineupAttribute }) => {
    const teammate = rows.find((row) => row.id !== id)!.id;
    const strengthAt = (heroStar: number): string => {
      game.change(({ player }) => {
        player.set(Heroes.byId(teammate), { mId: teammate, heroStar: 1, heroPiece: 0, force: 0 });
        player.set(Heroes.byId(id), { mId: id, heroStar, heroPiece: 0, force: 0 });
        player.set(Teams.byId(0), { ...player.get(Teams.byId(0)), heroIdList: [id, teammate] });
      });
      return JSON.stringify(getHeroStrength(game.player, teammate));
    };
    const stars = splitList(lineupAttribute).map((entry) => Number(entry.split(':')[0]));
    return stars
      .filter((star) => strengthAt(star) === strengthAt(star - 1))
      .map((star) => `${id} star ${star}`);
  });
  expect(ineffective).toEqual([]);
});

it('the next star has exactly the effect that its screen shows', () => {
  const { id } = rowsOf('heroBasicSetting').find(
    ({ heroQuality }) => HeroData.getHeroMaxStarNum(heroQuality) >= 20,
  )!;
  const heroes = serviceOf('HeroService');
  const wrongStars = rangeFromOne(20).filter((heroStar) => {
    const promised = heroes.previewHero(id, { star: heroStar, gId: id })!;
    const promisedText = JSON.stringify([promised.attrMap, promised.power]);
    game.change(({ player }) => {
      player.set(Heroes.byId(id), { mId: id, heroStar, heroPiece: 0, force: 0 });
      player.set(Teams.byId(0), { ...player.get(Teams.byId(0)), heroIdList: [id] });
    });
    const { attrMap, power } = heroes.getHeroInfoById(id)!;
    return heroStar > 1 && promisedText !== JSON.stringify([attrMap, power]);
  });
  expect(wrongStars).toEqual([]);
});

it('skills that heroes learn with their stars are new to them', () => {
  const duplicates = rowsOf('heroBasicSetting').flatMap(({ id, soldierType, skillId }) => {
    const initialSkills = splitNumbers(RoleData.getRoleCfg(soldierType)!.skillId);
    const starSkills = splitList(skillId).map((entry) => entry.split(':').map(Number));
    return starSkills
      .filter(([star, skill]) => star > 1 && initialSkills.includes(skill))
      .map(([star]) => `${id} star ${star}`);
  });
  expect(duplicates).toEqual([]);
});

it('announcements also appear in the chat', () => {
  game.change((context) => broadcastNotice(context, Notice.TOWER, 30));
  const lines = serviceOf('ChatService').getPublicChatInfoFromLocal().get(ChatChannel.SYSTEM);
  expect(lines?.map(({ msg }) => msg)).toEqual([expect.stringContaining('第30层')]);
});

it('a player with a corrupt team keeps the old power, and can continue', () => {
  const damagedGame = createTestGame();
  const store = (item: string) => damagedGame.ask('GenUserChangeSettingItem', { settingKey: 1, item });
  store('a');
  damagedGame.game.store.saveEntry(damagedGame.uid, Teams.type, 0, '{"heroIdList":');
  damagedGame.restart();
  expect(store('b')).toEqual({ result: 0 });
  damagedGame.close();
});
