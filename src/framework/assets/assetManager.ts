// Loads files once, keeps them while somebody uses them, and lets go of what has been idle longest.

import type { Texture } from 'pixi.js';
import { getTimer } from '../../base/getTimer';
import { reportError } from '../../base/report';
import { setTextureLoader } from '../../engine/display/textures';
import { AssetBundle, type AssetKind, type AssetWrapper } from './assetBundle';
import { parseAtlas } from './atlasSheet';
import { type ReadOptions, readAsset, readers } from './readAsset';

export type { AssetKind, AssetWrapper };

type LoadCallback = (path: string) => void;

interface Loading {
  kind: AssetKind;
  waiting: { callback: LoadCallback; target: unknown }[];
}

/** How the application wants files to be treated. */
export interface AssetPolicy {
  /** A load that fails by the network is tried again before it counts as failed. */
  reloadWhenFail: boolean;
  /** Idle files go when they take too much room. */
  enableResAutoRelease: boolean;
  /** Files go as soon as nobody uses them. */
  fastRelease: boolean;
}

/** Idle files may take this much memory. */
const MAX_IDLE_BYTES = 64 * 1024 * 1024;
const CLEANUP_INTERVAL_MS = 5000;
/** What could not be loaded is not asked for again within this time: lists ask for their pictures all the time. */
export const MISSING_RETRY_MS = 10_000;

export class AssetManager {
  static readonly instance = new AssetManager();
  policy: AssetPolicy = { reloadWhenFail: true, enableResAutoRelease: true, fastRelease: false };
  private readonly _bundles = new Map<string, AssetBundle>();
  private readonly _loading = new Map<string, Loading>();
  private readonly _missing = new Map<string, number>();
  /** Pictures that were let go may still be shown: then they are taken up again instead of loaded twice. */
  private readonly _released = new Map<string, WeakRef<Texture>>();
  private _tidiedAt = getTimer();
  /** Beginning at the folder in which the page lies, unless it names a host. */
  resolveUrl = (path: string): string => path;

  constructor() {
    setTextureLoader((url, callback) => {
      this.loadAsset(url, () => callback(this._bundles.get(url)?.content ?? null));
    });
  }

  /** Turns the path of a file into the address from which it is loaded. */
  setUrlFormatter(resolve: (path: string) => string): void {
    this.resolveUrl = resolve;
  }

  get isLoading(): boolean {
    return this._loading.size > 0;
  }
  /** Paths of the files that are on their way. */
  get loadingPaths(): string[] {
    return [...this._loading.keys()];
  }

  /** Calls back once, at once when the file is there, also when it can't be loaded: then its data is null. */
  loadAsset(
    path: string,
    callback: LoadCallback,
    target: unknown = null,
    kind: AssetKind = 'image',
    options: ReadOptions = {},
  ): void {
    const bundle = this._bundles.get(path);
    if (bundle && (bundle.assetType === kind || bundle.keep)) {
      bundle.lastUsed = getTimer();
      callback.call(target, path);
      return;
    }
    if (getTimer() - (this._missing.get(path) ?? Number.NEGATIVE_INFINITY) < MISSING_RETRY_MS) {
      callback.call(target, path);
      return;
    }
    const loading = this._loading.get(path);
    if (!loading) void this.load(path, { kind, waiting: [{ callback, target }] }, options);
    // Two kinds of the same file at once: one after the other.
    else if (loading.kind !== kind) {
      loading.waiting.push({
        callback: () => this.loadAsset(path, callback, target, kind, options),
        target: null,
      });
    } else loading.waiting.push({ callback, target });
  }

  isAssetLoaded(path: string): boolean {
    return this._bundles.has(path);
  }

  /** The data of a file that is not loaded is null. */
  getAssetWrapper<T = any>(path: string): AssetWrapper<T> {
    return (this._bundles.get(path) ?? new AssetBundle<any>(path, 'json', null)).getAssetWrapper();
  }

  /** Forgets the file; who still uses it keeps what it has. */
  clearAsset(path: string): void {
    this._missing.delete(path);
    this.drop(path);
  }

  /** Data that came along with other files: a later load finds it here. */
  put(path: string, kind: AssetKind, data: unknown): void {
    this.add(new AssetBundle(path, kind, data));
  }
  getResLoader(): { cacheRes(path: string, kind: AssetKind, data: unknown): void } {
    return { cacheRes: (path, kind, data) => this.put(path, kind, data) };
  }
  markKeep(path: string): void {
    const bundle = this._bundles.get(path);
    if (bundle) bundle.keep = true;
  }

  usingAssets(): { url: string; size: number }[] {
    return [...this._bundles.values()];
  }

  private add(bundle: AssetBundle): void {
    this._bundles.set(bundle.url, bundle);
    bundle.setAssetFreeCallback(({ url, notCached }) => {
      if (this._bundles.get(url) === bundle && (notCached || this.policy.fastRelease)) this.clearAsset(url);
    });
  }

  private drop(path: string): void {
    const bundle = this._bundles.get(path);
    if (!bundle || bundle.keep) return;
    this._bundles.delete(path);
    if (bundle.assetType === 'image' && bundle.content) this._released.set(path, new WeakRef(bundle.content));
    if (bundle.isAssetFree()) bundle.dispose();
  }

  private async load(path: string, loading: Loading, options: ReadOptions): Promise<void> {
    this._loading.set(path, loading);
    const { kind, waiting } = loading;
    try {
      const data = await this.read(path, kind, options);
      this._missing.delete(path);
      this.add(new AssetBundle(path, kind, data));
    } catch (error) {
      if (!this._missing.has(path)) reportError(`can't load ${kind} "${path}": ${(error as Error).message}`);
      this._missing.set(path, getTimer());
    }
    this._loading.delete(path);
    // The first of several callers may be done with the file before the next one looks at it.
    const held = this.getAssetWrapper(path);
    for (const { callback, target } of waiting) {
      try {
        callback.call(target, path);
      } catch (error) {
        reportError(`callback of "${path}"`, error);
      }
    }
    held.dispose();
    this.tidy();
  }

  private async read(path: string, kind: AssetKind, { read, isNeeded }: ReadOptions): Promise<unknown> {
    const options = { retry: this.policy.reloadWhenFail, isNeeded };
    if (kind === 'atlas') {
      // The picture lies beside its description.
      const page = new Promise<Texture | null>((done) => {
        const picture = path.replace(/\.json$/, '.png');
        this.loadAsset(picture, () => done(this._bundles.get(picture)?.content ?? null));
      });
      const file = await readAsset(this.resolveUrl(path), readers.json, options);
      const texture = await page;
      if (!texture) throw new Error('its picture is missing');
      return parseAtlas(file, texture);
    }
    const shown = kind === 'image' ? this._released.get(path)?.deref() : null;
    return shown ?? readAsset(this.resolveUrl(path), read ?? readers[kind], options);
  }

  /** The longest idle ones go first. */
  private tidy(): void {
    const now = getTimer();
    if (!this.policy.enableResAutoRelease || now - this._tidiedAt < CLEANUP_INTERVAL_MS) return;
    this._tidiedAt = now;
    const idle = [...this._bundles.values()].filter((bundle) => bundle.isAssetFree() && !bundle.keep);
    let size = 0;
    for (const bundle of idle.sort((a, b) => b.lastUsed - a.lastUsed)) {
      size += bundle.size;
      if (size > MAX_IDLE_BYTES) this.clearAsset(bundle.url);
    }
  }

  // Unused so far: for whoever waits for several files at once.
  loadAssetList(
    paths: string[],
    callback: (() => void) | null,
    target: unknown = null,
    _first?: unknown,
    _second?: unknown,
    kind: AssetKind = 'image',
  ): void {
    let left = paths.length;
    if (left === 0) callback?.call(target);
    const done = (): void => {
      if (--left === 0) callback?.call(target);
    };
    for (const path of paths) this.loadAsset(path, done, null, kind);
  }
}

/** The same store under the name by which data is put into it for good. */
export const CacheManager = {
  instance: {
    cache(path: string, kind: AssetKind, data: unknown): void {
      AssetManager.instance.put(path, kind, data);
    },
    markAssetAlwaysKeep(path: string): void {
      AssetManager.instance.markKeep(path);
    },
    usingAssets(): { url: string }[] {
      return AssetManager.instance.usingAssets();
    },
  },
};
