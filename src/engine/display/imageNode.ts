// A picture: stretched, tiled or in nine slices, tinted, mirrored, and shown in part (cooldowns, progress).

import { Graphics, NineSliceSprite, Sprite, Texture, TilingSprite } from 'pixi.js';
import { Node } from './node';

export interface Picture {
  texture: Texture;
  /** Untrimmed logical size. */
  width: number;
  height: number;
  /** Insets in logical pixels: left, right, top, bottom. */
  nine?: [number, number, number, number];
  tile?: boolean;
}

export interface FillPart {
  method: 'horizontal' | 'vertical' | 'radial';
  /** 0 to 1. */
  amount: number;
  from?: 'start' | 'end';
  clockwise?: boolean;
}

export class ImageNode extends Node {
  private _picture: Picture | null = null;
  private _content: Sprite | NineSliceSprite | TilingSprite | null = null;
  private _color = '#ffffff';
  private _flipX = false;
  private _flipY = false;
  private _fill: FillPart | null = null;
  private _fillMask: Graphics | null = null;

  get picture(): Picture | null {
    return this._picture;
  }
  set picture(picture: Picture | null) {
    if (picture === this._picture) return;
    this._picture = picture;
    this._content?.destroy();
    this._content = picture ? contentOf(picture) : null;
    if (this._content) {
      this._content.tint = this._color;
      this.view.addChildAt(this._content, 0);
    }
    if (picture && this.width === 0 && this.height === 0) {
      this.width = picture.width;
      this.height = picture.height;
    }
    this.fit();
  }

  get color(): string {
    return this._color;
  }
  set color(value: string) {
    this._color = value;
    if (this._content) this._content.tint = value;
  }

  setSize(width: number, height: number): void {
    this.width = width;
    this.height = height;
    this.fit();
  }

  setFlip(x: boolean, y: boolean): void {
    this._flipX = x;
    this._flipY = y;
    this.fit();
  }

  get fill(): FillPart | null {
    return this._fill;
  }
  set fill(value: FillPart | null) {
    this._fill = value;
    this.cut();
  }

  private fit(): void {
    const { _content: content, _picture: picture, width, height } = this;
    if (!content || !picture) return;
    if (content instanceof Sprite) content.scale.set(width / picture.width, height / picture.height);
    else {
      content.width = width;
      content.height = height;
    }
    const flip = (on: boolean): number => (on ? -1 : 1);
    if (content instanceof Sprite) {
      content.scale.x *= flip(this._flipX);
      content.scale.y *= flip(this._flipY);
    } else content.scale.set(flip(this._flipX), flip(this._flipY));
    content.position.set(this._flipX ? width : 0, this._flipY ? height : 0);
    this.cut();
  }

  /** Shows only the filled part. */
  private cut(): void {
    const { _content: content, _fill: fill, width, height } = this;
    if (!content || !fill || fill.amount >= 1) {
      if (content) content.mask = null;
      this._fillMask?.destroy();
      this._fillMask = null;
      return;
    }
    if (!this._fillMask) {
      this._fillMask = new Graphics();
      this.view.addChildAt(this._fillMask, 0);
    }
    content.mask = this._fillMask;
    const amount = Math.max(0, fill.amount);
    const end = fill.from === 'end';
    const mask = this._fillMask.clear();
    if (fill.method === 'horizontal') mask.rect(end ? width * (1 - amount) : 0, 0, width * amount, height);
    else if (fill.method === 'vertical')
      mask.rect(0, end ? height * (1 - amount) : 0, width, height * amount);
    else {
      const turn = amount * Math.PI * 2 * (fill.clockwise === false ? -1 : 1);
      const start = -Math.PI / 2;
      mask.moveTo(width / 2, height / 2);
      mask.arc(width / 2, height / 2, Math.hypot(width, height), start, start + turn, turn < 0);
      mask.closePath();
    }
    mask.fill(0xffffff);
  }
}

function contentOf(picture: Picture): Sprite | NineSliceSprite | TilingSprite {
  const { texture, nine, width, height } = picture;
  if (nine) {
    const [leftWidth, rightWidth, topHeight, bottomHeight] = nine;
    return new NineSliceSprite({ texture, leftWidth, rightWidth, topHeight, bottomHeight, width, height });
  }
  if (picture.tile) return new TilingSprite({ texture, width, height });
  return new Sprite(texture ?? Texture.EMPTY);
}
