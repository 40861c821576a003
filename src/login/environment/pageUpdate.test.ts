import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fetchBytes } from '../../framework/assets/readAsset';
import { NetManager } from '../../framework/net/netManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { reloadForVersion, watchForUpdates } from './pageUpdate';

vi.mock('../../framework/assets/readAsset', () => ({ fetchBytes: vi.fn() }));
vi.mock('./pageDialog', () => ({ showReloadDialog: () => ({ setText() {}, close() {} }) }));

const fetched = vi.mocked(fetchBytes);
const createPage = (build: string) => new TextEncoder().encode(`"buildVersion":"${build}"`);
const listeners = new Map<string, () => void>();
let isFighting = false;
beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('window', { name: '' });
  vi.stubGlobal('document', { querySelector: () => null });
  vi.stubGlobal('location', { href: '' });
  vi.stubGlobal('addEventListener', (type: string, listener: () => void) => listeners.set(type, listener));
  vi.spyOn(NetManager.instance, 'connected', 'get').mockReturnValue(true);
  vi.spyOn(HostEnvironment, 'getVar').mockReturnValue('today');
  vi.spyOn(HostEnvironment, 'callFunc').mockImplementation(() => isFighting);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('reloads for an update, but not during a battle, nor without a delay between requests', async () => {
  const refresh = vi.spyOn(UrlUtils, 'refresh').mockImplementation(() => {});
  const startBattle = async () => {
    isFighting = true;
    return createPage('tomorrow');
  };
  fetched.mockImplementation(startBattle);
  watchForUpdates();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(fetched).toHaveBeenCalledTimes(1);

  // This battle starts while the page shows its message.
  isFighting = false;
  fetched.mockImplementation(async () => {
    setTimeout(() => (isFighting = true), 500);
    return createPage('tomorrow');
  });
  await vi.advanceTimersByTimeAsync(60_000);
  expect([fetched.mock.calls.length, refresh.mock.calls.length]).toEqual([2, 0]);

  fetched.mockImplementation(async (_address, _fresh, controller) => {
    controller?.abort();
    throw new Error('stalled');
  });
  reloadForVersion('rules', new Promise(() => {}));
  await vi.advanceTimersByTimeAsync(9000);
  expect(fetched).toHaveBeenCalledTimes(3);
  listeners.get('online')!();
  await vi.advanceTimersByTimeAsync(1000);
  expect(fetched).toHaveBeenCalledTimes(4);
  fetched.mockResolvedValue(new TextEncoder().encode('rules'));
  listeners.get('visibilitychange')!();
  await vi.advanceTimersByTimeAsync(1000);
  expect(window.name).toBe('');
  await vi.advanceTimersByTimeAsync(2000);
  expect([refresh.mock.calls.length, window.name]).toEqual([1, 'reloads+for+rules=1']);
});
