// The content build: everything in `res/` from everything in `content/`.

import fs from 'node:fs';
import path from 'node:path';
import { buildAvatars } from './avatars';
import { writePackages } from './bundle';
import { writeClasses } from './classes';
import { buildBattle, buildMessages, buildTables, buildWords } from './data';
import { buildFiles } from './files';
import { buildFonts } from './fonts';
import { ROOT, writeRes } from './paths';
import { ContentError } from './report';
import { BOOT_PACKAGES, buildScreens } from './screens';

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

/** Steps by what they read; a step runs again when one of its folders has changed. */
export const STEPS: { name: string; reads: RegExp; run: () => Promise<void> }[] = [
  { name: 'screens', reads: /^content\/(screens|kit|art|figures|contract)/, run: buildUI },
  { name: 'pictures', reads: /^content\/(kit|art|figures|battle|world)/, run: buildFiles },
  { name: 'avatars', reads: /^content\/(figures|art|effects|world)/, run: buildAvatars },
  { name: 'tables', reads: /^(content\/(tables|battle|world)|src\/game\/data)/, run: buildTables },
  { name: 'messages', reads: /^content\/messages/, run: buildMessages },
  { name: 'battle', reads: /^content\/(battle|world)/, run: buildBattle },
  { name: 'words', reads: /^content\/words/, run: buildWords },
  { name: 'fonts', reads: /^(content\/screens\/(Login|Confirm)|src\/login)/, run: buildFonts },
];

export async function buildContent(changed?: string[]): Promise<void> {
  writeRes('resource/default.res.json', JSON.stringify({ resources: [], groups: [] }));
  const steps = changed ? STEPS.filter((step) => changed.some((file) => step.reads.test(file))) : STEPS;
  // Faults of one kind of content do not hide those of another.
  const results = await Promise.allSettled(steps.map((step) => step.run()));
  const faults = results.flatMap((result, i) =>
    result.status === 'rejected' ? [{ step: steps[i].name, error: result.reason }] : [],
  );
  const strange = faults.find(({ error }) => !(error instanceof ContentError));
  if (strange) throw strange.error;
  if (faults.length > 0)
    throw new ContentError(faults.map(({ step, error }) => `${step}:\n${error.message}`).join('\n'));
}

if (process.argv[1] && path.resolve(process.argv[1]) === path.join(ROOT, 'tools/content/build.ts')) {
  const start = performance.now();
  try {
    await buildContent(process.argv.length > 2 ? process.argv.slice(2) : undefined);
    console.log(`content built in ${((performance.now() - start) / 1000).toFixed(1)} s`);
  } catch (error) {
    console.error(error instanceof ContentError ? error.message : error);
    process.exitCode = 1;
  }
}

export function hasContent(): boolean {
  return fs.existsSync(path.join(ROOT, 'res/login/uipkg.bin'));
}
