import { afterEach, expect, it, vi } from 'vitest';
import { fetchWithStallTimeout, markDataReceived } from './fetchFile';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it.each([
  { others: 'never arrive', until: 0, lost: 8 },
  { others: 'arrive for 5 s', until: 5, lost: 13 },
  { others: 'keep arriving', until: 100, lost: 20 },
])('a file without a reply is lost after $lost s if others $others', async ({ until, lost }) => {
  vi.useFakeTimers();
  markDataReceived();
  const startTime = Date.now();
  const others = setInterval(() => {
    if (Date.now() - startTime <= until * 1000) markDataReceived();
  }, 500);
  const fetchForever = (_url: string, { signal }: RequestInit) =>
    new Promise((_done, fail) => signal!.addEventListener('abort', fail));
  vi.stubGlobal('fetch', fetchForever);
  const end = fetchWithStallTimeout('a.png').catch(() => Date.now() - startTime);
  await vi.advanceTimersByTimeAsync(100_000);
  clearInterval(others);
  expect(await end).toBe(lost * 1000);
});
