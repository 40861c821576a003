// Installs a browser for tests, unless there is one.

import { findOrInstallBrowser } from './browser';

try {
  findOrInstallBrowser();
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
