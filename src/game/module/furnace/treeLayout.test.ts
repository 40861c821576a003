import { expect, test } from 'vitest';
import type { ResearchInfo } from '../../services/research/researchInfo';
import { findLinkBends, suggestResearch } from './treeLayout';

const info = (type: number, needs: ResearchInfo[] = [], state = {}): ResearchInfo =>
  ({
    type,
    hierarchy: needs.length > 0 ? 1 : 0,
    isRequired: (other: ResearchInfo) => needs.includes(other),
    isUnlocked: true,
    isUpgradable: false,
    ...state,
  }) as unknown as ResearchInfo;

test('links of three fields bend apart only where they would cross', () => {
  const [a, b, c] = [1, 2, 3].map((type) => info(type));
  const left = [info(4, [a]), info(5, [a]), info(6, [b, c])];
  const right = [info(4, [a, b]), info(5, [c]), info(6, [c])];
  const straight = [info(4, [a]), info(5, [b]), info(6, [c])];
  expect([left, right, straight].map((level) => findLinkBends(level, [a, b, c]))).toEqual([
    [0.6, 0.6, 0.4],
    [0.4, 0.6, 0.6],
    null,
  ]);
});

test('the tree opens at what can be done last, or at what runs', () => {
  const list = [
    info(1, [], { isUpgradable: true }),
    info(2, [], { isUpgradable: true }),
    info(3),
    info(4, [], { isUnlocked: false, isUpgradable: true }),
  ];
  expect(suggestResearch(list, undefined).type).toBe(2);
  expect(suggestResearch(list.slice(2), undefined).type).toBe(3);
  expect(suggestResearch(list, list[0]).type).toBe(1);
});
