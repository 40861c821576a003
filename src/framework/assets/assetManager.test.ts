import { Texture, TextureSource } from 'pixi.js';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { NetManager } from '../net/netManager';
import { AssetManager } from './assetManager';
import { parseAtlas } from './atlasSheet';
import { decoders } from './readAsset';

let assets: AssetManager;
let requests: string[];
let reports: string[];
/** Responses of the server: a body, an HTTP status, or a network error. */
let files: Record<string, string | number | Error>;

beforeEach(() => {
  vi.useFakeTimers();
  requests = [];
  reports = [];
  files = { 'a.json': '{"a":1}', 'b.txt': 'text', 'page.png': 404 };
  setErrorSink((title) => reports.push(title));
  // Resets the last arrival time, because the fake clock starts at 0 again.
  vi.stubGlobal('lastArrivalAt', undefined);
  vi.stubGlobal('fetch', async (address: string, init?: RequestInit) => {
    requests.push(init?.cache === 'reload' ? `${address} (reload)` : address);
    const file = files[address] ?? 404;
    if (file instanceof Error) throw file;
    return typeof file === 'number' ? new Response('', { status: file }) : new Response(file);
  });
  assets = new AssetManager();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  setErrorSink(null);
});

const load = (path: string, kind: 'json' | 'text' | 'binary' | 'atlas') =>
  new Promise<any>((resolve) => {
    assets.loadAsset(
      path,
      () => {
        const wrapper = assets.getAssetWrapper(path);
        resolve(wrapper.data);
        wrapper.markNotCache();
        wrapper.dispose();
      },
      null,
      kind,
    );
  });

it('loads a file once for all callers, and once for each requested kind', async () => {
  const loads = [load('a.json', 'json'), load('a.json', 'json'), load('a.json', 'text')];
  expect(await Promise.all(loads)).toEqual([{ a: 1 }, { a: 1 }, '{"a":1}']);
  expect(requests).toEqual(['a.json', 'a.json']);
  await vi.runAllTimersAsync();
  expect(assets.isAssetLoaded('a.json')).toBe(false);
});

it('scales down images that are wider or higher than the largest texture', async () => {
  const drawImage = vi.fn();
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => ({ drawImage }) }) });
  const sizes: number[][] = [];
  for (const [width, height] of [
    [8192, 100],
    [100, 8192],
    [4096, 4096],
  ]) {
    vi.stubGlobal('createImageBitmap', async () => ({ width, height }));
    const texture: Texture = await decoders.image(new Uint8Array());
    sizes.push([texture.width, texture.height, texture.source.pixelWidth, texture.source.pixelHeight]);
  }
  expect(sizes).toEqual([
    [8192, 100, 4096, 50],
    [100, 8192, 50, 4096],
    [4096, 4096, 4096, 4096],
  ]);
  expect(drawImage).toHaveBeenCalledTimes(2);
});

it('reports a missing file once, delays further requests, and still calls back', async () => {
  for (let i = 0; i < 3; i++) expect(await load('page.txt', 'text')).toBeNull();
  expect(await load('page.json', 'atlas')).toBeNull();
  expect(reports).toEqual([
    `can't load text "page.txt": status 404`,
    `can't load image "page.png": status 404`,
    `can't load atlas "page.json": status 404`,
  ]);
  files['page.txt'] = 'there';
  vi.advanceTimersByTime(10_000);
  expect(await load('page.txt', 'text')).toBe('there');
});

it('retries after network errors and HTTP 429, and bypasses the browser cache after corrupt data', async () => {
  vi.spyOn(NetManager.instance, 'connected', 'get').mockReturnValue(true);
  files['b.txt'] = new Error('offline');
  const text = load('b.txt', 'text');
  await vi.advanceTimersByTimeAsync(15_000);
  files['b.txt'] = 429;
  await vi.advanceTimersByTimeAsync(1500);
  files['b.txt'] = 'back';
  await vi.advanceTimersByTimeAsync(1500);
  expect(await text).toBe('back');
  requests.length = 0;
  files['a.json'] = '{"a":';
  const json = load('a.json', 'json');
  await vi.advanceTimersByTimeAsync(100);
  files['a.json'] = '{"a":1}';
  await vi.advanceTimersByTimeAsync(1500);
  expect(await json).toEqual({ a: 1 });
  expect(requests).toEqual(['a.json', 'a.json (reload)']);
  expect(reports).toEqual([]);
});

it('retries a corrupt file once, unless it is required', async () => {
  files['bad.json'] = '<html>';
  const bad = load('bad.json', 'json');
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await bad).toBeNull();
  expect(requests).toEqual(['bad.json', 'bad.json (reload)']);
  requests.length = 0;
  files['needed.json'] = '<html>';
  for (const path of ['needed.json', 'missing.json'])
    assets.loadAsset(path, () => {}, null, 'json', { isRequired: true });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(requests).toHaveLength(14);
});

it('repeats a stalled request without the browser cache, but waits for a slow download', async () => {
  // No response, an empty body that never ends, and one character every 7 s.
  const responses = [null, '', 'slow'];
  vi.stubGlobal('fetch', (address: string, { cache, signal }: RequestInit) => {
    requests.push(`${address} ${cache}`);
    const chunks = responses.shift()!;
    return new Promise((done, reject) => {
      signal!.onabort = () => reject(new Error('aborted'));
      if (chunks === null) return;
      const start = async (controller: ReadableStreamDefaultController): Promise<void> => {
        signal!.onabort = () => controller.error(new Error('aborted'));
        for (const chunk of chunks) {
          await new Promise((resolve) => setTimeout(resolve, 7000));
          controller.enqueue(new TextEncoder().encode(chunk));
        }
        if (chunks) controller.close();
      };
      done(new Response(new ReadableStream({ start })));
    });
  });
  const text = load('b.txt', 'text');
  await vi.advanceTimersByTimeAsync(70_000);
  expect(await text).toBe('slow');
  expect(requests).toEqual(['b.txt default', 'b.txt reload', 'b.txt reload']);
});

it('evicts idle files beyond the memory limit, but not those that are in use or permanent', async () => {
  const big = new Uint8Array(30 * 1024 * 1024);
  for (const name of ['old', 'used', 'kept', 'new', 'newest']) {
    assets.cacheAsset(name, 'binary', big);
    vi.advanceTimersByTime(10);
  }
  const wrapper = assets.getAssetWrapper('used');
  assets.markPermanent('kept');
  vi.advanceTimersByTime(10_000);
  await load('b.txt', 'text');
  const remaining = ['old', 'used', 'kept', 'new', 'newest'].filter((name) => assets.isAssetLoaded(name));
  expect(remaining).toEqual(['used', 'kept', 'new', 'newest']);
  wrapper.dispose();
  wrapper.dispose();
  expect(assets.isAssetLoaded('used')).toBe(true);
});

it('keeps no listeners of the sub-textures on the atlas texture', () => {
  const page = new Texture({ source: new TextureSource() });
  const frame = { x: 0, y: 0, w: 1, h: 1 };
  expect(parseAtlas({ frames: { a: frame, b: frame } }, page).names).toEqual(['a', 'b']);
  expect(page.source.listenerCount('resize')).toBe(1);
});

it('measures the frames of an atlas in the logical width of its image, if the file has one', () => {
  const frames = { right: { x: 50, y: 0, w: 50, h: 10 } };
  for (const file of [{ width: 100 }, { meta: { image: 'x.png', width: '100' } }]) {
    const halfSizeImage = new Texture({ source: new TextureSource({ width: 50, height: 50 }) });
    const texture = parseAtlas({ ...file, frames }, halfSizeImage).getTexture('right')!;
    expect([texture.width, texture.height, texture.uvs.x0, texture.uvs.y2]).toEqual([50, 10, 0.5, 0.1]);
    expect(halfSizeImage.width).toBe(100);
  }
});
