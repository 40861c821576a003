import path from 'node:path';
import { expect, it } from 'vitest';
import type { StoredValue } from '../base/ids';
import { dailyValues } from './defineStoredValues';
import * as families from './storedValues';

const describeValue = ({ id, defaultValue }: StoredValue<unknown>, suffix = ''): string =>
  `${id}${suffix} = ${JSON.stringify(defaultValue())}`;

it('stored values keep their types and IDs, because existing players have them in the database', async () => {
  const lines = Object.entries(families as Record<string, any>).flatMap(([name, family]) => {
    if (typeof family?.type !== 'number') return [];
    const { type, ...members } = family as Record<
      string,
      StoredValue<unknown> | ((key: number) => StoredValue<unknown>)
    >;
    const texts = Object.entries(members).map(([member, value]) => {
      // Key 3 stands for all keys.
      const text = typeof value === 'function' ? describeValue(value(3), ' for 3') : describeValue(value);
      const isDaily = dailyValues.includes(value as StoredValue<unknown>);
      return `  ${member}: ${text}${isDaily ? ', daily' : ''}`;
    });
    return [`${name}: type ${type}`, ...texts];
  });
  await expect(`${lines.join('\n')}\n`).toMatchFileSnapshot(
    path.join(import.meta.dirname, 'storedValues.txt'),
  );
});
