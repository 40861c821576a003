// Script of the background worker. Mini-game hosts have a separate API for messages.

import '../../base/polyfills';
import type { WorkerTask } from '../../framework/utils/workerUtils';
import { answerTask } from './gzipTasks';

interface Scope {
  worker?: { onMessage(listener: (task: WorkerTask) => void): void; postMessage(reply: object): void };
  onmessage: (event: { data: WorkerTask }) => void;
  postMessage(reply: object): void;
}

const scope = globalThis as unknown as Scope;
const { worker } = scope;
if (worker) worker.onMessage((task) => worker.postMessage(answerTask(task)));
else scope.onmessage = ({ data }) => scope.postMessage(answerTask(data));
