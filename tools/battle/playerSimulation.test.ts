import { expect, it, vi } from 'vitest';
import { formatDay, simulatePlayer } from './playerSimulation';

it('a new player completes the first chapter in one session, and the day is summarised', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] });
  const passTimers = (ms: number): void => void vi.advanceTimersByTime(ms);
  const profile = { sessionsPerDay: 1, watchesAds: false, seed: 1 };
  for await (const day of simulatePlayer(profile, 1, passTimers)) {
    expect(day.level).toBeGreaterThan(10);
    expect(day.featureCount).toBeLessThan(16);
    expect(formatDay(day)).toMatch(
      /^day 1 {2}level \d+, \d+ won, \d+ lost; floor \d+\n {2}camps .+\n {2}inventory /,
    );
  }
});
