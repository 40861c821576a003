import { expect, it } from 'vitest';
import { MonsterType } from '../../src/data/levelData';
import type { LevelEnemyRow } from '../../src/data/rows';
import { splitNumbers } from '../../src/data/tables';
import { installBuiltContent } from '../../tools/battle/content';
import { play } from '../../tools/battle/play';
import { createLevelParam, SimulatedPlayer } from '../../tools/battle/simulatedPlayer';
import { chapters } from '../world/chapters';
import { monsterOf } from '../world/monsters';
import { getExpectedCampLevel, TRAINING_CAMP_STATS } from '../world/strength';

/** The first ten levels teach the game. */
const FIRST_COURSE_LEVEL = 11;
/** Maximum ratio of the strengths of two successive levels with the same course, beyond the growth of the camps. */
const MAX_STRENGTH_RATIO = 2.5;

it('the strength of monsters grows evenly between levels with the same course', () => {
  const rows = installBuiltContent().tables.chapterDungeonSetting as LevelEnemyRow[];
  const strengths = rows
    .filter(({ monsterType }) => monsterType === MonsterType.house)
    .map(({ barrierHpParm }) => 1 + barrierHpParm);
  const courses = ['', ...chapters.flatMap(({ levels }) => levels.map(({ course }) => course))];
  let comparedLevels = 0;
  for (let level = FIRST_COURSE_LEVEL; level < courses.length; level++) {
    const previousLevel = courses.lastIndexOf(courses[level], level - 1);
    if (previousLevel < FIRST_COURSE_LEVEL) continue;
    const campLevels = getExpectedCampLevel(level) - getExpectedCampLevel(previousLevel);
    const expectedStrength = strengths[previousLevel] * TRAINING_CAMP_STATS.growth ** campLevels;
    expect(strengths[level], `level ${level}`).toBeLessThan(MAX_STRENGTH_RATIO * expectedStrength);
    comparedLevels++;
  }
  expect(comparedLevels).toBeGreaterThan(40);
});

it('successive levels recommend heroes of different careers', () => {
  const levels = installBuiltContent().tables.chapterSetting.slice(FIRST_COURSE_LEVEL);
  const careers = levels.map(({ suggestHero }) => Math.floor(splitNumbers(suggestHero)[0] / 100));
  const repetitions = levels.filter((_, i) => careers[i] === careers[i - 1]);
  expect(repetitions.map(({ id }) => `level ${id}`)).toEqual([]);
});

it('a level lists all its monsters with their main force, and none appears with two strengths', () => {
  const { chapterSetting, chapterDungeonSetting, monsterBornTypeSetting } = installBuiltContent().tables;
  const waves = monsterBornTypeSetting.map(({ monsterType }) => splitNumbers(monsterType, ':'));
  const countInWaves = ({ bornType }: LevelEnemyRow): number =>
    waves.reduce((sum, counts) => sum + counts[bornType - 1], 0);
  // The first row is the prologue, which isn't listed.
  for (const { id, showMonster, leader } of chapterSetting.slice(1)) {
    const enemies = chapterDungeonSetting.filter((row) => row.chapter === id && countInWaves(row) > 0);
    const getUnits = (type: number): number[] =>
      enemies.filter(({ monsterType }) => monsterType === type).map(({ bornMonster }) => bornMonster);
    const units = [...new Set(getUnits(MonsterType.boss)), ...getUnits(MonsterType.common)];
    expect(splitNumbers(showMonster).sort(), `level ${id}`).toEqual(units.sort());

    const mostNumerous = enemies.toSorted((a, b) => countInWaves(b) - countInWaves(a))[0].bornMonster;
    if (monsterOf(leader!).fightingStyle !== 'giant')
      expect(leader, `main force of level ${id}`).toBe(mostNumerous);
  }
});

it('strong players defeat the boss before they destroy the house', () => {
  installBuiltContent();
  const strongTeam = { heroes: [104, 203, 304, 403, 503], level: 70, star: 8 };
  const param = createLevelParam(strongTeam, { level: 15, seed: 1 });
  const { verifiedResult } = play(param, { player: new SimulatedPlayer(1) });
  expect(verifiedResult!.battleExtraInfo).toMatchObject({ star: 3, killBossCount: 1 });
});
