import { expect, it } from 'vitest';
import { MonsterType } from '../../src/data/levelData';
import type { LevelEnemyRow } from '../../src/data/rows';
import { splitNumbers } from '../../src/data/tables';
import { installBuiltContent } from '../../tools/battle/content';

/** Maximum ratio of the monsters' health in consecutive levels. */
const MAX_HP_RATIO = 1.35;
/** Earlier levels belong to the tutorial. */
const FIRST_CHECKED_LEVEL = 5;
const FIRST_BORN_TYPE = 2;

it("the monsters' health grows evenly from level to level, except in levels with a boss", () => {
  const rows = installBuiltContent().tables.chapterDungeonSetting as LevelEnemyRow[];
  const bosses = rows
    .filter(({ monsterType }) => monsterType === MonsterType.boss)
    .map(({ chapter }) => chapter);
  const levels = rows.filter(
    ({ chapter, bornType }) =>
      chapter >= FIRST_CHECKED_LEVEL - 1 && bornType === FIRST_BORN_TYPE && !bosses.includes(chapter),
  );
  const tooStrong = levels.slice(1).filter(({ chapter, hpParm }, i) => {
    const previous = levels[i];
    return hpParm / previous.hpParm > MAX_HP_RATIO ** (chapter - previous.chapter);
  });
  expect(levels.length).toBeGreaterThan(40);
  expect(tooStrong.map(({ chapter }) => chapter)).toEqual([]);
});

it('a level lists all its monsters, and none appears with two strengths', () => {
  const { chapterSetting, chapterDungeonSetting } = installBuiltContent().tables;
  // The first row is the prologue, which isn't listed.
  for (const { id, showMonster } of chapterSetting.slice(1)) {
    const enemies = chapterDungeonSetting.filter(({ chapter }) => chapter === id);
    const getUnits = (type: number): number[] =>
      enemies.filter(({ monsterType }) => monsterType === type).map(({ bornMonster }) => bornMonster);
    const units = [...new Set(getUnits(MonsterType.boss)), ...getUnits(MonsterType.common)];
    expect(splitNumbers(showMonster).sort(), `level ${id}`).toEqual(units.sort());
  }
});
