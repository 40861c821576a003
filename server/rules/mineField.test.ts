// Each cell of the mine grants its ore once, independent of tool, direction and depth.

import { afterAll, beforeAll, expect, it } from 'vitest';
import { MineCaveData } from '../../src/data/featureData';
import { Item } from '../../src/data/items';
import { BOX_CONFIG_ID, MineTool, VISIBLE_LINES } from '../../src/data/mine';
import { Items, Level, Mine, type MineCell } from '../../src/data/storedValues';
import { createTestGame } from '../testing/game';
import { parseItems } from './common/materials';

const COLUMNS = 7;
const ORE = [1, 4, 5, 2, 5, 4];
const PLENTY = 1e6;

let game: ReturnType<typeof createTestGame>;
beforeAll(() => {
  game = createTestGame();
  game.change(({ player }) => player.set(Level.passed, 60));
});
afterAll(() => game.close());

type Position = readonly [line: number, column: number];
/** Creates a field at a certain depth. All cells are reachable, and solid except for the holes. */
function createField(depth: number, isHole: (...position: Position) => boolean, box?: Position): void {
  game.change(({ player }) => {
    for (const item of [Item.pickaxe, Item.bomb, Item.drill]) player.set(Items.at(item), PLENTY);
    player.set(Mine.depth, depth + VISIBLE_LINES - 1);
    for (let line = 0; line < VISIBLE_LINES; line++)
      player.set(
        Mine.line(line),
        Array.from(
          { length: COLUMNS },
          (_, index): MineCell => ({
            depth: depth + line,
            index,
            configId:
              box && line === box[0] && index === box[1]
                ? BOX_CONFIG_ID
                : ORE[(2 * line + index) % ORE.length],
            brokenNum: isHole(line, index) ? 0 : 1,
            reachable: true,
          }),
        ),
      );
  });
}
/** Uses a tool and returns the collected ore by kind. */
function useTool(type: number, depth: number, [line, index]: Position): Record<string, number> {
  const { result, reward } = game.ask('MineBlock', { type, depth: depth + line, index });
  expect(result).toBe(0);
  return Object.fromEntries(parseItems(reward).map((item) => [item.bonusKey(), item.count]));
}
function addCounts(sum: Record<string, number>, more: Record<string, number>): Record<string, number> {
  const result = { ...sum };
  for (const [key, count] of Object.entries(more)) result[key] = (result[key] ?? 0) + count;
  return result;
}
const positions = Array.from(
  { length: VISIBLE_LINES * COLUMNS },
  (_, i): Position => [Math.floor(i / COLUMNS), i % COLUMNS],
);
const IS_IN_RANGE: Record<number, (target: Position, to: Position) => boolean> = {
  [MineTool.BOMB]: ([line, column], [toLine, toColumn]) =>
    Math.abs(line - toLine) + Math.abs(column - toColumn) <= 2,
  [MineTool.MANIS]: ([, column], [toLine, toColumn]) =>
    column === toColumn || (toLine === VISIBLE_LINES - 1 && Math.abs(column - toColumn) === 1),
};

it.each([0, 493, 500, 7777])('from depth %i on', (depth) => {
  const oreByPosition = positions.map((position) => {
    createField(depth, () => false);
    return useTool(MineTool.PICKAXE, depth, position);
  });
  for (const tool of [MineTool.BOMB, MineTool.MANIS])
    for (const target of positions) {
      // Every third cell is already dug.
      const isHole = (line: number, column: number): boolean =>
        (line === target[0] && column === target[1]) || (line + 2 * column) % 3 === 0;
      createField(depth, isHole);
      const expected = positions.reduce(
        (sum, position, i) =>
          IS_IN_RANGE[tool](target, position) && !isHole(...position)
            ? addCounts(sum, oreByPosition[i])
            : sum,
        {},
      );
      expect(useTool(tool, depth, target), `tool ${tool} at ${target}`).toEqual(expected);
    }
});

it('a chest is found once, from each of its four cells, and replaces the ore below it', () => {
  const box: Position = [3, 3];
  const cells: Position[] = [box, [3, 4], [2, 3], [2, 4]];
  const count = (): number => {
    const { result } = game.ask('MineBlock', { type: MineTool.GAIN_BOX, depth: 3, index: 3 });
    return result === 0 ? 1 : 0;
  };
  createField(0, () => false, box);
  expect([count(), count()]).toEqual([1, 0]);
  for (const [line, column] of cells)
    for (const side of [-2, 2]) {
      // Only this cell is within the bomb's range.
      const target: Position = [line, column + side];
      createField(0, (...position) => `${position}` === `${target}`, box);
      useTool(MineTool.BOMB, 0, target);
      expect(count(), `${target}`).toBe(0);
    }
});

it('ore yields more every 500 lines, up to a limit', () => {
  const { rewardIncrease, maxIncreaseTimes } = MineCaveData.getBasicConfigById(ORE[1])!;
  const amounts = [0, 499, 500, 999, 1000, 1e6].map((depth) => {
    createField(depth, () => false);
    return Object.values(useTool(MineTool.PICKAXE, depth, [0, 1]))[0];
  });
  expect(amounts.map((amount) => amount - amounts[0])).toEqual(
    [0, 0, 1, 1, 2, maxIncreaseTimes].map((times) => times * rewardIncrease),
  );
});
