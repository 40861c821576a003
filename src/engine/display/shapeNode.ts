import { Graphics } from 'pixi.js';
import { Node } from './node';

interface ShapeStyle {
  /** Fill colour, "#rrggbb" or "#rrggbbaa". Absent: not filled. */
  color?: string;
  line?: { width: number; color: string };
}

/** Draws rectangles, ellipses and polygons. */
export class ShapeNode extends Node {
  private _graphics = new Graphics();

  constructor() {
    super();
    this.view.addChild(this._graphics);
  }

  override get alpha(): number {
    return super.alpha;
  }
  /** Transparent shapes aren't drawn, but still receive clicks. For images, `QuadBatcher` takes care of this. */
  override set alpha(value: number) {
    super.alpha = value;
    this._graphics.renderable = value > 0;
  }

  override destroy(children = true): void {
    if (this.destroyed) return;
    super.destroy(children);
    // Frees the GPU memory immediately. Late drawing calls go to an unused object.
    this._graphics.destroy();
    this._graphics = new Graphics();
  }

  clear(): this {
    this._graphics.clear();
    return this;
  }

  /** Scales the drawing. Unlike drawing it again, this doesn't make the renderer rebuild its draw commands. */
  stretch(scaleX: number, scaleY: number): void {
    this._graphics.scale.set(scaleX, scaleY);
  }

  drawRect(x: number, y: number, width: number, height: number, style: ShapeStyle, radius = 0): this {
    if (radius > 0) this._graphics.roundRect(x, y, width, height, radius);
    else this._graphics.rect(x, y, width, height);
    return this.paint(style);
  }

  drawEllipse(x: number, y: number, halfWidth: number, halfHeight: number, style: ShapeStyle): this {
    this._graphics.ellipse(x, y, halfWidth, halfHeight);
    return this.paint(style);
  }

  /** `points`: x1, y1, x2, y2, … */
  drawPolygon(points: number[], style: ShapeStyle): this {
    this._graphics.poly(points);
    return this.paint(style);
  }

  private paint(style: ShapeStyle): this {
    if (style.color) this._graphics.fill(style.color);
    if (style.line)
      this._graphics.stroke({ width: style.line.width, color: style.line.color, join: 'round' });
    return this;
  }
}
