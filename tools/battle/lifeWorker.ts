// One of the processes that each live through the months of one player.

import type { Day, Life } from './months';
import type { Said } from './processes';

const say = (said: Said): boolean => process.send!(said);

process.on('message', async ({ life, days }: { life: Life; days: number }) => {
  globalThis.navigator ??= { userAgent: 'node' } as Navigator;
  const { live } = await import('./months');
  const all: Day[] = [];
  for await (const day of live(life, days)) {
    say({ done: all.length / days });
    all.push(day);
  }
  say({ done: 1, answer: all });
});
