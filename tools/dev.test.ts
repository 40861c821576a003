import { EventEmitter } from 'node:events';
import fs from 'node:fs';
import { afterAll, expect, it, vi } from 'vitest';

const { buildContent, buildInProcess, reloadPage, fork } = vi.hoisted(() => ({
  buildContent: vi.fn<() => Promise<void>>(),
  buildInProcess: vi.fn<() => Promise<string[]>>(),
  reloadPage: vi.fn(),
  fork: vi.fn(),
}));
vi.mock('node:child_process', () => ({ fork }));
vi.mock('vite', () => ({
  createServer: async () => ({
    listen() {},
    resolvedUrls: { local: ['http://127.0.0.1:8080/'], network: [] },
    ws: { send: reloadPage },
  }),
}));
vi.mock('../server/startChecks', () => ({ checkStart() {}, writeAddressFile() {} }));
vi.mock('./cliArguments', () => ({ applySettingsOrExit() {} }));
vi.mock('./content/build', () => ({ buildContent, buildInProcess }));
vi.mock('./content/screens', () => ({ buildScreens: async () => {} }));

afterAll(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Simulates the process of a game server, which prints its URL and exits when it is disconnected. */
function createServerProcess(): EventEmitter {
  const stdout = new EventEmitter();
  queueMicrotask(() => stdout.emit('data', Buffer.from('http://localhost:8081/\n')));
  const child = Object.assign(new EventEmitter(), {
    stdout,
    connected: true,
    disconnect: () => queueMicrotask(() => child.emit('exit')),
  });
  return child;
}

it('rebuilds the content after changes, and restarts the server if its code has changed', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const log = vi.spyOn(console, 'log').mockReturnValue();
  const logError = vi.spyOn(console, 'error').mockReturnValue();
  const listeners = new Map<string, (event: string, name: string) => void>();
  vi.spyOn(fs, 'watch').mockImplementation(((folder: string, _options: object, listener: () => void) =>
    listeners.set(folder, listener)) as never);
  buildContent.mockImplementation(async () => listeners.get('content')!('change', 'screens/Shop.tsx'));
  fork.mockImplementation(createServerProcess);
  await import('./dev');

  /** Saves files at the same time. Returns the printed changes, and the numbers of restarts and page reloads. */
  async function save(...files: string[]): Promise<unknown[]> {
    for (const mock of [log, fork, reloadPage]) mock.mockClear();
    for (const file of files) {
      const [folder] = file.split('/');
      listeners.get(folder)!('change', file.slice(folder.length + 1));
    }
    await vi.advanceTimersByTimeAsync(100);
    await new Promise((resolve) => setImmediate(resolve));
    const changes = log.mock.calls.map(([line]) => String(line).replace(/: \d+ ms$/, ''));
    return [...changes, fork.mock.calls.length, reloadPage.mock.calls.length];
  }
  buildInProcess.mockResolvedValueOnce(['screens']);
  expect(await save(/* only during the first build */)).toEqual(['screens', 0, 1]);
  buildInProcess.mockResolvedValueOnce(['tables']);
  expect(await save('content/tables/items.ts')).toEqual(['tables, server', 1, 1]);
  buildInProcess.mockResolvedValueOnce(['screens']);
  expect(await save('content/screens/Shop.tsx')).toEqual(['screens', 0, 1]);
  buildInProcess.mockResolvedValueOnce([]);
  expect(await save('server/game.test.ts', 'src/game/boot/mainBoot.ts')).toEqual([0, 0]);
  buildInProcess.mockRejectedValueOnce(new Error('broken table'));
  expect(await save('src/battle/core/battle.ts')).toEqual(['server', 1, 1]);
  expect(logError).toHaveBeenCalledOnce();
});
