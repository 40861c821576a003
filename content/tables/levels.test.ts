import { expect, it } from 'vitest';
import { MonsterType } from '../../src/data/levelData';
import type { ChapterDungeonSettingRow } from '../../src/data/rows';
import { installBuiltContent } from '../../tools/battle/content';

/** Monsters may have so many times the hit points of those one level before. */
const STEEPEST = 1.35;
/** Levels before this one teach the game. */
const FIRST = 5;
const FIRST_KIND = 2;

it('behind the first levels none is a wall: monsters grow evenly, but for levels with a boss, where they are weaker', () => {
  const rows = installBuiltContent().tables.chapterDungeonSetting as ChapterDungeonSettingRow[];
  const bosses = rows
    .filter(({ monsterType }) => monsterType === MonsterType.boss)
    .map(({ chapter }) => chapter);
  const levels = rows.filter(
    ({ chapter, bornType }) => chapter >= FIRST - 1 && bornType === FIRST_KIND && !bosses.includes(chapter),
  );
  const walls = levels.slice(1).filter(({ chapter, hpParm }, i) => {
    const before = levels[i];
    return hpParm / before.hpParm > STEEPEST ** (chapter - before.chapter);
  });
  expect(levels.length).toBeGreaterThan(40);
  expect(walls.map(({ chapter }) => chapter)).toEqual([]);
});
