// Folders of the project, and functions that write the build's output.

import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { recordOutputFile } from './stepFiles.ts';

export const ROOT_DIR = path.resolve(import.meta.dirname, '../..');
export const CONTENT_DIR = path.join(ROOT_DIR, 'content');
/** Generated files that the client loads. */
export const RES_DIR = path.join(ROOT_DIR, 'res');
export const CACHE_DIR = path.join(ROOT_DIR, '.cache');
/**
 * Output folder for screens that no button opens. They are tested, but not shipped. Relative to `ROOT_DIR`, because it is
 * also a URL path.
 */
export const UNSHIPPED_DIR = '.cache/unshipped';
const MAX_RENAME_ATTEMPTS = 20;
const RETRY_DELAY_MS = 50;

/** Returns a hash of 20 hexadecimal digits, for cache keys. */
export function hashOf(...parts: (string | Uint8Array)[]): string {
  const hash = createHash('sha1');
  for (const part of parts) hash.update(part).update('\0');
  return hash.digest('hex').slice(0, 20);
}

/** Retries for a second, because virus scanners on Windows lock new files for a moment. */
function renameWithRetries(from: string, to: string): void {
  for (let attempt = 1; ; attempt++)
    try {
      fs.renameSync(from, to);
      return;
    } catch (error) {
      const isLocked = ['EPERM', 'EACCES', 'EBUSY'].includes((error as NodeJS.ErrnoException).code!);
      if (!isLocked || attempt === MAX_RENAME_ATTEMPTS) throw error;
      // Sleeps synchronously.
      Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, RETRY_DELAY_MS);
    }
}

/** Writes a file atomically, unless its content is unchanged. Returns true if it was written. */
export function writeFile(file: string, data: string | Uint8Array): boolean {
  const newContent = typeof data === 'string' ? Buffer.from(data) : data;
  if (fs.existsSync(file) && fs.readFileSync(file).equals(newContent)) return false;
  fs.mkdirSync(path.dirname(file), { recursive: true });
  // Write to a temporary file first: a server or another build may be reading the old one.
  const temporaryFile = `${file}.${process.pid}`;
  try {
    fs.writeFileSync(temporaryFile, newContent);
    renameWithRetries(temporaryFile, file);
  } finally {
    // Delete the temporary file after a failure, because all files in `res/` are published.
    fs.rmSync(temporaryFile, { force: true });
  }
  return true;
}

/** Writes an output file of the current build step. */
export function writeOutput(file: string, data: string | Uint8Array): void {
  const hasChanged = writeFile(file, data);
  recordOutputFile(file, hasChanged);
}

/** Writes an output file to `res/`. */
export function writeRes(file: string, data: string | Uint8Array): void {
  writeOutput(path.join(RES_DIR, file), data);
}

/** Regular expressions of the special characters in a glob pattern. */
const GLOB_EXPRESSIONS: Record<string, string> = { '.': '\\.', '*': '[^/]*', '**': '.*' };

/** Returns the files that match glob patterns, separated by spaces. Throws if a pattern matches nothing. */
export const matchFiles = (files: string[], patterns: string): string[] =>
  patterns.split(/\s+/).flatMap((pattern) => {
    const expression = pattern.replace(/\.|\*+/g, (special) => GLOB_EXPRESSIONS[special]);
    const regExp = new RegExp(`^${expression}$`);
    const matches = files.filter((file) => regExp.test(file));
    if (matches.length === 0) throw new Error(`no file matches ${pattern}`);
    return matches;
  });
