// For layouts that another tool exports as JSON. Parses their images, symbols, texts and frames into pooled objects.

import { ObjectPool } from '../../base/objectPool';

// The JSON, which leaves out default values.
interface TransformData {
  a?: number;
  b?: number;
  c?: number;
  d?: number;
  x?: number;
  y?: number;
}
interface ImageInfoData extends TransformData {
  name?: string;
  texture?: unknown;
  width?: number;
  height?: number;
}
interface SymbolInfoData extends TransformData {
  path?: string;
  name?: string;
  width?: number;
  height?: number;
}
interface FilterInfoData {
  name: string;
  blur?: number;
  offX?: number;
  offY?: number;
  color?: string;
}
interface TextInfoData extends TransformData {
  name?: string;
  width?: number;
  height?: number;
  border?: boolean;
  text?: string;
  textType?: string;
  align?: string;
  color?: string;
  bold?: boolean;
  italic?: boolean;
  fontSize?: number;
  face?: string;
  stroke?: number;
  strokeColor?: string;
  filters?: FilterInfoData[];
}

class Matrix {
  a = 1;
  b = 0;
  c = 0;
  d = 1;
  tx = 0;
  ty = 0;

  /** Rounds the position, because images look blurred between whole pixels. */
  read({ a = 1, b = 0, c = 0, d = 1, x = 0, y = 0 }: TransformData): void {
    Object.assign(this, { a, b, c, d, tx: Math.round(x), ty: Math.round(y) });
  }
}

export class AppUiImageInfo {
  name: string | null = null;
  texture: unknown = null;
  x = 0;
  y = 0;
  width = 0;
  height = 0;
  readonly transform = new Matrix();

  parse(source: ImageInfoData): this {
    const { name, texture, x, y, width, height } = source;
    this.transform.read(source);
    return Object.assign(this, { name, texture, x, y, width, height });
  }
  reset(): this {
    return Object.assign(this, { name: null, texture: null, x: 0, y: 0, width: 0, height: 0 });
  }
}

export class AppUiFilterInfo {
  filterName: string | null = null;
  blur = 0;
  offsetX = 0;
  offsetY = 0;
  color: string | null = null;

  parse({ name, blur, offX, offY, color }: FilterInfoData): this {
    return Object.assign(this, { filterName: name, blur, offsetX: offX, offsetY: offY, color });
  }
  reset(): this {
    return Object.assign(this, { filterName: null, blur: 0, offsetX: 0, offsetY: 0, color: null });
  }
}

export class AppUiSymbolInfo {
  path: string | null = null;
  name: string | null = null;
  width = 0;
  height = 0;
  readonly transform = new Matrix();

  parse(source: SymbolInfoData): this {
    const { path, name, width, height } = source;
    this.transform.read(source);
    return Object.assign(this, { path, name, width, height });
  }
  reset(): this {
    return Object.assign(this, { path: null, name: null, width: 0, height: 0 });
  }
}

export class AppUiTextFieldInfo {
  name = '';
  width = 0;
  height = 0;
  border = false;
  text = '';
  textType = '';
  align = '';
  fillColor: string | null = null;
  bold = false;
  italic = false;
  fontSize = 0;
  face = '';
  stroke = 0;
  strokeColor: string | null = null;
  readonly transform = new Matrix();
  readonly filterList: AppUiFilterInfo[] = [];

  parse(source: TextInfoData): this {
    const { width = 0, height = 0, color, filters = [] } = source;
    const { name, border, text, textType, align, bold, italic, fontSize, face, stroke, strokeColor } = source;
    this.transform.read(source);
    Object.assign(this, {
      name,
      border,
      text,
      textType,
      align,
      bold,
      italic,
      fontSize,
      face,
      stroke,
      strokeColor,
    });
    this.width = Math.round(width);
    this.height = Math.round(height);
    this.fillColor = color ?? null;
    filters.forEach((filter, i) => {
      this.filterList[i] = ObjectPool.fromPool(AppUiFilterInfo).parse(filter);
    });
    return this;
  }
  /** Clears the filters and the size. `parse` overwrites the other members. */
  reset(): this {
    for (const filter of this.filterList.splice(0)) ObjectPool.toPool(filter);
    this.width = this.height = 0;
    return this;
  }
}

/** `parse` appends frames. Call `reset` first to replace them. */
export class MovieClipFrameInfo {
  frameRate = 24;
  readonly frameInfo: AppUiImageInfo[] = [];

  parse({ frames, frameRate }: { frames: ImageInfoData[]; frameRate: number }): this {
    this.frameRate = frameRate;
    for (const frame of frames) this.frameInfo.push(ObjectPool.fromPool(AppUiImageInfo).parse(frame));
    return this;
  }
  reset(): this {
    for (const frame of this.frameInfo.splice(0)) ObjectPool.toPool(frame);
    this.frameRate = 24;
    return this;
  }
}
