import { expect, it } from 'vitest';
import { findCampLevel } from './campSearch';
import { installBuiltContent } from './content';
import { smallLevels } from './testing/smallLevel';

it('alone somebody needs stronger camps than beside others', () => {
  const strong = { barrierHpParm: 12, barrierAtkParm: 12 };
  installBuiltContent({
    ...smallLevels,
    chapterDungeonSetting: smallLevels.chapterDungeonSetting.map((row) => ({ ...row, ...strong })),
  });
  const [alone, three] = [[202], [202, 302, 501]].map((heroes) =>
    findCampLevel({ fight: { level: 3, heroes, cards: [] }, battles: 6, seed: 1, expected: 30, doubt: 20 }),
  );
  expect(alone).toBeGreaterThan(three + 10);
});
