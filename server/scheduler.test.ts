import { expect, it, vi } from 'vitest';
import { DAY_MS } from '../src/base/dateUtil';
import { Clock } from './clock';
import { startScheduler } from './scheduler';
import { createTestGame } from './testing/game';

it('backs up with the first player, daily while nobody plays, and at least weekly', () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const { game, uid, close } = createTestGame();
  const connection = { send() {}, close() {} };
  game.connect(uid, connection);
  const backUp = vi.spyOn(game.store, 'backUp');
  vi.spyOn(game.store, 'hasPlayers', 'get').mockReturnValueOnce(false);
  const scheduler = startScheduler(game);
  expect(backUp).not.toHaveBeenCalled();
  const copiesAfter = (days: number): number => {
    Clock.move(days * DAY_MS);
    vi.advanceTimersByTime(1000);
    return backUp.mock.calls.length;
  };
  expect([0, 1, 7].map(copiesAfter)).toEqual([1, 1, 2]);
  game.disconnect(uid, connection);
  expect([1, 0].map(copiesAfter)).toEqual([3, 3]);
  clearInterval(scheduler);
  vi.useRealTimers();
  close();
});
