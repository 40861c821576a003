import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ensureCodeLoaded, reloadPage, watchPageLoad } from './codeRecovery';
import { markDataReceived } from './fetchFile';

const PAGE = 'http://paws.example/game/';
const CODE = `${PAGE}js/main.js`;
const never = new Promise<never>(() => {});

let listeners: Map<string, (event?: object) => unknown>;
let fetched: string[];
const reload = vi.fn();
const showMessage = vi.fn();
/** What the browser knows of the request that a tag has made for the code. */
let requests: object[];

beforeEach(() => {
  vi.useFakeTimers();
  markDataReceived();
  vi.resetAllMocks();
  listeners = new Map();
  fetched = [];
  requests = [{ name: CODE, initiatorType: 'link', decodedBodySize: 9 }];
  const link = { href: CODE };
  vi.stubGlobal('showMessage', showMessage);
  vi.stubGlobal('location', { href: PAGE, origin: 'http://paws.example', reload });
  vi.stubGlobal('window', { name: '' });
  vi.stubGlobal('document', {
    addEventListener() {},
    querySelector: () => null,
    querySelectorAll: (selector: string) => (selector === 'template' ? [] : [link]),
  });
  vi.stubGlobal('addEventListener', (type: string, listener: () => void) => listeners.set(type, listener));
  vi.stubGlobal('fetch', async (url: string, { cache }: RequestInit) => {
    fetched.push(`${url} ${cache}`);
    return new Response('the code!');
  });
  Object.assign(performance, {
    getEntriesByName: () => requests,
    getEntriesByType: () => requests,
  });
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it.each([
  { code: 'has arrived, but takes long to start', size: 9, reloads: 0 },
  { code: 'has arrived in part', size: 4, reloads: 1 },
  { code: 'never arrived', size: null, reloads: 1 },
  { code: 'has arrived, but the page is truncated', size: 9, reloads: 1, isTruncated: true },
])('reloads the page if code is missing: it $code', async ({ size, reloads, isTruncated }) => {
  requests = size === null ? [] : [{ initiatorType: 'link', decodedBodySize: size }];
  if (isTruncated) vi.stubGlobal('showMessage', undefined);
  void ensureCodeLoaded(never, 'link');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(reload).toHaveBeenCalledTimes(reloads);
});

it('frees connections that died while the page was loading', async () => {
  requests = [];
  let areOccupied = true;
  vi.stubGlobal('stop', () => (areOccupied = false));
  vi.stubGlobal('fetch', (_url: string, { signal }: RequestInit) =>
    areOccupied
      ? new Promise((_done, fail) => signal!.addEventListener('abort', fail))
      : Promise.resolve(new Response('the code!')),
  );
  void ensureCodeLoaded(never, 'link');
  await vi.advanceTimersByTimeAsync(14_000);
  expect(areOccupied).toBe(true);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(reload).toHaveBeenCalledOnce();
});

it('refetches code that can’t be parsed before it blames the browser', async () => {
  vi.stubGlobal('getComputedStyle', () => ({ getPropertyValue: () => '' }));
  for (const isRefetched of [false, true]) {
    expect(fetched.includes(`${CODE} reload`)).toBe(isRefetched);
    // Each page has its own variables.
    vi.resetModules();
    (await import('./codeRecovery')).watchPageLoad();
    listeners.get('load')!();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(reload).toHaveBeenCalledOnce();
  }
  expect(showMessage).toHaveBeenLastCalledWith();
});

it('reloads without a tap if code that the game waits for was corrupt, but only once, and not if it was lost', async () => {
  vi.stubGlobal('LoginEntry', {});
  vi.stubGlobal('getComputedStyle', () => ({ getPropertyValue: () => '1' }));
  for (const [error, reloads] of [
    [new TypeError('lost'), 0],
    [new SyntaxError('corrupt'), 1],
    [new SyntaxError('still corrupt'), 0],
  ] as const) {
    vi.resetModules();
    const page = await import('./codeRecovery');
    reload.mockClear();
    // The game retries.
    for (let second = 0; second < 5 && reload.mock.calls.length === 0; second++) {
      void page.ensureCodeLoaded(Promise.reject(error), 'link');
      await vi.advanceTimersByTimeAsync(1000);
    }
    expect(reload).toHaveBeenCalledTimes(reloads);
  }
  expect(fetched).toEqual([`${CODE} reload`, `${PAGE} reload`]);
  expect(showMessage).toHaveBeenCalledTimes(1);
});

it('ends the delay before a reload when the network is back', async () => {
  requests = [{ initiatorType: 'link', decodedBodySize: 'page'.length }];
  vi.stubGlobal('window', { name: 'reloads=40' });
  vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')));
  watchPageLoad();
  await reloadPage();
  vi.stubGlobal('fetch', async () => new Response('page'));
  await vi.advanceTimersByTimeAsync(30_000);
  vi.stubGlobal('document', { ...document, hidden: true });
  listeners.get('visibilitychange')!({ type: 'visibilitychange' });
  await vi.advanceTimersByTimeAsync(0);
  expect(reload).not.toHaveBeenCalled();
  listeners.get('online')!({ type: 'online' });
  await vi.advanceTimersByTimeAsync(0);
  expect(reload).toHaveBeenCalledOnce();
});
