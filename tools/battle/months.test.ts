import { expect, it } from 'vitest';
import { live, tellDay } from './months';

it('a first evening passes the first land, and is told', async () => {
  for await (const day of live({ visits: 1, videos: false, seed: 1 }, 1)) {
    expect(day.level).toBeGreaterThan(10);
    expect(day.features).toBeLessThan(16);
    expect(tellDay(day)).toMatch(/^day 1 {2}level \d+, \d+ won, \d+ lost; floor \d+\n {2}camps .+\n {2}bag /);
  }
});
