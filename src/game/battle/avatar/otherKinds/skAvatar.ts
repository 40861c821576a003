// Nothing in the game uses this yet: for figures whose files name no pictures. Those lie beside the skeleton, under its
// name.

import { getTimer } from '../../../../base/getTimer';
import { reportError } from '../../../../base/report';
import type { PathHandler } from '../../../../battle/define/avatar/avatarProxyFactory';
import type { Skeleton } from '../../../../engine/anim/skeleton';
import { SkeletonAnimator } from '../../../../engine/anim/skeletonAnimator';
import { AnimAvatar } from '../avatars';
import { FigureStore } from '../figureStore';

const MOST = 40;
const FREE_MS = 15_000;

interface Kept {
  skeleton: Skeleton;
  uses: number;
  freeSince: number;
}
const kept = new Map<string, Kept>();

/** Keeps skeletons ready. When one is freed and there are more than `MOST`, those go that were free for `FREE_MS`. */
export const SkDataCacheHelper = {
  hasCache: (path: string): boolean => kept.has(path),
  cache(path: string, skeleton: Skeleton): void {
    if (kept.has(path)) reportError(`sk has cached!${path}`);
    else kept.set(path, { skeleton, uses: 0, freeSince: getTimer() });
  },
  tryUseCache(path: string): Skeleton | undefined {
    const found = kept.get(path);
    if (found) found.uses++;
    return found?.skeleton;
  },
  freeCache(path: string): void {
    const found = kept.get(path);
    if (!found || found.uses === 0 || --found.uses > 0) return;
    found.freeSince = getTimer();
    const old = [...kept].filter(([, one]) => one.uses === 0 && getTimer() - one.freeSince > FREE_MS);
    old.sort(([, a], [, b]) => a.freeSince - b.freeSince);
    for (const [name, { skeleton }] of old.slice(0, Math.max(0, kept.size - MOST))) {
      kept.delete(name);
      FigureStore.giveBack(skeleton);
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
  override giveUp(): void {
    this._animator.setSkeleton(null);
  }
  setup(path: string, skin: string): void {
    this._path = path;
    if (SkDataCacheHelper.hasCache(path)) {
      this.wear(skin);
      return;
    }
    FigureStore.load(path, path.replace(/\.\w+$/, '.atlas'), (skeleton) => {
      if (skeleton && SkDataCacheHelper.hasCache(path)) FigureStore.giveBack(skeleton);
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
  avatar.place(data.prop);
  if (data.skeletonPath) avatar.setup(pathOf(data.skeletonPath), skin ?? data.activeSkin ?? 'default');
  else avatar.giveUp();
  return avatar;
}
