// Builds the page that the server delivers, from the game's code and the output of the other build steps.

import fs from 'node:fs';
import path from 'node:path';
import { build, type Rolldown } from 'vite';
import { ROOT_DIR, writeFile } from '../content/paths';
import { listInputFiles, recordInputFiles, recordOutputFile } from '../content/stepFiles';
import { getSharedFiles } from './versions';

const DIST = path.join(ROOT_DIR, 'dist');
const PAGE = 'index.html';

/** Build step: writes the page and its scripts to `dist/`. */
export async function buildPage(): Promise<void> {
  recordInputFiles(path.join(ROOT_DIR, 'index.html'), ...getSharedFiles());
  for (const folder of ['src', 'res'])
    recordInputFiles(...listInputFiles(path.join(ROOT_DIR, folder), /\.\w+$/));
  const { output } = (await build({
    root: ROOT_DIR,
    logLevel: 'warn',
    build: { write: false },
    plugins: [
      {
        name: 'record-config',
        configResolved: ({ configFileDependencies }) => recordInputFiles(...configFileDependencies),
      },
    ],
  })) as Rolldown.RolldownOutput;
  // Write the page last, so that the previous one stays intact if the disk is full.
  const page = output.filter(({ fileName }) => fileName === PAGE);
  const otherFiles = output.filter(({ fileName }) => fileName !== PAGE);
  for (const outputFile of [...otherFiles, ...page])
    writeFile(
      path.join(DIST, outputFile.fileName),
      outputFile.type === 'chunk' ? outputFile.code : outputFile.source,
    );
  // Delete old scripts. Open pages that still need one reload.
  const fileNames = output.map(({ fileName }) => path.basename(fileName));
  for (const name of fs.readdirSync(path.join(DIST, 'js')))
    if (!fileNames.includes(name)) fs.rmSync(path.join(DIST, 'js', name));
  recordOutputFile(path.join(DIST, PAGE));
}
