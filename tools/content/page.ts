// The page that the server hands out, from the game's code and what the other steps have written.

import fs from 'node:fs';
import path from 'node:path';
import { build, type Rolldown } from 'vite';
import { sharedFiles } from '../firstFiles';
import { ROOT, writeFile } from './paths';
import { filesIn, noteRead, noteWrite } from './trace';

const DIST = path.join(ROOT, 'dist');
const PAGE = 'index.html';
const HOUR_MS = 3_600_000;

/**
 * A page that is open still asks for files of the build before: they stay for an hour. Those of today have no date, so
 * that it begins when they aren't part of the build any more.
 */
function clearOld(today: string[]): void {
  const now = new Date();
  for (const name of fs.readdirSync(path.join(DIST, 'js'))) {
    const file = path.join(DIST, 'js', name);
    const { mtimeMs } = fs.statSync(file);
    if (today.includes(`js/${name}`)) fs.utimesSync(file, 0, 0);
    else if (mtimeMs === 0) fs.utimesSync(file, now, now);
    else if (mtimeMs < now.getTime() - HOUR_MS) fs.rmSync(file);
  }
}

export async function buildPage(): Promise<void> {
  const file = (name: string): string => path.join(ROOT, name);
  noteRead(...['index.html', 'vite.config.ts', 'tools/firstFiles.ts'].map(file));
  noteRead(...sharedFiles());
  for (const folder of ['src', 'res']) noteRead(...filesIn(file(folder), /\.\w+$/));
  const { output } = (await build({
    root: ROOT,
    logLevel: 'warn',
    build: { write: false },
  })) as Rolldown.RolldownOutput;
  // The page comes last: on a full disk that of before stays whole.
  const isPage = ({ fileName }: { fileName: string }): number => Number(fileName === PAGE);
  for (const each of output.sort((a, b) => isPage(a) - isPage(b)))
    writeFile(path.join(DIST, each.fileName), each.type === 'chunk' ? each.code : each.source);
  clearOld(output.map(({ fileName }) => fileName));
  noteWrite(path.join(DIST, PAGE));
}
