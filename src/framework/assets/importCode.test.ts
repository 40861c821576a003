import { afterEach, expect, it, vi } from 'vitest';
import { importCode } from './importCode';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const createErrors = (count: number) => Array.from({ length: count }, () => new TypeError('lost'));
const broken = new SyntaxError('broken');
const PAGE = 'http://paws.example/';
it.each([
  { code: 'is lost once', errors: createErrors(1), outcome: 'runs' },
  { code: 'is lost with its import', errors: createErrors(2), outcome: 'runs' },
  { code: 'stays lost', errors: createErrors(3), outcome: 'reloads' },
  { code: 'stays lost, but isn’t required', errors: createErrors(3), isRequired: false, outcome: 'waits' },
  { code: 'is missing', errors: createErrors(9), page: 'main.js shared.js', outcome: 'waits' },
  { code: 'was deleted by an update', errors: createErrors(9), page: 'newMain.js', outcome: 'reloads' },
  { code: 'can’t be parsed', errors: [broken, broken], outcome: 'fails' },
])('code that $code is fetched, and then it $outcome', async ({ errors, isRequired, page = '', outcome }) => {
  vi.useFakeTimers();
  const outcomes: string[] = [];
  let isOnline = false;
  const links = ['main.js', 'shared.js'].map((file) => ({ href: PAGE + file }));
  vi.stubGlobal('document', { querySelectorAll: (name: string) => (name === 'template' ? [] : links) });
  vi.stubGlobal('reloadPage', () => outcomes.push('reloads'));
  vi.stubGlobal('location', { href: PAGE });
  vi.stubGlobal('fetch', async (url: string) => {
    if (!isOnline) throw new TypeError('offline');
    return new Response(page, { status: page && url !== PAGE ? 404 : 200 });
  });
  const load = async (): Promise<void> => {
    const error = errors.shift();
    if (error) throw error;
  };
  importCode(load, isRequired).then(
    () => outcomes.push('runs'),
    () => outcomes.push('fails'),
  );
  await vi.advanceTimersByTimeAsync(10_000);
  expect(outcomes).toEqual([]);
  isOnline = true;
  await vi.advanceTimersByTimeAsync(3000);
  expect(outcomes[0] ?? 'waits').toBe(outcome);
});
