import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { DateUtil } from '../../../base/dateUtil';
import { ResearchTarget } from '../../../data/research';
import { ServiceKit } from '../testing/serviceKit';
import { FurnaceService } from './furnaceService';

const NOW = 1_000_000_000;
beforeEach(() => void vi.spyOn(DateUtil, 'getServerTimeInMs').mockReturnValue(NOW));
afterEach(() => vi.restoreAllMocks());

const row = (id: number, talentType: number, preconditions: string, more = {}) => ({
  id,
  talentType,
  preconditions,
  stage: 2,
  cost: '2:5:3#2:5:4',
  costTime: '10#20',
  addEconomyValue: '11:2#11:5',
  ...more,
});
const battleColumns = { addFightValue: '1:10#1:25', targetType: '1,2', targetId: '1,3' };

test('research unlocks its dependents, adds bonuses, and blocks only its own branch', () => {
  const kit = new ServiceKit(
    { forgeSetting: [row(2, 1, '1:2'), row(1, 1, ''), row(3, 2, '', battleColumns)] },
    { 2: { 5: 3 }, 25: { 1: 1, 3: 2 } },
  );
  const research = kit.start(new FurnaceService());
  expect(research.getAllResearchList().map(({ type, hierarchy }) => [type, hierarchy])).toEqual([
    [1, 0],
    [2, 1],
    [3, 0],
  ]);
  expect(research.getResearchByType(2)!.isUnlocked).toBe(false);
  // The next level costs more than the player has.
  expect(research.hasUpgradableResearch(1)).toBe(false);
  kit.push(25, 1, 2);
  expect([research.getResearchByType(2)!.isUnlocked, research.hasUpgradableResearch(1)]).toEqual([
    true,
    true,
  ]);
  expect(research.getAttrAddValue(11)).toBe(5);
  expect([1, 2, 3].map((career) => research.getAttrAddValue(1, career, ResearchTarget.heroes))).toEqual([
    25, 0, 25,
  ]);
  kit.push(24, 1, 2);
  kit.push(24, 2, NOW + 1);
  expect([research.getCurrentResearch(1)?.type, research.hasUpgradableResearch(1)]).toEqual([2, false]);
});

/** Starts research in both branches. They end after the given times. */
function startResearch(endMs: number, otherEndMs: number) {
  const kit = new ServiceKit(
    { forgeSetting: [row(1, 1, ''), row(3, 2, '', battleColumns)] },
    { 24: { 1: 1, 2: NOW + endMs, 4: 3, 5: NOW + otherEndMs } },
  );
  const research = kit.start(new FurnaceService());
  const announced: number[] = [];
  research.on('RESEARCH_FINISHED', ({ data }) => announced.push(data.type));
  return {
    kit,
    research,
    announced,
    countRequestsAt(ms: number): number {
      vi.mocked(DateUtil.getServerTimeInMs).mockReturnValue(NOW + ms);
      vi.spyOn(performance, 'now').mockReturnValue(ms);
      research.onEnterFrame();
      return kit.sent.length;
    },
  };
}

test('all research that the server finishes is announced, also if the clock of the client is wrong', () => {
  const { kit, announced, countRequestsAt } = startResearch(500, 40_500);
  expect([countRequestsAt(0), countRequestsAt(1000), countRequestsAt(2000)]).toEqual([0, 1, 1]);
  kit.sent[0].answer({ result: -1 });
  expect([countRequestsAt(3000), countRequestsAt(20_000)]).toEqual([1, 2]);
  kit.sent[1].answer({ result: 0 });
  expect([announced, countRequestsAt(21_000), countRequestsAt(40_000)]).toEqual([[], 2, 3]);
  // The server also finishes the other branch, which ends within a second.
  for (const [type, id, value] of [
    [25, 1, 1],
    [24, 1, -1],
    [25, 3, 1],
    [24, 4, -1],
  ])
    kit.push(type, id, value);
  kit.sent[2].answer({ result: 0 });
  expect([announced, countRequestsAt(41_000)]).toEqual([[1, 3], 3]);
  // Only repeated requests wait: the next research ends within 10 s of the last request.
  kit.push(24, 1, 1);
  expect(countRequestsAt(42_000)).toBe(4);
});

test('research that ends while the player pays for it is announced once', () => {
  const { kit, research, announced, countRequestsAt } = startResearch(500, 60_000);
  research.speedUpResearch(1);
  expect(countRequestsAt(1000)).toBe(2);
  kit.push(25, 1, 1);
  kit.push(24, 1, -1);
  for (const request of kit.sent) request.answer({ result: 0 });
  expect(announced).toEqual([1]);
});
