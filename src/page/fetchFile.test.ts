import { afterEach, expect, it, vi } from 'vitest';
import { fetchWithStallTimeout, markDataReceived } from './fetchFile';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each([
  { others: 'arrive all the time', interval: 500, end: 44_000 },
  { others: 'arrive with pauses', interval: 4000, end: 42_000 },
  // Each reconnect looks for an update of the page.
  { others: 'arrive at each reconnect', interval: 8000, end: 29_000 },
])('gives up a lost file while others $others', async ({ interval, end }) => {
  vi.useFakeTimers();
  markDataReceived();
  const startTime = Date.now();
  const others = setInterval(markDataReceived, interval);
  const fetchForever = (_url: string, { signal }: RequestInit) =>
    new Promise((_done, fail) => signal!.addEventListener('abort', fail));
  vi.stubGlobal('fetch', fetchForever);
  const result = fetchWithStallTimeout('a.png').catch(() => Date.now() - startTime);
  await vi.advanceTimersByTimeAsync(30_000);
  clearInterval(others);
  await vi.advanceTimersByTimeAsync(100_000);
  expect(await result).toBe(end);
});
