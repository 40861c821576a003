import { afterEach, expect, it, vi } from 'vitest';
import { fetchWithStallTimeout, markDataReceived } from './fetchFile';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('gives up a file 15 s after data of any file has arrived', async () => {
  vi.useFakeTimers();
  markDataReceived();
  const startTime = Date.now();
  const others = setInterval(markDataReceived, 500);
  const fetchForever = (_url: string, { signal }: RequestInit) =>
    new Promise((_done, fail) => signal!.addEventListener('abort', fail));
  vi.stubGlobal('fetch', fetchForever);
  const end = fetchWithStallTimeout('a.png').catch(() => Date.now() - startTime);
  await vi.advanceTimersByTimeAsync(30_000);
  clearInterval(others);
  await vi.advanceTimersByTimeAsync(100_000);
  expect(await end).toBe(45_000);
});
