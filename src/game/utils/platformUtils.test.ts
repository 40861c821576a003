import { afterEach, expect, it, vi } from 'vitest';
import { SystemPanels } from '../../framework/panels/systemPanels';
import { PlatformUtils } from './platformUtils';

vi.mock('../registry/serviceMgr', () => ({
  serviceOf: () => ({ hasBoughtAdFreeGift: false, addTaskProgress() {} }),
}));
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const fail = (): never => {
  throw new Error('no ad');
};
it.each([
  ['is missing', undefined, 'no reward'],
  ['throws', fail, 'no reward'],
  ['rejects', async () => fail(), 'no reward'],
  [
    'throws after the ad',
    (onSuccess: () => void) => {
      onSuccess();
      fail();
    },
    'reward',
  ],
])('a platform callback for ads that %s never blocks the game', async (_, funcPlayRewardAd, expected) => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(SystemPanels, 'showLoading').mockImplementation(() => {});
  const closeLoading = vi.spyOn(SystemPanels, 'closeLoading').mockImplementation(() => {});
  vi.stubGlobal('game_js_vars', { funcPlayRewardAd });
  const results: string[] = [];
  PlatformUtils.playOrSkipAd(
    () => results.push('reward'),
    () => results.push('no reward'),
  );
  await Promise.resolve();
  expect([results, closeLoading.mock.calls.length]).toEqual([[expected], 1]);
});
