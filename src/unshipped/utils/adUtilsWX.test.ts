import { afterAll, expect, it, vi } from 'vitest';
import { SystemPanels } from '../../framework/panels/systemPanels';
import * as tips from '../../game/utils/toasts';
import { AdPlayHelperWX, AdUtilsWX } from './adUtilsWX';

vi.mock('../../game/utils/toasts', () => ({ showToast: vi.fn() }));
afterAll(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('rewards ads that were watched to the end, retries once if an ad does not start, and only shows one at a time', async () => {
  const loadingKeys = new Set<string>();
  vi.spyOn(SystemPanels, 'showLoading').mockImplementation((key) => void loadingKeys.add(key));
  vi.spyOn(SystemPanels, 'closeLoading').mockImplementation((key) => void loadingKeys.delete(key));
  const events: string[] = [];
  const play = (): void =>
    AdPlayHelperWX.playAd(
      () => events.push('paid'),
      (reason) => events.push(reason),
    );
  play();
  expect(events.splice(0)).toEqual(['当前不支持视频播放!']);

  const listeners = new Set<(result?: object) => void>();
  const close = (result?: object): void => [...listeners].forEach((listener) => void listener(result));
  const show = vi.fn(async () => {});
  vi.stubGlobal('wx', {
    createRewardedVideoAd: () => ({
      show,
      load: async () => {},
      onError() {},
      onClose: (listener: () => void) => listeners.add(listener),
      offClose: (listener: () => void) => listeners.delete(listener),
    }),
  });
  play();
  expect(events.splice(0)).toEqual(['目前没有广告~']);
  AdUtilsWX.initRewardAd('unit');
  show.mockRejectedValueOnce(new Error('not loaded'));
  play();
  play();
  expect(events.splice(0)).toEqual(['广告正在播放中,请稍后再试!']);
  await expect.poll(() => show.mock.calls.length).toBe(2);
  close({ isEnded: true });
  play();
  close({ isEnded: false });
  show.mockRejectedValue(new Error('none'));
  play();
  await expect.poll(() => events).toEqual(['paid', 'giveUpHalfway', 'play failed!']);
  expect(tips.showToast).toHaveBeenCalledWith('中途退出将无法获得奖励哦~');
  expect([loadingKeys.size, listeners.size]).toEqual([0, 0]);
});
