// A picture: stretched, tiled or in nine slices, tinted, mirrored, and shown in part (cooldowns, progress).

import { type Container, Sprite } from 'pixi.js';
import { Node } from './node';
import { buildImageQuads, type FillPart, type ImageAsset } from './pictureQuads';
import { parseColor, toAbgr } from './quadColor';
import { QuadView } from './quadView';

export type { FillPart, ImageAsset };

export class ImageNode extends Node {
  declare readonly view: QuadView;
  private _picture: ImageAsset | null = null;
  private _color = '#ffffff';
  private readonly _flip: [boolean, boolean] = [false, false];
  private _fill: FillPart | null = null;
  private _mixed = 0;
  /** Takes the picture's place when it cuts out others: its opacity counts, not its rectangle. */
  private _mask: Sprite | null = null;

  constructor() {
    super(new QuadView());
  }

  get picture(): ImageAsset | null {
    return this._picture;
  }
  set picture(picture: ImageAsset | null) {
    if (picture === this._picture) return;
    this._picture = picture;
    if (picture && this.width === 0 && this.height === 0) {
      this.width = picture.width;
      this.height = picture.height;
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
    if (color === this._mixed) return;
    this._mixed = color;
    this.draw();
  }

  protected override maskView(): Container {
    this._mask ??= this.view.addChild(new Sprite());
    this.draw();
    return this._mask;
  }

  private draw(): void {
    const picture = this._picture;
    if (this._mask && picture) {
      this._mask.texture = picture.texture;
      this._mask.setSize(this.width, this.height);
    }
    if (!picture || this._mask) {
      this.view.setQuads([]);
      return;
    }
    const corners = buildImageQuads(picture, this.width, this.height, this._flip, this._fill);
    const quads = {
      texture: picture.texture,
      ...parseColor(this._color),
      mix: toAbgr(this._mixed),
      ...corners,
    };
    this.view.setQuads(corners.positions.length > 0 ? [quads] : []);
  }
}
