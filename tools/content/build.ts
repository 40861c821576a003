// The content build: generates `res/` from `content/`, and the HTML page that loads it.

import fs from 'node:fs';
import path from 'node:path';
import { applySettingsOrExit } from '../cliArguments';
import { createChildProcessRunner } from './childProcess';
import { withLock } from './lock';
import { CACHE_DIR } from './paths';
import { ContentError, exitWithError } from './report';
import { runStep, runSteps, type Step, type StepResult } from './steps';

const TYPES: Step = {
  name: 'types',
  code: 'types.ts',
  run: async () => (await import('./types')).checkTypes(),
};
/** Build steps. Each loads its code on demand, because it runs in a separate process. */
const STEPS: Step[] = [
  TYPES,
  { name: 'screens', code: 'ui.ts', run: async () => (await import('./ui')).buildUI() },
  { name: 'images', code: 'files.ts', run: async () => (await import('./files')).buildFiles() },
  {
    name: 'resource list',
    code: 'files.ts',
    run: async () => (await import('./files')).buildResourceList(),
  },
  { name: 'avatars', code: 'avatars.ts', run: async () => (await import('./avatars')).buildAvatars() },
  { name: 'tables', code: 'data.ts', run: async () => (await import('./data')).buildTables() },
  { name: 'messages', code: 'data.ts', run: async () => (await import('./data')).buildMessages() },
  { name: 'battle', code: 'data.ts', run: async () => (await import('./data')).buildBattle() },
  { name: 'login texts', code: 'data.ts', run: async () => (await import('./data')).buildLoginTexts() },
  { name: 'sounds', code: 'sounds.ts', run: async () => (await import('./sounds')).buildSounds() },
  { name: 'fonts', code: 'fonts.ts', run: async () => (await import('./fonts')).buildFonts() },
];
/** Runs last, because it reads the output of all other steps. */
const PAGE: Step = {
  name: 'page',
  code: '../page/buildPage.ts',
  run: async () => (await import('../page/buildPage')).buildPage(),
};

const NOTICE_DELAY_MS = 2000;
let isNoticeShown = false;

/** Prints a notice, once per process, if `callback` takes longer than 2 s. */
export async function withSlowBuildNotice<T>(callback: () => Promise<T>): Promise<T> {
  const isFirstBuild = !fs.existsSync(path.join(CACHE_DIR, 'steps'));
  const notice = setTimeout(() => {
    if (isNoticeShown) return;
    isNoticeShown = true;
    console.error(`Building the game.${isFirstBuild ? ' The first build takes a minute or two.' : ''}`);
  }, NOTICE_DELAY_MS);
  try {
    return await callback();
  } finally {
    clearTimeout(notice);
  }
}

/** Interval at which a slow build shows that it still runs. */
const PROGRESS_INTERVAL_MS = 30_000;

/** Like `runSteps`, but prints the remaining steps every 30 s. */
async function runStepsWithProgress(steps: Step[], run: typeof runStep): Promise<StepResult[]> {
  const remainingSteps = new Set<string>();
  const progressTimer = setInterval(
    () => console.error(`Still building: ${[...remainingSteps].join(', ')}`),
    PROGRESS_INTERVAL_MS,
  );
  try {
    return await runSteps(steps, (step) => {
      remainingSteps.add(step.name);
      return run(step).finally(() => remainingSteps.delete(step.name));
    });
  } finally {
    clearInterval(progressTimer);
  }
}

/** Returns one error for all failed steps, or undefined if none has failed. */
function combineErrors(results: StepResult[]): unknown {
  const failures = results.filter(({ error }) => error !== undefined);
  if (failures.length === 0) return undefined;
  // Wrong types cause most errors of the other steps.
  const typeFailure = failures.find(({ step }) => step === TYPES.name);
  if (typeFailure) return typeFailure.error;
  // Other errors than those of the content are bugs of the build, and keep their stack trace.
  const bug = failures.find(({ error }) => !(error instanceof ContentError));
  if (bug) return bug.error;
  // Several steps can load the same mistake.
  const problems = new Set(failures.flatMap(({ error }) => (error as Error).message.split('\n')));
  return new ContentError([...problems].join('\n'));
}

interface BuildResult {
  /** Names of the steps whose output has changed. */
  changedSteps: string[];
  /** Error of the failed steps. The others have updated their output. */
  error?: unknown;
}

/** Runs the outdated steps. */
async function runOutdatedSteps(steps: Step[], run: typeof runStep): Promise<BuildResult> {
  const results = await withSlowBuildNotice(() => withLock(() => runStepsWithProgress(steps, run)));
  const changedSteps = results.filter(({ changed }) => changed).map(({ step }) => step);
  return { changedSteps, error: combineErrors(results) };
}

/** Runs the outdated steps in child processes. Returns the names of those whose output has changed. */
async function build(steps: Step[]): Promise<string[]> {
  const run = createChildProcessRunner(import.meta.filename);
  const { changedSteps, error } = await runOutdatedSteps(steps, run);
  if (error) throw error;
  return changedSteps;
}

/** Builds the content. Returns the names of the steps whose output has changed. */
export const buildContent = (): Promise<string[]> => build(STEPS);
/** Builds content and page. */
export const buildGame = async (): Promise<string[]> => [...(await buildContent()), ...(await build([PAGE]))];
/** Builds the content without child processes, which is faster when the same process builds repeatedly. */
export const buildInProcess = (): Promise<BuildResult> => runOutdatedSteps(STEPS, runStep);

/** Runs one step in a process started by `createChildProcessRunner`, and sends its files or error to the parent. */
async function runStepForParent(step: Step): Promise<void> {
  // Disconnects after the outcome was sent below, or if the parent dies.
  process.once('disconnect', () => process.exit());
  const outcome = await runStep(step).catch((error) => {
    if (error instanceof ContentError) return { errorMessage: error.message };
    throw error;
  });
  process.send!(outcome, () => {
    // The parent may have died while the step was busy.
    if (process.connected) process.disconnect!();
  });
}

async function main(steps: Step[]): Promise<void> {
  const start = performance.now();
  const changedSteps = await build(steps).catch(exitWithError);
  const time = ((performance.now() - start) / 1000).toFixed(1);
  console.log(
    changedSteps.length > 0 ? `built ${changedSteps.join(', ')} in ${time} s` : 'content is up to date',
  );
}

// Run as a script, optionally with the name of a single step.
const isScript = process.argv[1] && path.resolve(process.argv[1]) === import.meta.filename;
if (isScript) {
  const step = [...STEPS, PAGE].find(({ name }) => name === process.argv[2]);
  const isChildProcess = process.send !== undefined;
  if (step && isChildProcess) await runStepForParent(step);
  else if (step) await main([step]);
  else {
    // Exits with an error if the argument is neither a step nor a setting.
    applySettingsOrExit();
    await main(STEPS);
  }
}
