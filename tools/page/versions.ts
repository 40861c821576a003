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
  const files = fs.readdirSync(folder, { recursive: true, withFileTypes: true });
  const gameFiles = files
    .filter((file) => file.isFile())
    .map((file): [string, VersionedFile] => {
      const fullPath = path.join(file.parentPath, file.name);
      const name = path.relative(folder, fullPath).replaceAll(path.sep, '/');
      return [
        name.startsWith('resource/') ? name : `res/${name}`,
        createVersionedFile(fs.readFileSync(fullPath)),
      ];
    });
  return new Map(gameFiles.sort());
}
