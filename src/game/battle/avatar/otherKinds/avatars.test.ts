import { afterEach, expect, it, vi } from 'vitest';
import type { Skeleton } from '../../../../engine/anim/skeleton';
import { Node } from '../../../../engine/display/node';
import { AssetManager } from '../../../../framework/assets/assetManager';
import { FigureCache } from '../figureCache';
import { FGuiRoleTweenData, RoleTweener } from './roleTweener';
import { buildSkAvatarFromCfgData, SkDataCacheHelper } from './skAvatar';
import { TweenAvatar } from './tweenAvatar';

afterEach(() => void vi.useRealTimers());

it('of skeletons that are kept ready the longest free ones go, if there are many', () => {
  vi.useFakeTimers();
  const gone: string[] = [];
  const store = vi
    .spyOn(FigureCache, 'release')
    .mockImplementation((skeleton) => void gone.push(skeleton!.name));
  const free = (path: string): void => {
    SkDataCacheHelper.tryUseCache(path);
    SkDataCacheHelper.freeCache(path);
  };
  for (let i = 0; i < 40; i++) SkDataCacheHelper.cache(`sk${i}`, { name: `sk${i}` } as Skeleton);
  for (let i = 3; i < 40; i++) SkDataCacheHelper.tryUseCache(`sk${i}`);
  vi.advanceTimersByTime(10_000);
  free('sk0');
  vi.advanceTimersByTime(10_000);
  free('sk3');
  expect(gone).toEqual([]);
  for (const path of ['more', 'most']) SkDataCacheHelper.cache(path, { name: path } as Skeleton);
  free('more');
  expect(gone).toEqual(['sk1', 'sk2']);
  store.mockRestore();
});

it('figures with their pictures beside them share one skeleton', () => {
  const assets = AssetManager.instance;
  assets.put('own.atlas', 'text', '');
  assets.put('own.json', 'json', { bones: [], slots: [], skins: { default: {} }, clips: {} });
  const [first, second] = [1, 2].map(
    () => buildSkAvatarFromCfgData({ skeletonPath: 'own.json' }).getAnimator().skeleton,
  );
  expect(first?.name).toBe('own.json');
  expect(second).toBe(first);
});

it('a picture strikes by moving there and back, and tells the end once', () => {
  const [avatar, picture] = [new TweenAvatar(), new Node()];
  avatar.bindTarget(picture);
  const strike = FGuiRoleTweenData.me.getAniData('attack')!;
  avatar.bindTweenAnimator('attack', {
    build: (target) => ({
      tween: RoleTweener.create(target).play(strike, 90),
      totalTime: 2 * strike.duration,
    }),
  });
  const ended = vi.fn();
  const animator = avatar.getAnimator().resetAnim('attack').setPlayCallback(ended).play(false);
  const way = [250, 250, 250, 250, 250].map((ms) => {
    animator.tick(ms);
    return Math.round(picture.y);
  });
  expect(way).toEqual([15, 30, 15, 0, 0]);
  expect(ended).toHaveBeenCalledOnce();
  avatar.dispose();
  expect([picture.parent, picture.destroyed]).toEqual([null, false]);
});
