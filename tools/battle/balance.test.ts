import fs from 'node:fs';
import { expect, it, vi } from 'vitest';
import { BALANCE } from '../../content/world/balance';
import { ITEM_KINDS, RATING_RULES, rebalance } from './balance';
import { installBuiltContent } from './content';
import { mapInProcesses } from './processPool';

vi.mock('./processPool');

it.each(ITEM_KINDS)('all %s have been rated', (kind) => {
  installBuiltContent();
  const unratedIds = RATING_RULES[kind].ids().filter((id) => !(id in BALANCE[kind]));
  expect(unratedIds, 'npm run battle -- --balance').toEqual([]);
});

it.each([0, 999, Number.NaN])('rejects the ID %d instead of rating all levels', async (id) => {
  installBuiltContent();
  await expect(rebalance({ kind: 'levels', ids: [id] }, 1)).rejects.toThrow(`Can't rate ID ${id} of levels`);
});

it('keeps what another rating has saved in the meantime, and reports levels that are too easy to measure', async () => {
  installBuiltContent();
  vi.mocked(mapInProcesses).mockResolvedValue([0.4]);
  const savedMeanwhile = { ...BALANCE, levels: { ...BALANCE.levels, 13: 123 }, tactics: { 9001: 45 } };
  vi.spyOn(fs, 'readFileSync').mockReturnValueOnce(JSON.stringify(savedMeanwhile));
  const write = vi.spyOn(fs, 'writeFileSync').mockImplementationOnce(() => {});
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  await rebalance({ kind: 'levels', ids: [12] }, 1);
  const { levels, tactics } = JSON.parse(String(write.mock.lastCall![1]));
  expect(levels).toMatchObject({ 12: expect.any(Number), 13: 123 });
  expect(levels[12]).toBeGreaterThan(BALANCE.levels[12]);
  expect(tactics).toEqual({ 9001: 45 });
  expect(log.mock.calls[0][0]).toContain('too easy to measure');
});
