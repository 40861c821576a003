// One of the processes that weigh.

import { useContent } from './content';
import { campNeeded, type Search } from './needed';

const ready = useContent();
process.on('message', async (search: Search) => {
  await ready;
  process.send!(campNeeded(search));
});
