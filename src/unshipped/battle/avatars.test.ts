import { afterEach, expect, it, vi } from 'vitest';
import type { Skeleton } from '../../engine/anim/skeleton';
import { Node } from '../../engine/display/node';
import { AssetManager } from '../../framework/assets/assetManager';
import { SkeletonCache } from '../../game/avatar/skeletonCache';
import { FGuiRoleTweenData, RoleTweener } from './roleTweener';
import { buildSkAvatarFromCfgData, SkDataCacheHelper } from './skAvatar';
import { TweenAvatar } from './tweenAvatar';

afterEach(() => void vi.useRealTimers());

it('evicts the longest unused skeletons beyond the cache limit', () => {
  vi.useFakeTimers();
  const released: string[] = [];
  const releaseSpy = vi
    .spyOn(SkeletonCache, 'release')
    .mockImplementation((skeleton) => void released.push(skeleton!.name));
  const useAndFree = (path: string): void => {
    SkDataCacheHelper.tryUseCache(path);
    SkDataCacheHelper.freeCache(path);
  };
  for (let i = 0; i < 40; i++) SkDataCacheHelper.cache(`sk${i}`, { name: `sk${i}` } as Skeleton);
  for (let i = 3; i < 40; i++) SkDataCacheHelper.tryUseCache(`sk${i}`);
  vi.advanceTimersByTime(10_000);
  useAndFree('sk0');
  vi.advanceTimersByTime(10_000);
  useAndFree('sk3');
  expect(released).toEqual([]);
  for (const path of ['more', 'most']) SkDataCacheHelper.cache(path, { name: path } as Skeleton);
  useAndFree('more');
  expect(released).toEqual(['sk1', 'sk2']);
  releaseSpy.mockRestore();
});

it('avatars of the same file share one skeleton', () => {
  const assets = AssetManager.instance;
  assets.cacheAsset('own.atlas', 'text', '');
  assets.cacheAsset('own.json', 'json', { bones: [], slots: [], skins: { default: {} }, clips: {} });
  const [first, second] = [1, 2].map(
    () => buildSkAvatarFromCfgData({ skeletonPath: 'own.json' }).getAnimator().skeleton,
  );
  expect(first?.name).toBe('own.json');
  expect(second).toBe(first);
});

it('an image attacks by moving back and forth, and fires the end once', () => {
  const [avatar, image] = [new TweenAvatar(), new Node()];
  avatar.bindTarget(image);
  const attack = FGuiRoleTweenData.me.getAniData('attack')!;
  avatar.bindTweenAnimator('attack', {
    build: (target) => ({
      tween: RoleTweener.create(target).play(attack, 90),
      totalTime: 2 * attack.duration,
    }),
  });
  const ended = vi.fn();
  const animator = avatar.getAnimator().resetAnim('attack').setPlayCallback(ended).play(false);
  const positions = [250, 250, 250, 250, 250].map((ms) => {
    animator.tick(ms);
    return Math.round(image.y);
  });
  expect(positions).toEqual([15, 30, 15, 0, 0]);
  expect(ended).toHaveBeenCalledOnce();
  avatar.dispose();
  expect([image.parent, image.destroyed]).toEqual([null, false]);
});
