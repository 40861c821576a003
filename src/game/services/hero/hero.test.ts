import { afterEach, expect, test, vi } from 'vitest';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { CastleService } from '../home/castleService';
import { ServiceKit } from '../testing/serviceKit';
import { HeroService } from './heroService';

afterEach(() => vi.restoreAllMocks());

test('hero strength depends on the camp, stars and equipment, and teams change before the server responds', () => {
  const unit = { type: 1, hp: 1000, atk: 100, coeForce: 1, unitLvUpCost: '2:101' };
  const kit = new ServiceKit(
    {
      heroItems: [101, 102].map((id) => ({ id, heroID: id, quality: 2 })),
      heroBasicSetting: [101, 102].map((id) => ({
        id,
        heroType: 1,
        heroQuality: 2,
        soldierType: id,
        lineupAttribute: '2:1:100#4:3:50:1',
      })),
      heroStarCost: [
        { heroQuality: 2, heroStar: 1, cardCost: 10, goldCost: 5 },
        { heroQuality: 2, heroStar: 3, cardCost: -1 },
      ],
      heroAttributeStarSetting: [1, 3].map((heroStar) => ({
        heroType: 1,
        heroQuality: 2,
        heroStar,
        hpMultiplier: 5000 * heroStar,
        attributeMultiplier: 10000,
      })),
      unitAttributeStrengthenSetting: [
        { id: 1, unitType: 1, level: 1, mappingId: 1401, campLvMax: 7, defaultAvatar: 5, hp: 0, atk: 0 },
        { id: 17, unitType: 1, level: 7, hp: 200, atk: 20 },
      ],
      unitBasicSetting: [
        { ...unit, id: 1401 },
        { ...unit, id: 101 },
        { ...unit, id: 102 },
      ],
      unitLvUpCost: [{ type: 1, level: 1, cost1: 3, cost2: 50 }],
      equipItems: [{ id: 11, type: 1, quality: 2 }],
      equipSetting: [{ type: 1, quality: 2, base: '21:500', effectUnit: '1' }],
      handbookRewardSetting: [],
      fashionBasicSetting: [],
      barGuestSetting: [],
      medalBasicSetting: [],
      forgeSetting: [],
      attributeSetting: [
        { id: 1, dataName: 'atk', numberType: 1, parmForce: 1 },
        { id: 2, dataName: 'def', numberType: 1 },
        { id: 3, dataName: 'hp', numberType: 1, parmForce: 1 },
      ],
    },
    {
      1: { 1: 50 },
      2: { 101: 3 },
      5: { 101: { mId: 101, heroPiece: 10 }, 102: { mId: 102, heroStar: 3, heroPiece: 99 } },
      43: { 1: { equipmentId: 11, equipmentLevel: 2 } },
      46: { 11: { mId: 11, wearState: 1 } },
    },
  );
  const castle = kit.start(new CastleService());
  const heroes = kit.start(new HeroService());
  const [low, high] = [101, 102].map((id) => heroes.getHeroInfoById(id)!);
  expect([low.hp, low.atk, high.hp, low.level]).toEqual([600, 100, 1600, 1]);
  expect(heroes.sortHeros([low, high])).toEqual([high, low]);
  expect([low.canUpgrade, high.canUpgrade]).toEqual([true, false]);
  expect(high.starAttrTeamArr).toEqual([{ propType: 1, propValue: 100, targetType: 0 }]);
  expect(heroes.currSelectTeamFormationInfo).toMatchObject({ formationName: '自定义1', heroIdList: [] });

  expect(castle.castleMapInfo![1]).toMatchObject({
    canUp: true,
    costGold: { count: 50 },
    costExp: { count: 3 },
  });
  kit.push(29, 1, { campLevel: 7 });
  expect([castle.castleMapInfo![1].canUp, castle.castleMapInfo![1].costGold, low.hp, low.level]).toEqual([
    false,
    undefined,
    720,
    7,
  ]);
  expect([castle.checkCondEnough('1:7'), castle.checkCondEnough('1:8'), castle.checkCondEnough('3')]).toEqual(
    [true, false, true],
  );
  expect(castle.getCondTip('5:8')).toBe('法师营8级解锁');

  // The next changes are made before the server has responded to the first.
  const send = vi.spyOn(ProtoSendHelper.instance, 'FormationUpdate').mockImplementation(() => {});
  heroes.upHero(0, 101);
  heroes.upHero(2, 102);
  heroes.upHeroTactics([9001]);
  expect(send.mock.calls.at(-1)!.slice(2, 4)).toEqual([[101, 0, 102], [9001]]);
  expect(heroes.currSelectTeamFormationInfo).toMatchObject({ heroIdList: [101, 0, 102], skillList: [9001] });

  // Inactive teams can be changed too. The event is fired when the server accepts the change.
  const joined = vi.fn();
  heroes.on('HERO_JOIN_FIGHT_TEAM', joined);
  send.mockImplementation((...call) => call[4]?.({ result: 0 }));
  heroes.currSelectTeam = 2;
  heroes.upHero(0, 102);
  expect([send.mock.calls.at(-1)![0], joined.mock.calls.length]).toEqual([2, 1]);
  heroes.changeFormation(1);
  expect(heroes.currSelectTeam).toBe(1);
});

test('a skill of the house can be upgraded once it is unlocked with its form, while the player can pay', () => {
  const kit = new ServiceKit(
    {
      unitUnlockSetting: [
        { id: 61, unitType: 6, unlockLv: 1, unlockSkill: '5' },
        { id: 68, unitType: 6, unlockLv: 8, unlockSkill: '5' },
        { id: 69, unitType: 6, unlockLv: 8, unlockSkill: '6' },
      ],
      towerUnlockSetting: [{ id: 602, campId: 6, unlockLv: 8, unitType: '1:2:200', effectSkill: '6' }],
      baseSkillLevelSetting: [{ level: 1, levelCost: '1:1:20' }, { level: 2 }],
    },
    { 1: { 1: 20 } },
  );
  const castle = kit.start(new CastleService());
  const canUpgradeSkills = () => [61, 68, 69].map((row) => castle.getCampSkillIsLevelUp(row));
  expect(canUpgradeSkills()).toEqual([true, false, false]);
  kit.push(29, 6, { campLevel: 8, skillInfoMap: { 61: 2 } });
  expect(canUpgradeSkills()).toEqual([false, true, false]);
  kit.push(29, 6, { campLevel: 8, skillInfoMap: { 61: 2 }, unlockTypeList: [601, 602] });
  expect(canUpgradeSkills()).toEqual([false, true, true]);
  kit.push(1, 1, 19);
  expect(canUpgradeSkills()).toEqual([false, false, false]);
});
