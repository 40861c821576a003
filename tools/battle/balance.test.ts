import { expect, it } from 'vitest';
import { BALANCE } from '../../content/world/balance';
import { ITEM_KINDS, RATING_RULES, rebalance } from './balance';
import { installBuiltContent } from './content';

it.each(ITEM_KINDS)('all %s have been rated', (kind) => {
  installBuiltContent();
  const unratedIds = RATING_RULES[kind].ids().filter((id) => !(id in BALANCE[kind]));
  expect(unratedIds, 'npm run battle -- --balance').toEqual([]);
});

it.each([0, 999, Number.NaN])('rejects the ID %d instead of rating all levels', async (id) => {
  installBuiltContent();
  await expect(rebalance({ kind: 'levels', ids: [id] }, 1)).rejects.toThrow(`Can't rate ID ${id} of levels`);
});
