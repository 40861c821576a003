import { expect, it, vi } from 'vitest';
import { AssetManager } from './assetManager';
import { ResBackgroundLoader } from './backgroundLoader';

it('what is fetched ahead gives way to what the player waits for, and waits for the network', async () => {
  const fetched: string[] = [];
  let finish = (): void => {};
  vi.stubGlobal('fetch', (address: string, { signal }: RequestInit = {}) => {
    fetched.push(address);
    return new Promise((done, lost) => {
      signal?.addEventListener('abort', () => lost(new Error('gave way')));
      finish = () => done(new Response('{}'));
    });
  });
  ResBackgroundLoader.addFirst([], ['res/ahead.bin']);
  ResBackgroundLoader.enable = true;
  expect(fetched).toEqual(['res/ahead.bin']);
  const pressed = new Promise((done) => AssetManager.instance.loadAsset('res/now.json', done, null, 'json'));
  await expect.poll(() => fetched).toHaveLength(2);
  // Long enough to have begun anew.
  await new Promise((done) => setTimeout(done, 150));
  expect(fetched).toEqual(['res/ahead.bin', 'res/now.json']);
  finish();
  await pressed;
  await expect.poll(() => fetched.at(-1)).toBe('res/ahead.bin');
  finish();

  vi.stubGlobal('navigator', { onLine: false });
  ResBackgroundLoader.add(['res/later.bin']);
  await new Promise((done) => setTimeout(done, 60));
  expect(fetched).toHaveLength(3);
  vi.stubGlobal('navigator', { onLine: true });
  await expect.poll(() => fetched.at(-1)).toBe('res/later.bin');
  ResBackgroundLoader.enable = false;
  finish();
  vi.unstubAllGlobals();
});

it('what was refused while the server was away is fetched later, what it doesn’t have isn’t', async () => {
  vi.useFakeTimers();
  const asked: string[] = [];
  let isAway = true;
  vi.stubGlobal('fetch', async (address: string) => {
    asked.push(address);
    if (isAway) throw new TypeError('no server');
    return new Response('', { status: address === 'res/gone.bin' ? 404 : 200 });
  });
  ResBackgroundLoader.add(['res/a.bin', 'res/gone.bin']);
  ResBackgroundLoader.enable = true;
  await vi.advanceTimersByTimeAsync(4000);
  isAway = false;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked).toEqual(['res/a.bin', 'res/gone.bin', 'res/a.bin', 'res/gone.bin']);
  ResBackgroundLoader.enable = false;
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
