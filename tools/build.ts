// Builds content and page.

import { buildGame } from './content/build';
import { ContentError } from './content/report';

await buildGame().catch((error) => {
  console.error(error instanceof ContentError ? error.message : error);
  process.exitCode = 1;
});
