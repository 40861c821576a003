// Loads files once, keeps them while somebody uses them, and hands out wrappers that are given back.

import { Assets, type Texture } from 'pixi.js';
import { setTextureLoader } from '../../engine/display/textures';
import { reportError } from '../base/report';
import { type AtlasSheet, parseAtlas } from './atlasSheet';

export type AssetKind = 'json' | 'text' | 'binary' | 'image' | 'atlas' | 'sound';
type LoadCallback = (path: string) => void;

interface Entry {
  url: string;
  kind: AssetKind;
  data: any;
  state: 'loading' | 'ready' | 'failed';
  users: number;
  keep: boolean;
  waiting: { callback: LoadCallback; target: unknown }[];
}

/** One use of a loaded file. */
export class AssetWrapper<T = any> {
  private _disposed = false;
  private _notCached = false;

  constructor(
    private readonly _entry: Entry,
    private readonly _release: (entry: Entry, drop: boolean) => void,
  ) {}

  get data(): T {
    return this._entry.data;
  }
  get url(): string {
    return this._entry.url;
  }
  /** A frame of an atlas, or the picture itself. */
  getTexture(name = ''): Texture | null {
    const { data, kind } = this._entry;
    return kind === 'atlas' ? ((data as AtlasSheet | null)?.getTexture(name) ?? null) : data;
  }
  /** The file is forgotten when this use ends. */
  markNotCache(): void {
    this._notCached = true;
  }
  markAlwaysKeep(): void {
    this._entry.keep = true;
  }
  hasDisposed(): boolean {
    return this._disposed;
  }
  dispose(): void {
    if (this._disposed) return;
    this._disposed = true;
    this._release(this._entry, this._notCached);
  }
}

/** Files nobody uses stay this many deep before the oldest go. */
const IDLE_MOST = 200;

export class AssetManager {
  static readonly instance = new AssetManager();
  private readonly _entries = new Map<string, Entry>();
  private _resolve = (path: string): string => path;

  constructor() {
    setTextureLoader((url, callback) => {
      this.loadAsset(url, () => callback(this._entries.get(url)?.data ?? null), null, 'image');
    });
  }

  /** Turns the path of a file into the address from which it is loaded. */
  setUrlFormatter(resolve: (path: string) => string): void {
    this._resolve = resolve;
  }

  /** Calls back once, at once when the file is there, also when it can't be loaded: then its data is null. */
  loadAsset(path: string, callback: LoadCallback, target: unknown = null, kind: AssetKind = 'image'): void {
    let entry = this._entries.get(path);
    if (!entry) {
      entry = { url: path, kind, data: null, state: 'loading', users: 0, keep: false, waiting: [] };
      this._entries.set(path, entry);
      this.load(entry);
    }
    if (entry.state === 'loading') entry.waiting.push({ callback, target });
    else callback.call(target, path);
  }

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
    for (const path of paths) {
      this.loadAsset(
        path,
        () => {
          if (--left === 0) callback?.call(target);
        },
        null,
        kind,
      );
    }
  }

  isAssetLoaded(path: string): boolean {
    return this._entries.get(path)?.state === 'ready';
  }

  getAssetWrapper<T = any>(path: string): AssetWrapper<T> {
    const entry = this._entries.get(path) ?? {
      url: path,
      kind: 'json',
      data: null,
      state: 'failed',
      users: 0,
      keep: false,
      waiting: [],
    };
    entry.users++;
    return new AssetWrapper<T>(entry, (used, drop) => {
      used.users--;
      if (drop && used.users <= 0) this.clearAsset(used.url);
    });
  }

  clearAsset(path: string): void {
    const entry = this._entries.get(path);
    if (!entry || entry.keep) return;
    this._entries.delete(path);
    if (entry.kind === 'image' && entry.data) Assets.unload(this.addressOf(path)).catch(() => {});
    if (entry.kind === 'atlas') (entry.data as AtlasSheet | null)?.destroy();
  }

  /** Data that came along with other files: a later load finds it here. */
  put(path: string, kind: AssetKind, data: unknown, keep = false): void {
    this._entries.set(path, { url: path, kind, data, state: 'ready', users: 0, keep, waiting: [] });
  }
  getResLoader(): { cacheRes(path: string, kind: AssetKind, data: unknown): void } {
    return { cacheRes: (path, kind, data) => this.put(path, kind, data) };
  }

  markKeep(path: string): void {
    const entry = this._entries.get(path);
    if (entry) entry.keep = true;
  }

  usingAssets(): { url: string }[] {
    return [...this._entries.values()].filter((entry) => entry.users > 0 || entry.keep);
  }

  /** Called where a pause doesn't hurt: on leaving a battle, on closing all screens. */
  releaseIdle(): void {
    const idle = [...this._entries.values()].filter(
      (entry) => entry.users <= 0 && !entry.keep && entry.kind !== 'image',
    );
    for (const entry of idle.slice(0, Math.max(0, idle.length - IDLE_MOST))) this.clearAsset(entry.url);
  }

  private addressOf(path: string): string {
    const resolved = this._resolve(path);
    return resolved.includes('://') || resolved.startsWith('/') ? resolved : `/${resolved}`;
  }

  private async load(entry: Entry): Promise<void> {
    const { url, kind } = entry;
    try {
      entry.data = await this.read(url, kind);
      entry.state = 'ready';
    } catch (error) {
      entry.state = 'failed';
      reportError(`can't load ${kind} "${url}": ${(error as Error).message}`);
    }
    for (const { callback, target } of entry.waiting.splice(0)) {
      try {
        callback.call(target, url);
      } catch (error) {
        reportError(`callback of "${url}"`, error);
      }
    }
    // What failed may be there the next time.
    if (entry.state === 'failed' && this._entries.get(url) === entry) this._entries.delete(url);
  }

  private async read(path: string, kind: AssetKind): Promise<any> {
    const address = this.addressOf(path);
    if (kind === 'image') return Assets.load<Texture>({ src: address, parser: 'texture' });
    const response = await fetch(address);
    if (!response.ok) throw new Error(`status ${response.status}`);
    if (kind === 'text') return response.text();
    if (kind === 'json') return response.json();
    if (kind === 'atlas') {
      const page = await Assets.load<Texture>({
        src: address.replace(/\.json(\?|$)/, '.png$1'),
        parser: 'texture',
      });
      return parseAtlas(await response.json(), page);
    }
    return new Uint8Array(await response.arrayBuffer());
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

/** Lets files be loaded while the player does something else; the browser decides by itself. */
export const ResBackgroundLoader = { enable: false };
