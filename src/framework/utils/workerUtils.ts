// A background worker that answers tasks: { taskId, msgType, param } with { taskId, retParam }.

import { reportError } from '../base/report';

let worker: Worker | null = null;
let nextId = 1;
const waiting = new Map<number, (result: any) => void>();

export const WorkerUtils = {
  /** `requires` are scripts that the worker loads first. */
  init(path: string, requires: string[] = []): void {
    if (worker) return;
    worker = new Worker(path);
    worker.onmessage = ({ data }) => {
      waiting.get(data.taskId)?.(data.retParam);
      waiting.delete(data.taskId);
    };
    worker.onerror = (event) => reportError(`background worker: ${event.message}`);
    worker.postMessage({ taskId: 0, msgType: 'init', param: requires });
  },
  get running(): boolean {
    return worker !== null;
  },
  run<T>(msgType: string, param: unknown): Promise<T> {
    if (!worker) return Promise.reject(new Error('no background worker is running'));
    const taskId = nextId++;
    return new Promise((resolve) => {
      waiting.set(taskId, resolve);
      worker!.postMessage({ taskId, msgType, param });
    });
  },
};
