import { afterEach, expect, test, vi } from 'vitest';
import { FeatureId } from '../../../data/features';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { ServiceKit } from '../testing/serviceKit';
import { HeroTacticsService } from './heroTacticsService';
import { MedalService } from './medalService';

afterEach(() => vi.restoreAllMocks());

test('medals: the next one requires its tasks, and reached ones keep their bonuses and pay daily rewards', () => {
  const medal = (id: number, needTask: string) => ({
    id,
    needTask,
    medalLevel: id,
    heroProps1: `1:${id * 5}`,
    buildingAdd1: '4:100',
  });
  const kit = new ServiceKit(
    {
      medalBasicSetting: [medal(1, '11'), medal(2, '21#22'), medal(3, '31')],
      medalTaskSetting: [11, 21, 22, 31].map((id) => ({ id, type: id, demand: 5 })),
      attributeSetting: [{ id: 1, name: '攻击', dataName: 'atk', numberType: 1 }],
    },
    { 14: { 21: 5, 31: 9 }, 37: { 1: 1, 3: [22], 4: 1 } },
  );
  const medals = kit.start(new MedalService());
  const [first, second, third] = medals.getMedalInfo();
  expect([first.canDaily, first.red, second.canUpgrade, second.canTask]).toEqual([true, true, false, true]);
  expect([third.unlock, third.canTask]).toEqual([false, false]);
  kit.push(37, 3, [22, 21]);
  expect([medals.canUpLevel, medals.getCurrMedalInfo().canUpgrade]).toEqual([2, true]);
  kit.push(37, 1, 2);
  expect([medals.heroAttrMap, medals.buildAttrMap]).toEqual([{ 1: 15 }, { 4: 200 }]);
  expect(medals.totalAttr).toEqual(['兵营攻击：+15', '全冒险建筑生产率提升：+2.00%']);
});

test('tactics: texts, tasks and slots follow the player data, and a new tactic is announced once', () => {
  const row = (id: number, condition: string, needTask = '-1') => ({ id, condition, needTask });
  const kit = new ServiceKit(
    {
      fightSkillItems: [1, 2, 3].map((id) => ({ id })),
      fightSkillBasicSetting: [row(1, '-1'), row(2, '1', '21'), row(3, '2', '31')],
      fightSkillTaskSetting: [21, 31].map((id) => ({ id, type: id, demand: 5 })),
      fightSkillConstantSetting: [{ condition: '-1:0#-1:0#77:3|78:1#79:1' }],
      advancedLevelSetting: [
        {
          fightSkillId: 1,
          cost: 'a#b',
          proficiencyCost: '10#20',
          parameter: '5,6,7#1,2,3',
          des1: '{0}或{1}',
        },
      ],
      taskType: [],
    },
    { 14: { 21: 5, 31: 5, 78: 1 }, 39: { 1: { level: 2, exp: 20 } } },
  );
  const skillList = [0, 1];
  kit.fakeService(FeatureId.Hero, { currSelectTeamFormationInfo: { skillList } });
  kit.fakeService(FeatureId.Fashion, { hasSkill: () => false });
  const openModule = vi.spyOn(GameModuleMgr.me, 'openModule').mockReturnValue(true);
  const tactics = kit.start(new HeroTacticsService());
  const { 1: first, 2: second, 3: third } = tactics.tacticsInfoMap;
  expect([first.canLevelUp, first.currentText.des, first.nextText?.des]).toEqual([true, '6或2', '7或3']);
  expect([second.canTask, third.canTask]).toEqual([true, false]);
  expect(tactics.battleTacticsList.map(({ unlock, tacticsInfo }) => [unlock, tacticsInfo?.id])).toEqual([
    [true, 1],
    [true, undefined],
    [true, undefined],
    [false, undefined],
  ]);

  kit.push(39, 2, { level: 1 });
  expect(openModule).toHaveBeenCalledOnce();
  kit.push(14, 79, 1);
  expect(openModule).toHaveBeenCalledOnce();
});
