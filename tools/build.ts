// Everything that the server serves: content and page.

import { build } from 'vite';
import { buildContent } from './content/build';
import { ContentError } from './content/report';

export async function buildAll(): Promise<void> {
  await buildContent();
  await build({ logLevel: 'warn' });
}

if (process.argv[1]?.endsWith('build.ts')) {
  try {
    await buildAll();
  } catch (error) {
    console.error(error instanceof ContentError ? error.message : error);
    process.exitCode = 1;
  }
}
