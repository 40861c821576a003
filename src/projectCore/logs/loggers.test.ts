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

const faultAt = (place: string): Error =>
  Object.assign(new Error('broken'), { stack: `Error: broken\n at walk (${place})` });

it('tells a fault once a second, wherever its code stands in this build', () => {
  Loggers.error('walk', faultAt('main.js:1:5'));
  Loggers.error('walk', faultAt('main.js:7:9'));
  vi.advanceTimersByTime(1001);
  Loggers.error('walk', faultAt('main.js:1:5'));
  expect(reports).toHaveLength(2);
  expect(reports[0]).toMatchObject({ title: 'walk', channel: 'error', message: 'broken' });
  expect(reports[0].stack).toEqual(reports[1].stack);
});

it('takes texts too, and cuts long ones', () => {
  Loggers.error('long', 'x'.repeat(5000));
  expect(reports[0].stack.error).toHaveLength(999);
  expect(reports[0]).not.toHaveProperty('message');
});

it('a report that cannot be sent harms nobody', () => {
  vi.mocked(NetManager.instance.sendHttpRequestJSON).mockImplementation(() => {
    throw new Error('offline');
  });
  expect(() => Loggers.error('any', 'other text')).not.toThrow();
});
