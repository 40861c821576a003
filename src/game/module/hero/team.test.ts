import { expect, it } from 'vitest';
import { type Hero, placementError } from './team';

const hero = (heroID: number): Hero => ({ heroID, career: Math.floor(heroID / 100) }) as Hero;
const team = [hero(101), null, hero(102), hero(301), null, null, null, null];

it.each([
  ['a third one of a career', 103, 1, '同职业上阵不超过两个'],
  ['a third one instead of somebody else', 103, 3, '同职业上阵不超过两个'],
  ['one of a full career instead of its own', 103, 2, null],
  ['a second self', 301, 4, '已上阵同名英雄'],
  ['a second self instead of the first', 301, 3, null],
  ['somebody new on a free place', 302, 7, null],
])('%s', (_case, id, place, why) => {
  expect(placementError(hero(id), place, team)).toBe(why);
});
