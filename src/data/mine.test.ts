import { expect, it } from 'vitest';
import { isInToolRange, MineTool } from './mine';

/** Seven lines of seven cells, the first one at depth 10. */
const draw = (tool: number, depth: number, index: number): string[] =>
  Array.from({ length: 7 }, (_, line) =>
    Array.from({ length: 7 }, (_, at) =>
      isInToolRange(tool, { depth, index }, { depth: 10 + line, index: at }, 16) ? '#' : '.',
    ).join(''),
  );

it('the drill clears its whole column and widens its end', () => {
  expect(draw(MineTool.MANIS, 12, 3)).toEqual([...Array(6).fill('...#...'), '..###..']);
});

it('a bomb at the edge reaches only what is there', () => {
  expect(draw(MineTool.BOMB, 12, 0)).toEqual([
    '#......',
    '##.....',
    '###....',
    '##.....',
    '#......',
    '.......',
    '.......',
  ]);
});
