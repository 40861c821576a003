// Worker process that simulates all days of one player.

import type { Day, PlayerProfile } from './playerSimulation';
import type { WorkerMessage } from './processPool';

const send = (message: WorkerMessage): boolean => process.send!(message);

process.on('message', async ({ profile, days }: { profile: PlayerProfile; days: number }) => {
  globalThis.navigator ??= { userAgent: 'node' } as Navigator;
  const { simulatePlayer } = await import('./playerSimulation');
  const simulatedDays: Day[] = [];
  for await (const day of simulatePlayer(profile, days)) {
    send({ progress: simulatedDays.length / days });
    simulatedDays.push(day);
  }
  send({ progress: 1, result: simulatedDays });
});
