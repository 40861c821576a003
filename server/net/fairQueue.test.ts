import { expect, it } from 'vitest';
import { ClientQueue } from './fairQueue';

it('serves one time slice between two turns of the event loop, also after a connection was closed', async () => {
  const closedConnection = new ClientQueue();
  closedConnection.add(() => {});
  closedConnection.clear();
  const queue = new ClientQueue();
  let served = 0;
  for (let i = 0; i < 3; i++)
    queue.add(() => {
      served++;
      // Longer than a time slice.
      for (const end = performance.now() + 10; performance.now() < end; );
    });
  await new Promise(setImmediate);
  expect(served).toBe(1);
});
