import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DAY_MS, DateUtil } from '../../../base/dateUtil';
import { FeatureId } from '../../../data/features';
import { WeeklyTargetKind } from '../../../data/products';
import { TaskCategory } from '../../../data/taskTypes';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { ServiceKit } from '../testing/serviceKit';
import { SignInService } from './signInService';
import { TaskService } from './taskService';
import { WeeklyTargetService } from './weeklyTargetService';

const NOW = Date.UTC(2026, 0, 15, 2);
beforeEach(() => void vi.spyOn(DateUtil, 'getServerTimeInMs').mockReturnValue(NOW));
afterEach(() => vi.restoreAllMocks());

test('tasks: progress is capped at the demand, and a chain shows its first unclaimed task', () => {
  const row = (id: number, type: number, demand: number, jump: FeatureId | -1 = -1) => ({
    id,
    type,
    demand,
    jump,
  });
  const kit = new ServiceKit(
    {
      dailyTaskSetting: [row(2, 2, 50), row(1, 3, 5), row(3, 3, 1, FeatureId.Permits)],
      achiveTaskSetting: [row(102, 2, 50), row(101, 2, 10), row(201, 3, 9)],
    },
    { 14: { 2: 30, 3: 5 }, 26: { 1: [1], 3: 11, 11: [101] } },
  );
  kit.lockedFeatures.add(FeatureId.Permits);
  const tasks = kit.start(new TaskService());
  const daily = () =>
    tasks.getTasks(TaskCategory.daily).map((task) => [task.id, task.progress, task.haveReward]);
  expect(daily()).toEqual([
    [1, 5, false],
    [2, 30, false],
  ]);
  kit.push(14, 2, 50);
  expect(daily()[1]).toEqual([2, 50, true]);
  kit.push(14, 2, 80);
  expect(daily()[1]).toEqual([2, 50, true]);
  expect(tasks.getTasks(TaskCategory.achievement).map(({ id }) => id)).toEqual([102, 201]);
  kit.push(26, 11, [101, 102]);
  expect(tasks.getTasks(TaskCategory.achievement).map(({ id }) => id)).toEqual([201]);
});

test('signing in: the seventh day is shown until midnight, and rewards for the total appear in groups of five', () => {
  const days = [3, 7, 15, 30, 60, 90, 120];
  const kit = new ServiceKit(
    { addSignUpSetting: days.map((addSignUpDays, i) => ({ id: i + 1, addSignUpDays, stage: 1 })) },
    { 22: { 1: 6, 3: NOW - DAY_MS, 4: 16, 6: [1, 2] } },
  );
  const signs = kit.start(new SignInService());
  const getShownDays = () => signs.totalSignConfigs.map(({ addSignUpDays }) => addSignUpDays);
  expect([signs.dailySignDay, signs.todayIsSign]).toEqual([6, false]);
  expect(getShownDays()).toEqual(days.slice(0, 5));
  kit.push(22, 1, 7);
  kit.push(22, 3, NOW);
  expect([signs.dailySignDay, signs.haveReward]).toEqual([7, true]);
  kit.push(22, 6, [1, 2, 3, 4, 5]);
  expect([getShownDays(), signs.haveReward]).toEqual([[90, 120], false]);
  vi.mocked(DateUtil.getServerTimeInMs).mockReturnValue(NOW + DAY_MS);
  expect([signs.dailySignDay, signs.haveReward]).toEqual([0, true]);
});

test('heroes score by quality in their week, and items from the mine in theirs', () => {
  new ServiceKit({
    heroBasicSetting: [1, 10, 3].map((heroQuality) => ({ id: 100 + heroQuality, heroQuality })),
    circulateWeekBasicSetting: [
      { id: 1, type: WeeklyTargetKind.heroes, heroPoints: '10:7#1:2' },
      { id: 2, type: WeeklyTargetKind.mine, propPoints: '2:55:4#2:5:1' },
    ],
  });
  const target = new WeeklyTargetService();
  expect([101, 110, 103].map((id) => target.getScoreByHeroId(id))).toEqual([2, 7, 0]);
  expect([5, 55, 6].map((id) => target.getScoreByMineReward(2, id))).toEqual([1, 4, 0]);
});

test('the weekly score is shown with the next target, and a finished round with its last target', () => {
  const kit = new ServiceKit(
    {
      circulateWeekBasicSetting: [{ id: 4, type: 4, round: 3 }],
      circulateWeekRewardSetting: [
        { id: 1, actId: 4, demand: 100 },
        { id: 2, actId: 4, demand: 200 },
      ],
    },
    { 202: { 1: 4, 5: 90 } },
  );
  const openModule = vi.spyOn(GameModuleMgr.me, 'openModule').mockReturnValue(true);
  const target = kit.start(new WeeklyTargetService());
  kit.push(202, 5, 130);
  kit.push(202, 5, 150);
  expect(
    openModule.mock.calls.map(([, data]: any) => [data.oldScore, data.currScore, data.task.demand]),
  ).toEqual([
    [90, 130, 100],
    [130, 150, 200],
  ]);
  expect(target.currTargetTaskCfgs.map(({ id }) => id)).toEqual([2, 1]);
  kit.push(202, 3, 1);
  kit.push(202, 5, 10);
  expect(openModule.mock.lastCall![1]).toMatchObject({
    oldScore: 150,
    currScore: 200,
    task: { demand: 200 },
  });
  // A new week resets the score.
  for (const id of [3, 5]) kit.push(202, id, 0);
  expect(openModule).toHaveBeenCalledTimes(3);
});
