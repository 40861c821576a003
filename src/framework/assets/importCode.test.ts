import { afterEach, expect, it, vi } from 'vitest';
import { importCode } from './importCode';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const broken = new SyntaxError('broken');
const [incomplete, stillIncomplete] = [new SyntaxError('no such export'), new SyntaxError('no such export')];
const [lost, stillLost] = [new TypeError('lost'), new TypeError('lost')];
it.each([
  { code: 'can’t be preloaded', attempts: [lost, 0], outcome: 'runs' },
  { code: 'takes 50 s', attempts: [50_000], outcome: 'runs' },
  { code: 'gets no response', attempts: [1e9], outcome: 'reloads' },
  { code: 'stays lost', attempts: [lost, stillLost], outcome: 'reloads' },
  { code: 'can’t be parsed', attempts: [broken, broken], outcome: 'fails' },
  { code: 'lacks an export', attempts: [incomplete, stillIncomplete], outcome: 'fails' },
])('$outcome if the code $code', async ({ attempts, outcome }) => {
  vi.useFakeTimers();
  const outcomes = new Set<string>();
  vi.stubGlobal('reloadPage', () => outcomes.add('reloads'));
  /** Takes the given number of ms, or fails. */
  const load = async (): Promise<void> => {
    const result = attempts.shift()!;
    if (result instanceof Error) throw result;
    await new Promise((resolve) => setTimeout(resolve, result));
  };
  importCode(load).then(
    () => outcomes.add('runs'),
    () => outcomes.add('fails'),
  );
  await vi.advanceTimersByTimeAsync(100_000);
  expect([...outcomes]).toEqual([outcome]);
});
