import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ObjectUtils } from '../../base/objectUtils';
import { setErrorSink } from '../../base/report';
import { type WorkerTask, WorkerUtils } from '../../framework/utils/workerUtils';
import { answerTask } from './gzipTasks';

class FakeWorker {
  static last: FakeWorker;
  onmessage!: (event: { data: unknown }) => void;
  onerror!: (event: { message: string }) => void;
  isUnresponsive = false;
  constructor() {
    FakeWorker.last = this;
  }
  postMessage(task: WorkerTask): void {
    if (!this.isUnresponsive)
      queueMicrotask(() => this.onmessage({ data: answerTask(structuredClone(task)) }));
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

it('compresses and decompresses in the worker, and falls back to the main thread', async () => {
  WorkerUtils.init('http://elsewhere/worker.js');
  expect(WorkerUtils.running).toBe(false);
  WorkerUtils.init('/js/worker.js');
  const compressed = await WorkerUtils.run<Uint8Array>('gzip', { data: '爪印' });
  expect(ObjectUtils.ungzip(compressed, { to: 'string' })).toBe('爪印');
  expect(await WorkerUtils.ungzip(compressed, { to: 'string' })).toBe('爪印');
  const [uncompressed, smallest] = await Promise.all(
    [0, 9].map((level) => WorkerUtils.run<Uint8Array>('gzip', { data: 'a'.repeat(999), options: { level } })),
  );
  expect(uncompressed.length).toBeGreaterThan(999);
  expect(smallest.length).toBeLessThan(99);
  await expect(WorkerUtils.run('paint', {})).rejects.toThrow('paint');
  await expect(WorkerUtils.ungzip(new Uint8Array([1, 2]))).rejects.toThrow();

  FakeWorker.last.isUnresponsive = true;
  const result = WorkerUtils.ungzip(compressed, { to: 'string' });
  FakeWorker.last.onerror({ message: 'killed' });
  expect(await result).toBe('爪印');
  expect(WorkerUtils.running).toBe(false);
});
