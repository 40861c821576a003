import { expect, it, vi } from 'vitest';
import { AssetManager } from './assetManager';
import { ResBackgroundLoader } from './backgroundLoader';

it('aborts prefetching while a requested file is loading', async () => {
  const fetched: string[] = [];
  let finish = (): void => {};
  vi.stubGlobal('fetch', (address: string, { signal }: RequestInit = {}) => {
    fetched.push(address);
    return new Promise((resolve, reject) => {
      signal?.addEventListener('abort', () => reject(new Error('aborted')));
      finish = () => resolve(new Response('{}'));
    });
  });
  ResBackgroundLoader.addFirst([], ['res/ahead.bin']);
  ResBackgroundLoader.enable = true;
  expect(fetched).toEqual(['res/ahead.bin']);
  const requested = new Promise((resolve) =>
    AssetManager.instance.loadAsset('res/now.json', resolve, null, 'json'),
  );
  await expect.poll(() => fetched).toHaveLength(2);
  // Long enough for a prefetch to start again.
  await new Promise((resolve) => setTimeout(resolve, 150));
  expect(fetched).toEqual(['res/ahead.bin', 'res/now.json']);
  finish();
  await requested;
  await expect.poll(() => fetched.at(-1)).toBe('res/ahead.bin');
  ResBackgroundLoader.enable = false;
  finish();
  vi.unstubAllGlobals();
});

it('retries prefetching after network errors, but not if the file is missing', async () => {
  vi.useFakeTimers();
  const requests: string[] = [];
  let isOffline = true;
  vi.stubGlobal('fetch', async (address: string) => {
    requests.push(address);
    if (isOffline) throw new TypeError('network error');
    return new Response('', { status: address === 'res/gone.bin' ? 404 : 200 });
  });
  ResBackgroundLoader.add(['res/a.bin', 'res/gone.bin']);
  ResBackgroundLoader.enable = true;
  await vi.advanceTimersByTimeAsync(6000);
  isOffline = false;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(requests).toEqual(['res/a.bin', 'res/gone.bin', 'res/a.bin', 'res/gone.bin']);
  ResBackgroundLoader.enable = false;
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
