import { expect, it, vi } from 'vitest';
import { HeroData } from '../../../data/heroData';
import { canSelect, sortCandidates } from './qualityUpgrade';
import type { Hero } from './team';

const hero = (gId: number, quality: number, more: Partial<Hero> = {}): Hero =>
  ({
    gId,
    quality,
    heroID: gId,
    career: Math.floor(gId / 100),
    level: 1,
    inBattle: false,
    basicCfg: { highestQuality: 9 },
    ...more,
  }) as Hero;
/** Sets the price of every step: two heroes of the fifth quality. */
const ask = (sameCareer: boolean): void => {
  const cost = sameCareer ? { cost1: '-1', cost2: '5#2' } : { cost1: '5#2', cost2: '-1' };
  vi.spyOn(HeroData, 'getStarUpCostCfgByQuality').mockReturnValue({
    ...cost,
    costItem: '-1',
    costItemType: '',
  });
};
const main = hero(101, 6);

it.each([
  ['one of its career', true, hero(102, 5), true],
  ['one of another career', true, hero(201, 5), false],
  ['one of another quality', true, hero(102, 4), false],
  ['one who stands in a team', true, hero(102, 5, { inBattle: true }), false],
  ['its career, where the same hero is asked for', false, hero(102, 5), false],
  ['the same hero', false, hero(102, 5, { heroID: 101 }), true],
])('a hero takes %s', (_case, sameCareer, giver, may) => {
  ask(sameCareer);
  expect(canSelect(giver, main, [main])).toBe(may);
});

it('who rises stands first, then those who may give for it', () => {
  ask(true);
  const list = [hero(102, 8), hero(103, 5), hero(104, 5, { level: 9 }), main];
  expect(sortCandidates(list, main, [main]).map(({ gId }) => gId)).toEqual([101, 104, 103, 102]);
});
