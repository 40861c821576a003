// Builds the page that the server delivers, from the game's code and the output of the other build steps.

import fs from 'node:fs';
import path from 'node:path';
import { build, type Rolldown } from 'vite';
import { ROOT_DIR, writeFile } from '../content/paths';
import { listInputFiles, recordInputFiles, recordOutputFile } from '../content/stepFiles';
import { getSharedFiles } from './versions';

const DIST = path.join(ROOT_DIR, 'dist');
const PAGE = 'index.html';

export async function buildPage(): Promise<void> {
  const toPath = (name: string): string => path.join(ROOT_DIR, name);
  recordInputFiles(toPath('index.html'), ...getSharedFiles());
  for (const folder of ['src', 'res']) recordInputFiles(...listInputFiles(toPath(folder), /\.\w+$/));
  const { output } = (await build({
    root: ROOT_DIR,
    logLevel: 'warn',
    build: { write: false },
    plugins: [
      {
        name: 'trace',
        configResolved: ({ configFileDependencies }) => recordInputFiles(...configFileDependencies),
      },
    ],
  })) as Rolldown.RolldownOutput;
  // Write the page last, so that the previous one stays intact if the disk is full.
  const getSortKey = ({ fileName }: { fileName: string }): number => Number(fileName === PAGE);
  for (const outputFile of output.sort((a, b) => getSortKey(a) - getSortKey(b)))
    writeFile(
      path.join(DIST, outputFile.fileName),
      outputFile.type === 'chunk' ? outputFile.code : outputFile.source,
    );
  // Open pages that still need an old script reload.
  const fileNames = output.map(({ fileName }) => path.basename(fileName));
  for (const name of fs.readdirSync(path.join(DIST, 'js')))
    if (!fileNames.includes(name)) fs.rmSync(path.join(DIST, 'js', name));
  recordOutputFile(path.join(DIST, PAGE));
}
