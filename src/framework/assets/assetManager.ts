import type { Texture } from 'pixi.js';
import { getTimer } from '../../base/getTimer';
import { reportError } from '../../base/report';
import { waitForAll } from '../../base/waitForAll';
import { setTextureLoader } from '../../engine/display/textures';
import { AssetBundle, type AssetKind, type AssetWrapper } from './assetBundle';
import { type AtlasFile, type AtlasSheet, parseAtlas } from './atlasSheet';
import { decoders, type ReadOptions, readAsset } from './readAsset';

export type { AssetKind, AssetWrapper };

type LoadCallback = (path: string) => void;

interface PendingLoad {
  kind: AssetKind;
  callbacks: { callback: LoadCallback; thisArg: unknown }[];
}

/** Caching and retry rules of the application. */
export interface AssetPolicy {
  /** Whether loads are retried after network errors. */
  reloadWhenFail: boolean;
  /** Whether idle files are evicted when they exceed `MAX_IDLE_BYTES`. */
  enableResAutoRelease: boolean;
  /** Whether files are evicted as soon as they are idle. */
  fastRelease: boolean;
}

/** Memory limit for cached files that nothing uses. */
const MAX_IDLE_BYTES = 64 * 1024 * 1024;
const CLEANUP_INTERVAL_MS = 5000;
/** Delay before a failed file is requested again, because lists request their images at every refresh. */
export const MISSING_RETRY_MS = 10_000;

/** Loads each file once, caches it while it is in use, and evicts the least recently used ones. */
export class AssetManager {
  static readonly instance = new AssetManager();
  policy: AssetPolicy = { reloadWhenFail: true, enableResAutoRelease: true, fastRelease: false };
  private readonly _bundles = new Map<string, AssetBundle>();
  private readonly _pendingLoads = new Map<string, PendingLoad>();
  private readonly _failureTimes = new Map<string, number>();
  /** Evicted textures that may still be displayed. They are reused instead of loaded again. */
  private readonly _releasedTextures = new Map<string, WeakRef<Texture>>();
  private _lastCleanupAt = getTimer();
  /** Converts a path to a URL, which is relative to the page unless it names a host. Set by `setUrlFormatter`. */
  resolveUrl = (path: string): string => path;

  constructor() {
    setTextureLoader((url, callback) => {
      this.loadAsset(url, () => callback(this.findTexture(url)));
    });
  }

  setUrlFormatter(resolve: (path: string) => string): void {
    this.resolveUrl = resolve;
  }

  get isLoading(): boolean {
    return this._pendingLoads.size > 0;
  }
  get loadingPaths(): string[] {
    return [...this._pendingLoads.keys()];
  }

  /** Calls back once: synchronously if the file is cached, and also if it can't be loaded. Its data is null then. */
  loadAsset(
    path: string,
    callback: LoadCallback,
    thisArg: unknown = null,
    kind: AssetKind = 'image',
    options: ReadOptions = {},
  ): void {
    const bundle = this._bundles.get(path);
    if (bundle && (bundle.assetType === kind || bundle.isPermanent)) {
      bundle.lastUsedAt = getTimer();
      callback.call(thisArg, path);
      return;
    }
    const failedAt = this._failureTimes.get(path);
    if (failedAt !== undefined && getTimer() - failedAt < MISSING_RETRY_MS) {
      callback.call(thisArg, path);
      return;
    }
    const pendingLoad = this._pendingLoads.get(path);
    if (!pendingLoad) {
      void this.loadFile(path, { kind, callbacks: [{ callback, thisArg }] }, options);
      return;
    }
    if (pendingLoad.kind === kind) {
      pendingLoad.callbacks.push({ callback, thisArg });
      return;
    }
    // The file is being loaded as a different kind: load it again afterwards.
    const loadAgain = (): void => this.loadAsset(path, callback, thisArg, kind, options);
    pendingLoad.callbacks.push({ callback: loadAgain, thisArg: null });
  }

  isAssetLoaded(path: string): boolean {
    return this._bundles.has(path);
  }

  /** Returns a wrapper whose data is null if the file isn't loaded. */
  getAssetWrapper<T>(path: string): AssetWrapper<T> {
    const bundle = this._bundles.get(path) ?? new AssetBundle(path, 'json', null);
    return bundle.getAssetWrapper() as AssetWrapper<T>;
  }

  /** Evicts the file. Existing wrappers keep their data. */
  clearAsset(path: string): void {
    this._failureTimes.delete(path);
    this.evict(path);
  }

  /** Caches data that was part of another file, so that `loadAsset` finds it. */
  cacheAsset(path: string, kind: AssetKind, data: unknown): void {
    this.addBundle(new AssetBundle(path, kind, data));
  }
  markPermanent(path: string): void {
    const bundle = this._bundles.get(path);
    if (bundle) bundle.isPermanent = true;
  }

  usingAssets(): { url: string; size: number }[] {
    return [...this._bundles.values()];
  }

  private addBundle(bundle: AssetBundle): void {
    this._bundles.set(bundle.url, bundle);
    bundle.setAssetFreeCallback(({ url, evictWhenUnused }) => {
      if (this._bundles.get(url) === bundle && (evictWhenUnused || this.policy.fastRelease))
        this.clearAsset(url);
    });
  }

  private findTexture(path: string): Texture | null {
    const bundle = this._bundles.get(path);
    return bundle?.assetType === 'image' ? (bundle.content as Texture | null) : null;
  }

  private evict(path: string): void {
    const bundle = this._bundles.get(path);
    if (!bundle || bundle.isPermanent) return;
    const texture = this.findTexture(path);
    if (texture) this._releasedTextures.set(path, new WeakRef(texture));
    this._bundles.delete(path);
    if (bundle.isAssetFree()) bundle.dispose();
  }

  private async loadFile(path: string, pendingLoad: PendingLoad, options: ReadOptions): Promise<void> {
    this._pendingLoads.set(path, pendingLoad);
    const { kind } = pendingLoad;
    try {
      const data = await this.read(path, kind, options);
      this._failureTimes.delete(path);
      this.addBundle(new AssetBundle(path, kind, data));
    } catch (error) {
      if (!this._failureTimes.has(path))
        reportError(`can't load ${kind} "${path}": ${(error as Error).message}`);
      this._failureTimes.set(path, getTimer());
    }
    this._pendingLoads.delete(path);
    this.runCallbacks(path, pendingLoad);
    this.evictIdle();
  }
  private runCallbacks(path: string, { callbacks }: PendingLoad): void {
    // Keeps the file cached until all callbacks have run, because the first one may release it.
    const wrapper = this.getAssetWrapper(path);
    for (const { callback, thisArg } of callbacks) {
      try {
        callback.call(thisArg, path);
      } catch (error) {
        reportError(`callback of "${path}"`, error);
      }
    }
    wrapper.dispose();
  }

  private async read(path: string, kind: AssetKind, { decode, isRequired }: ReadOptions): Promise<unknown> {
    const options = { retry: this.policy.reloadWhenFail, isRequired };
    if (kind === 'atlas') return this.readAtlas(path, options);
    const releasedTexture = kind === 'image' ? this._releasedTextures.get(path)?.deref() : null;
    return releasedTexture ?? readAsset(this.resolveUrl(path), decode ?? decoders[kind], options);
  }
  /** Loads an atlas and its image, which has the same name: "hero.json" and "hero.png". */
  private async readAtlas(path: string, options: ReadOptions & { retry: boolean }): Promise<AtlasSheet> {
    const imagePath = path.replace(/\.json$/, '.png');
    const imagePromise = new Promise<Texture | null>((resolve) => {
      this.loadAsset(imagePath, () => resolve(this.findTexture(imagePath)));
    });
    const file = await readAsset<AtlasFile>(this.resolveUrl(path), decoders.json, options);
    const texture = await imagePromise;
    if (!texture) throw new Error('its image is missing');
    return parseAtlas(file, texture);
  }

  /** Evicts the least recently used files beyond `MAX_IDLE_BYTES`. */
  private evictIdle(): void {
    const now = getTimer();
    if (!this.policy.enableResAutoRelease || now - this._lastCleanupAt < CLEANUP_INTERVAL_MS) return;
    this._lastCleanupAt = now;
    const latestFirst = [...this._bundles.values()]
      .filter((bundle) => bundle.isAssetFree() && !bundle.isPermanent)
      .sort((a, b) => b.lastUsedAt - a.lastUsedAt);
    let size = 0;
    for (const bundle of latestFirst) {
      size += bundle.size;
      if (size > MAX_IDLE_BYTES) this.clearAsset(bundle.url);
    }
  }

  // All below is unused so far, meant for callers that need several files, or cache files without `CacheManager`.
  getResLoader(): { cacheRes(path: string, kind: AssetKind, data: unknown): void } {
    return { cacheRes: (path, kind, data) => this.cacheAsset(path, kind, data) };
  }
  loadAssetList(
    paths: string[],
    callback: (() => void) | null,
    thisArg: unknown = null,
    _unused1?: unknown,
    _unused2?: unknown,
    kind: AssetKind = 'image',
  ): void {
    const onLoaded = waitForAll(paths.length, () => callback?.call(thisArg));
    for (const path of paths) this.loadAsset(path, onLoaded, /* thisArg */ null, kind);
  }
}

/** Alias of the asset manager for data that is cached permanently. */
export const CacheManager = {
  instance: {
    cache(path: string, kind: AssetKind, data: unknown): void {
      AssetManager.instance.cacheAsset(path, kind, data);
    },
    markAssetAlwaysKeep(path: string): void {
      AssetManager.instance.markPermanent(path);
    },
    usingAssets(): { url: string }[] {
      return AssetManager.instance.usingAssets();
    },
  },
};
