import { afterEach, expect, it, vi } from 'vitest';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../battle/define/camps';
import { installTestTables } from '../../battle/testing/testBattle';
import { FeatureId } from '../../data/features';
import { ServiceKit } from '../../game/services/testing/serviceKit';
import { CreateRoleData } from './createRoleData';
import { getPropTypeByStrProp } from './rolePropTypes';
import { SceneRoleInfoDataHelp } from './sceneRoleInfoDataHelp';

afterEach(() => vi.restoreAllMocks());

it('maps properties between names and IDs, except those without a name', () => {
  expect(['atkSpeed', 9, 'maxHp', 4, 33, 'toString'].map(getPropTypeByStrProp)).toEqual([
    9,
    'atkSpeed',
    ...Array(4).fill(undefined),
  ]);
});

it('creates a role record without a server', () => {
  installTestTables({ skillBase: [{ id: 7, activeSkill: 2, skillHitCount: 3 }] });
  const { skillInfoList } = SceneRoleInfoDataHelp.getRoleSkillInfo('7#0#8');
  expect(skillInfoList).toEqual([
    expect.objectContaining({ skillId: 7, isPassive: true, skillWaveCount: 3 }),
  ]);
  const record = {
    baseInfo: SceneRoleInfoDataHelp.getSceneRoleInfo(),
    defineData: SceneRoleInfoDataHelp.getRoleDefineInfo(),
    propInfo: SceneRoleInfoDataHelp.getRolePropInfoDefault(),
  };
  expect(record.defineData).toMatchObject({ attackRange: 160, maxSpeed: 120 });
  expect(SceneRoleInfoDataHelp.getRolePropInfo(record.propInfo.propValues)).toEqual(record.propInfo);
});

it('the start parameters of a battle contain the team, and a house on each side', () => {
  const unit = { type: 1, hp: 10, atk: 1, skillId: '1' };
  const kit = new ServiceKit({
    heroBasicSetting: [{ id: 101, soldierType: 7, heroQuality: 4, dispatchTime: 900, dispatchNum: 2 }],
    unitBasicSetting: [7, 1101, 1201].map((id) => ({ ...unit, id })),
    skillBase: [{ id: 1 }],
    chapterSetting: [{ id: 0 }, { id: 1, name: '1', chapterMap: 3 }],
    rogueOptionSetting: [{ id: 5 }, { id: 3 }],
  });
  const hero = { heroID: 101, attrMap: { 1: 20, 2: 4, 3: 300, 4: 300 } };
  kit.fakeService(FeatureId.Hero, { currSelectTeamFormationHeroList: [hero, hero, hero] });
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  const { campInfo, timeLimit, bgPath, randInfo } = CreateRoleData.getChapterGameBattleParam(99);
  expect([timeLimit, bgPath, campInfo[ENEMY_CAMP].nickname]).toEqual([
    300_000,
    'res/img/battlebg/bg3.jpg',
    '1',
  ]);
  expect(randInfo.s).toBeGreaterThanOrEqual(1000);
  const roles = [campInfo[PLAYER_CAMP], campInfo[ENEMY_CAMP]].map(({ roleInfoList }) =>
    roleInfoList!.map(({ baseInfo: { id, campId, vy, y }, defineData }) => [
      id,
      campId,
      vy,
      y,
      defineData.monsterId,
    ]),
  );
  expect(roles).toEqual([
    [...[0, 1, 2].map((id) => [id, 1, -1, 0, -1]), [3, 1, -1, 883, -1]],
    [[4, 2, 1, 35, 1201]],
  ]);
  expect(campInfo[PLAYER_CAMP].roleInfoList![0].propInfo.propValues).toMatchObject(hero.attrMap);
  expect(campInfo[PLAYER_CAMP].rogueEventList).toEqual([5, 3]);
  // Three lines for each of the five empty slots.
  expect(log).toHaveBeenCalledTimes(15);
  const row = { ...unit, id: 7, aiType: 2, lookRange: 90, atkRange: 80 } as never;
  expect(CreateRoleData.getSceneRoleInfo(row, 4)).toMatchObject({
    id: 5,
    campId: PLAYER_CAMP,
    aiType: 2,
    vy: -1,
  });
  const { propValues } = CreateRoleData.getRolePropInfo(row, hero.attrMap as never);
  expect([propValues[3], propValues[1], 14 in propValues]).toEqual([300, 20, false]);
});
