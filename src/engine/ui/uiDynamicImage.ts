import { Texture } from 'pixi.js';
import { EDGE_FRACTION } from '../display/edges';
import { type ImageAsset, ImageNode } from '../display/imageNode';
import type { UIDynamicImageData, Vec2 } from './format';
import { UIClip } from './uiClip';
import type { UIComponent } from './uiComponent';
import { UIFactory } from './uiFactory';
import { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';

type Fit = NonNullable<UIDynamicImageData['fit']>;

const PLACEHOLDER: ImageAsset = { texture: Texture.WHITE, width: 1, height: 1 };

/** Shows the content of a URL: an image file, or an image, clip or component of a package. */
export class UIDynamicImage extends UIObject {
  fit: Fit = 'none';
  align: 'left' | 'center' | 'right' = 'center';
  valign: 'top' | 'middle' | 'bottom' = 'middle';
  autoSize = false;
  private _url = '';
  private _color = '#ffffff';
  private _placeholderColor: string | undefined;
  /** Reused for all images, because list cells change them frequently. */
  private readonly _image = new ImageNode();
  private _content: UIComponent | UIClip | null = null;
  private _contentSize: Vec2 = [0, 0];

  override setup(data: UIDynamicImageData): void {
    this.fit = data.fit ?? this.fit;
    this.align = data.align ?? this.align;
    this.valign = data.valign ?? this.valign;
    this.autoSize = data.autoSize ?? false;
    if (data.color) this.color = data.color;
    this._placeholderColor = data.placeholder;
    this.node.touchEnabled = true;
    super.setup(data);
    if (data.url) this.url = data.url;
  }

  get url(): string {
    return this._url;
  }
  /** Loads the content of a URL. An empty URL clears the object. */
  set url(value: string | null) {
    const url = value ?? '';
    if (url === this._url || this.isDisposed) return;
    this._url = url;
    this.storeInState('icon');
    const item = UIPackage.findItem(url);
    if (item?.type === 'component') this.showObject(UIFactory.createObjectFromURL(url));
    else if (item?.type === 'clip') {
      const clip = new UIClip();
      clip.setSize(...item.size);
      clip.setSource(url);
      this.showObject(clip);
    } else this.loadImage(url);
  }
  override get icon(): string {
    return this._url;
  }
  override set icon(value: string | null) {
    this.url = value;
  }

  override get color(): string {
    return this._color;
  }
  override set color(value: string) {
    this._color = value;
    this._image.color = value;
  }

  /** The component inside, or null if the URL leads to something else. */
  get component(): UIComponent | null {
    return this._content && !(this._content instanceof UIClip) ? this._content : null;
  }

  override dispose(): void {
    this._content?.dispose();
    this._content = null;
    super.dispose();
    this._image.destroy();
  }

  protected override handleSizeChanged(): void {
    super.handleSizeChanged();
    this.alignContent();
  }

  private loadImage(url: string): void {
    // Reused list cells must not show the old image while the new one is loading.
    this.clear();
    if (!url) return;
    if (this._placeholderColor) this.showImage(PLACEHOLDER, this._placeholderColor);
    UIPackage.loadImage(url, (image) => {
      // Ignores images that load after the URL has changed.
      if (image && !this.isDisposed && url === this._url) this.showImage(image, this._color);
    });
  }
  private showImage(image: ImageAsset, color: string): void {
    Object.assign(this._image, { image, color });
    this.node.addChildAt(this._image, 0);
    this.fitContent(image.width, image.height);
  }

  private showObject(object: UIComponent | UIClip | null): void {
    this.clear();
    if (!object) return;
    this._content = object;
    this.node.addChildAt(object.node, 0);
    this.fitContent(object.width, object.height);
  }

  private clear(): void {
    this._image.image = null;
    this._image.removeFromParent();
    this._content?.dispose();
    this._content = null;
  }

  private fitContent(width: number, height: number): void {
    this._contentSize = [width, height];
    if (this.autoSize || (this.width === 0 && this.height === 0)) this.setSize(width, height);
    this.alignContent();
  }

  private alignContent(): void {
    const node = this._content?.node ?? this._image;
    const [width, height] = this._contentSize;
    if (!node.parent || width <= 0 || height <= 0) return;
    const [scaleX, scaleY] = getScale(this.fit, this.width / width, this.height / height);
    // Images are resized instead of scaled, so that nine-slices keep their corners.
    if (node === this._image) this._image.setSize(width * scaleX, height * scaleY);
    else {
      node.scaleX = scaleX;
      node.scaleY = scaleY;
    }
    node.x = (this.width - width * scaleX) * EDGE_FRACTION[this.align];
    node.y = (this.height - height * scaleY) * EDGE_FRACTION[this.valign];
  }
}

/** Returns the scale of the content, which would fill the object with the scales `fillX` and `fillY`. */
function getScale(fit: Fit, fillX: number, fillY: number): Vec2 {
  switch (fit) {
    case 'fill':
      return [fillX, fillY];
    case 'contain':
      return [Math.min(fillX, fillY), Math.min(fillX, fillY)];
    case 'cover':
      return [Math.max(fillX, fillY), Math.max(fillX, fillY)];
    case 'width':
      return [fillX, fillX];
    case 'height':
      return [fillY, fillY];
    default:
      return [1, 1];
  }
}
