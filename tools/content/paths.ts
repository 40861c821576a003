import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { noteWrite } from './trace.ts';

export const ROOT = path.resolve(import.meta.dirname, '../..');
export const CONTENT = path.join(ROOT, 'content');
/** What the game loads; nothing in it is written by hand. */
export const RES = path.join(ROOT, 'res');
export const CACHE = path.join(ROOT, '.cache');
/** Path from the root to what is built for screens that nothing opens. Players don't load it. */
export const UNOPENED_DIR = '.cache/unopened';
const MAX_TRIES = 20;
const RETRY_MS = 50;

export function hashOf(...parts: (string | Uint8Array)[]): string {
  const hash = createHash('sha1');
  for (const part of parts) hash.update(part).update('\0');
  return hash.digest('hex').slice(0, 20);
}

/** Programs that look for viruses hold new files for a moment, and some systems move none that is held. */
function move(from: string, to: string): void {
  for (let tries = 1; ; tries++)
    try {
      fs.renameSync(from, to);
      return;
    } catch (error) {
      const isHeld = ['EPERM', 'EACCES', 'EBUSY'].includes((error as NodeJS.ErrnoException).code!);
      if (!isHeld || tries === MAX_TRIES) throw error;
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, RETRY_MS);
    }
}

/** Writes only what has changed, so that watchers see true changes; tells whether it had. */
export function writeFile(file: string, data: string | Uint8Array): boolean {
  const next = typeof data === 'string' ? Buffer.from(data) : data;
  if (fs.existsSync(file) && fs.readFileSync(file).equals(next)) return false;
  fs.mkdirSync(path.dirname(file), { recursive: true });
  // Under its name a file is always whole, also for a server or another build that reads at this moment.
  const draft = `${file}.${process.pid}`;
  try {
    fs.writeFileSync(draft, next);
    move(draft, file);
  } finally {
    // On a full disk half of the draft is there, and everything in `res/` would be published.
    fs.rmSync(draft, { force: true });
  }
  return true;
}

/** Writes something that the game loads or that its code imports. */
export function writeOutput(file: string, data: string | Uint8Array): void {
  noteWrite(file, writeFile(file, data));
}

/** Writes below `res/`. */
export function writeRes(name: string, data: string | Uint8Array): void {
  writeOutput(path.join(RES, name), data);
}

/** `*` stands for any part of a name, `**` for any way. A pattern that no file fits is misspelt. */
export const matchFiles = (files: string[], patterns: string): string[] =>
  patterns.split(/\s+/).flatMap((pattern) => {
    const signs: Record<string, string> = { '.': '\\.', '*': '[^/]*', '**': '.*' };
    const name = new RegExp(`^${pattern.replace(/\.|\*+/g, (sign) => signs[sign])}$`);
    const found = files.filter((file) => name.test(file));
    if (found.length === 0) throw new Error(`there is no file ${pattern}`);
    return found;
  });
