import { expect, it, vi } from 'vitest';
import { Attr } from '../../../data/props';
import { installTestTables, TestBattle } from '../../testing/testBattle';
import { getPropTypeByStrProp } from '../prop/rolePropTypes';
import { SceneRoleInfoDataHelp } from './sceneRoleInfoDataHelp';

const SCALED = 2;

it('lists the properties of a role, and reports each change', () => {
  installTestTables({
    attributeSetting: Array.from({ length: 18 }, (_, i) => ({ numberType: i < 2 ? SCALED : 1 })),
  });
  const info = new TestBattle([{ id: 1, props: { [Attr.cdDesc]: 0 } }]).info(1);
  const ids: string[] = [];
  info.forEachProp((id) => void ids.push(id));
  expect(ids).toEqual(ids.toSorted((a, b) => Number(a) - Number(b)));
  expect(ids).toContain('10');

  const listener = {
    onChange: vi.fn(function (this: unknown) {
      expect(this).toBe(listener);
    }),
  };
  info.setPropChangeHook(listener.onChange, listener);
  info.setBaseValue(1, 200);
  info.changePercentProp(1, 'card', 5000);
  info.setBaseValue(7, 200);
  info.changePercentProp(7, 'card', 5000);
  expect([info.atk, info.getPropValue(7)]).toEqual([300, 5200]);
  expect(listener.onChange).toHaveBeenLastCalledWith(info, info.getPropInfo(7));
});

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
