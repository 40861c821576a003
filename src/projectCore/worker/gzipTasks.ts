// Tasks of the background worker. { taskId, msgType, param } returns { taskId, retParam }, or an error.

import type { GzipOptions } from 'fflate';
import { ObjectUtils } from '../../base/objectUtils';
import type { WorkerReply, WorkerTask } from '../../framework/utils/workerUtils';

type TaskHandler = (param: never) => unknown[] | undefined;

declare function importScripts(...paths: string[]): void;

const handlers = new Map<string, TaskHandler>();
handlers.set('_initRequire_', ({ requireJsPaths }: { requireJsPaths: string[] }) => {
  if (requireJsPaths.length > 0) importScripts(...requireJsPaths);
  return undefined;
});
handlers.set('gzip', ({ data, options }: { data: Uint8Array | string; options?: GzipOptions }) => [
  ObjectUtils.gzip(data, options),
]);
handlers.set('ungzip', ({ data, options }: { data: Uint8Array; options?: { to: 'string' } }) => [
  ObjectUtils.ungzip(data, options),
]);

export function answerTask({ taskId, msgType, param }: WorkerTask): WorkerReply {
  const handler = handlers.get(msgType);
  if (!handler) {
    console.error(`can't find worker handler!${msgType}`);
    return { taskId, error: `no handler for ${msgType}` };
  }
  try {
    return { taskId, retParam: handler(param as never) };
  } catch (error) {
    console.error(`handle worker msg fail!${msgType}`, error);
    return { taskId, error: String(error) };
  }
}
