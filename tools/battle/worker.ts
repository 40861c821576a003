// Worker process for the rating of battles.

import { type BattleSetup, findCampLevel, measureHouseHp, type Search } from './campSearch';
import { installSourceContent } from './content';
import type { WorkerMessage } from './processPool';

const send = (message: WorkerMessage): boolean => process.send!(message);

let contentReady: Promise<unknown> | null = null;
process.on('message', async (task: Search | BattleSetup) => {
  await (contentReady ??= installSourceContent());
  const result = 'battles' in task ? findCampLevel(task, (done) => send({ done })) : measureHouseHp(task);
  send({ done: 1, answer: result });
});
