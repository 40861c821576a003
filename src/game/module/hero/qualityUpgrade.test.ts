import { expect, it, vi } from 'vitest';
import { HeroData } from '../../../data/heroData';
import { canConsume, listConsumableHeroes } from './qualityUpgrade';
import type { Hero } from './team';

const createHero = (gId: number, quality: number, overrides: Partial<Hero> = {}): Hero =>
  ({
    gId,
    quality,
    heroID: gId,
    career: Math.floor(gId / 100),
    level: 1,
    inBattle: false,
    basicCfg: { highestQuality: 9 },
    ...overrides,
  }) as Hero;
/** Mocks the upgrade cost of all qualities: two heroes of quality 5. */
const mockCost = (acceptsCareer: boolean): void => {
  const cost = acceptsCareer ? { cost1: '-1', cost2: '5#2' } : { cost1: '5#2', cost2: '-1' };
  vi.spyOn(HeroData, 'getStarUpCostCfgByQuality').mockReturnValue({
    ...cost,
    costItem: '-1',
    costItemType: '',
  });
};
const main = createHero(101, 6);

it.each([
  ['of the same career', true, createHero(102, 5), true],
  ['of another career', true, createHero(201, 5), false],
  ['of another quality', true, createHero(102, 4), false],
  ['in a team', true, createHero(102, 5, { inBattle: true }), false],
  ['of the same career if the rule requires the same hero', false, createHero(102, 5), false],
  ['identical', false, createHero(102, 5, { heroID: 101 }), true],
])('checks whether an upgrade accepts a hero that is %s', (_case, acceptsCareer, candidate, expected) => {
  mockCost(acceptsCareer);
  expect(canConsume(candidate, main)).toBe(expected);
});

it('sorts the hero to upgrade first, then those that it can use', () => {
  mockCost(true);
  const list = [createHero(102, 8), createHero(103, 5), createHero(104, 5, { level: 9 }), main];
  expect(listConsumableHeroes(list, main, [main]).map(({ gId }) => gId)).toEqual([101, 104, 103, 102]);
});
