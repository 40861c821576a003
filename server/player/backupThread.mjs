// Threads begin without the loader that the server was started with.
import { workerData } from 'node:worker_threads';
import { register } from 'tsx/esm/api';

register();
const { createBackup } = await import('./backup.ts');
const { Sqlite } = await import('./sqlite.ts');
Sqlite.withFile(workerData, (db) => createBackup(db));
