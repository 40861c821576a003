import { expect, it } from 'vitest';
import { BALANCE } from '../../content/world/balance';
import { ITEM_KINDS, RATING_RULES } from './balance';
import { installBuiltContent } from './content';

it.each(ITEM_KINDS)('all %s have been rated', (kind) => {
  installBuiltContent();
  const unratedIds = RATING_RULES[kind].ids().filter((id) => !(id in BALANCE[kind]));
  expect(unratedIds, 'npm run battle -- --balance').toEqual([]);
});
