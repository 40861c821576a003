import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { releasePreloadedFiles, takePreloadedFile } from './fetchFile';
import { DEFERRED_CLASS, LOADING_CLASS, LOBBY_CLASS, preloadInBatches } from './preload';

interface Link {
  href: string;
  className: string;
}
const PAGE_URL = 'http://localhost/';
const createBatch = (name: string): Link[] =>
  [1, 2].map((number) => ({ href: `${PAGE_URL}${name}${number}`, className: LOADING_CLASS }));

/** Links in the page. */
let links: Link[];
let isTitleVisible: boolean;
let storedValues: number;
let listeners: Record<string, (event: object) => void>;
/** Functions that end the requests without a link, by URL. */
let fetches: Map<string, (hasArrived: boolean) => void>;

beforeEach(() => {
  vi.useFakeTimers();
  links = createBatch('first');
  isTitleVisible = true;
  const templates = [
    { name: 'title', classes: [] },
    { name: 'main', classes: [DEFERRED_CLASS] },
    { name: 'lobby', classes: [DEFERRED_CLASS, LOBBY_CLASS] },
    { name: 'battle', classes: [DEFERRED_CLASS] },
  ].map(({ name, classes }: { name: string; classes: string[] }) => ({
    content: Object.assign(createBatch(name), { querySelectorAll: () => createBatch(name) }),
    classList: { contains: (className: string) => classes.includes(className) },
    remove: () => void templates.shift(),
  }));
  listeners = {};
  fetches = new Map();
  vi.stubGlobal('preloadedFiles', undefined);
  vi.stubGlobal('fetch', (url: string) => {
    return new Promise((resolve, reject) => {
      fetches.set(url, (hasArrived) => (hasArrived ? resolve(new Response('')) : reject(new Error('lost'))));
    });
  });
  vi.stubGlobal('location', { href: PAGE_URL });
  vi.stubGlobal('localStorage', {
    get length() {
      return storedValues;
    },
  });
  vi.stubGlobal('document', {
    importNode: (content: Link[]) => content,
    head: { append: (batch: Link[]) => links.push(...batch) },
    querySelector(selector: string) {
      if (selector === 'template') return templates[0] ?? null;
      if (selector.startsWith(`.${LOADING_CLASS}`))
        return links.find(({ className }) => className === LOADING_CLASS) ?? null;
      return isTitleVisible ? {} : null;
    },
    addEventListener: (type: string, listener: () => void) => {
      listeners[type] = listener;
    },
  });
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

/** Finishes all downloads, one after the other. Returns the requested files in batches. */
async function finishDownloads(): Promise<string[]> {
  const batches: string[] = [];
  for (;;) {
    const batch = links.filter(({ className }) => className === LOADING_CLASS);
    const urls = [...batch.map(({ href }) => href), ...fetches.keys()];
    if (urls.length === 0) return batches;
    batches.push(urls.join(' ').replaceAll(PAGE_URL, ''));
    // A missing file must not stop the later ones.
    for (const [i, target] of batch.entries()) listeners[i === 0 ? 'load' : 'error']({ target });
    for (const [i, url] of urls.entries()) fetches.get(url)?.(/* hasArrived */ i === 0);
    for (const url of urls) fetches.delete(url);
    await vi.advanceTimersByTimeAsync(0);
  }
}

it.each([
  {
    player: 'new',
    stored: 0,
    expected: ['first1 first2', 'title1 title2', 'main1 main2', 'battle1 battle2'],
  },
  {
    player: 'returning',
    stored: 1,
    expected: ['first1 first2', 'title1 title2', 'main1 main2', 'lobby1 lobby2', 'battle1 battle2'],
  },
])('preloads the batches of a $player player one after the other', async ({ stored, expected }) => {
  storedValues = stored;
  preloadInBatches();
  expect(await finishDownloads()).toEqual(expected);
});

it('keeps the files for a returning player until the game takes them, without lost ones', async () => {
  storedValues = 1;
  preloadInBatches();
  await finishDownloads();
  const wasKept = ['main1', 'main2', 'main1'].map((name) => takePreloadedFile(name) !== undefined);
  expect(wasKept).toEqual([true, false, false]);
});

it('keeps no files that arrive after the game has started', async () => {
  storedValues = 1;
  preloadInBatches();
  releasePreloadedFiles();
  expect(await finishDownloads()).toHaveLength(5);
  expect(takePreloadedFile('main1')).toBeUndefined();
});

it('cached files wait until the title screen is visible', async () => {
  storedValues = 1;
  isTitleVisible = false;
  const entry = { transferSize: 0, responseStart: 5 } as PerformanceResourceTiming;
  vi.spyOn(performance, 'getEntriesByName').mockReturnValue([entry]);
  preloadInBatches();
  expect(await finishDownloads()).toEqual(['first1 first2', 'title1 title2']);
  await vi.advanceTimersByTimeAsync(1000);
  expect(await finishDownloads()).toEqual([]);
  isTitleVisible = true;
  await vi.advanceTimersByTimeAsync(100);
  expect(await finishDownloads()).toEqual(['main1 main2', 'lobby1 lobby2', 'battle1 battle2']);
});
