import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DEFERRED_CLASS, LOADING_CLASS, LOBBY_CLASS, preloadInBatches } from './preload';

interface Link {
  href: string;
  className: string;
}
const createBatch = (name: string): Link[] =>
  [1, 2].map((number) => ({ href: `${name}${number}`, className: LOADING_CLASS }));

/** Links in the page. */
let links: Link[];
let isTitleVisible: boolean;
let storedValues: number;
let listeners: Record<string, (event: object) => void>;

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
    content: createBatch(name),
    classList: { contains: (className: string) => classes.includes(className) },
    remove: () => void templates.shift(),
  }));
  listeners = {};
  vi.stubGlobal('localStorage', {
    get length() {
      return storedValues;
    },
  });
  vi.stubGlobal('document', {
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
function finishDownloads(): string[] {
  const batches: string[] = [];
  for (;;) {
    const batch = links.filter(({ className }) => className === LOADING_CLASS);
    if (batch.length === 0) return batches;
    batches.push(batch.map(({ href }) => href).join(' '));
    // A missing file must not stop the later ones.
    for (const [i, target] of batch.entries()) listeners[i === 0 ? 'load' : 'error']({ target });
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
])('preloads the batches of a $player player one after the other', ({ stored, expected }) => {
  storedValues = stored;
  preloadInBatches();
  expect(finishDownloads()).toEqual(expected);
});

it('cached files wait until the title screen is visible', () => {
  storedValues = 1;
  isTitleVisible = false;
  const entry = { transferSize: 0, responseStart: 5 } as PerformanceResourceTiming;
  vi.spyOn(performance, 'getEntriesByName').mockReturnValue([entry]);
  preloadInBatches();
  expect(finishDownloads()).toEqual(['first1 first2', 'title1 title2']);
  vi.advanceTimersByTime(1000);
  expect(finishDownloads()).toEqual([]);
  isTitleVisible = true;
  vi.advanceTimersByTime(100);
  expect(finishDownloads()).toEqual(['main1 main2', 'lobby1 lobby2', 'battle1 battle2']);
});
