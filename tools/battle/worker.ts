// One of the processes that weigh.

import { useContent } from './content';
import { type Bout, campNeeded, courseOf, houseLeft, type Search } from './needed';

let ready: Promise<unknown> | null = null;
process.on('message', async (question: Search | Bout) => {
  const isUneven = 'isUneven' in question;
  await (ready ??= useContent(isUneven));
  if ('battles' in question) process.send!(campNeeded(question));
  else process.send!(isUneven ? courseOf(question) : houseLeft(question));
});
