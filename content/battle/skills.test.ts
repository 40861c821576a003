import { expect, it } from 'vitest';
import { allSkills } from './skills';

it('skills have the durations and percentages that their descriptions promise', () => {
  const brokenPromises = allSkills.flatMap(({ row, script }) => {
    const values = Array.from(JSON.stringify(script).matchAll(/\d+(\.\d+)?/g), ([text]) => Number(text));
    return [...row.describe.matchAll(/([\d.]+)(秒|%)/g)].flatMap(([promise, text, unit]) => {
      const number = Number(text);
      // Area effects last 100 ms longer, for their last hit. Some percentages are in basis points.
      const matches = unit === '秒' ? [number * 1000, number * 1000 + 100] : [number, number * 100];
      return matches.some((value) => values.includes(value)) ? [] : `${row.id} ${row.name}: ${promise}`;
    });
  });
  expect(brokenPromises).toEqual([]);
});
