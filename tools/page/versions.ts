// Versions for the page: one for the rules, and one for each game file, so that browsers can cache it until the next
// visit. `server/pageVersions.ts` defines them.

import fs from 'node:fs';
import path from 'node:path';
import { fileVersionOf, rulesVersionOf, SHARED_FOLDERS } from '../../server/pageVersions.ts';
import { ROOT_DIR } from '../content/paths.ts';
import { listInputFiles } from '../content/stepFiles.ts';

/** Returns the source files that the page and the server share. */
export const getSharedFiles = (): string[] =>
  SHARED_FOLDERS.flatMap((folder) => listInputFiles(path.join(ROOT_DIR, folder), /\.(ts|json)$/));

export const getRulesVersion = (): string =>
  rulesVersionOf(getSharedFiles().map((file) => fs.readFileSync(file)));

export interface VersionedFile {
  data: string | Uint8Array;
  version: string;
}

export const createVersionedFile = (data: string | Uint8Array): VersionedFile => ({
  data,
  version: fileVersionOf(data),
});

/** Reads all game files. The keys are the paths that the game uses. */
export function readGameFiles(folder: string): Map<string, VersionedFile> {
  const gameFiles: [string, VersionedFile][] = [];
  for (const entry of fs.readdirSync(folder, { recursive: true, withFileTypes: true })) {
    if (!entry.isFile()) continue;
    const file = path.join(entry.parentPath, entry.name);
    const name = path.relative(folder, file).replaceAll(path.sep, '/');
    const gamePath = name.startsWith('resource/') ? name : `res/${name}`;
    gameFiles.push([gamePath, createVersionedFile(fs.readFileSync(file))]);
  }
  return new Map(gameFiles.sort());
}
