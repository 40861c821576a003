import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { NetManager } from '../../framework/net/netManager';
import { Loggers } from './loggers';

let reports: any[];
beforeEach(() => {
  reports = [];
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(NetManager.instance, 'sendHttpRequestJSON').mockImplementation((_path, { content }: any) => {
    reports.push(JSON.parse(content));
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const createError = (position: string): Error =>
  Object.assign(new Error('broken'), { stack: `Error: broken\n at walk (${position})` });

it('reports an error once a second, regardless of source positions', () => {
  Loggers.error('walk', createError('main.js:1:5'));
  Loggers.error('walk', createError('main.js:7:9'));
  vi.advanceTimersByTime(1001);
  Loggers.error('walk', createError('main.js:1:5'));
  expect(reports).toHaveLength(2);
  expect(reports[0]).toMatchObject({ title: 'walk', channel: 'error', message: 'broken' });
  expect(reports[0].stack).toEqual(reports[1].stack);
});

it('also accepts texts, and truncates long ones', () => {
  Loggers.error('long', 'x'.repeat(5000));
  expect(reports[0].stack.error).toHaveLength(999);
  expect(reports[0]).not.toHaveProperty('message');
});

it("doesn't throw if a report can't be sent", () => {
  vi.mocked(NetManager.instance.sendHttpRequestJSON).mockImplementation(() => {
    throw new Error('offline');
  });
  expect(() => Loggers.error('any', 'other text')).not.toThrow();
});
