import { expect, it, vi } from 'vitest';
import { Loggers } from '../logs/loggers';
import { InitGlobalErrorCaughtCommand } from './loadCommands';

it('reports uncaught errors with their position and stack, and unhandled rejections with their reason', () => {
  const report = vi.spyOn(Loggers, 'error').mockReturnValue(undefined as never);
  const page = { addEventListener: vi.fn(), onerror: (..._details: unknown[]): unknown => null };
  vi.stubGlobal('window', page);
  new InitGlobalErrorCaughtCommand().execute();
  page.onerror('no hero', 'game.js', 12, 34, Object.assign(new Error('no hero'), { stack: 'at findHero' }));
  page.onerror('Script error.', '', 0, 0);
  page.addEventListener.mock.calls[0][1]({ reason: 'no answer' });
  expect(report.mock.calls.map(([text, detail]) => (text === detail ? text : [text, detail]))).toEqual([
    expect.stringMatching(/no hero\|12\|34\|.*findHero/),
    expect.stringMatching(/Script error\.\|0\|0\|null$/),
    ['unhandled rejection', 'no answer'],
  ]);
});
