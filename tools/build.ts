// Builds content and page.

import { buildGame } from './content/build';
import { exitWithError } from './content/report';

await buildGame().catch(exitWithError);
