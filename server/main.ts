import { logLine } from './log';
import { startServer } from './server';
import { readSettings } from './settings';

process.on('uncaughtException', (error) => logLine(`uncaught: ${error.stack}`));
process.on('unhandledRejection', (error) => logLine(`unhandled: ${String(error)}`));

try {
  const { port } = await startServer(readSettings());
  console.log(`http://localhost:${port}/`);
} catch (error) {
  const { code, message } = error as NodeJS.ErrnoException;
  console.error(
    code === 'EADDRINUSE' ? 'This port is taken; choose another one: PORT=8090 npm start' : message,
  );
  process.exit(1);
}
