import { logError } from './log';
import { startServer } from './server';
import { isOpen, readSettings } from './settings';

process.on('uncaughtException', (error) => logError('uncaught', error));
process.on('unhandledRejection', (error) => logError('unhandled', error));

try {
  const settings = readSettings();
  const { addresses } = await startServer(settings);
  console.log(addresses.join('\n'));
  if (isOpen(settings)) console.log('Everybody who can reach this machine can play.');
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
