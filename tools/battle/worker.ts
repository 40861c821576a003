// One of the processes that weigh.

import { useContent } from './content';
import { type Bout, campNeeded, houseLeft, type Search } from './needed';

const ready = useContent();
process.on('message', async (question: Search | Bout) => {
  await ready;
  process.send!('battles' in question ? campNeeded(question) : houseLeft(question));
});
