// Unused so far: for the pictures of panels that are built in code, not in `content/screens`.

import { ImageNode } from '../../engine/display/imageNode';
import { AssetManager, type AssetWrapper } from '../../framework/assets/assetManager';
import { UIResHelper } from '../starter/uiResHelper';

const IMAGE_COMPLETE = 'complete';

/**
 * Shows a picture by its path, or by its name in the list of resources. It holds the file only while it is on stage.
 */
export class ImageContainer extends ImageNode {
  private _source = '';
  private _version = 0;
  private _wrapper: AssetWrapper | null = null;
  private _onLoaded: ((image: ImageContainer) => void) | null = null;

  get source(): string {
    return this._source;
  }
  set source(source: string) {
    this.setSource(source);
  }
  setSource(source: string): this {
    this._source = source;
    if (this.stage) this.load();
    return this;
  }
  /** Once, for the next picture that arrives. */
  waitImageLoaded(callback: (image: ImageContainer) => void): void {
    this._onLoaded = callback;
  }

  override onAddToStage(): void {
    this.load();
  }
  override onRemoveFromStage(): void {
    this.clear();
  }

  private clear(): void {
    this._version++;
    this._wrapper?.dispose();
    this._wrapper = null;
    this.picture = null;
  }
  private load(): void {
    this.clear();
    const file = this._source ? UIResHelper.instance.parseImageSourceInfo(this._source) : null;
    if (!file) return;
    const version = this._version;
    const { imageUrl, subKey } = file;
    const assets = AssetManager.instance;
    const apply = (): void => {
      // Another picture may have been asked for meanwhile.
      if (version !== this._version || this.destroyed) return;
      this._wrapper = assets.getAssetWrapper(imageUrl);
      const texture = this._wrapper.getTexture(subKey ?? '');
      this.picture = texture && { texture, width: texture.orig.width, height: texture.orig.height };
      const loaded = this._onLoaded;
      this._onLoaded = null;
      loaded?.(this);
      this.fire(IMAGE_COMPLETE, this);
    };
    assets.loadAsset(imageUrl, apply, null, subKey === null ? 'image' : 'atlas');
  }
}
