// One loaded file, and the wrappers by which others hold it.

import type { Texture } from 'pixi.js';
import { getTimer } from '../../base/getTimer';
import type { AtlasSheet } from './atlasSheet';

export type AssetKind = 'json' | 'text' | 'xml' | 'binary' | 'image' | 'atlas' | 'sound';

/** One use of a loaded file. Every use has a wrapper of its own: ending one twice can't end another. */
export class AssetWrapper<T = any> {
  private static _lastId = 0;
  readonly id = ++AssetWrapper._lastId;
  private _disposed = false;

  constructor(private _bundle: AssetBundle<T>) {}

  get url(): string {
    return this._bundle.url;
  }
  /** Null when the file could not be loaded. */
  get data(): T {
    return this._bundle.content as T;
  }
  /** In bytes of memory, about. */
  getSize(): number {
    return 0;
  }
  /** A frame of an atlas, or the picture itself. */
  getTexture(_name = ''): Texture | null {
    return null;
  }
  /** The file is forgotten when its last use ends. */
  markNotCache(): void {
    this._bundle.notCached = true;
  }
  hasDisposed(): boolean {
    return this._disposed;
  }
  dispose(): void {
    if (this._disposed) return;
    this._disposed = true;
    this._bundle.releaseWrapper(this);
  }

  // Unused so far: for whoever wants to know what kind of file it is.
  get assetType(): AssetKind {
    return this._bundle.assetType;
  }
}

export class AssetWrapperText extends AssetWrapper<string | null> {
  override getSize(): number {
    return (this.data?.length ?? 0) * 2;
  }
}
/** A JSON file takes several times the room of its text; counting its parts would cost more than it tells. */
export class AssetWrapperJSON extends AssetWrapper {}
export class AssetWrapperXML extends AssetWrapper<Document | null> {}
export class AssetWrapperByteArray extends AssetWrapper<Uint8Array | null> {
  override getSize(): number {
    return this.data?.byteLength ?? 0;
  }
}
export class AssetWrapperSound extends AssetWrapperByteArray {}
export class AssetWrapperTexture extends AssetWrapper<Texture | null> {
  override getSize(): number {
    const source = this.data?.source;
    return source ? source.pixelWidth * source.pixelHeight * 4 : 0;
  }
  override getTexture(): Texture | null {
    return this.data;
  }
}
/** Its picture is a file of its own and counted there. */
export class AssetWrapperSpriteSheet extends AssetWrapper<AtlasSheet | null> {
  override getTexture(name = ''): Texture | null {
    return this.data?.getTexture(name) ?? null;
  }
}

const WRAPPERS: Record<AssetKind, new (bundle: AssetBundle<any>) => AssetWrapper> = {
  text: AssetWrapperText,
  json: AssetWrapperJSON,
  xml: AssetWrapperXML,
  binary: AssetWrapperByteArray,
  image: AssetWrapperTexture,
  sound: AssetWrapperSound,
  atlas: AssetWrapperSpriteSheet,
};

export class AssetBundle<T = any> {
  readonly size: number;
  /** Never released. */
  keep = false;
  notCached = false;
  lastUsed = getTimer();
  private readonly _wrappers = new Map<number, AssetWrapper<T>>();
  private _onFree: ((bundle: AssetBundle<T>) => void) | null = null;
  private _disposed = false;

  constructor(
    readonly url: string,
    readonly assetType: AssetKind,
    private _content: T | null,
  ) {
    this.size = this.create().getSize();
  }

  get content(): T | null {
    return this._content;
  }

  getAssetWrapper(): AssetWrapper<T> {
    const wrapper = this.create();
    this._wrappers.set(wrapper.id, wrapper);
    return wrapper;
  }
  /** Called by a wrapper that is disposed. */
  releaseWrapper(wrapper: AssetWrapper<T>): void {
    if (!this._wrappers.delete(wrapper.id) || this._wrappers.size > 0) return;
    this.lastUsed = getTimer();
    this._onFree?.(this);
  }
  isAssetFree(): boolean {
    return this._wrappers.size === 0;
  }
  setAssetFreeCallback(callback: ((bundle: AssetBundle<T>) => void) | null): void {
    this._onFree = callback;
  }

  hasDisposed(): boolean {
    return this._disposed;
  }
  /** Ends all uses. Pictures that are still shown keep what they show. */
  dispose(): void {
    if (this._disposed) return;
    this._disposed = true;
    this._onFree = null;
    for (const wrapper of [...this._wrappers.values()]) wrapper.dispose();
    this._content = null;
  }

  private create(): AssetWrapper<T> {
    const Wrapper = WRAPPERS[this.assetType];
    if (!Wrapper) throw new Error(`can not find asset wrapper!${this.assetType}`);
    return new Wrapper(this);
  }
}
