import { EventEmitter } from 'node:events';
import path from 'node:path';
import type { InlineConfig, Plugin } from 'vite';
import { afterAll, expect, it, vi } from 'vitest';

const { buildContent, buildInProcess, createServer, reloadPage, fork } = vi.hoisted(() => ({
  buildContent: vi.fn<() => Promise<void>>(),
  buildInProcess: vi.fn<typeof import('./content/build').buildInProcess>(),
  createServer: vi.fn<(config: InlineConfig) => Promise<object>>(),
  reloadPage: vi.fn(),
  fork: vi.fn(),
}));
vi.mock('node:child_process', () => ({ fork }));
vi.mock('vite', () => ({ createServer }));
vi.mock('../server/startChecks', () => ({ checkStart() {}, writeAddressFile() {} }));
vi.mock('./cliArguments', () => ({ applySettingsOrExit() {} }));
vi.mock('./content/build', () => ({ buildContent, buildInProcess }));
vi.mock('./content/screens', () => ({ buildScreens: async () => {} }));

afterAll(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/** Simulates the process of a game server, which sends its URL and exits when it is disconnected. */
function createServerProcess(): EventEmitter {
  const child = Object.assign(new EventEmitter(), {
    connected: true,
    disconnect: () => queueMicrotask(() => child.emit('exit')),
  });
  queueMicrotask(() => child.emit('message', 'http://localhost:8081/'));
  return child;
}

it('rebuilds the content after changes, and restarts the server if its code has changed', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const log = vi.spyOn(console, 'log').mockReturnValue();
  const logError = vi.spyOn(console, 'error').mockReturnValue();
  createServer.mockResolvedValue({
    listen() {},
    resolvedUrls: { local: ['http://127.0.0.1:8080/'], network: [] },
    ws: { send: reloadPage },
  });
  /** Calls the function with which the game follows the changes that Vite notices. */
  function change(file: string): void {
    const [{ watchChange }] = createServer.mock.lastCall![0].plugins as [Plugin];
    (watchChange as (file: string) => void)(path.resolve(file));
  }
  buildContent.mockImplementation(async () => change('content/screens/Shop.tsx'));
  fork.mockImplementation(createServerProcess);
  await import('./dev');

  /** Saves files at the same time. Returns the printed changes, and the numbers of restarts and page reloads. */
  async function save(...files: string[]): Promise<unknown[]> {
    for (const mock of [log, fork, reloadPage]) mock.mockClear();
    for (const file of files) change(file);
    await vi.advanceTimersByTimeAsync(200);
    await new Promise((resolve) => setImmediate(resolve));
    const changes = log.mock.calls.map(([line]) => String(line).replace(/: \d+ ms$/, ''));
    return [...changes, fork.mock.calls.length, reloadPage.mock.calls.length];
  }
  buildInProcess.mockResolvedValueOnce({ changedSteps: ['screens'] });
  expect(await save(/* only during the first build */)).toEqual(['screens', 0, 1]);
  buildInProcess.mockResolvedValueOnce({ changedSteps: ['tables'] });
  expect(await save('content/tables/items.ts')).toEqual(['tables, server', 1, 1]);
  buildInProcess.mockResolvedValueOnce({ changedSteps: ['screens'] });
  expect(await save('content/screens/Shop.tsx')).toEqual(['screens', 0, 1]);
  buildInProcess.mockResolvedValueOnce({ changedSteps: [] });
  expect(await save('server/game.test.ts', 'src/game/boot/mainBoot.ts')).toEqual([0, 0]);
  // The other steps have updated their output, which the page must load.
  buildInProcess.mockResolvedValueOnce({ changedSteps: ['screens'], error: new Error('broken table') });
  expect(await save('src/battle/core/battle.ts')).toEqual(['screens, server', 1, 1]);
  expect(logError).toHaveBeenCalledOnce();
});
