import { afterEach, beforeEach, expect, it, vi } from 'vitest';

const PAGE = 'http://paws.example/';
const CODE = './js/index.js';
const LATER_CODE = './js/main.js?version=1';
const HTML = `<script src="https://platform.example/js/sdk.js"></script><script src="${CODE}"></script>
<template><link href="${LATER_CODE}"></template>`;

const [reload, showMessage] = [vi.fn(), vi.fn()];
let listeners: Map<string, (event: object) => void>;
let fetched: string[];
/** Contents by URL. Requests for other files are lost. */
let files: Map<string, string>;

beforeEach(async () => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  listeners = new Map();
  fetched = [];
  files = new Map([
    [PAGE, HTML],
    [CODE, 'start()'],
  ]);
  vi.stubGlobal('showMessage', showMessage);
  vi.stubGlobal('lastArrivalAt', undefined);
  vi.stubGlobal('stop', () => {});
  vi.stubGlobal('location', { href: PAGE, reload });
  vi.stubGlobal('document', { addEventListener() {}, querySelector: () => null });
  vi.stubGlobal('addEventListener', (type: string, listener: () => void) => listeners.set(type, listener));
  vi.stubGlobal('fetch', async (url: string, { cache }: RequestInit) => {
    if (!files.has(url)) throw new TypeError('lost');
    fetched.push(`${url} ${cache}`);
    return new Response(files.get(url));
  });
  // Each page has its own variables.
  vi.resetModules();
  (await import('./codeRecovery')).watchPageLoad();
});
afterEach(() => {
  vi.unstubAllGlobals();
  Reflect.deleteProperty(globalThis, 'LoginEntry');
  vi.useRealTimers();
});

it.each([
  { problem: 'its page is lost', url: PAGE },
  { problem: 'its script is lost', url: CODE },
  { problem: 'the host sends the page instead of its script', url: CODE, content: HTML },
])('reloads only after the problem is over: $problem', async ({ url, content }) => {
  const original = files.get(url)!;
  files.delete(url);
  if (content) files.set(url, content);
  listeners.get('error')!({ target: { matches: () => true } });
  expect(showMessage).toHaveBeenCalledWith(expect.stringContaining('重新加载'));
  await vi.advanceTimersByTimeAsync(30_000);
  expect(reload).not.toHaveBeenCalled();
  files.set(url, original);
  await vi.advanceTimersByTimeAsync(3000);
  expect(reload).toHaveBeenCalledOnce();
  // Safari would never request the script again without this. "default" could return a cached 404.
  expect(fetched.slice(-2)).toEqual([`${PAGE} reload`, `${CODE} no-cache`]);
});

it('loads all scripts before it reloads because of a later one, each only once', async () => {
  const { reloadPage } = await import('./codeRecovery');
  void reloadPage();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(reload).not.toHaveBeenCalled();
  files.set(LATER_CODE, 'play()');
  await vi.advanceTimersByTimeAsync(3000);
  expect(reload).toHaveBeenCalledOnce();
  expect(fetched.filter((request) => !request.startsWith(PAGE))).toEqual([
    `${CODE} no-cache`,
    `${LATER_CODE} no-cache`,
  ]);
});

it.each([
  { script: 'hasn’t arrived', code: '', reloads: 1 },
  { script: 'waits for a file of another host', code: 'globalThis.LoginEntry = {}', reloads: 0 },
])('after a minute, reloads $reloads times if the script $script', async ({ code, reloads }) => {
  const script = { src: `data:text/javascript,${code}` };
  vi.stubGlobal('document', {
    querySelector: (selector: string) => (/script/.test(selector) ? script : null),
  });
  await vi.advanceTimersByTimeAsync(66_000);
  await vi.dynamicImportSettled();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(reload).toHaveBeenCalledTimes(reloads);
});

it('replaces the cached script at a tap if it can’t be parsed', async () => {
  listeners.get('load')!({});
  expect(showMessage).toHaveBeenCalledWith(expect.stringContaining('换一个浏览器'));
  files.set(LATER_CODE, 'play()');
  listeners.get('pointerup')!({});
  await vi.advanceTimersByTimeAsync(5000);
  expect(fetched).toEqual([`${PAGE} reload`, `${CODE} reload`, `${LATER_CODE} reload`]);
  expect(reload).toHaveBeenCalledOnce();
});
