// For screens with a separate atlas, whose image may exist in several variants.

import type { Texture } from 'pixi.js';
import { waitForAll } from '../../base/waitForAll';
import { AssetManager, type AssetWrapper } from '../../framework/assets/assetManager';
import { type AtlasFile, type AtlasSheet, parseAtlas } from '../../framework/assets/atlasSheet';

export class CustomSpriteSheet {
  private readonly _wrappers: AssetWrapper[] = [];
  private _texture: Texture | null = null;
  private _sheet: AtlasSheet | null = null;
  private _isDisposed = false;

  /**
   * Returns the sheet immediately, and calls back when it has loaded. `prefix` selects the variant of the image: for
   * "res/common.json" and "hd_" it is "res/hd_common.png".
   */
  static buildFromAtlasPath(
    path: string,
    callback: (() => void) | null = null,
    prefix = '',
  ): CustomSpriteSheet {
    const sheet = new CustomSpriteSheet();
    const imagePath = path.replace(/([^/]*)\.\w+$/, (_file, name) => `${prefix}${name}.png`);
    const assets = AssetManager.instance;
    const onPartLoaded = waitForAll(2, () => {
      if (sheet._isDisposed) return;
      const atlasFile = assets.getAssetWrapper<AtlasFile | null>(path);
      const image = assets.getAssetWrapper<Texture | null>(imagePath);
      sheet._wrappers.push(atlasFile, image);
      if (atlasFile.data && image.data) sheet.parseSheet(atlasFile.data, image.data);
      callback?.();
    });
    assets.loadAsset(path, onPartLoaded, /* thisArg */ null, 'json');
    assets.loadAsset(imagePath, onPartLoaded, /* thisArg */ null, 'image');
    return sheet;
  }
  parseSheet(atlasData: AtlasFile, texture: Texture): this {
    this._texture = texture;
    this._sheet = parseAtlas(atlasData, texture);
    return this;
  }
  get $texture(): Texture | null {
    return this._texture;
  }
  /** In bytes. */
  get gpuSize(): number {
    return this._texture ? this._texture.source.pixelWidth * this._texture.source.pixelHeight * 4 : 0;
  }
  get textureKeys(): string[] {
    return this._sheet?.names ?? [];
  }
  getTexture(name: string): Texture | null {
    return this._sheet?.getTexture(name) ?? null;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  dispose(): void {
    this._isDisposed = true;
    this._sheet?.destroy();
    for (const wrapper of this._wrappers) wrapper.dispose();
    this._texture = this._sheet = null;
  }
}
