import { expect, test } from 'vitest';
import { loadPackages } from '../../../../server/testing/screens';
import { UIComponent } from '../../../engine/ui/uiComponent';
import type { ResearchInfo } from '../../services/research/researchInfo';
import { ICON_CENTER_Y, ResearchTree } from './tree';
import { findLinkBends, suggestResearch } from './treeLayout';

const createInfo = (type: number, prerequisites: ResearchInfo[] = [], state = {}): ResearchInfo =>
  ({
    type,
    hierarchy: prerequisites.length > 0 ? 1 : 0,
    prerequisites,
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

test('draws links across at the height where they bend', () => {
  for (const file of ['fguipkg', 'screens']) loadPackages(`res/ui/${file}.bin`);
  const above = [1, 2, 3].map((type) => createInfo(type));
  const [a, b, c] = above;
  const row = [createInfo(4, [a]), createInfo(5, [a]), createInfo(6, [b, c])];
  const container = new UIComponent();
  new ResearchTree(container, [...above, ...row], () => {});
  const cells = container.children.slice(-6);
  const distance = cells[3].y - cells[0].y;
  const linksAcross = container.children.filter(({ width, height }) => height === 11 && width > height);
  const bends = linksAcross.map(({ y, height }) => (y + height / 2 - ICON_CENTER_Y - cells[0].y) / distance);
  expect(bends.map((bend) => bend.toFixed(2))).toEqual(['0.60', '0.40']);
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
