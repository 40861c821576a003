import { expect, it } from 'vitest';
import { findCampLevel } from './campSearch';
import { installBuiltContent } from './content';
import { smallLevels } from './testing/smallLevel';

it('a single hero needs stronger camps than a team of three', () => {
  const strongLevel = { barrierHpParm: 12, barrierAtkParm: 12 };
  installBuiltContent({
    ...smallLevels,
    chapterDungeonSetting: smallLevels.chapterDungeonSetting.map((row) => ({ ...row, ...strongLevel })),
  });
  const [campLevelAlone, campLevelInTeam] = [[202], [202, 302, 501]].map((heroes) =>
    findCampLevel({
      scenario: { level: 3, heroes, cards: [] },
      battleCount: 6,
      seed: 1,
      expectedLevel: 30,
      uncertainty: 20,
    }),
  );
  expect(campLevelAlone).toBeGreaterThan(campLevelInTeam + 10);
});
