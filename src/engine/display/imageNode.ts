import { type Container, Sprite } from 'pixi.js';
import { parseColor, toAbgr } from '../render/quadColor';
import { QuadView } from '../render/quadView';
import { buildImageQuads, type FillPart, type ImageAsset } from './imageQuads';
import { Node } from './node';

export type { FillPart, ImageAsset };

/** An image: stretched, tiled or nine-sliced, tinted, mirrored, and partially filled (cooldowns, progress). */
export class ImageNode extends Node {
  declare readonly view: QuadView;
  private _image: ImageAsset | null = null;
  /** Multiplies the colours of the image. */
  private _color = '#ffffff';
  private readonly _flip: [boolean, boolean] = [false, false];
  private _fill: FillPart | null = null;
  /** 0xAARRGGBB, blended over the image with its alpha, for example when a character is hit. */
  private _mixedColor = 0;
  /** Replaces the quads while the image masks another node, because only sprites mask by the texture's alpha. */
  private _maskSprite: Sprite | null = null;

  constructor() {
    super(new QuadView());
  }

  get image(): ImageAsset | null {
    return this._image;
  }
  set image(image: ImageAsset | null) {
    if (image === this._image) return;
    this._image = image;
    // A node without a size takes the size of its first image.
    if (image && this.width === 0 && this.height === 0) {
      this.width = image.width;
      this.height = image.height;
    }
    this.draw();
  }

  get color(): string {
    return this._color;
  }
  set color(value: string) {
    if (value === this._color) return;
    this._color = value;
    this.draw();
  }

  setSize(width: number, height: number): void {
    if (width === this.width && height === this.height) return;
    this.width = width;
    this.height = height;
    this.draw();
  }

  setFlip(x: boolean, y: boolean): void {
    this._flip[0] = x;
    this._flip[1] = y;
    this.draw();
  }

  get fill(): FillPart | null {
    return this._fill;
  }
  set fill(value: FillPart | null) {
    this._fill = value;
    this.draw();
  }

  override setMixedColor(color: number): void {
    super.setMixedColor(color);
    if (color === this._mixedColor) return;
    this._mixedColor = color;
    this.draw();
  }

  protected override getMaskView(): Container {
    this._maskSprite ??= this.view.addChild(new Sprite());
    this.draw();
    return this._maskSprite;
  }

  private draw(): void {
    const image = this._image;
    if (this._maskSprite && image) {
      this._maskSprite.texture = image.texture;
      this._maskSprite.setSize(this.width, this.height);
    }
    if (!image || this._maskSprite) {
      this.view.setQuads([]);
      return;
    }
    const vertices = buildImageQuads(image, this.width, this.height, this._flip, this._fill);
    const quads = {
      texture: image.texture,
      ...parseColor(this._color),
      mixedColor: toAbgr(this._mixedColor),
      ...vertices,
    };
    this.view.setQuads(vertices.positions.length > 0 ? [quads] : []);
  }
}
