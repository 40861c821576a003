// Records the files that a build step reads and writes, so that its dependencies needn't be listed by hand.

import { AsyncLocalStorage } from 'node:async_hooks';
import fs from 'node:fs';
import path from 'node:path';

export interface StepFiles {
  /** Time in ms at which the step started. */
  start: number;
  /** File path → modification time and size, or "folder|pattern" → names of the matching files. */
  reads: Record<string, string>;
  /** Paths of the output files. */
  writes: Set<string>;
  /** True if the content of an output file has changed. */
  changed: boolean;
}
/** Files of the step that is running. Outside of steps, nothing is recorded. */
export const currentStepFiles = new AsyncLocalStorage<StepFiles>();

/** Returns modification time and size, which change with the content. Returns "none" for missing files. */
export function fileFingerprintOf(file: string): string {
  const stat = fs.statSync(file, { throwIfNoEntry: false });
  return stat ? `${stat.mtimeMs} ${stat.size}` : 'none';
}

/** Records input files of the current step. */
export function recordInputFiles(...files: string[]): void {
  const stepFiles = currentStepFiles.getStore();
  if (!stepFiles) return;
  for (const file of files) {
    const fingerprint = fileFingerprintOf(file);
    // Parses only the modification time, which comes first.
    const wasSavedDuringStep = Number.parseFloat(fingerprint) >= stepFiles.start;
    // The step may have read the old content. "unknown" differs from any fingerprint, so that it runs again next time.
    stepFiles.reads[file] ??= wasSavedDuringStep ? 'unknown' : fingerprint;
  }
}

/** Records an output file of the current step. */
export function recordOutputFile(file: string, changed = true): void {
  const stepFiles = currentStepFiles.getStore();
  if (!stepFiles) return;
  stepFiles.writes.add(file);
  if (changed) stepFiles.changed = true;
}

/** Like `listFiles`, but returns full paths, and records the list. The step runs again if it changes. */
export function listInputFiles(folder: string, pattern: RegExp): string[] {
  const names = listFiles(folder, pattern);
  const stepFiles = currentStepFiles.getStore();
  if (stepFiles) stepFiles.reads[`${folder}|${pattern.source}`] = names.join();
  return names.map((name) => path.join(folder, name));
}

/**
 * Returns the relative paths of matching files in a folder and its subfolders, except tests. Skips hidden files, because
 * some editors create them for unsaved changes.
 */
export function listFiles(folder: string, pattern: RegExp): string[] {
  if (!fs.existsSync(folder)) return [];
  return fs
    .readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((name) => name.replaceAll(path.sep, '/'))
    .filter((name) => pattern.test(name) && !/\.test\.tsx?$|(^|\/)\./.test(name))
    .sort();
}
