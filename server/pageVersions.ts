// By these versions page and server know each other: the build writes them into the page, the server compares them.

import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';

/** What both must have in common: the rules of battles, their scripts, the tables, and how the two talk. */
export const SHARED_FOLDERS = [
  'src/base',
  'src/protocol',
  'src/data',
  'src/battle',
  'content/battle',
  'content/tables',
  'content/world',
];
const PAGE = path.resolve(import.meta.dirname, '../dist/index.html');

const digestOf = (data: string | Uint8Array): string => createHash('sha1').update(data).digest('hex');

/** Of what was written, not of what was built from it: that may differ in a last digit between two machines. */
export const rulesVersionOf = (sources: Uint8Array[]): string =>
  digestOf(sources.map(digestOf).join()).slice(0, 20);

/** The rules by which the built page plays; one that is published elsewhere plays by the same. */
export const rulesVersionOfPage = (): string | undefined =>
  fs.existsSync(PAGE) ? /"rulesVersion":"(\w+)"/.exec(fs.readFileSync(PAGE, 'utf8'))?.[1] : undefined;

/** The page asks for each file of the game by its version: `6363e7~atlas.webp`. */
export const fileVersionOf = (data: string | Uint8Array): string => digestOf(data).slice(0, 6);

/** Files that the last builds have replaced: pages that were open before still ask for them. */
export const OLD_FILES_DIR = path.resolve(import.meta.dirname, '../.cache/kept');
export const oldFileName = (version: string, file: string): string => `${version}-${path.basename(file)}`;
