import { afterEach, expect, it, vi } from 'vitest';
import { NetManager } from '../../framework/net/netManager';
import { ZoneUtils } from '../../projectCore/net/zoneUtils';
import { showReloadDialog } from '../environment/pageDialog';
import type { LoadingSpriteView } from '../panels/loadingSpriteView';
import { UserSelectServerCommand } from './userSelectServerCommand';

vi.mock('../environment/pageDialog', () => ({ showReloadDialog: vi.fn() }));
vi.mock('../panels/tips', () => ({ showTips() {} }));
vi.mock('../panels/zoneSelectView', () => ({
  /** Chooses a zone as for a new player. */
  ZoneSelectView: class {
    constructor(_layer: unknown, _screen: unknown, onSelected: (zoneId: number) => void) {
      setTimeout(onSelected, 0, -1);
    }
    setVisible(): void {}
  },
}));
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it('if too many players are new, the client shows a dialog and stops logging in', async () => {
  vi.useFakeTimers();
  vi.spyOn(NetManager.instance, 'connected', 'get').mockReturnValue(true);
  const login = vi
    .spyOn(ZoneUtils, 'loginToServer')
    .mockImplementation((_onSuccess, onFailure) => onFailure(-10009, 'too many'));
  const command = new UserSelectServerCommand();
  command.init({ loadingView: { showLoading() {} } as never as LoadingSpriteView });
  vi.spyOn(command, 'getLayer').mockReturnValue({} as never);
  command.execute();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(login).toHaveBeenCalledOnce();
  expect(showReloadDialog).toHaveBeenCalledWith(expect.any(String), 'too many');
});
