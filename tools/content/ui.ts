// Screens to what the game loads and what its code imports.

import { writePackages } from './bundle';
import { writeClasses } from './classes';
import { checkGuide } from './guide';
import { BOOT_PACKAGES, buildScreens } from './screens';

export async function buildUI(): Promise<void> {
  const packages = await buildScreens();
  await checkGuide(packages);
  const boot = (name: string): boolean => BOOT_PACKAGES.includes(name);
  writeClasses(packages);
  writePackages(
    'login/uipkg.bin',
    packages.filter((pkg) => boot(pkg.name)),
  );
  writePackages(
    'ui/fguipkg.bin',
    packages.filter((pkg) => !boot(pkg.name)),
  );
}
