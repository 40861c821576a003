// One of the processes that weigh.

import { type BattleSetup, findCampLevel, measureHouseHp, type Search } from './campSearch';
import { installSourceContent } from './content';
import type { WorkerMessage } from './processPool';

const say = (said: WorkerMessage): boolean => process.send!(said);

let ready: Promise<unknown> | null = null;
process.on('message', async (question: Search | BattleSetup) => {
  await (ready ??= installSourceContent());
  const answer =
    'battles' in question ? findCampLevel(question, (done) => say({ done })) : measureHouseHp(question);
  say({ done: 1, answer });
});
