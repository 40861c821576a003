import fs from 'node:fs';
import { afterEach, expect, it, vi } from 'vitest';

afterEach(() => vi.useRealTimers());

/** What the page itself does, before any other code is here. */
const [, script] = /(const MOST_STILL[\s\S]*?)<\/script>/.exec(fs.readFileSync('index.html', 'utf8'))!;

it.each([
  { code: 'came whole and only takes its time to start', isWaiting: true, size: 9, anew: 0 },
  { code: 'came in part, and then stands still', isWaiting: false, size: 4, anew: 1 },
  { code: 'never came', isWaiting: false, size: null, anew: 1 },
])('the page begins anew for code that is missing: this $code', async ({ isWaiting, size, anew }) => {
  vi.useFakeTimers();
  const page = 'http://paws.example/game/';
  const entries = size === null ? [] : [{ initiatorType: 'link', decodedBodySize: size }];
  // In templates addresses stay as they were written.
  const template = { content: { querySelectorAll: () => [{ href: './js/main.js' }] } };
  const link = { href: `${page}js/main.js` };
  const loadAnew = vi.fn();
  const given = {
    hasLiveReload: true,
    location: page,
    document: {
      querySelectorAll: (name: string) =>
        (name === 'template') === isWaiting ? [isWaiting ? template : link] : [],
    },
    performance: { getEntriesByName: (url: string) => (url === `${page}js/main.js` ? entries : []) },
    fetch: async () => new Response('the code!'),
    loadAnew,
  };
  const awaitCode = new Function(...Object.keys(given), `${script}; return awaitCode;`)(
    ...Object.values(given),
  );
  awaitCode(() => false, 'link');
  await vi.advanceTimersByTimeAsync(20_000);
  expect(loadAnew).toHaveBeenCalledTimes(anew);
});
