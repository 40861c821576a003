// One of the processes that each live through the months of one player.

import type { Day, Life } from './months';

process.on('message', async ({ life, days }: { life: Life; days: number }) => {
  globalThis.navigator ??= { userAgent: 'node' } as Navigator;
  const { live } = await import('./months');
  const all: Day[] = [];
  for await (const day of live(life, days)) all.push(day);
  process.send!(all);
});
