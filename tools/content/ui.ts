// Screens to what the game loads and what its code imports.

import { writePackages } from './bundle';
import { writeClasses } from './classes';
import { checkGuide } from './guide';
import { BOOT_PACKAGES, buildScreens } from './screens';

/** The lobby shows something of these; the others come when it is open. */
const FIRST_PACKAGES = ['Lobby', 'Challenge', 'Common', 'Item', 'Guide', 'Notice', 'PowerNumChange'];

const fileOf = (name: string): string =>
  BOOT_PACKAGES.includes(name)
    ? 'login/uipkg.bin'
    : FIRST_PACKAGES.includes(name)
      ? 'ui/fguipkg.bin'
      : 'ui/screens.bin';

export async function buildUI(): Promise<void> {
  const packages = await buildScreens();
  await checkGuide(packages);
  writeClasses(packages);
  for (const file of new Set(packages.map(({ name }) => fileOf(name))))
    writePackages(
      file,
      packages.filter(({ name }) => fileOf(name) === file),
    );
}
