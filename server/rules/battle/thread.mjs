// Threads begin without the loader that the server was started with.
import { register } from 'tsx/esm/api';

register();
await import('./verifyThread.ts');
