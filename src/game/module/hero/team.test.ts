import { expect, it } from 'vitest';
import { findPlacementError, type Hero } from './team';

const createHero = (heroID: number): Hero => ({ heroID, career: Math.floor(heroID / 100) }) as Hero;
const team = [createHero(101), null, createHero(102), createHero(301), null, null, null, null];

it.each([
  ['rejects a third hero of a career', 103, 1, '同职业上阵不超过两个'],
  ['rejects a third hero of a career that replaces one of another career', 103, 3, '同职业上阵不超过两个'],
  ['accepts a hero that replaces one of the same career', 103, 2, null],
  ['rejects a duplicate', 301, 4, '已上阵同名英雄'],
  ['accepts a duplicate that replaces the first one', 301, 3, null],
  ['accepts a new hero in a free slot', 302, 7, null],
])('%s', (_case, id, slot, error) => {
  expect(findPlacementError(createHero(id), slot, team)).toBe(error);
});
