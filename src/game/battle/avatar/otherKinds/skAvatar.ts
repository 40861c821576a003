// Unused so far: for figures whose files name no pictures. Those lie beside the skeleton, under its
// name.

import { getTimer } from '../../../../base/getTimer';
import { reportError } from '../../../../base/report';
import type { PathHandler } from '../../../../battle/define/avatar/avatarProxyFactory';
import type { Skeleton } from '../../../../engine/anim/skeleton';
import { SkeletonAnimator } from '../../../../engine/anim/skeletonAnimator';
import { AnimAvatar } from '../avatars';
import { FigureCache } from '../figureCache';

const MAX_CACHED = 40;
const UNUSED_MS = 15_000;

interface CachedSkeleton {
  skeleton: Skeleton;
  uses: number;
  freeSince: number;
}
const skeletonCache = new Map<string, CachedSkeleton>();

/** Keeps skeletons ready. When one is freed and there are more than `MAX_CACHED`, those go that were free for `UNUSED_MS`. */
export const SkDataCacheHelper = {
  hasCache: (path: string): boolean => skeletonCache.has(path),
  cache(path: string, skeleton: Skeleton): void {
    if (skeletonCache.has(path)) reportError(`sk has cached!${path}`);
    else skeletonCache.set(path, { skeleton, uses: 0, freeSince: getTimer() });
  },
  tryUseCache(path: string): Skeleton | undefined {
    const found = skeletonCache.get(path);
    if (found) found.uses++;
    return found?.skeleton;
  },
  freeCache(path: string): void {
    const found = skeletonCache.get(path);
    if (!found || found.uses === 0 || --found.uses > 0) return;
    found.freeSince = getTimer();
    const old = [...skeletonCache].filter(
      ([, one]) => one.uses === 0 && getTimer() - one.freeSince > UNUSED_MS,
    );
    old.sort(([, a], [, b]) => a.freeSince - b.freeSince);
    for (const [name, { skeleton }] of old.slice(0, Math.max(0, skeletonCache.size - MAX_CACHED))) {
      skeletonCache.delete(name);
      FigureCache.release(skeleton);
    }
  },
};

export class SkBoneAnimator extends SkeletonAnimator {}

export interface SkConfig {
  prop?: Record<string, number>;
  activeSkin?: string;
  skeletonPath?: string;
}
export class SkBoneAvatar extends AnimAvatar<SkBoneAnimator> {
  private _path = '';
  private _isWorn = false;

  constructor() {
    super(new SkBoneAnimator());
  }
  override onLoadFailed(): void {
    this._animator.setSkeleton(null);
  }
  setup(path: string, skin: string): void {
    this._path = path;
    if (SkDataCacheHelper.hasCache(path)) {
      this.wear(skin);
      return;
    }
    FigureCache.load(path, path.replace(/\.\w+$/, '.atlas'), (skeleton) => {
      if (skeleton && SkDataCacheHelper.hasCache(path)) FigureCache.release(skeleton);
      else if (skeleton) SkDataCacheHelper.cache(path, skeleton);
      if (!this.hasDisposed()) this.wear(skin);
    });
  }
  private wear(skin: string): void {
    const skeleton = SkDataCacheHelper.tryUseCache(this._path) ?? null;
    this._isWorn = skeleton !== null;
    this._animator.setSkeleton(skeleton, skin);
  }
  override clear(): void {
    super.clear();
    if (this._isWorn) SkDataCacheHelper.freeCache(this._path);
  }
}

/** Without `skin` the figure wears the one that its file names. */
export function buildSkAvatarFromCfgData(
  data: SkConfig,
  avatar = new SkBoneAvatar(),
  skin: string | null = null,
  pathOf: PathHandler = (path) => path,
): SkBoneAvatar {
  avatar.applyTransform(data.prop);
  if (data.skeletonPath) avatar.setup(pathOf(data.skeletonPath), skin ?? data.activeSkin ?? 'default');
  else avatar.onLoadFailed();
  return avatar;
}
