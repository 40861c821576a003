// Versions of rules and files. The build writes them into the page, and the server compares them with its own.

import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';

/** Sources that page and server must share: battle rules and scripts, tables, and the protocol. */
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

/** Hashes source files, because built files may contain slightly different floats on another machine. */
export const rulesVersionOf = (sources: Uint8Array[]): string =>
  digestOf(sources.map(digestOf).join()).slice(0, 20);

/** Returns the rules version of the built page, or undefined if there is no build. */
export function readRulesVersionFromPage(): string | undefined {
  if (!fs.existsSync(PAGE)) return undefined;
  return /"rulesVersion":"(\w+)"/.exec(fs.readFileSync(PAGE, 'utf8'))?.[1];
}

/** Returns the version in the URL of a game file, for example `6363e7~atlas.webp`. */
export const fileVersionOf = (data: string | Uint8Array): string => digestOf(data).slice(0, 6);
