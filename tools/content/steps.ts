// Incremental build steps: a step runs again only if its code, its inputs or its outputs have changed.

import fs from 'node:fs';
import path from 'node:path';
import * as esbuild from 'esbuild';
import { CACHE, hashOf, ROOT, writeFile } from './paths';
import { currentTrace, fileStampOf, listFiles, type Trace } from './trace';

export interface Step {
  name: string;
  /** Module with the step's code, relative to this folder. */
  code: string;
  run(): Promise<void>;
}

/** Cached trace of a step. Paths are relative to the project, so that it can be moved with its cache. */
interface StepRecord {
  version: string;
  reads: Record<string, string>;
  writes: string[];
}

/** Returns a hash for each module, computed from all code that it imports and the installed packages. */
async function versionsOf(files: string[]): Promise<Map<string, string>> {
  const { metafile } = await esbuild.build({
    entryPoints: files.map((file) => path.join(import.meta.dirname, file)),
    absWorkingDir: ROOT,
    outdir: CACHE,
    bundle: true,
    platform: 'node',
    format: 'esm',
    packages: 'external',
    write: false,
    metafile: true,
    logLevel: 'error',
  });
  const read = (file: string): Buffer => fs.readFileSync(path.join(ROOT, file));
  const packages = read('package-lock.json');
  return new Map(
    Object.values(metafile.outputs).map(({ entryPoint, inputs }) => [
      path.basename(entryPoint!),
      hashOf(packages, ...Object.keys(inputs).sort().map(read)),
    ]),
  );
}

function readRecord(step: Step): StepRecord | null {
  const file = recordOf(step);
  return fs.existsSync(file) ? JSON.parse(fs.readFileSync(file, 'utf8')) : null;
}

function isCurrent(step: Step, version: string): boolean {
  const last = readRecord(step);
  if (last?.version !== version || !last.writes.every((name) => fs.existsSync(path.join(ROOT, name))))
    return false;
  return Object.entries(last.reads).every(([name, stamp]) => {
    // "folder|pattern" records which files a folder contained.
    const [pathName, pattern] = name.split(/\|(.*)/s);
    const file = path.join(ROOT, pathName);
    return stamp === (pattern ? listFiles(file, new RegExp(pattern)).join() : fileStampOf(file));
  });
}

interface StepResult {
  step: string;
  changed: boolean;
  error?: unknown;
}

/** Runs a step and records which files it reads and writes. */
export async function runStep(step: Step): Promise<Trace> {
  const trace: Trace = { start: Date.now(), reads: {}, writes: new Set(), changed: false };
  await currentTrace.run(trace, () => step.run());
  return trace;
}

/** Cached per process, because its loaded code can't change. */
const versions = new Map<string, ReturnType<typeof versionsOf>>();

/** Runs the outdated steps in parallel, then deletes output files that no step writes any more. */
export async function runSteps(steps: Step[], run = runStep): Promise<StepResult[]> {
  const files = [...new Set(steps.map(({ code }) => code))];
  const pendingVersions = versions.get(files.join()) ?? versionsOf(files);
  versions.set(files.join(), pendingVersions);
  const codeVersions = await pendingVersions;
  const versionOf = (step: Step): string => codeVersions.get(path.basename(step.code))!;
  const outdated = steps.filter((step) => !isCurrent(step, versionOf(step)));
  const obsolete: string[] = [];
  const results = await Promise.all(
    outdated.map(async (step) => {
      const last = readRecord(step);
      fs.rmSync(recordOf(step), { force: true });
      let trace: Trace;
      try {
        trace = await run(step);
      } catch (error) {
        return { step: step.name, changed: false, error };
      }
      const reads = Object.fromEntries(
        Object.entries(trace.reads).map(([name, stamp]) => [name.replace(ROOT + path.sep, ''), stamp]),
      );
      const writes = [...trace.writes].map((file) => path.relative(ROOT, file));
      obsolete.push(...(last?.writes ?? []).filter((file) => !writes.includes(file)));
      writeFile(
        recordOf(step),
        JSON.stringify({ version: versionOf(step), reads, writes } satisfies StepRecord),
      );
      return { step: step.name, changed: trace.changed };
    }),
  );
  const current = new Set(steps.flatMap((step) => readRecord(step)?.writes ?? []));
  for (const file of obsolete) if (!current.has(file)) fs.rmSync(path.join(ROOT, file), { force: true });
  return results;
}

const recordOf = ({ name }: Step): string => path.join(CACHE, 'steps', `${name}.json`);
