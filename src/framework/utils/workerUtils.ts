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
/** True after the worker's first reply. Before, it may still fail to load its script. */
let hasResponded = false;
let nextId = 0;
const pendingTasks = new Map<number, (reply: WorkerReply) => void>();

function postTask(msgType: string, param: unknown): number {
  const taskId = nextId++;
  worker!.postMessage({ taskId, msgType, param } satisfies WorkerTask);
  return taskId;
}

function onReply(reply: WorkerReply): void {
  hasResponded = true;
  pendingTasks.get(reply.taskId)?.(reply);
  pendingTasks.delete(reply.taskId);
}

/** Runs tasks in a background worker. `ungzip` falls back to the main thread. */
export const WorkerUtils = {
  /** `requiredScripts` are scripts that the worker loads first. Only scripts of the page's own origin run. */
  init(path: string, requiredScripts: string[] = []): void {
    if (worker) return;
    const foreignScript = [path, ...requiredScripts].find((script) => !isOwnScript(script));
    if (foreignScript !== undefined) {
      reportError(`background worker: script ${foreignScript} is from another origin`);
      return;
    }
    hasResponded = false;
    worker = new Worker(path);
    worker.onmessage = ({ data }: { data: WorkerReply }) => onReply(data);
    worker.onerror = (event) => {
      reportError(`background worker: ${event.message}`);
      worker = null;
      for (const taskId of [...pendingTasks.keys()]) onReply({ taskId, error: 'the worker has crashed' });
    };
    postTask('_initRequire_', { requireJsPaths: requiredScripts });
  },
  get running(): boolean {
    return worker !== null && hasResponded;
  },
  /** Runs a task and returns the first value of the reply. */
  run<T>(msgType: string, param: unknown): Promise<T> {
    if (!worker) return Promise.reject(new Error('no background worker is running'));
    return new Promise((resolve, reject) => {
      pendingTasks.set(postTask(msgType, param), ({ retParam, error }) => {
        if (error === undefined) resolve(retParam?.[0] as T);
        else reject(new Error(error));
      });
    });
  },
  ungzip(data: Uint8Array, options?: { to: 'string' }): Promise<Uint8Array | string> {
    return WorkerUtils.run<Uint8Array | string>('ungzip', { data, options }).catch(() =>
      ObjectUtils.ungzip(data, options),
    );
  },
};
