import { expect, test } from 'vitest';
import type { ResearchInfo } from '../../services/research/researchInfo';
import { findLinkBends, suggestResearch } from './treeLayout';

const createInfo = (type: number, prerequisites: ResearchInfo[] = [], state = {}): ResearchInfo =>
  ({
    type,
    hierarchy: prerequisites.length > 0 ? 1 : 0,
    isRequired: (other: ResearchInfo) => prerequisites.includes(other),
    isUnlocked: true,
    isUpgradable: false,
    ...state,
  }) as unknown as ResearchInfo;

test('bends links at different heights only if they would overlap', () => {
  const [a, b, c] = [1, 2, 3].map((type) => createInfo(type));
  const left = [createInfo(4, [a]), createInfo(5, [a]), createInfo(6, [b, c])];
  const right = [createInfo(4, [a, b]), createInfo(5, [c]), createInfo(6, [c])];
  const straight = [createInfo(4, [a]), createInfo(5, [b]), createInfo(6, [c])];
  expect([left, right, straight].map((row) => findLinkBends(row, [a, b, c]))).toEqual([
    [0.6, 0.6, 0.4],
    [0.4, 0.6, 0.6],
    null,
  ]);
});

test('suggests the running research, or else the last one that is available', () => {
  const list = [
    createInfo(1, [], { isUpgradable: true }),
    createInfo(2, [], { isUpgradable: true }),
    createInfo(3),
    createInfo(4, [], { isUnlocked: false, isUpgradable: true }),
  ];
  expect(suggestResearch(list, undefined).type).toBe(2);
  expect(suggestResearch(list.slice(2), undefined).type).toBe(3);
  expect(suggestResearch(list, list[0]).type).toBe(1);
});
