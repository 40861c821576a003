import { ImageNode, type Picture } from '../display/imageNode';
import type { Node } from '../display/node';
import { loadTexture } from '../display/textures';
import type { LoaderChild } from './format';
import { UIClip } from './uiClip';
import type { UIComponent } from './uiComponent';
import { UIFactory } from './uiFactory';
import { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';

type Fit = NonNullable<LoaderChild['fit']>;
const SHARE = { left: 0, top: 0, center: 0.5, middle: 0.5, right: 1, bottom: 1 };

/** A frame whose content is named by an address: a picture file, an item of a package, or a display object. */
export class UILoader extends UIObject {
  fit: Fit = 'none';
  align: 'left' | 'center' | 'right' = 'center';
  valign: 'top' | 'middle' | 'bottom' = 'middle';
  autoSize = false;
  /** The component inside, when the address leads to one. */
  component: UIComponent | null = null;
  private _url = '';
  private _color = '#ffffff';
  private _image: ImageNode | null = null;
  private _clip: UIClip | null = null;

  override setup(data: LoaderChild): void {
    this.fit = data.fit ?? this.fit;
    this.align = data.align ?? this.align;
    this.valign = data.valign ?? this.valign;
    this.autoSize = data.autoSize ?? false;
    if (data.color) this._color = data.color;
    super.setup(data);
    this.node.touchEnabled = this.touchable;
    if (data.url) this.url = data.url;
  }

  get url(): string {
    return this._url;
  }
  /** An empty address clears the loader. */
  set url(value: string | null) {
    const url = value ?? '';
    if (url === this._url) return;
    this._url = url;
    if (this.hasGears) this.gears.store('icon');
    if (!url) {
      this.clear();
      return;
    }
    if (!UIPackage.isAddress(url)) {
      loadTexture(url, (texture) => {
        this.show(url, texture && { texture, width: texture.orig.width, height: texture.orig.height });
      });
      return;
    }
    const found = UIPackage.find(url);
    if (!found) this.clear();
    else if (found.item.type === 'image') found.pkg.picture(found.item, (picture) => this.show(url, picture));
    else if (found.item.type === 'clip') {
      this.clear();
      this._clip = new UIClip();
      this._clip.setSize(...found.item.size);
      this._clip.setSource(url);
      this.node.addChild(this._clip.node);
      this.place(this._clip.node, ...found.item.size);
    } else {
      this.clear();
      this.component = UIFactory.createObjectFromURL(url);
      if (!this.component) return;
      this.node.addChild(this.component.node);
      this.place(this.component.node, this.component.width, this.component.height);
    }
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
    if (this._image) this._image.color = value;
  }

  /** Puts any display object (a figure, an effect) in place of the content. */
  addContent(node: Node): void {
    this.node.addChild(node);
  }

  override dispose(): void {
    this._url = '';
    this.clear();
    super.dispose();
  }

  protected override handleSizeChanged(): void {
    super.handleSizeChanged();
    if (this._image?.picture) this.place(this._image, this._image.picture.width, this._image.picture.height);
    else if (this.component) this.place(this.component.node, this.component.width, this.component.height);
  }

  private clear(): void {
    this._image?.destroy();
    this._image = null;
    this._clip?.dispose();
    this._clip = null;
    this.component?.dispose();
    this.component = null;
  }

  /** A late file does not replace what was asked for after it. */
  private show(url: string, picture: Picture | null): void {
    if (this.isDisposed || url !== this._url) return;
    this.clear();
    if (!picture) return;
    this._image = new ImageNode();
    this._image.picture = picture;
    this._image.color = this._color;
    this.node.addChildAt(this._image, 0);
    if (this.autoSize || (this.width === 0 && this.height === 0)) this.setSize(picture.width, picture.height);
    this.place(this._image, picture.width, picture.height);
  }

  private place(node: Node, width: number, height: number): void {
    const [x, y] = scaleOf(this.fit, this.width / width, this.height / height);
    if (node instanceof ImageNode && node.picture?.nine) node.setSize(width * x, height * y);
    else {
      node.scaleX = x;
      node.scaleY = y;
    }
    node.x = (this.width - width * x) * SHARE[this.align];
    node.y = (this.height - height * y) * SHARE[this.valign];
  }
}

function scaleOf(fit: Fit, x: number, y: number): [number, number] {
  switch (fit) {
    case 'fill':
      return [x, y];
    case 'contain':
      return [Math.min(x, y), Math.min(x, y)];
    case 'cover':
      return [Math.max(x, y), Math.max(x, y)];
    case 'width':
      return [x, x];
    case 'height':
      return [y, y];
    default:
      return [1, 1];
  }
}
