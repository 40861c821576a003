// A background worker that answers tasks. Tasks that it can't do are done by the main script.

import { ObjectUtils } from '../../base/objectUtils';
import { reportError } from '../../base/report';
import { isOwnScript } from './urlUtils';

export interface WorkerTask {
  taskId: number;
  msgType: string;
  param: unknown;
}
export interface WorkerReply {
  taskId: number;
  retParam?: unknown[];
  error?: string;
}

let worker: Worker | null = null;
/** The worker has answered once. Until then it counts as not running: its script may never come. */
let hasResponded = false;
let nextId = 0;
const pendingTasks = new Map<number, (answer: WorkerReply) => void>();

function postTask(msgType: string, param: unknown): number {
  const taskId = nextId++;
  worker!.postMessage({ taskId, msgType, param } satisfies WorkerTask);
  return taskId;
}

function onReply(answer: WorkerReply): void {
  hasResponded = true;
  pendingTasks.get(answer.taskId)?.(answer);
  pendingTasks.delete(answer.taskId);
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
    hasResponded = false;
    worker = new Worker(path);
    worker.onmessage = ({ data }: { data: WorkerReply }) => onReply(data);
    worker.onerror = (event) => {
      reportError(`background worker: ${event.message}`);
      worker = null;
      for (const taskId of [...pendingTasks.keys()]) onReply({ taskId, error: 'the worker is gone' });
    };
    postTask('_initRequire_', { requireJsPaths: requires });
  },
  get running(): boolean {
    return worker !== null && hasResponded;
  },
  /** The first value of the answer. */
  run<T>(msgType: string, param: unknown): Promise<T> {
    if (!worker) return Promise.reject(new Error('no background worker is running'));
    return new Promise((resolve, reject) => {
      pendingTasks.set(postTask(msgType, param), ({ retParam, error }) => {
        if (error === undefined) resolve(retParam?.[0] as T);
        else reject(new Error(error));
      });
    });
  },
  ungzip(data: Uint8Array, options?: { to?: 'string' }): Promise<any> {
    return WorkerUtils.run('ungzip', { data, options }).catch(() => ObjectUtils.ungzip(data, options));
  },
};
