import { logLine } from './log';
import { startServer } from './server';
import { readSettings } from './settings';

process.on('uncaughtException', (error) => logLine(`uncaught: ${error.stack}`));
process.on('unhandledRejection', (error) => logLine(`unhandled: ${String(error)}`));

try {
  const { port } = await startServer(readSettings());
  console.log(`http://localhost:${port}/`);
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}
