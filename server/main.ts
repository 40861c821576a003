import { logError } from './log';
import { startServer } from './server';
import { isOpen, readSettings } from './settings';

process.on('uncaughtException', (error) => logError('uncaught', error));
process.on('unhandledRejection', (error) => logError('unhandled', error));

try {
  const settings = readSettings();
  const { addresses, close } = await startServer(settings);
  // Whoever ends the server may copy its file next.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const)
    process.once(signal, () => void close().then(() => process.exit()));
  console.log(addresses.join('\n'));
  if (isOpen(settings)) console.log('Open to everybody who can reach it.');
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
