import type { Texture } from 'pixi.js';
import { getTimer } from '../../base/getTimer';
import type { AtlasSheet } from './atlasSheet';

export type AssetKind = 'json' | 'text' | 'xml' | 'binary' | 'image' | 'atlas' | 'sound';

/**
 * Counted reference to a loaded file, which stays in memory until all are disposed. Every caller has a separate one, so
 * that disposing it twice can't release another's.
 */
export class AssetWrapper<T = unknown> {
  private static _lastId = 0;
  readonly id = ++AssetWrapper._lastId;
  private _isDisposed = false;

  constructor(private _bundle: AssetBundle) {}

  get url(): string {
    return this._bundle.url;
  }
  /** Null if the file could not be loaded. */
  get data(): T {
    return this._bundle.content as T;
  }
  /** Returns the approximate memory use in bytes. */
  getSize(): number {
    return 0;
  }
  /** Returns the image, or the named frame of an atlas. Null for other kinds of files. */
  getTexture(_name = ''): Texture | null {
    return null;
  }
  /** Evicts the file when its last wrapper is disposed. */
  markNotCache(): void {
    this._bundle.evictWhenUnused = true;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    this._bundle.releaseWrapper(this);
  }

  // All below is unused so far, meant for callers that accept several kinds of files.
  get assetType(): AssetKind {
    return this._bundle.assetType;
  }
}

export class AssetWrapperText extends AssetWrapper<string | null> {
  override getSize(): number {
    // JavaScript stores two bytes per character.
    return (this.data?.length ?? 0) * 2;
  }
}
/** Its size is reported as 0, because measuring parsed JSON would cost too much. */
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
    // Four bytes per pixel.
    return source ? source.pixelWidth * source.pixelHeight * 4 : 0;
  }
  override getTexture(): Texture | null {
    return this.data;
  }
}
/** Its size is reported as 0, because the image of the atlas is a separate asset. */
export class AssetWrapperSpriteSheet extends AssetWrapper<AtlasSheet | null> {
  override getTexture(name = ''): Texture | null {
    return this.data?.getTexture(name) ?? null;
  }
}

const WRAPPERS: Record<AssetKind, new (bundle: AssetBundle) => AssetWrapper> = {
  text: AssetWrapperText,
  json: AssetWrapperJSON,
  xml: AssetWrapperXML,
  binary: AssetWrapperByteArray,
  image: AssetWrapperTexture,
  sound: AssetWrapperSound,
  atlas: AssetWrapperSpriteSheet,
};

/** A loaded file, and the wrappers that count its references. */
export class AssetBundle {
  readonly size: number;
  /** True if the file stays in memory permanently. */
  isPermanent = false;
  /** True if the file is evicted when its last wrapper is disposed. */
  evictWhenUnused = false;
  /** Time of the last use, in ms. */
  lastUsedAt = getTimer();
  private readonly _wrappers = new Map<number, AssetWrapper>();
  private _onUnreferenced: ((bundle: AssetBundle) => void) | null = null;
  private _isDisposed = false;

  constructor(
    readonly url: string,
    readonly assetType: AssetKind,
    private _content: unknown,
  ) {
    this.size = this.createWrapper().getSize();
  }

  get content(): unknown {
    return this._content;
  }

  getAssetWrapper(): AssetWrapper {
    const wrapper = this.createWrapper();
    this._wrappers.set(wrapper.id, wrapper);
    return wrapper;
  }
  /** Called when a wrapper is disposed. */
  releaseWrapper(wrapper: AssetWrapper): void {
    if (!this._wrappers.delete(wrapper.id) || this._wrappers.size > 0) return;
    this.lastUsedAt = getTimer();
    this._onUnreferenced?.(this);
  }
  isAssetFree(): boolean {
    return this._wrappers.size === 0;
  }
  setAssetFreeCallback(callback: ((bundle: AssetBundle) => void) | null): void {
    this._onUnreferenced = callback;
  }

  hasDisposed(): boolean {
    return this._isDisposed;
  }
  /** Disposes all wrappers. Textures stay valid, because nodes may still display them. */
  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    this._onUnreferenced = null;
    for (const wrapper of [...this._wrappers.values()]) wrapper.dispose();
    this._content = null;
  }

  private createWrapper(): AssetWrapper {
    const Wrapper = WRAPPERS[this.assetType];
    if (!Wrapper) throw new Error(`can not find asset wrapper!${this.assetType}`);
    return new Wrapper(this);
  }
}
