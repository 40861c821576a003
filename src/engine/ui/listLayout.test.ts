import { expect, it } from 'vitest';
import { createSeededRandom } from '../../base/randomUtil';
import { type CellSize, ListLayout, type ListLayoutOptions } from './listLayout';

it('a list that has grown or shrunk lays out its cells like a new one, and finds all visible ones', () => {
  const random = createSeededRandom(3);
  const int = (max: number): number => Math.floor(random.nextFloat() * max);
  let reused = new ListLayout();
  for (let round = 0; round < 3000; round++) {
    if (round % 3 === 0) reused = new ListLayout();
    const count = int(12);
    const options: ListLayoutOptions = {
      layout: (['column', 'row', 'flowRow', 'flowColumn', 'page'] as const)[int(5)],
      gap: [int(3) * 5, int(3) * 5],
      cellsPerLine: int(4),
      view: { width: 100 + int(300), height: 100 + int(300) },
      align: [0, 0],
    };
    if (options.layout === 'page') options.cellsPerLine = 0;
    const size = { width: 40 + int(60), height: 40 + int(60) };
    const sizes = new Map<number, CellSize>();
    if (options.layout !== 'page' && int(2))
      for (let i = 0; i < count; i++)
        if (int(3) === 0) sizes.set(i, { width: 20 + int(90), height: 20 + int(90) });
    const fresh = new ListLayout();
    for (const layout of [reused, fresh]) layout.update(count, options, size, sizes);
    const describe = (layout: ListLayout) => ({
      cells: Array.from({ length: count }, (_, i) => layout.positionOf(i)),
      size: [layout.contentWidth, layout.contentHeight],
      all: layout.cellsInRange(0, 1e9),
    });
    const text = `${round}: ${count} ${JSON.stringify(options)}`;
    expect(describe(reused), text).toEqual(describe(fresh));
    expect(describe(reused).all, text).toEqual([0, count]);
    const from = int(400);
    const to = from + 1 + int(300);
    const [first, end] = reused.cellsInRange(from, to);
    for (let i = 0; i < count; i++) {
      const [x, y] = reused.positionOf(i);
      const cell = sizes.get(i) ?? size;
      const start = reused.vertical ? y : x;
      const isVisible = start < to && start + (reused.vertical ? cell.height : cell.width) > from;
      if (isVisible)
        expect(
          i >= first && i < end,
          `${text} cell ${i} between ${from} and ${to}, got ${first} ${end}`,
        ).toBe(true);
    }
  }
});
