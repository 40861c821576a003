// Threads begin without the loader that the server was started with.
import { workerData } from 'node:worker_threads';
import { register } from 'tsx/esm/api';

register();
const { createBackup } = await import('./backup.ts');
createBackup(workerData);
