import { expect, it } from 'vitest';
import { formatDay, simulatePlayer } from './playerSimulation';

it('a new player completes the first chapter in one session, and the day is summarised', async () => {
  for await (const day of simulatePlayer({ sessionsPerDay: 1, watchesAds: false, seed: 1 }, 1)) {
    expect(day.level).toBeGreaterThan(10);
    expect(day.featureCount).toBeLessThan(16);
    expect(formatDay(day)).toMatch(
      /^day 1 {2}level \d+, \d+ won, \d+ lost; floor \d+\n {2}camps .+\n {2}inventory /,
    );
  }
});
