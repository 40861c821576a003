// Each cell of the mine grants its ore once, independent of tool, direction and depth.

import { afterAll, beforeAll, expect, it } from 'vitest';
import { MineCaveData } from '../../src/data/featureData';
import { Item } from '../../src/data/items';
import { CHEST_CONFIG_ID, MineTool, VISIBLE_ROWS } from '../../src/data/mine';
import { Items, Level, Mine, type MineCell } from '../../src/data/storedValues';
import { createTestGame, type TestGame } from '../testing/game';
import { parseItems } from './common/materials';

const COLUMNS = 7;
const ORE = [1, 4, 5, 2, 5, 4];
const PLENTY = 1e6;

let game: TestGame;
beforeAll(() => {
  game = createTestGame();
  game.change(({ player }) => player.set(Level.lastWonLevel, 60));
});
afterAll(() => game.close());

type Position = readonly [row: number, column: number];
/** Creates a field at a certain depth. All cells are reachable, and solid except for the holes. */
function createField(depth: number, isHole: (...position: Position) => boolean, chest?: Position): void {
  game.change(({ player }) => {
    for (const item of [Item.pickaxe, Item.bomb, Item.drill]) player.set(Items.byId(item), PLENTY);
    player.set(Mine.depth, depth + VISIBLE_ROWS - 1);
    for (let row = 0; row < VISIBLE_ROWS; row++)
      player.set(
        Mine.row(row),
        Array.from(
          { length: COLUMNS },
          (_, index): MineCell => ({
            depth: depth + row,
            index,
            configId:
              chest && row === chest[0] && index === chest[1]
                ? CHEST_CONFIG_ID
                : ORE[(2 * row + index) % ORE.length],
            brokenNum: isHole(row, index) ? 0 : 1,
            reachable: true,
          }),
        ),
      );
  });
}
/** Uses a tool and returns the collected ore by kind. */
function useTool(type: number, depth: number, [row, index]: Position): Record<string, number> {
  const { result, reward } = game.ask('MineBlock', { type, depth: depth + row, index });
  expect(result).toBe(0);
  return Object.fromEntries(parseItems(reward).map((item) => [item.bonusKey(), item.count]));
}
function addCounts(sum: Record<string, number>, more: Record<string, number>): Record<string, number> {
  const result = { ...sum };
  for (const [key, count] of Object.entries(more)) result[key] = (result[key] ?? 0) + count;
  return result;
}
const positions = Array.from(
  { length: VISIBLE_ROWS * COLUMNS },
  (_, i): Position => [Math.floor(i / COLUMNS), i % COLUMNS],
);
const IS_IN_RANGE: Record<number, (target: Position, to: Position) => boolean> = {
  [MineTool.BOMB]: ([row, column], [toRow, toColumn]) =>
    Math.abs(row - toRow) + Math.abs(column - toColumn) <= 2,
  [MineTool.MANIS]: ([, column], [toRow, toColumn]) =>
    column === toColumn || (toRow === VISIBLE_ROWS - 1 && Math.abs(column - toColumn) === 1),
};

it.each([0, 493, 500, 7777])('from depth %i on', (depth) => {
  const oreByPosition = positions.map((position) => {
    createField(depth, () => false);
    return useTool(MineTool.PICKAXE, depth, position);
  });
  for (const tool of [MineTool.BOMB, MineTool.MANIS])
    for (const target of positions) {
      // Every third cell is already dug.
      const isHole = (row: number, column: number): boolean =>
        (row === target[0] && column === target[1]) || (row + 2 * column) % 3 === 0;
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

it('a chest is found once, from each of its four cells', () => {
  const chest: Position = [3, 3];
  const cells: Position[] = [chest, [3, 4], [2, 3], [2, 4]];
  const count = (): number => {
    const { result } = game.ask('MineBlock', { type: MineTool.GAIN_BOX, depth: 3, index: 3 });
    return result === 0 ? 1 : 0;
  };
  createField(0, () => false, chest);
  expect([count(), count()]).toEqual([1, 0]);
  for (const [row, column] of cells)
    for (const side of [-2, 2]) {
      // Only this cell is within the bomb's range.
      const target: Position = [row, column + side];
      createField(0, (...position) => `${position}` === `${target}`, chest);
      useTool(MineTool.BOMB, 0, target);
      expect(count(), `${target}`).toBe(0);
    }
});

it('ore yields more every 500 rows, up to a limit', () => {
  const { rewardIncrease, maxIncreaseTimes } = MineCaveData.getBasicConfigById(ORE[1])!;
  const amounts = [0, 499, 500, 999, 1000, 1e6].map((depth) => {
    createField(depth, () => false);
    return Object.values(useTool(MineTool.PICKAXE, depth, [0, 1]))[0];
  });
  expect(amounts.map((amount) => amount - amounts[0])).toEqual(
    [0, 0, 1, 1, 2, maxIncreaseTimes].map((times) => times * rewardIncrease),
  );
});
