import { afterEach, expect, it, vi } from 'vitest';
import { AppCommandGroup } from '../base/commands';
import { setErrorSink } from '../base/report';
import { NetManager } from '../framework/net/netManager';
import { watchBootProgress } from './bootWatch';

const titles = vi.hoisted(() => new Set<string>());
vi.mock('./environment/hostPanel', () => ({
  RELOAD_BUTTON: {},
  showReloadPanel(title: string) {
    titles.add(title);
    return { choice: new Promise(() => {}), close: () => titles.delete(title) };
  },
}));

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  setErrorSink(null);
});

it('reports a startup without progress, even if the connection keeps breaking', () => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { hidden: false, querySelector: () => null });
  setErrorSink(() => {});
  let second = 0;
  let step = 'loadMainCfg';
  const isConnected = (): boolean => second % 7 < 5;
  vi.spyOn(NetManager.instance, 'connected', 'get').mockImplementation(isConnected);
  const boot = new AppCommandGroup();
  vi.spyOn(boot, 'unfinishedCommandNames', 'get').mockImplementation(() =>
    isConnected() ? [step] : ['connection', step],
  );
  watchBootProgress(boot);
  const runSeconds = (seconds: number): string[] => {
    for (const end = second + seconds; second < end; second++) vi.advanceTimersByTime(1000);
    return [...titles];
  };
  expect(runSeconds(25)).toEqual([]);
  expect(runSeconds(10)).toEqual(['启动遇到问题']);
  step = 'loadBattleCfg';
  expect(runSeconds(1)).toEqual([]);
});
