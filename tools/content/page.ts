// The page that the server hands out, from the game's code and what the other steps have written.

import path from 'node:path';
import { build } from 'vite';
import { sharedFiles } from '../firstFiles';
import { ROOT } from './paths';
import { filesIn, noteRead, noteWrite } from './trace';

export async function buildPage(): Promise<void> {
  const file = (name: string): string => path.join(ROOT, name);
  noteRead(...['index.html', 'vite.config.ts', 'tools/firstFiles.ts'].map(file));
  noteRead(...sharedFiles());
  for (const folder of ['src', 'res']) noteRead(...filesIn(file(folder), /\.\w+$/));
  await build({ root: ROOT, logLevel: 'warn' });
  noteWrite(file('dist/index.html'));
}
