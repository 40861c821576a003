import fs from 'node:fs';
import { expect, it, vi } from 'vitest';
import { HOUR_MS } from '../src/base/dateUtil';
import { startScheduler } from './scheduler';
import { createTestGame } from './testing/game';

it('backs up at the start, and hourly', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
  const { game, close } = createTestGame();
  const backup = `${game.store.db.file}-copy`;
  const backUp = vi.spyOn(game.store, 'backUpInThread');
  const scheduler = startScheduler(game);
  fs.rmSync(backup);
  const backupsAfter = (hours: number): number => {
    vi.advanceTimersByTime(hours * HOUR_MS);
    return backUp.mock.calls.length;
  };
  expect([0.5, 0.6, 0.5].map(backupsAfter)).toEqual([0, 1, 1]);
  await game.store.backupEnd;
  expect(fs.existsSync(backup)).toBe(true);
  clearInterval(scheduler);
  vi.useRealTimers();
  close();
});
