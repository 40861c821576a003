import path from 'node:path';
import { expect, it } from 'vitest';
import type { StoredCell } from '../base/ids';
import * as families from './cells';
import { dailyCells } from './storedCells';

const describeCell = ({ id, defaultValue }: StoredCell<unknown>, suffix = ''): string =>
  `${id}${suffix} = ${JSON.stringify(defaultValue())}`;

it('stored values keep their types and IDs, because existing players have them in the database', async () => {
  const lines = Object.entries(families as Record<string, any>).flatMap(([name, family]) => {
    if (typeof family?.type !== 'number') return [];
    const { type, ...members } = family as Record<
      string,
      StoredCell<unknown> | ((key: number) => StoredCell<unknown>)
    >;
    const texts = Object.entries(members).map(([member, cell]) => {
      // Key 3 stands for all keys.
      const text = typeof cell === 'function' ? describeCell(cell(3), ' for 3') : describeCell(cell);
      const isDaily = dailyCells.includes(cell as StoredCell<unknown>);
      return `  ${member}: ${text}${isDaily ? ', daily' : ''}`;
    });
    return [`${name}: type ${type}`, ...texts];
  });
  await expect(`${lines.join('\n')}\n`).toMatchFileSnapshot(path.join(import.meta.dirname, 'cells.txt'));
});
