import { afterEach, expect, it, vi } from 'vitest';
import { ensureCodeLoaded, reloadPage, watchPageLoad } from './codeRecovery';

afterEach(() => {
  // The clock is put back into the true globals.
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it.each([
  { code: 'came whole and only takes its time to start', isWaiting: true, size: 9, anew: 0 },
  { code: 'came in part, and then stands still', isWaiting: false, size: 4, anew: 1 },
  { code: 'never came', isWaiting: false, size: null, anew: 1 },
  { code: 'came whole, but the page was cut off', isWaiting: false, size: 9, anew: 1, isCut: true },
])('the page begins anew for code that is missing: this $code', async ({ isWaiting, size, anew, isCut }) => {
  vi.useFakeTimers();
  const page = 'http://paws.example/game/';
  const entries = size === null ? [] : [{ initiatorType: 'link', decodedBodySize: size }];
  // In templates addresses stay as they were written.
  const template = { content: { querySelectorAll: () => [{ href: './js/main.js' }] } };
  const link = { href: `${page}js/main.js` };
  const reload = vi.fn();
  vi.stubGlobal('tell', isCut ? undefined : () => {});
  vi.stubGlobal('location', { href: page, reload });
  vi.stubGlobal('document', {
    querySelectorAll: (name: string) =>
      (name === 'template') === isWaiting ? [isWaiting ? template : link] : [],
  });
  vi.stubGlobal('performance', {
    getEntriesByName: (url: string) => (url === `${page}js/main.js` ? entries : []),
  });
  vi.stubGlobal('fetch', async () => new Response('the code!'));
  void ensureCodeLoaded(() => false, 'link');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(reload).toHaveBeenCalledTimes(anew);
});

it('a page that waits to begin anew asks at once when the line is back', async () => {
  vi.useFakeTimers();
  const reload = vi.fn();
  const listeners = new Map<string, () => void>();
  let isBack = false;
  vi.stubGlobal('tell', () => {});
  vi.stubGlobal('sessionStorage', { losses: 40 });
  vi.stubGlobal('location', { href: 'http://paws.example/', reload });
  vi.stubGlobal('document', { hidden: false, querySelectorAll: () => [] });
  vi.stubGlobal('addEventListener', (type: string, listener: () => void) => listeners.set(type, listener));
  vi.stubGlobal('fetch', async () => (isBack ? new Response('page') : Promise.reject(new Error('no line'))));
  watchPageLoad();
  await reloadPage();
  isBack = true;
  await vi.advanceTimersByTimeAsync(30_000);
  expect(reload).not.toHaveBeenCalled();
  listeners.get('online')!();
  await vi.advanceTimersByTimeAsync(0);
  expect(reload).toHaveBeenCalledOnce();
});
