// For the images of panels that are built in code instead of `content/screens`.

import { ImageNode } from '../../engine/display/imageNode';
import type { NodeEvents } from '../../engine/display/nodeEvents';
import { AssetManager, type AssetWrapper } from '../../framework/assets/assetManager';
import { UIResHelper } from '../../projectCore/starter/uiResHelper';

const IMAGE_COMPLETE = 'complete';

/**
 * Shows an image by its path, or by its name in the resource list. The file is released while the node isn't on stage.
 */
export class ImageContainer extends ImageNode {
  declare readonly eventTypes: NodeEvents & { complete: ImageContainer };
  private _source = '';
  private _loadId = 0;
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
    if (this.stage) this.loadImage();
    return this;
  }
  /** Calls back once, when the next image has loaded. Replaces an earlier callback. */
  waitImageLoaded(callback: (image: ImageContainer) => void): void {
    this._onLoaded = callback;
  }

  override onAddToStage(): void {
    this.loadImage();
  }
  override onRemoveFromStage(): void {
    this.releaseImage();
  }

  private releaseImage(): void {
    // Ignores an image that is still loading.
    this._loadId++;
    this._wrapper?.dispose();
    this._wrapper = null;
    this.image = null;
  }
  private loadImage(): void {
    this.releaseImage();
    const file = this._source ? UIResHelper.instance.parseImageSourceInfo(this._source) : null;
    if (!file) return;
    const loadId = this._loadId;
    const { imageUrl, subKey } = file;
    const assets = AssetManager.instance;
    const apply = (): void => {
      if (loadId !== this._loadId || this.destroyed) return;
      this._wrapper = assets.getAssetWrapper(imageUrl);
      const texture = this._wrapper.getTexture(subKey ?? '');
      this.image = texture && { texture, width: texture.orig.width, height: texture.orig.height };
      const callback = this._onLoaded;
      this._onLoaded = null;
      callback?.(this);
      this.fire(IMAGE_COMPLETE, this);
    };
    assets.loadAsset(imageUrl, apply, /* thisArg */ null, subKey === null ? 'image' : 'atlas');
  }
}
