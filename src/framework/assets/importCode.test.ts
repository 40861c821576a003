import { afterEach, expect, it, vi } from 'vitest';
import { importCode } from './importCode';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const createErrors = (count: number) => Array.from({ length: count }, () => new TypeError('lost'));
const broken = new SyntaxError('broken');
it.each([
  { code: 'is lost once', errors: createErrors(1), outcome: 'runs' },
  { code: 'is lost with its imports', errors: createErrors(3), outcome: 'runs' },
  { code: 'stays lost', errors: createErrors(9), outcome: 'reloads' },
  { code: 'stays lost, but isn’t required', errors: createErrors(9), isRequired: false, outcome: 'waits' },
  { code: 'can’t be parsed', errors: [broken, broken], outcome: 'fails' },
])('code that $code is fetched, and then it $outcome', async ({ errors, isRequired, outcome }) => {
  vi.useFakeTimers();
  const outcomes: string[] = [];
  let isAvailable = false;
  vi.stubGlobal('reloadPage', () => outcomes.push('reloads'));
  vi.stubGlobal('location', { href: '/' });
  vi.stubGlobal('fetch', async (url: string) => {
    const isMissing = url !== '/' && !isAvailable;
    return new Response('<link href="main.js"><link href="shared.js">', { status: isMissing ? 404 : 200 });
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
  isAvailable = true;
  await vi.advanceTimersByTimeAsync(3000);
  expect(outcomes[0] ?? 'waits').toBe(outcome);
});
