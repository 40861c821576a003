// Each cell of the mine grants its ore once, independent of tool, direction and depth.

import { afterAll, beforeAll, expect, it } from 'vitest';
import { Items, Level, Mine, type MineCell } from '../../src/data/cells';
import { MineCaveData } from '../../src/data/featureData';
import { Item } from '../../src/data/items';
import { BOX_CONFIG_ID, MineTool, VISIBLE_LINES } from '../../src/data/mine';
import { testGame } from '../testing/game';
import { parse } from './common/materials';

const COLUMNS = 7;
const ORE = [1, 4, 5, 2, 5, 4];
const PLENTY = 1e6;

let game: ReturnType<typeof testGame>;
beforeAll(() => {
  game = testGame();
  game.change(({ player }) => player.set(Level.passed, 60));
});
afterAll(() => game.close());

type Place = readonly [line: number, column: number];
/** Creates a field at a certain depth. All cells are reachable, and solid except for the holes. */
function lay(depth: number, isHole: (...place: Place) => boolean, box?: Place): void {
  game.change(({ player }) => {
    for (const item of [Item.pick, Item.bomb, Item.drill]) player.set(Items.at(item), PLENTY);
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
function use(type: number, depth: number, [line, index]: Place): Record<string, number> {
  const { result, reward } = game.ask('MineBlock', { type, depth: depth + line, index });
  expect(result).toBe(0);
  return Object.fromEntries(parse(reward).map((item) => [item.bonusKey(), item.count]));
}
function add(sum: Record<string, number>, more: Record<string, number>): Record<string, number> {
  const all = { ...sum };
  for (const [key, count] of Object.entries(more)) all[key] = (all[key] ?? 0) + count;
  return all;
}
const places = Array.from(
  { length: VISIBLE_LINES * COLUMNS },
  (_, i): Place => [Math.floor(i / COLUMNS), i % COLUMNS],
);
const REACH: Record<number, (from: Place, to: Place) => boolean> = {
  [MineTool.BOMB]: ([line, column], [toLine, toColumn]) =>
    Math.abs(line - toLine) + Math.abs(column - toColumn) <= 2,
  [MineTool.MANIS]: ([, column], [toLine, toColumn]) =>
    column === toColumn || (toLine === VISIBLE_LINES - 1 && Math.abs(column - toColumn) === 1),
};

it.each([0, 493, 500, 7777])('from depth %i on', (depth) => {
  const single = places.map((place) => {
    lay(depth, () => false);
    return use(MineTool.PICKAXE, depth, place);
  });
  for (const tool of [MineTool.BOMB, MineTool.MANIS])
    for (const from of places) {
      // Every third cell is already dug.
      const isHole = (line: number, column: number): boolean =>
        (line === from[0] && column === from[1]) || (line + 2 * column) % 3 === 0;
      lay(depth, isHole);
      const expected = places.reduce(
        (sum, place, i) => (REACH[tool](from, place) && !isHole(...place) ? add(sum, single[i]) : sum),
        {},
      );
      expect(use(tool, depth, from), `tool ${tool} at ${from}`).toEqual(expected);
    }
});

it('a chest is found once, from each of its four cells, and replaces the ore below it', () => {
  const box: Place = [3, 3];
  const cells: Place[] = [box, [3, 4], [2, 3], [2, 4]];
  const count = (): number => {
    const { result } = game.ask('MineBlock', { type: MineTool.GAIN_BOX, depth: 3, index: 3 });
    return result === 0 ? 1 : 0;
  };
  lay(0, () => false, box);
  expect([count(), count()]).toEqual([1, 0]);
  for (const [line, column] of cells)
    for (const side of [-2, 2]) {
      // Only this cell is within the bomb's range.
      const from: Place = [line, column + side];
      lay(0, (...place) => `${place}` === `${from}`, box);
      use(MineTool.BOMB, 0, from);
      expect(count(), `${from}`).toBe(0);
    }
});

it('ore yields more every 500 lines, up to a limit', () => {
  const { rewardIncrease, maxIncreaseTimes } = MineCaveData.getBasicConfigById(ORE[1])!;
  const amounts = [0, 499, 500, 999, 1000, 1e6].map((depth) => {
    lay(depth, () => false);
    return Object.values(use(MineTool.PICKAXE, depth, [0, 1]))[0];
  });
  expect(amounts.map((amount) => amount - amounts[0])).toEqual(
    [0, 0, 1, 1, 2, maxIncreaseTimes].map((times) => times * rewardIncrease),
  );
});
