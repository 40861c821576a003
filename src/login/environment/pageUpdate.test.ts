import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { fetchBytes } from '../../framework/assets/readAsset';
import { NetEvent, NetManager } from '../../framework/net/netManager';
import { UrlUtils } from '../../framework/utils/urlUtils';
import { HostEnvironment } from '../../projectCore/starter/environment';
import { reloadForVersion, watchForUpdates } from './pageUpdate';

vi.mock('../../framework/assets/readAsset', () => ({ fetchBytes: vi.fn() }));
vi.mock('./pageDialog', () => ({ showReloadDialog: () => ({ setText() {}, close() {} }) }));

const fetched = vi.mocked(fetchBytes);
let isFighting = false;
beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('document', { querySelector: () => null });
  vi.stubGlobal('location', { href: '' });
  vi.spyOn(NetManager.instance, 'connected', 'get').mockReturnValue(true);
  vi.spyOn(HostEnvironment, 'getVar').mockReturnValue('today');
  vi.spyOn(HostEnvironment, 'callFunc').mockImplementation(() => isFighting);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('reloads for an optional update after a reconnect, but not during a battle, and always for a required one', async () => {
  const refresh = vi.spyOn(UrlUtils, 'refresh').mockImplementation(() => {});
  // This battle starts during the request.
  fetched.mockImplementation(async () => {
    isFighting = true;
    return new TextEncoder().encode('"buildVersion":"tomorrow"');
  });
  watchForUpdates();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(fetched).not.toHaveBeenCalled();
  NetManager.instance.fire(NetEvent.DISCONNECTED);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(fetched).toHaveBeenCalledTimes(1);

  reloadForVersion('rules', new Promise(() => {}));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(refresh).not.toHaveBeenCalled();
  fetched.mockResolvedValue(new TextEncoder().encode('rules'));
  await vi.advanceTimersByTimeAsync(10_000);
  expect(refresh).toHaveBeenCalledOnce();
});
