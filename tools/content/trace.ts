// What a step of the build reads and writes, noted while it runs, so that nobody keeps lists of it.

import { AsyncLocalStorage } from 'node:async_hooks';
import fs from 'node:fs';
import path from 'node:path';

export interface Trace {
  start: number;
  /** By file its date and size; by folder and pattern the names that were found there. */
  reads: Record<string, string>;
  writes: Set<string>;
  /** Something that it wrote is not as before. */
  changed: boolean;
}
export const running = new AsyncLocalStorage<Trace>();

export function stampOf(file: string): string {
  const stat = fs.statSync(file, { throwIfNoEntry: false });
  return stat ? `${stat.mtimeMs} ${stat.size}` : 'none';
}

export function noteRead(...files: string[]): void {
  const trace = running.getStore();
  if (!trace) return;
  for (const file of files) {
    // The file was saved while the step ran: nobody knows which state the step has read.
    const stamp = stampOf(file);
    trace.reads[file] ??= Number.parseFloat(stamp) >= trace.start ? 'unsure' : stamp;
  }
}

export function noteWrite(file: string, changed = true): void {
  const trace = running.getStore();
  trace?.writes.add(file);
  if (trace && changed) trace.changed = true;
}

/** Files below a folder whose names fit, without tests; a new file there counts as a change. */
export function filesIn(folder: string, pattern: RegExp): string[] {
  const names = list(folder, pattern);
  const trace = running.getStore();
  if (trace) trace.reads[`${folder}|${pattern.source}`] = names.join();
  return names.map((name) => path.join(folder, name));
}

export function list(folder: string, pattern: RegExp): string[] {
  if (!fs.existsSync(folder)) return [];
  return fs
    .readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((name) => name.replaceAll(path.sep, '/'))
    .filter((name) => pattern.test(name) && !/\.test\.tsx?$/.test(name))
    .sort();
}
