// Worker process that simulates all days of one player.

import type { Day, PlayerProfile } from './playerSimulation';
import type { WorkerMessage } from './processPool';

const send = (message: WorkerMessage): boolean => process.send!(message);

process.on('message', async ({ life, days }: { life: PlayerProfile; days: number }) => {
  globalThis.navigator ??= { userAgent: 'node' } as Navigator;
  const { simulatePlayer } = await import('./playerSimulation');
  const all: Day[] = [];
  for await (const day of simulatePlayer(life, days)) {
    send({ done: all.length / days });
    all.push(day);
  }
  send({ done: 1, answer: all });
});
