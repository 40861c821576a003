// Steps of the build that run again only when something they have read has changed.

import fs from 'node:fs';
import path from 'node:path';
import * as esbuild from 'esbuild';
import { CACHE, hashOf, ROOT, writeFile } from './paths';
import { list, running, stampOf, type Trace } from './trace';

export interface Step {
  name: string;
  /** File that does it, from this folder. */
  code: string;
  run(): Promise<void>;
}

/** Paths are relative to the project: it may have been moved or copied with its cache. */
interface StepRecord {
  version: string;
  reads: Record<string, string>;
  writes: string[];
}

/** For each file of the build a version of all code that it runs, and of the installed packages. */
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
  return Object.entries(last.reads).every(([name, found]) => {
    const [place, pattern] = name.split(/\|(.*)/s);
    const file = path.join(ROOT, place);
    return found === (pattern ? list(file, new RegExp(pattern)).join() : stampOf(file));
  });
}

interface StepResult {
  step: string;
  changed: boolean;
  error?: unknown;
}

/** Notes what the step reads and writes. */
export async function runStep(step: Step): Promise<Trace> {
  const trace: Trace = { start: Date.now(), reads: {}, writes: new Set(), changed: false };
  await running.run(trace, () => step.run());
  return trace;
}

/** Found out once: the code that a process runs doesn't change any more. */
const versions = new Map<string, ReturnType<typeof versionsOf>>();

/** Runs what is out of date, side by side, and tells what ran and how it ended. */
export async function runSteps(steps: Step[], run = runStep): Promise<StepResult[]> {
  const files = [...new Set(steps.map(({ code }) => code))];
  const known = versions.get(files.join()) ?? versionsOf(files);
  versions.set(files.join(), known);
  const codes = await known;
  const versionOf = (step: Step): string => codes.get(path.basename(step.code))!;
  const due = steps.filter((step) => !isCurrent(step, versionOf(step)));
  const left: string[] = [];
  const results = await Promise.all(
    due.map(async (step) => {
      const last = readRecord(step);
      fs.rmSync(recordOf(step), { force: true });
      let trace: Trace;
      try {
        trace = await run(step);
      } catch (error) {
        return { step: step.name, changed: false, error };
      }
      const reads = Object.fromEntries(
        Object.entries(trace.reads).map(([name, found]) => [name.replace(ROOT + path.sep, ''), found]),
      );
      const writes = [...trace.writes].map((file) => path.relative(ROOT, file));
      left.push(...(last?.writes ?? []).filter((file) => !writes.includes(file)));
      writeFile(
        recordOf(step),
        JSON.stringify({ version: versionOf(step), reads, writes } satisfies StepRecord),
      );
      return { step: step.name, changed: trace.changed };
    }),
  );
  const wanted = new Set(steps.flatMap((step) => readRecord(step)?.writes ?? []));
  for (const file of left) if (!wanted.has(file)) fs.rmSync(path.join(ROOT, file), { force: true });
  return results;
}

const recordOf = ({ name }: Step): string => path.join(CACHE, 'steps', `${name}.json`);
