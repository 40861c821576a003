// The content build: everything in `res/` from everything in `content/`.

import path from 'node:path';
import { buildAvatars } from './avatars';
import { buildBattle, buildMessages, buildTables, buildWords } from './data';
import { buildFiles, buildResourceList } from './files';
import { buildFonts } from './fonts';
import { alone } from './lock';
import { ROOT } from './paths';
import { ContentError } from './report';
import { buildSounds } from './sounds';
import { runSteps, type Step } from './steps';
import { buildUI } from './ui';

const STEPS: Step[] = [
  { name: 'screens', code: 'ui.ts', run: buildUI },
  { name: 'pictures', code: 'files.ts', run: buildFiles },
  { name: 'resource list', code: 'files.ts', run: buildResourceList },
  { name: 'avatars', code: 'avatars.ts', run: buildAvatars },
  { name: 'tables', code: 'data.ts', run: buildTables },
  { name: 'messages', code: 'data.ts', run: buildMessages },
  { name: 'battle', code: 'data.ts', run: buildBattle },
  { name: 'words', code: 'data.ts', run: buildWords },
  { name: 'sounds', code: 'sounds.ts', run: buildSounds },
  { name: 'fonts', code: 'fonts.ts', run: buildFonts },
];

/** Builds what is out of date and gives the names of the steps that changed something. */
export async function buildContent(): Promise<string[]> {
  const results = await alone(() => runSteps(STEPS));
  // Faults of one kind of content do not hide those of another.
  const faults = results.filter(({ error }) => error !== undefined);
  const strange = faults.find(({ error }) => !(error instanceof ContentError));
  if (strange) throw strange.error;
  if (faults.length > 0)
    throw new ContentError(
      faults.map(({ step, error }) => `${step}:\n${(error as Error).message}`).join('\n'),
    );
  return results.filter(({ changed }) => changed).map(({ step }) => step);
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
