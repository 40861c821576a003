import type { Texture } from 'pixi.js';
import { getTimer } from '../../base/getTimer';
import { Skeleton } from '../../engine/anim/skeleton';
import { getAtlasPages, parseAtlas } from '../../engine/anim/skeletonAtlas';
import type { HighResFile, SkeletonFile } from '../../engine/anim/skeletonFormat';
import { AssetManager, type AssetWrapper } from '../../framework/assets/assetManager';

/** Limit for textures. Above it, skeletons are evicted that were unused for `MIN_UNUSED_MS`. */
const MAX_TEXTURE_BYTES = 40 << 20; // 40 MiB
const MIN_UNUSED_MS = 15_000;

interface Atlas {
  regions: Map<string, Texture>;
  pages: AssetWrapper<Texture | null>[];
}
interface CachedSkeleton {
  skeleton: Skeleton;
  texturePath: string;
  /** Number of avatars that use the skeleton. */
  refCount: number;
  unusedSince: number;
}
type CallbackList<T> = ((value: T) => void)[];

/** Creates each value at its first request, and caches it. Requests during the load share the result. */
class SharedLoader<T> {
  readonly loadedByPath = new Map<string, T>();
  private readonly _pendingCallbacks = new Map<string, CallbackList<T>>();

  get(
    path: string,
    create: (done: (value: T, isComplete: boolean) => void) => void,
    callback: (value: T) => void,
  ): void {
    if (this.loadedByPath.has(path)) {
      callback(this.loadedByPath.get(path)!);
      return;
    }
    const pendingCallbacks = this._pendingCallbacks.get(path);
    if (pendingCallbacks) {
      pendingCallbacks.push(callback);
      return;
    }
    this._pendingCallbacks.set(path, [callback]);
    // Incomplete values aren't cached, so that the next request loads the missing files again.
    create((value, isComplete) => {
      if (isComplete) this.loadedByPath.set(path, value);
      const callbacks = this._pendingCallbacks.get(path) ?? [];
      this._pendingCallbacks.delete(path);
      for (const call of callbacks) call(value);
    });
  }
}

const atlases = new SharedLoader<Atlas>();
const cachedSkeletons = new SharedLoader<CachedSkeleton | null>();
const assets = AssetManager.instance;

function loadFile<T>(
  path: string,
  kind: 'json' | 'text' | 'image',
  done: (file: AssetWrapper<T | null>) => void,
): void {
  assets.loadAsset(path, () => done(assets.getAssetWrapper(path)), /* thisArg */ null, kind);
}

/** Loads an atlas with all its pages. `isComplete` is false if a file is missing. */
function loadAtlas(path: string, done: (atlas: Atlas, isComplete: boolean) => void): void {
  loadFile<string>(path, 'text', (file) => {
    const text = file.data;
    file.dispose();
    if (text === null) {
      done({ regions: new Map(), pages: [] }, /* isComplete */ false);
      return;
    }
    const folder = path.slice(0, path.lastIndexOf('/') + 1);
    loadPages(folder, getAtlasPages(text), (pages) => {
      const regions = parseAtlas(text, (name) => pages.get(name)?.data ?? null);
      const atlas = { regions, pages: [...pages.values()] };
      const isComplete = atlas.pages.every((page) => page.data);
      done(atlas, isComplete);
      // The loaded textures stay valid, but the next request loads all files again.
      if (!isComplete) releaseAtlas(atlas);
    });
  });
}
type Pages = Map<string, AssetWrapper<Texture | null>>;
/** Loads the images of an atlas, and then calls back once. */
function loadPages(folder: string, names: string[], done: (pages: Pages) => void): void {
  const pages: Pages = new Map();
  if (names.length === 0) done(pages);
  for (const name of names) {
    loadFile<Texture>(folder + name, 'image', (page) => {
      pages.set(name, page);
      if (pages.size === names.length) done(pages);
    });
  }
}
/** Loads the file of a skeleton. Calls back with null if it is missing. */
function loadSkeletonFile(path: string, done: (data: SkeletonFile | null) => void): void {
  loadFile<SkeletonFile | HighResFile>(path, 'json', (file) => {
    const { data } = file;
    file.dispose();
    // High-resolution files only contain skins. Everything else is in `baseFile`.
    if (data && 'baseFile' in data)
      loadSkeletonFile(data.baseFile, (lowResSkeleton) =>
        done(lowResSkeleton && { ...lowResSkeleton, skins: data.skins }),
      );
    else done(data);
  });
}
/** Loads the atlas, and then the skeleton that uses its textures. Calls back with null if the skeleton is missing. */
function loadSkeleton(
  skeletonPath: string,
  texturePath: string,
  done: (value: CachedSkeleton | null, isComplete: boolean) => void,
): void {
  const onAtlasLoaded = ({ regions }: Atlas): void =>
    loadSkeletonFile(skeletonPath, (data) => {
      if (!data) {
        done(null, /* isComplete */ false);
        return;
      }
      const skeleton = new Skeleton(skeletonPath, data, (region) => regions.get(region) ?? null);
      // Skeletons without textures aren't cached, so that the next request loads the atlas again.
      const isComplete = atlases.loadedByPath.has(texturePath);
      done({ skeleton, texturePath, refCount: 0, unusedSince: 0 }, isComplete);
    });
  atlases.get(texturePath, (onLoaded) => loadAtlas(texturePath, onLoaded), onAtlasLoaded);
}
function releaseAtlas({ pages }: Atlas): void {
  for (const page of pages) {
    page.markNotCache();
    page.dispose();
  }
}

const textureBytesOf = ({ pages }: Atlas): number => pages.reduce((sum, page) => sum + page.getSize(), 0);
/** Returns the paths of the atlases whose skeletons are all unused, the longest unused first. */
function findUnusedAtlases(): string[] {
  const skeletons = [...cachedSkeletons.loadedByPath.values()].filter((cached) => cached !== null);
  const usedAtlases = new Set(
    skeletons.filter(({ refCount }) => refCount > 0).map(({ texturePath }) => texturePath),
  );
  /** Time of the last use, by the path of the atlas. */
  const lastUses = new Map<string, number>();
  for (const { texturePath, unusedSince } of skeletons)
    if (!usedAtlases.has(texturePath))
      lastUses.set(texturePath, Math.max(unusedSince, lastUses.get(texturePath) ?? 0));
  const cutoff = getTimer() - MIN_UNUSED_MS;
  return [...lastUses]
    .filter(([, lastUse]) => lastUse < cutoff)
    .sort(([, a], [, b]) => a - b)
    .map(([texturePath]) => texturePath);
}
function removeSkeletonsOf(texturePath: string): void {
  for (const [path, cachedSkeleton] of cachedSkeletons.loadedByPath)
    if (cachedSkeleton?.texturePath === texturePath) cachedSkeletons.loadedByPath.delete(path);
}
/** Releases the longest unused atlases, with their skeletons, until the textures take less than `MAX_TEXTURE_BYTES`. */
function evictUnused(): void {
  let textureBytes = [...atlases.loadedByPath.values()].reduce(
    (sum, atlas) => sum + textureBytesOf(atlas),
    0,
  );
  if (textureBytes <= MAX_TEXTURE_BYTES) return;
  for (const texturePath of findUnusedAtlases()) {
    if (textureBytes <= MAX_TEXTURE_BYTES) return;
    removeSkeletonsOf(texturePath);
    const atlas = atlases.loadedByPath.get(texturePath)!;
    atlases.loadedByPath.delete(texturePath);
    textureBytes -= textureBytesOf(atlas);
    releaseAtlas(atlas);
  }
}

/**
 * Loads and caches skeletons with the atlases of their textures, which all avatars share. Unused skeletons stay cached
 * up to `MAX_TEXTURE_BYTES`.
 */
export const SkeletonCache = {
  /**
   * Calls back synchronously if the skeleton is cached, and with null if its files can't be loaded. Callers must
   * `release` the skeleton.
   */
  load(skeletonPath: string, texturePath: string, callback: (skeleton: Skeleton | null) => void): void {
    cachedSkeletons.get(
      skeletonPath,
      (done) => loadSkeleton(skeletonPath, texturePath, done),
      (cachedSkeleton) => {
        if (cachedSkeleton) cachedSkeleton.refCount++;
        callback(cachedSkeleton?.skeleton ?? null);
      },
    );
  },
  /** Marks the skeleton as unused after its last avatar. Ignores skeletons that aren't cached. */
  release(skeleton: Skeleton | null): void {
    const cachedSkeleton = cachedSkeletons.loadedByPath.get(skeleton?.name ?? '');
    if (!cachedSkeleton || cachedSkeleton.skeleton !== skeleton) return;
    cachedSkeleton.refCount--;
    if (cachedSkeleton.refCount > 0) return;
    cachedSkeleton.unusedSince = getTimer();
    evictUnused();
  },
};
