// Everything that the server serves: content and page.

import fs from 'node:fs';
import { buildGame } from './content/build';
import { ContentError } from './content/report';

const isFirst = !fs.existsSync('dist/index.html');
const notice = setTimeout(
  () => console.error(`building the game …${isFirst ? ' the first time takes a minute or two' : ''}`),
  2000,
);
try {
  await buildGame();
} catch (error) {
  console.error(error instanceof ContentError ? error.message : error);
  process.exitCode = 1;
}
clearTimeout(notice);
