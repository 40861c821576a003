import { afterEach, beforeEach, expect, it, vi } from 'vitest';

const PAGE = 'http://paws.example/';
const CODE = `${PAGE}js/main.js`;

const [reload, showMessage] = [vi.fn(), vi.fn()];
let listeners: Map<string, (event: object) => void>;
let fetched: string[];
let isOnline: boolean;

beforeEach(async () => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  listeners = new Map();
  fetched = [];
  isOnline = true;
  vi.stubGlobal('showMessage', showMessage);
  vi.stubGlobal('stop', () => {});
  vi.stubGlobal('location', { href: PAGE, reload });
  vi.stubGlobal('document', {
    addEventListener() {},
    querySelector: () => null,
    querySelectorAll: () => [{ src: CODE }],
  });
  vi.stubGlobal('addEventListener', (type: string, listener: () => void) => listeners.set(type, listener));
  vi.stubGlobal('fetch', async (url: string) => {
    if (!isOnline) throw new TypeError('offline');
    fetched.push(url);
    return new Response('text');
  });
  // Each page has its own variables.
  vi.resetModules();
  (await import('./codeRecovery')).watchPageLoad();
});
afterEach(() => {
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it('reloads when the server responds again, if the script is lost', async () => {
  isOnline = false;
  listeners.get('error')!({ target: { type: 'module' } });
  // Immediately, because the server may have the page, but not the script.
  expect(showMessage).toHaveBeenCalledWith(expect.stringContaining('重新加载'));
  await vi.advanceTimersByTimeAsync(30_000);
  expect(reload).not.toHaveBeenCalled();
  isOnline = true;
  await vi.advanceTimersByTimeAsync(3000);
  expect(reload).toHaveBeenCalledOnce();
  // Safari would never request the script again otherwise.
  expect(fetched).toEqual([PAGE, CODE]);
});

it.each([
  { script: 'hasn’t arrived', reloads: 1 },
  { script: 'has run', reloads: 0 },
])('after a minute, reloads $reloads times if the script $script', async ({ reloads }) => {
  if (reloads === 0) vi.stubGlobal('LoginEntry', {});
  await vi.advanceTimersByTimeAsync(100_000);
  expect(reload).toHaveBeenCalledTimes(reloads);
});

it('replaces the cached script if it can’t be parsed', async () => {
  listeners.get('load')!({});
  await vi.advanceTimersByTimeAsync(0);
  expect(showMessage).toHaveBeenCalledWith(expect.stringContaining('换一个浏览器'));
  expect(fetched).toEqual([CODE]);
});
