// Incremental build steps: a step runs again only if its code, its inputs or its outputs have changed.

import fs from 'node:fs';
import path from 'node:path';
import * as esbuild from 'esbuild';
import { CACHE_DIR, hashOf, ROOT_DIR, writeFile } from './paths';
import { currentStepFiles, fileFingerprintOf, listFiles, type StepFiles } from './stepFiles';

export interface Step {
  name: string;
  /** Module with the step's code, relative to this folder. */
  code: string;
  run(): Promise<void>;
}

/** Cached files of a step. Paths are relative to the project, so that it can be moved with its cache. */
interface StepRecord {
  /** Hash of the step's code. */
  version: string;
  /** See `StepFiles.reads`. */
  reads: Record<string, string>;
  writes: string[];
}

/** Returns a hash for each module, computed from all code that it imports and the installed packages. */
async function versionsOf(files: string[]): Promise<Map<string, string>> {
  const { metafile } = await esbuild.build({
    entryPoints: files.map((file) => path.join(import.meta.dirname, file)),
    absWorkingDir: ROOT_DIR,
    outdir: CACHE_DIR,
    bundle: true,
    platform: 'node',
    format: 'esm',
    packages: 'external',
    write: false,
    metafile: true,
    logLevel: 'error',
  });
  const read = (file: string): Buffer => fs.readFileSync(path.join(ROOT_DIR, file));
  const packages = read('package-lock.json');
  return new Map(
    Object.values(metafile.outputs).map(({ entryPoint, inputs }) => [
      path.basename(entryPoint!),
      hashOf(packages, ...Object.keys(inputs).sort().map(read)),
    ]),
  );
}

function readRecord(step: Step): StepRecord | null {
  const file = recordPathOf(step);
  return fs.existsSync(file) ? JSON.parse(fs.readFileSync(file, 'utf8')) : null;
}

const writeRecord = (step: Step, record: StepRecord): boolean =>
  writeFile(recordPathOf(step), JSON.stringify(record));

/** True if the step's code, inputs and outputs are the same as after its last run. */
function isUpToDate(step: Step, version: string): boolean {
  const record = readRecord(step);
  if (record?.version !== version) return false;
  const hasAllOutputs = record.writes.every((name) => fs.existsSync(path.join(ROOT_DIR, name)));
  if (!hasAllOutputs) return false;
  return Object.entries(record.reads).every(([name, fingerprint]) => {
    // "folder|pattern" records which files a folder contained. The pattern may contain "|", too.
    const [pathName, pattern] = name.split(/\|(.*)/s);
    const fullPath = path.join(ROOT_DIR, pathName);
    const currentFingerprint = pattern
      ? listFiles(fullPath, new RegExp(pattern)).join()
      : fileFingerprintOf(fullPath);
    return fingerprint === currentFingerprint;
  });
}

export interface StepResult {
  step: string;
  /** True if the content of an output file has changed. */
  changed: boolean;
  error?: unknown;
}

/** Runs a step and records which files it reads and writes. */
export async function runStep(step: Step): Promise<StepFiles> {
  const stepFiles: StepFiles = { start: Date.now(), reads: {}, writes: new Set(), changed: false };
  await currentStepFiles.run(stepFiles, () => step.run());
  return stepFiles;
}

/** Versions by the list of step files. Cached per process, because its loaded code can't change. */
const versionCache = new Map<string, ReturnType<typeof versionsOf>>();

/** Runs an outdated step, and updates its record. Adds the files that only its last run has written to `obsoleteFiles`. */
async function updateStep(
  step: Step,
  version: string,
  run: typeof runStep,
  obsoleteFiles: string[],
): Promise<StepResult> {
  const previousWrites = readRecord(step)?.writes ?? [];
  // Without a version, a step that fails runs again next time, and still knows its earlier outputs.
  writeRecord(step, { version: '', reads: {}, writes: previousWrites });
  let stepFiles: StepFiles;
  try {
    stepFiles = await run(step);
  } catch (error) {
    return { step: step.name, changed: false, error };
  }
  const reads: StepRecord['reads'] = {};
  // Names can be "folder|pattern", so that `path.relative` can't be used.
  for (const [name, fingerprint] of Object.entries(stepFiles.reads))
    reads[name.replace(ROOT_DIR + path.sep, '')] = fingerprint;
  const writes = [...stepFiles.writes].map((file) => path.relative(ROOT_DIR, file));
  writeRecord(step, { version, reads, writes });
  obsoleteFiles.push(...previousWrites.filter((file) => !writes.includes(file)));
  return { step: step.name, changed: stepFiles.changed };
}

/** Runs the outdated steps in parallel, then deletes output files that no step writes any more. */
export async function runSteps(steps: Step[], run = runStep): Promise<StepResult[]> {
  const codeFiles = [...new Set(steps.map(({ code }) => code))];
  const versionsPromise = versionCache.get(codeFiles.join()) ?? versionsOf(codeFiles);
  versionCache.set(codeFiles.join(), versionsPromise);
  const codeVersions = await versionsPromise;
  const versionOf = (step: Step): string => codeVersions.get(path.basename(step.code))!;
  const outdatedSteps = steps.filter((step) => !isUpToDate(step, versionOf(step)));
  const obsoleteFiles: string[] = [];
  const results = await Promise.all(
    outdatedSteps.map((step) => updateStep(step, versionOf(step), run, obsoleteFiles)),
  );
  // Another step may write the file now.
  const currentFiles = new Set(steps.flatMap((step) => readRecord(step)?.writes ?? []));
  for (const file of obsoleteFiles)
    if (!currentFiles.has(file)) fs.rmSync(path.join(ROOT_DIR, file), { force: true });
  return results;
}

const recordPathOf = ({ name }: Step): string => path.join(CACHE_DIR, 'steps', `${name}.json`);
