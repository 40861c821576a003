import { bosses, monsters } from '../../../content/world/monsters';
import { UnitId } from '../../../src/data/careers';
import type { TableName } from '../../../src/data/rows';

const strength = { atkParm: 0.1, hpParm: 0.1, barrierAtkParm: 0, barrierHpParm: 0 };

/** Tables with ten short levels, for tests. Each has two waves, a boss and different monsters. */
export const smallLevels = {
  battlePtSetting: [0, 25, 50].map((needBattlePt, i) => ({ id: i + 1, needBattlePt })),
  barrierConstantSetting: [
    {
      turnMin: 1,
      turnMax: 3,
      maxTime: 150_000,
      killBossRogue: '1:50#2:50',
      adFreshTime: 1,
      doubleRewardTimes: 1,
    },
  ],
  monsterBornTypeSetting: [
    { id: 1, monsterType: '0:4:4:0' },
    { id: 2, monsterType: '0:3:3:1' },
    // The last time point only ends the battle.
    { id: 3, monsterType: '0' },
  ],
  chapterSetting: [
    { id: 0 },
    ...Array.from({ length: 10 }, (_, i) => ({ id: i + 1, chapter: 1, name: `${i + 1}` })),
  ],
  chapterDungeonSetting: Array.from({ length: 10 }, (_, i) => i + 1).flatMap((chapter) =>
    [
      UnitId.enemyHouse,
      monsters[chapter * 4 - 4].id,
      monsters[chapter * 4 - 2].id,
      bosses[(chapter - 1) % bosses.length].id,
    ].map((bornMonster, i) => ({
      ...strength,
      id: chapter * 10 + i,
      chapter,
      bornType: i + 1,
      bornMonster,
      monsterType: [3, 1, 1, 2][i],
    })),
  ),
} satisfies Partial<Record<TableName, object[]>>;
