// The versions that the page knows: of the rules, and of each of the game's files, so that browsers keep it for the
// next visit. `server/pageVersions.ts` tells how they are made.

import fs from 'node:fs';
import path from 'node:path';
import { fileVersionOf, rulesVersionOf, SHARED_FOLDERS } from '../../server/pageVersions.ts';
import { ROOT } from '../content/paths.ts';
import { filesIn } from '../content/trace.ts';

/** Sources that page and server have in common. */
export const sharedFiles = (): string[] =>
  SHARED_FOLDERS.flatMap((folder) => filesIn(path.join(ROOT, folder), /\.(ts|json)$/));

export const rulesVersion = (): string => rulesVersionOf(sharedFiles().map((file) => fs.readFileSync(file)));

export interface GameFile {
  data: string | Uint8Array;
  version: string;
}

export const gameFile = (data: string | Uint8Array): GameFile => ({ data, version: fileVersionOf(data) });

/** Every file of the game, by the path under which the game knows it. */
export function readGameFiles(folder: string): Map<string, GameFile> {
  const files = fs.readdirSync(folder, { recursive: true, withFileTypes: true });
  const found = files
    .filter((file) => file.isFile())
    .map((file): [string, GameFile] => {
      const whole = path.join(file.parentPath, file.name);
      const name = path.relative(folder, whole).replaceAll(path.sep, '/');
      return [name.startsWith('resource/') ? name : `res/${name}`, gameFile(fs.readFileSync(whole))];
    });
  return new Map(found.sort());
}
