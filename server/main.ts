import { logError } from './log';
import { loadPlatform } from './platform';
import { startServer } from './server';
import { isPublic, readSettings } from './settings';
import { writeAddressFile } from './startChecks';

/** Small machines ask the network for the date, soon after their start. Until then they tell one of long ago. */
const MIN_PLAUSIBLE_DATE = Date.UTC(2025, 0);
/** One press sends several signals, so far apart at most. */
const SIGNAL_DEBOUNCE_MS = 300;
/** Whoever asks for the end twice waits no longer than this, whatever hangs. */
const SHUTDOWN_TIMEOUT_MS = 2000;

// The save data hold the key of all accounts: nobody else on this machine reads them.
process.umask(0o077);
process.on('uncaughtException', (error) => logError('uncaught', error));
process.on('unhandledRejection', (error) => logError('unhandled', error));

try {
  const settings = readSettings();
  const isPart = process.connected;
  // With live reload the server is a part of another program, whose pages are always of today.
  if (isPart) settings.version = undefined;
  const { GAME_PLATFORM } = process.env;
  if (GAME_PLATFORM) settings.platform = await loadPlatform(GAME_PLATFORM);
  // Players and zones would keep a wrong date for good.
  if (Date.now() < MIN_PLAUSIBLE_DATE)
    console.error(`Waiting for the right date: this is not ${new Date().toDateString()}.`);
  while (Date.now() < MIN_PLAUSIBLE_DATE) await new Promise((next) => setTimeout(next, 1000));
  const { addresses, close } = await startServer(settings);
  // Everything is in the file before the process ends: whoever has ended it may copy the file next.
  const end = async (atOnce = false): Promise<void> => {
    if (atOnce) setTimeout(process.exit, SHUTDOWN_TIMEOUT_MS);
    await close(atOnce).catch((error) => logError('end', error));
    process.exit();
  };
  // A part of another program ends when that lets go of it. A closed terminal sends more than one signal, and npm
  // passes on what its terminal has sent to both.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP', 'disconnect']) {
    let first = 0;
    process.on(signal, () => {
      const now = performance.now();
      first ||= now;
      void end(now > first + SIGNAL_DEBOUNCE_MS);
    });
  }
  if (isPart && !process.connected) void end();
  // Players of a part come to the other program, which leaves its own address.
  if (!isPart) writeAddressFile(settings, addresses[0]);
  console.log(addresses.join('\n'));
  if (isPublic(settings)) console.log('Open to everybody who can reach it.');
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
