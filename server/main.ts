import { logError, logLine } from './log';
import { loadPlatform } from './platform';
import { type RunningServer, startServer } from './server';
import { isPublic, readSettings } from './settings';
import { writeAddressFile } from './startChecks';

/** Earlier dates mean that the system clock isn't set yet: some computers fetch the time after booting. */
const MIN_PLAUSIBLE_DATE = Date.UTC(2025, 0);

// Other users of this computer must not read the save data, which contain the signing key of all accounts.
process.umask(0o077);
process.on('uncaughtException', (error) => logError('uncaught', error));
process.on('unhandledRejection', (error) => logError('unhandled', error));

/** Waits until the date is plausible. A wrong one would be stored with new players and zones. */
async function waitForSystemClock(): Promise<void> {
  if (Date.now() < MIN_PLAUSIBLE_DATE)
    console.error(`Waiting for the system clock: it says ${new Date().toDateString()}.`);
  while (Date.now() < MIN_PLAUSIBLE_DATE) await new Promise((resolve) => setTimeout(resolve, 1000));
}

/** Exits only after everything is saved, because the user may copy the save data next. */
async function shutDown({ close }: RunningServer): Promise<void> {
  try {
    await close();
    process.exit();
  } catch (error) {
    const warning =
      'its save data were deleted, and are lost if you restart or kill it before you correct this';
    logLine("server can't stop yet", `${warning}: ${(error as Error).message}`);
  }
}

try {
  const settings = readSettings();
  const isChildProcess = process.send !== undefined;
  // In development, the parent process serves the page, which is always up to date.
  if (isChildProcess) settings.version = undefined;
  const { GAME_PLATFORM } = process.env;
  if (GAME_PLATFORM) settings.platform = await loadPlatform(GAME_PLATFORM);
  await waitForSystemClock();
  const server = await startServer(settings);
  const { addresses } = server;
  // A child process exits when its parent disconnects.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect'])
    process.on(signal, () => void shutDown(server));
  if (isChildProcess) {
    // In development, players use the URL of the parent process.
    process.send!(addresses[0], (error: Error | null) => {
      const hasParentDisconnected = error !== null;
      if (hasParentDisconnected) void shutDown(server);
    });
  } else {
    writeAddressFile(settings, addresses[0]);
    console.log(addresses.join('\n'));
    if (isPublic(settings)) console.log('This server is public: anyone who can reach it can play.');
  }
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
