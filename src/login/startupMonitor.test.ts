import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AppCommandGroup } from '../base/commands';
import { setErrorSink } from '../base/report';
import { NetManager } from '../framework/net/netManager';
import { monitorStartup } from './startupMonitor';

const { titles, countLoadedFiles } = vi.hoisted(() => ({
  titles: new Set<string>(),
  countLoadedFiles: vi.fn(() => 0),
}));
vi.mock('../framework/assets/readAsset', () => ({ countLoadedFiles }));
let chooseButton = (): void => {};
vi.mock('./environment/pageDialog', () => ({
  RELOAD_BUTTON: {},
  showReloadDialog(title: string) {
    titles.add(title);
    const choice = new Promise<void>((resolve) => (chooseButton = resolve));
    return { choice, close: () => titles.delete(title) };
  },
}));

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { hidden: false, querySelector: () => null });
  setErrorSink(() => {});
});
afterEach(() => {
  titles.clear();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  setErrorSink(null);
});

it('reports a startup without progress, even if the connection keeps breaking', async () => {
  let second = 0;
  let step = 'loadMainCfg';
  const isConnected = (): boolean => second % 7 < 5;
  vi.spyOn(NetManager.instance, 'connected', 'get').mockImplementation(isConnected);
  const boot = new AppCommandGroup();
  vi.spyOn(boot, 'unfinishedCommandNames', 'get').mockImplementation(() =>
    isConnected() ? [step] : ['connection', step],
  );
  monitorStartup(boot);
  const runSeconds = (seconds: number): string[] => {
    for (const end = second + seconds; second < end; second++) vi.advanceTimersByTime(1000);
    return [...titles];
  };
  expect(runSeconds(25)).toEqual([]);
  expect(runSeconds(10)).toEqual(['启动遇到问题']);
  // A font for the dialog has loaded.
  countLoadedFiles.mockReturnValue(1);
  expect(runSeconds(1)).toEqual(['启动遇到问题']);
  step = 'loadBattleCfg';
  expect(runSeconds(1)).toEqual([]);
  expect(runSeconds(35)).toEqual(['启动遇到问题']);
  // The player wants to wait.
  chooseButton();
  await Promise.resolve();
  expect(runSeconds(20)).toEqual([]);
  expect(runSeconds(15)).toEqual(['启动遇到问题']);
  boot.success();
  expect(runSeconds(60)).toEqual([]);
  monitorStartup(boot);
  boot.fail('no data');
  expect(runSeconds(60)).toEqual(['启动遇到问题']);
});

it("the time on the title screen doesn't count towards the connection timeout", () => {
  vi.spyOn(NetManager.instance, 'connected', 'get').mockReturnValue(false);
  const boot = new AppCommandGroup();
  let isOnTitleScreen = true;
  monitorStartup(boot, { isPaused: () => isOnTitleScreen });
  vi.advanceTimersByTime(60_000);
  isOnTitleScreen = false;
  vi.advanceTimersByTime(7000);
  expect([...titles]).toEqual([]);
  vi.advanceTimersByTime(1000);
  expect([...titles]).toEqual(['连接不上服务器']);
  boot.success();
});
