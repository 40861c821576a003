import { expect, it, vi } from 'vitest';
import { HOUR_MS } from '../src/base/dateUtil';
import { startScheduler } from './scheduler';
import { createTestGame } from './testing/game';

it('backs up hourly', () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] });
  const { game, close } = createTestGame();
  // Thousands of threads would fill the memory if the interval were wrong.
  const backUp = vi.spyOn(game.store, 'backUpInThread').mockReturnValue();
  const scheduler = startScheduler(game);
  const backupsAfter = (hours: number): number => {
    vi.advanceTimersByTime(hours * HOUR_MS);
    return backUp.mock.calls.length;
  };
  expect([0.5, 0.6, 0.5].map(backupsAfter)).toEqual([0, 1, 1]);
  clearInterval(scheduler);
  vi.useRealTimers();
  close();
});
