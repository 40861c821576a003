// The content build: everything in `res/` from everything in `content/`.

import path from 'node:path';
import { buildAvatars } from './avatars';
import { writePackages } from './bundle';
import { writeClasses } from './classes';
import { buildBattle, buildMessages, buildTables, buildWords } from './data';
import { buildFiles, buildResourceList } from './files';
import { buildFonts } from './fonts';
import { ROOT } from './paths';
import { ContentError } from './report';
import { BOOT_PACKAGES, buildScreens } from './screens';
import { buildSounds } from './sounds';
import { runSteps, type Step } from './steps';

async function buildUI(): Promise<void> {
  const { packages, contract } = await buildScreens();
  const boot = (name: string): boolean => BOOT_PACKAGES.includes(name);
  writeClasses(packages, contract);
  writePackages(
    'login/uipkg.bin',
    packages.filter((pkg) => boot(pkg.name)),
  );
  writePackages(
    'ui/fguipkg.bin',
    packages.filter((pkg) => !boot(pkg.name)),
  );
}

const STEPS: Step[] = [
  { name: 'screens', run: buildUI },
  { name: 'pictures', run: buildFiles },
  { name: 'resource list', run: buildResourceList },
  { name: 'avatars', run: buildAvatars },
  { name: 'tables', run: buildTables },
  { name: 'messages', run: buildMessages },
  { name: 'battle', run: buildBattle },
  { name: 'words', run: buildWords },
  { name: 'sounds', run: buildSounds },
  { name: 'fonts', run: buildFonts },
];

/** Builds what is out of date and gives the names of those steps. */
export async function buildContent(): Promise<string[]> {
  const results = await runSteps(STEPS);
  // Faults of one kind of content do not hide those of another.
  const faults = results.filter(({ error }) => error !== undefined);
  const strange = faults.find(({ error }) => !(error instanceof ContentError));
  if (strange) throw strange.error;
  if (faults.length > 0)
    throw new ContentError(
      faults.map(({ step, error }) => `${step}:\n${(error as Error).message}`).join('\n'),
    );
  return results.map(({ step }) => step);
}

if (process.argv[1] && path.resolve(process.argv[1]) === path.join(ROOT, 'tools/content/build.ts')) {
  const start = performance.now();
  try {
    const built = await buildContent();
    const time = ((performance.now() - start) / 1000).toFixed(1);
    console.log(built.length > 0 ? `built ${built.join(', ')} in ${time} s` : 'content is up to date');
  } catch (error) {
    console.error(error instanceof ContentError ? error.message : error);
    process.exitCode = 1;
  }
}
