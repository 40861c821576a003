import { expect, it } from 'vitest';
import { MonsterType } from '../../src/data/levelData';
import type { LevelEnemyRow } from '../../src/data/rows';
import { splitNumbers } from '../../src/data/tables';
import { installBuiltContent } from '../../tools/battle/content';

/** The first ten levels teach the game. Then, the same course returns every five levels. */
const FIRST_COURSE_LEVEL = 11;
const COURSE_COUNT = 5;
/** Maximum ratio of the strengths of two successive levels with the same course. */
const MAX_STRENGTH_RATIO = 4;

it('the strength of monsters grows evenly between levels with the same course', () => {
  const rows = installBuiltContent().tables.chapterDungeonSetting as LevelEnemyRow[];
  const strengths = rows
    .filter(({ monsterType }) => monsterType === MonsterType.house)
    .map(({ barrierHpParm }) => 1 + barrierHpParm);
  const levels = [...strengths.keys()].slice(FIRST_COURSE_LEVEL + COURSE_COUNT);
  const tooStrong = levels.filter(
    (level) => strengths[level] > MAX_STRENGTH_RATIO * strengths[level - COURSE_COUNT],
  );
  expect(levels.length).toBeGreaterThan(40);
  expect(tooStrong).toEqual([]);
});

it('successive levels recommend heroes of different careers', () => {
  const levels = installBuiltContent().tables.chapterSetting.slice(FIRST_COURSE_LEVEL);
  const careers = levels.map(({ suggestHero }) => Math.floor(splitNumbers(suggestHero)[0] / 100));
  for (let i = COURSE_COUNT; i <= careers.length; i++)
    expect(new Set(careers.slice(i - COURSE_COUNT, i)).size, `level ${levels[i - 1].id}`).toBe(COURSE_COUNT);
});

it('a level lists all its monsters, which all come, and none appears with two strengths', () => {
  const { chapterSetting, chapterDungeonSetting, monsterBornTypeSetting } = installBuiltContent().tables;
  const waves = monsterBornTypeSetting.map(({ monsterType }) => splitNumbers(monsterType, ':'));
  // The first row is the prologue, which isn't listed.
  for (const { id, showMonster } of chapterSetting.slice(1)) {
    const enemies = chapterDungeonSetting.filter(
      ({ chapter, bornType }) => chapter === id && waves.some((counts) => counts[bornType - 1] > 0),
    );
    const getUnits = (type: number): number[] =>
      enemies.filter(({ monsterType }) => monsterType === type).map(({ bornMonster }) => bornMonster);
    const units = [...new Set(getUnits(MonsterType.boss)), ...getUnits(MonsterType.common)];
    expect(splitNumbers(showMonster).sort(), `level ${id}`).toEqual(units.sort());
  }
});
