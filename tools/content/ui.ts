// Builds UI packages, which the client loads, and component classes, which its code imports.

import { writePackages } from './bundle';
import { writeClasses } from './classes';
import { UNSHIPPED_DIR } from './paths';
import { buildScreens, TITLE_SCREEN_PACKAGES, UNSHIPPED_PACKAGES } from './screens';
import { checkTutorial } from './tutorial';

/** Packages that the lobby needs to open. All others load afterwards. */
const FIRST_PACKAGES = ['Lobby', 'Challenge', 'Common', 'Item', 'Guide', 'Notice', 'PowerNumChange'];

function fileOf(name: string): string {
  if (TITLE_SCREEN_PACKAGES.includes(name)) return 'res/login/uipkg.bin';
  if (UNSHIPPED_PACKAGES.includes(name)) return `${UNSHIPPED_DIR}/screens.bin`;
  return FIRST_PACKAGES.includes(name) ? 'res/ui/fguipkg.bin' : 'res/ui/screens.bin';
}

export async function buildUI(): Promise<void> {
  const packages = await buildScreens();
  await checkTutorial(packages);
  writeClasses(packages);
  for (const file of new Set(packages.map(({ name }) => fileOf(name))))
    writePackages(
      file,
      packages.filter(({ name }) => fileOf(name) === file),
    );
}
