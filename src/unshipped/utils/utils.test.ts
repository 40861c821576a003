import { expect, it } from 'vitest';
import { createSeededRandom } from '../../base/randomUtil';
import { ArrayUtil } from './arrayUtil';
import { Heap } from './heap';
import { Timer } from './timer';

const random = createSeededRandom(1);
const draw = (count: number): number => Math.floor(random.nextFloat() * count);
const ROUNDS = 500;

it('a heap gives what a sorted list gives', () => {
  const list = Array.from({ length: 9 }, () => ({ key: draw(100) }));
  const heap = new Heap([...list], (a, b) => a.key - b.key);
  const keys = (): number[] => list.map(({ key }) => key).sort((a, b) => a - b);
  for (let round = 0; round < ROUNDS; round++) {
    const item = list[draw(list.length)] ?? { key: 0 };
    const operation = draw(5);
    if (operation <= 1) {
      const added = { key: draw(100) };
      heap.push(added);
      list.push(added);
    } else if (operation === 2) {
      const top = heap.pop();
      expect(top?.key).toBe(keys()[0]);
      if (top) list.splice(list.indexOf(top), 1);
    } else if (operation === 3) {
      expect(heap.remove(item)).toBe(list.includes(item));
      if (list.includes(item)) list.splice(list.indexOf(item), 1);
    } else {
      item.key = draw(100);
      heap.modify(item);
    }
    expect([heap.isEmpty(), heap.peek()?.key]).toEqual([list.length === 0, keys()[0]]);
    expect(heap.sort().map(({ key }) => key)).toEqual(keys());
  }
});

it('keeps a heap sorted when an item is removed from the middle', () => {
  const heap = new Heap([1, 10, 2, 11, 12, 3, 4]);
  expect(heap.remove(11)).toBe(true);
  expect(heap.remove(99)).toBe(false);
  expect(heap.sort()).toEqual([1, 2, 3, 4, 10, 12]);
});

it('a binary search finds what a linear one finds', () => {
  for (let round = 0; round < ROUNDS; round++) {
    const list = Array.from({ length: draw(9) }, () => draw(9)).sort((a, b) => a - b);
    const wanted = draw(9);
    const locate = (item: number): number => wanted - item;
    expect(list[ArrayUtil.binarySearch(list, locate)]).toBe(list.includes(wanted) ? wanted : undefined);
    expect(ArrayUtil.binarySearchForInsert(list, locate)).toBe(list.filter((each) => each < wanted).length);
    expect(ArrayUtil.binarySearchForInsert(list, locate, false)).toBe(
      list.filter((each) => each <= wanted).length,
    );
  }
});

it('finds the insert position before or after equal items', () => {
  const locate = (item: number) => 2 - item;
  expect(ArrayUtil.binarySearchForInsert([1, 2, 2, 2, 3], locate)).toBe(1);
  expect(ArrayUtil.binarySearchForInsert([1, 2, 2, 2, 3], locate, false)).toBe(4);
});

it('compensates early ticks of a timer, and stops it after the last one', () => {
  const timer = new Timer(100, 2);
  const events: string[] = [];
  for (const type of ['TIMER', 'TIMER_COMPLETE'] as const) timer.on(type, (e) => events.push(e.type));
  timer.start();
  const start = timer.lastTimeStamp;
  timer.update(start + 90);
  expect(timer.curTime).toBeCloseTo(-10);
  timer.update(start + 10_000);
  expect(events).toEqual(['TIMER', 'TIMER', 'TIMER_COMPLETE']);
  expect(timer.running).toBe(false);
});
