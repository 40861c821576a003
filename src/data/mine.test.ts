import { expect, it } from 'vitest';
import { isInToolRange, MineTool } from './mine';

/** Seven lines of seven cells, the first one at depth 10. */
const drawRange = (tool: number, depth: number, index: number): string[] =>
  Array.from({ length: 7 }, (_, line) =>
    Array.from({ length: 7 }, (_, column) =>
      isInToolRange(tool, { depth, index }, { depth: 10 + line, index: column }, 16) ? '#' : '.',
    ).join(''),
  );

it('clears a column with the drill, and three cells of the last line', () => {
  expect(drawRange(MineTool.MANIS, 12, 3)).toEqual([...Array(6).fill('...#...'), '..###..']);
});

it('clears the cells around a bomb', () => {
  expect(drawRange(MineTool.BOMB, 12, 0)).toEqual([
    '#......',
    '##.....',
    '###....',
    '##.....',
    '#......',
    '.......',
    '.......',
  ]);
});
