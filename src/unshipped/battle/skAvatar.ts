// For characters whose files don't name an atlas. Its file name is the skeleton's.

import { getTimer } from '../../base/getTimer';
import { reportError } from '../../base/report';
import type { PathHandler } from '../../battle/define/avatar/avatarProxyFactory';
import type { Skeleton } from '../../engine/anim/skeleton';
import { SkeletonAnimator } from '../../engine/anim/skeletonAnimator';
import { AnimAvatar } from '../../game/avatar/avatars';
import { SkeletonCache } from '../../game/avatar/skeletonCache';

const MAX_CACHED_SKELETONS = 40;
const MIN_UNUSED_MS = 15_000;

interface CachedSkeleton {
  skeleton: Skeleton;
  refCount: number;
  unusedSince: number;
}
const cachedSkeletons = new Map<string, CachedSkeleton>();

/** Caches skeletons. `freeCache` evicts skeletons beyond `MAX_CACHED_SKELETONS` that were unused for `MIN_UNUSED_MS`. */
export const SkDataCacheHelper = {
  hasCache: (path: string): boolean => cachedSkeletons.has(path),
  cache(path: string, skeleton: Skeleton): void {
    if (cachedSkeletons.has(path)) reportError(`sk has cached!${path}`);
    else cachedSkeletons.set(path, { skeleton, refCount: 0, unusedSince: getTimer() });
  },
  tryUseCache(path: string): Skeleton | undefined {
    const entry = cachedSkeletons.get(path);
    if (entry) entry.refCount++;
    return entry?.skeleton;
  },
  freeCache(path: string): void {
    const entry = cachedSkeletons.get(path);
    if (!entry || entry.refCount === 0) return;
    entry.refCount--;
    if (entry.refCount > 0) return;
    entry.unusedSince = getTimer();
    evictUnusedSkeletons();
  },
};

function evictUnusedSkeletons(): void {
  const excessCount = Math.max(0, cachedSkeletons.size - MAX_CACHED_SKELETONS);
  const oldestUnused = [...cachedSkeletons]
    .filter(([, entry]) => entry.refCount === 0 && getTimer() - entry.unusedSince > MIN_UNUSED_MS)
    .sort(([, a], [, b]) => a.unusedSince - b.unusedSince)
    .slice(0, excessCount);
  for (const [path, { skeleton }] of oldestUnused) {
    cachedSkeletons.delete(path);
    SkeletonCache.release(skeleton);
  }
}

export class SkBoneAnimator extends SkeletonAnimator {}

export interface SkConfig {
  prop?: Record<string, number>;
  activeSkin?: string;
  skeletonPath?: string;
}
/** Avatar with a skeleton, whose atlas has the same file name. */
export class SkBoneAvatar extends AnimAvatar<SkBoneAnimator> {
  private _path = '';
  private _hasSkeleton = false;

  constructor() {
    super(new SkBoneAnimator());
  }
  override onLoadFailed(): void {
    this._animator.setSkeleton(null);
  }
  setup(path: string, skin: string): void {
    this._path = path;
    if (SkDataCacheHelper.hasCache(path)) {
      this.applySkeleton(skin);
      return;
    }
    SkeletonCache.load(path, path.replace(/\.\w+$/, '.atlas'), (skeleton) => {
      // Another avatar may have cached the skeleton while this one was loading.
      if (skeleton && SkDataCacheHelper.hasCache(path)) SkeletonCache.release(skeleton);
      else if (skeleton) SkDataCacheHelper.cache(path, skeleton);
      if (!this.hasDisposed()) this.applySkeleton(skin);
    });
  }
  private applySkeleton(skin: string): void {
    const skeleton = SkDataCacheHelper.tryUseCache(this._path) ?? null;
    this._hasSkeleton = skeleton !== null;
    this._animator.setSkeleton(skeleton, skin);
  }
  override destroyNodes(): void {
    super.destroyNodes();
    if (this._hasSkeleton) SkDataCacheHelper.freeCache(this._path);
    this._hasSkeleton = false;
  }
}

/** `skin` defaults to the active one of the file. */
export function buildSkAvatarFromCfgData(
  data: SkConfig,
  avatar = new SkBoneAvatar(),
  skin: string | null = null,
  pathHandler: PathHandler = (path) => path,
): SkBoneAvatar {
  avatar.applyTransform(data.prop);
  if (data.skeletonPath) avatar.setup(pathHandler(data.skeletonPath), skin ?? data.activeSkin ?? 'default');
  else avatar.onLoadFailed();
  return avatar;
}
