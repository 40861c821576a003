// One of the processes that weigh.

import { useContent } from './content';
import { type Bout, campNeeded, houseLeft, type Search } from './needed';
import type { Said } from './processes';

const say = (said: Said): boolean => process.send!(said);

let ready: Promise<unknown> | null = null;
process.on('message', async (question: Search | Bout) => {
  await (ready ??= useContent());
  const answer = 'battles' in question ? campNeeded(question, (done) => say({ done })) : houseLeft(question);
  say({ done: 1, answer });
});
