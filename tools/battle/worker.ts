// One of the processes that weigh.

import { useContent } from './content';
import { type Bout, campNeeded, houseLeft, type Search } from './needed';

let ready: Promise<unknown> | null = null;
process.on('message', async (question: Search | Bout) => {
  await (ready ??= useContent());
  process.send!('battles' in question ? campNeeded(question) : houseLeft(question));
});
