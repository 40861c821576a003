// A background worker that answers tasks: { taskId, msgType, param } with { taskId, retParam } or { taskId, error }.

import { reportError } from '../base/report';
import { isOwnScript } from './urlUtils';

interface Answer {
  taskId: number;
  retParam?: unknown[];
  error?: string;
}

let worker: Worker | null = null;
let nextId = 0;
const waiting = new Map<number, (answer: Answer) => void>();

function post(msgType: string, param: unknown): number {
  const taskId = nextId++;
  worker!.postMessage({ taskId, msgType, param });
  return taskId;
}

export const WorkerUtils = {
  /** `requires` are scripts that the worker loads first. Only scripts of the page's own origin run. */
  init(path: string, requires: string[] = []): void {
    if (worker) return;
    const foreign = [path, ...requires].find((script) => !isOwnScript(script));
    if (foreign !== undefined) {
      reportError(`background worker: script ${foreign} is not of this origin`);
      return;
    }
    worker = new Worker(path);
    worker.onmessage = ({ data }: { data: Answer }) => {
      waiting.get(data.taskId)?.(data);
      waiting.delete(data.taskId);
    };
    worker.onerror = (event) => reportError(`background worker: ${event.message}`);
    post('_initRequire_', { requireJsPaths: requires });
  },
  get running(): boolean {
    return worker !== null;
  },
  /** The first value of the answer. */
  run<T>(msgType: string, param: unknown): Promise<T> {
    if (!worker) return Promise.reject(new Error('no background worker is running'));
    return new Promise((resolve, reject) => {
      waiting.set(post(msgType, param), ({ retParam, error }) => {
        if (error === undefined) resolve(retParam?.[0] as T);
        else reject(new Error(error));
      });
    });
  },
};
