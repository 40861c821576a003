import { Graphics } from 'pixi.js';
import { Node } from './node';

interface ShapeStyle {
  /** "#rrggbb" or "#rrggbbaa"; absent: not filled. */
  color?: string;
  line?: { width: number; color: string };
}

/** Simple forms drawn by code. */
export class ShapeNode extends Node {
  private _shape = new Graphics();

  constructor() {
    super();
    this.view.addChild(this._shape);
  }

  override destroy(children = true): void {
    if (this.destroyed) return;
    super.destroy(children);
    // Its memory on the graphics card goes at once. Who still draws on the node draws for nobody.
    this._shape.destroy();
    this._shape = new Graphics();
  }

  clear(): this {
    this._shape.clear();
    return this;
  }

  drawRect(x: number, y: number, width: number, height: number, style: ShapeStyle, radius = 0): this {
    if (radius > 0) this._shape.roundRect(x, y, width, height, radius);
    else this._shape.rect(x, y, width, height);
    return this.paint(style);
  }

  drawEllipse(x: number, y: number, halfWidth: number, halfHeight: number, style: ShapeStyle): this {
    this._shape.ellipse(x, y, halfWidth, halfHeight);
    return this.paint(style);
  }

  /** x and y of the corners in turn. */
  drawPolygon(points: number[], style: ShapeStyle): this {
    this._shape.poly(points);
    return this.paint(style);
  }

  private paint(style: ShapeStyle): this {
    if (style.color) this._shape.fill(style.color);
    if (style.line) this._shape.stroke({ width: style.line.width, color: style.line.color, join: 'round' });
    return this;
  }
}
