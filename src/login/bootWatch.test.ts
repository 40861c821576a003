import { afterEach, expect, it, vi } from 'vitest';
import { AppCommandGroup } from '../base/commands';
import { setErrorSink } from '../base/report';
import { NetManager } from '../framework/net/netManager';
import { watchBootProgress } from './bootWatch';

const told = vi.hoisted(() => new Set<string>());
vi.mock('./environment/hostPanel', () => ({
  RELOAD: {},
  showReloadPanel(title: string) {
    told.add(title);
    return { choice: new Promise(() => {}), close: () => told.delete(title) };
  },
}));

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  setErrorSink(null);
});

it('a start that gets no further is told, however often the connection breaks meanwhile', () => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { hidden: false, querySelector: () => null });
  setErrorSink(() => {});
  let second = 0;
  let step = 'loadMainCfg';
  const isConnected = (): boolean => second % 7 < 5;
  vi.spyOn(NetManager.instance, 'connected', 'get').mockImplementation(isConnected);
  const boot = new AppCommandGroup();
  vi.spyOn(boot, 'unfinished', 'get').mockImplementation(() =>
    isConnected() ? [step] : ['connection', step],
  );
  watchBootProgress(boot);
  const pass = (seconds: number): string[] => {
    for (const end = second + seconds; second < end; second++) vi.advanceTimersByTime(1000);
    return [...told];
  };
  expect(pass(25)).toEqual([]);
  expect(pass(10)).toEqual(['启动遇到问题']);
  step = 'loadBattleCfg';
  expect(pass(1)).toEqual([]);
});
