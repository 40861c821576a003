import { type FillPart, ImageNode } from '../display/imageNode';
import type { ImageChild } from './format';
import { UIObject } from './uiObject';
import { UIPackage } from './uiPackage';

export class UIImage extends UIObject {
  declare readonly node: ImageNode;

  protected override createNode(): ImageNode {
    return new ImageNode();
  }

  override setup(data: ImageChild): void {
    super.setup(data);
    if (data.color) this.color = data.color;
    if (data.flip) this.node.setFlip(data.flip !== 'y', data.flip !== 'x');
    if (data.fill) this.node.fill = data.fill;
    const found = UIPackage.find(data.src);
    found?.pkg.picture(found.item, (picture) => {
      if (this.isDisposed || !picture) return;
      if (!data.size && this.width === 0) this.setSize(picture.width, picture.height);
      this.node.picture = picture;
    });
  }

  override get color(): string {
    return this.node.color;
  }
  override set color(value: string) {
    this.node.color = value;
    if (this.hasGears) this.gears.store('color');
  }

  get fillAmount(): number {
    return this.node.fill?.amount ?? 1;
  }
  set fillAmount(amount: number) {
    const fill: FillPart = this.node.fill ?? { method: 'horizontal', amount };
    this.node.fill = { ...fill, amount };
  }

  protected override applyTouchable(): void {}

  protected override handleSizeChanged(): void {
    this.node.setSize(this.width, this.height);
  }
}
