// Everything that the server serves: content and page.

import { build } from 'vite';
import { buildContent } from './content/build';
import { ContentError } from './content/report';

const notice = setTimeout(
  () => console.error('building the game … the first time takes a minute or two'),
  2000,
);
try {
  await buildContent();
  await build({ logLevel: 'warn' });
} catch (error) {
  console.error(error instanceof ContentError ? error.message : error);
  process.exitCode = 1;
}
clearTimeout(notice);
