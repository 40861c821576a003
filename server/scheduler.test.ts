import { expect, it, vi } from 'vitest';
import { HOUR_MS, MINUTE_MS } from '../src/base/dateUtil';
import { startScheduler } from './scheduler';
import { createTestGame } from './testing/game';

it('backs up hourly, and tries to stop every 10 s once the save data were damaged', () => {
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
  const kill = vi.spyOn(process, 'kill').mockReturnValue(true);
  vi.spyOn(game.store, 'findDamage').mockReturnValueOnce('replaced').mockReturnValue(null);
  vi.advanceTimersByTime(MINUTE_MS);
  expect(kill).toHaveBeenCalledTimes(6);
  vi.restoreAllMocks();
  process.exitCode = undefined;
  clearInterval(scheduler);
  vi.useRealTimers();
  close();
});
