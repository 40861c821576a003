import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';

export const ROOT = path.resolve(path.dirname(fileURLToPath(import.meta.url)), '../..');
export const CONTENT = path.join(ROOT, 'content');
/** What the game loads; nothing in it is written by hand. */
export const RES = path.join(ROOT, 'res');
export const CACHE = path.join(ROOT, '.cache');

export function hashOf(...parts: (string | Uint8Array)[]): string {
  const hash = createHash('sha1');
  for (const part of parts) hash.update(part).update('\0');
  return hash.digest('hex').slice(0, 20);
}

/** Writes only what has changed, so that watchers see true changes. */
export function writeFile(file: string, data: string | Uint8Array): boolean {
  const next = typeof data === 'string' ? Buffer.from(data) : Buffer.from(data);
  if (fs.existsSync(file) && fs.readFileSync(file).equals(next)) return false;
  fs.mkdirSync(path.dirname(file), { recursive: true });
  fs.writeFileSync(file, next);
  return true;
}

/** Writes below `res/`. */
export function writeRes(name: string, data: string | Uint8Array): boolean {
  return writeFile(path.join(RES, name), data);
}
