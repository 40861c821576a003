// One of the processes that each live through the months of one player.

import type { Day, PlayerProfile } from './playerSimulation';
import type { WorkerMessage } from './processPool';

const say = (said: WorkerMessage): boolean => process.send!(said);

process.on('message', async ({ life, days }: { life: PlayerProfile; days: number }) => {
  globalThis.navigator ??= { userAgent: 'node' } as Navigator;
  const { simulatePlayer } = await import('./playerSimulation');
  const all: Day[] = [];
  for await (const day of simulatePlayer(life, days)) {
    say({ done: all.length / days });
    all.push(day);
  }
  say({ done: 1, answer: all });
});
