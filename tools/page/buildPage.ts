// The page that the server hands out, from the game's code and what the other steps have written.

import path from 'node:path';
import { build, type Rolldown } from 'vite';
import { ROOT, writeFile } from '../content/paths';
import { filesIn, noteRead, noteWrite } from '../content/trace';
import { pruneScripts } from './oldFiles';
import { sharedFiles } from './versions';

const DIST = path.join(ROOT, 'dist');
const PAGE = 'index.html';

export async function buildPage(): Promise<void> {
  const file = (name: string): string => path.join(ROOT, name);
  noteRead(file('index.html'), ...sharedFiles());
  for (const folder of ['src', 'res']) noteRead(...filesIn(file(folder), /\.\w+$/));
  const { output } = (await build({
    root: ROOT,
    logLevel: 'warn',
    build: { write: false },
    plugins: [
      {
        name: 'trace',
        configResolved: ({ configFileDependencies }) => noteRead(...configFileDependencies),
      },
    ],
  })) as Rolldown.RolldownOutput;
  // The page comes last: on a full disk that of before stays whole.
  const isPage = ({ fileName }: { fileName: string }): number => Number(fileName === PAGE);
  for (const each of output.sort((a, b) => isPage(a) - isPage(b)))
    writeFile(path.join(DIST, each.fileName), each.type === 'chunk' ? each.code : each.source);
  pruneScripts(
    path.join(DIST, 'js'),
    output.map(({ fileName }) => path.basename(fileName)),
  );
  noteWrite(path.join(DIST, PAGE));
}
