import { afterAll, expect, it, vi } from 'vitest';
import { SystemPanels } from '../../framework/panels/systemPanels';
import { AdPlayHelperWX, AdUtilsWX } from './adUtilsWX';
import * as tips from './tips';

vi.mock('./tips', () => ({ showTip: vi.fn() }));
afterAll(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

it('a video is paid when it was seen to its end, tried once more when it does not start, and shown alone', async () => {
  const busy = new Set<string>();
  vi.spyOn(SystemPanels, 'showLoading').mockImplementation((key) => void busy.add(key!));
  vi.spyOn(SystemPanels, 'closeLoading').mockImplementation((key) => void busy.delete(key!));
  const heard: string[] = [];
  const play = (): void =>
    AdPlayHelperWX.playAd(
      () => heard.push('paid'),
      (reason) => heard.push(reason),
    );
  play();
  expect(heard.splice(0)).toEqual(['当前不支持视频播放!']);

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
  expect(heard.splice(0)).toEqual(['目前没有广告~']);
  AdUtilsWX.initRewardAd('unit');
  show.mockRejectedValueOnce(new Error('not loaded'));
  play();
  play();
  expect(heard.splice(0)).toEqual(['广告正在播放中,请稍后再试!']);
  await expect.poll(() => show.mock.calls.length).toBe(2);
  close({ isEnded: true });
  play();
  close({ isEnded: false });
  show.mockRejectedValue(new Error('none'));
  play();
  await expect.poll(() => heard).toEqual(['paid', 'giveUpHalfway', 'play failed!']);
  expect(tips.showTip).toHaveBeenCalledWith('中途退出将无法获得奖励哦~');
  expect([busy.size, listeners.size]).toEqual([0, 0]);
});
