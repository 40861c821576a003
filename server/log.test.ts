import { afterEach, expect, it, vi } from 'vitest';
import { logError, logLine } from './log';

afterEach(() => void vi.useRealTimers());

it('clients can neither flood the log nor write control characters into it', () => {
  vi.useFakeTimers();
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  for (let i = 0; i < 1000; i++) logLine('broken request', `${i}\n\x1b[2J\u202e`);
  const error = new TypeError('no \x1b[2J\nat home');
  for (let i = 0; i < 1000; i++) logError('request', error);
  vi.advanceTimersByTime(60_000);
  const lines = log.mock.calls.flatMap(([text]) => String(text).split('\n'));
  expect(lines.join('')).not.toMatch(/\p{Cc}|\p{Cf}/u);
  // Use a relative length, because stack traces contain the project's path.
  expect(lines.join('').length).toBeLessThan(11 * (error.stack!.length + 1000));
  expect(lines.filter((line) => line.includes('broken'))).toHaveLength(11);
  expect(lines.some((line) => line.endsWith('broken request: … and 990 more'))).toBe(true);
  expect(lines.some((line) => line.includes('log.test.ts'))).toBe(true);
  log.mockRestore();
});

it('logs all frames of an error, whatever its message is', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  for (const message of ['', 'at', 'Error']) {
    const error = new Error(message);
    logError(`request "${message}"`, error);
    expect(String(log.mock.lastCall![0]).split('\n')).toEqual(error.stack!.split('\n').slice(1));
  }
  log.mockRestore();
});
