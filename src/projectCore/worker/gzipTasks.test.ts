import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ObjectUtils } from '../../base/objectUtils';
import { setErrorSink } from '../../base/report';
import { type WorkerTask, WorkerUtils } from '../../framework/utils/workerUtils';
import { answerTask } from './gzipTasks';

class FakeWorker {
  static last: FakeWorker;
  onmessage!: (event: { data: unknown }) => void;
  onerror!: (event: { message: string }) => void;
  deaf = false;
  constructor() {
    FakeWorker.last = this;
  }
  postMessage(task: WorkerTask): void {
    if (!this.deaf) queueMicrotask(() => this.onmessage({ data: answerTask(structuredClone(task)) }));
  }
}

beforeEach(() => {
  vi.stubGlobal('Worker', FakeWorker);
  vi.stubGlobal('location', { href: 'http://game/', origin: 'http://game' });
  vi.spyOn(console, 'error').mockImplementation(() => {});
  setErrorSink(() => {});
});
afterEach(() => {
  setErrorSink(null);
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('packs and unpacks for the main script, which does by itself what the worker can not', async () => {
  WorkerUtils.init('http://elsewhere/worker.js');
  expect(WorkerUtils.running).toBe(false);
  WorkerUtils.init('/js/worker.js');
  const packed = await WorkerUtils.run<Uint8Array>('gzip', { data: '爪印' });
  expect(ObjectUtils.ungzip(packed, { to: 'string' })).toBe('爪印');
  expect(await WorkerUtils.ungzip(packed, { to: 'string' })).toBe('爪印');
  const [stored, dense] = await Promise.all(
    [0, 9].map((level) => WorkerUtils.run<Uint8Array>('gzip', { data: 'a'.repeat(999), options: { level } })),
  );
  expect(stored.length).toBeGreaterThan(999);
  expect(dense.length).toBeLessThan(99);
  await expect(WorkerUtils.run('paint', {})).rejects.toThrow('paint');
  await expect(WorkerUtils.ungzip(new Uint8Array([1, 2]))).rejects.toThrow();

  FakeWorker.last.deaf = true;
  const late = WorkerUtils.ungzip(packed, { to: 'string' });
  FakeWorker.last.onerror({ message: 'killed' });
  expect(await late).toBe('爪印');
  expect(WorkerUtils.running).toBe(false);
});
