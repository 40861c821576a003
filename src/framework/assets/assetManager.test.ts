import { Texture, TextureSource } from 'pixi.js';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import { NetManager } from '../net/netManager';
import { AssetManager } from './assetManager';
import { parseAtlas } from './atlasSheet';

let assets: AssetManager;
let asked: string[];
let reports: string[];
/** What the server has; a number is a status, an error a broken network. */
let files: Record<string, string | number | Error>;

beforeEach(() => {
  vi.useFakeTimers();
  asked = [];
  reports = [];
  files = { 'a.json': '{"a":1}', 'b.txt': 'text', 'page.png': 404 };
  setErrorSink((title) => reports.push(title));
  // The fake clock starts over.
  vi.stubGlobal('lastArrivalAt', undefined);
  vi.stubGlobal('fetch', async (address: string, init?: RequestInit) => {
    asked.push(init?.cache === 'reload' ? `${address} anew` : address);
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
  new Promise<any>((done) => {
    assets.loadAsset(
      path,
      () => {
        const wrapper = assets.getAssetWrapper(path);
        done(wrapper.data);
        wrapper.markNotCache();
        wrapper.dispose();
      },
      null,
      kind,
    );
  });

it('a file is loaded once for all who ask, as the kind that each asks for', async () => {
  const loads = [load('a.json', 'json'), load('a.json', 'json'), load('a.json', 'text')];
  expect(await Promise.all(loads)).toEqual([{ a: 1 }, { a: 1 }, '{"a":1}']);
  expect(asked).toEqual(['a.json', 'a.json']);
  await vi.runAllTimersAsync();
  expect(assets.isAssetLoaded('a.json')).toBe(false);
});

it('a missing file is told once, is not asked for all the time, and its callback still comes', async () => {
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

it('a broken network and a busy server are waited for while the connection still seems to stand; damaged files come past the cache', async () => {
  vi.spyOn(NetManager.instance, 'connected', 'get').mockReturnValue(true);
  files['b.txt'] = new Error('offline');
  const text = load('b.txt', 'text');
  await vi.advanceTimersByTimeAsync(15_000);
  files['b.txt'] = 429;
  await vi.advanceTimersByTimeAsync(1500);
  files['b.txt'] = 'back';
  await vi.advanceTimersByTimeAsync(1500);
  expect(await text).toBe('back');
  asked.length = 0;
  files['a.json'] = '{"a":';
  const json = load('a.json', 'json');
  await vi.advanceTimersByTimeAsync(100);
  files['a.json'] = '{"a":1}';
  await vi.advanceTimersByTimeAsync(500);
  expect(await json).toEqual({ a: 1 });
  expect(asked).toEqual(['a.json', 'a.json anew']);
  expect(reports).toEqual([]);
});

it('a file that stays damaged on the server is asked for a few times, then rarely', async () => {
  files['bad.json'] = '<html>';
  for (const count of [4, 1]) {
    asked.length = 0;
    const bad = load('bad.json', 'json');
    await vi.advanceTimersByTimeAsync(10_000);
    expect(await bad).toBeNull();
    expect(asked).toEqual(['bad.json', ...Array(count - 1).fill('bad.json anew')]);
    vi.advanceTimersByTime(10_000);
  }
  asked.length = 0;
  files['needed.json'] = '<html>';
  for (const path of ['needed.json', 'missing.json'])
    assets.loadAsset(path, () => {}, null, 'json', { isNeeded: true });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(asked).toHaveLength(18);
});

it('a file that stands still is asked for again past the cache, one that comes slowly is left alone', async () => {
  // Never answered; begun, and then nothing; a letter now and then.
  const comings = [null, '', 'slow'];
  vi.stubGlobal('fetch', (address: string, { cache, signal }: RequestInit) => {
    asked.push(`${address} ${cache}`);
    const letters = comings.shift()!;
    return new Promise((done, lost) => {
      signal!.onabort = () => lost(new Error('given up'));
      if (letters === null) return;
      const start = async (body: ReadableStreamDefaultController): Promise<void> => {
        signal!.onabort = () => body.error(new Error('given up'));
        for (const letter of letters) {
          await new Promise((next) => setTimeout(next, 7000));
          body.enqueue(new TextEncoder().encode(letter));
        }
        if (letters) body.close();
      };
      done(new Response(new ReadableStream({ start })));
    });
  });
  const text = load('b.txt', 'text');
  await vi.advanceTimersByTimeAsync(70_000);
  expect(await text).toBe('slow');
  expect(asked).toEqual(['b.txt default', 'b.txt reload', 'b.txt reload']);
});

it('idle files go when they take too much room, those in use and those to keep stay', async () => {
  const big = new Uint8Array(30 * 1024 * 1024);
  for (const name of ['old', 'used', 'kept', 'new', 'newest']) {
    assets.put(name, 'binary', big);
    vi.advanceTimersByTime(10);
  }
  const wrapper = assets.getAssetWrapper('used');
  assets.markKeep('kept');
  vi.advanceTimersByTime(10_000);
  await load('b.txt', 'text');
  const there = ['old', 'used', 'kept', 'new', 'newest'].filter((name) => assets.isAssetLoaded(name));
  expect(there).toEqual(['used', 'kept', 'new', 'newest']);
  wrapper.dispose();
  wrapper.dispose();
  expect(assets.isAssetLoaded('used')).toBe(true);
});

it('a picture lets go of the pieces that were cut from it', () => {
  const page = new Texture({ source: new TextureSource() });
  const place = { x: 0, y: 0, w: 1, h: 1 };
  expect(parseAtlas({ frames: { a: place, b: place } }, page).names).toEqual(['a', 'b']);
  expect(page.source.listenerCount('resize')).toBe(1);
});
