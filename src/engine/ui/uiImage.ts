import { type FillPart, ImageNode } from '../display/imageNode';
import type { UIImageData } from './format';
import { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';

/** UI object that shows an image of a package. */
export class UIImage extends UIObject {
  declare readonly node: ImageNode;
  private _src = '';

  protected override createNode(): ImageNode {
    return new ImageNode();
  }

  override setup(data: UIImageData): void {
    super.setup(data);
    if (data.color) this.color = data.color;
    const { flip } = data;
    if (flip) this.node.setFlip(flip === 'x' || flip === 'both', flip === 'y' || flip === 'both');
    if (data.fill) this.node.fill = data.fill;
    this.icon = data.src;
  }

  /** URL of the image. An object without a size takes the size of its first image. */
  override get icon(): string {
    return this._src;
  }
  override set icon(value: string | null) {
    const src = value ?? '';
    if (src === this._src) return;
    this._src = src;
    this.storeInState('icon');
    if (!src) {
      this.node.image = null;
      return;
    }
    if (this.width === 0) this.applyImageSize(src);
    UIPackage.loadImage(src, (image) => {
      // Ignores images that load after the URL has changed.
      if (!this.isDisposed && src === this._src) this.node.image = image;
    });
  }
  /** Sets the size from the package, before the image itself has loaded. */
  private applyImageSize(src: string): void {
    const item = UIPackage.findItem(src);
    if (item?.type === 'image') this.setSize(...item.size);
  }

  override get color(): string {
    return this.node.color;
  }
  override set color(value: string) {
    this.node.color = value;
    this.storeInState('color');
  }

  get fillAmount(): number {
    return this.node.fill?.amount ?? 1;
  }
  set fillAmount(amount: number) {
    const fill: FillPart = this.node.fill ?? { method: 'horizontal', amount };
    this.node.fill = { ...fill, amount };
  }

  /** Does nothing, because images never receive touches. */
  protected override applyTouchable(): void {}

  protected override handleSizeChanged(): void {
    this.node.setSize(this.width, this.height);
  }
}
