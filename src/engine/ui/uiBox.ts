// Place and size of a UI object, and how its display node stands for them.

import { Node } from '../display/node';

export abstract class UIBox {
  readonly node: Node;
  /** Size in the package, before anything was resized. */
  sourceWidth = 0;
  sourceHeight = 0;
  minWidth = 0;
  minHeight = 0;
  private _x = 0;
  private _y = 0;
  private _width = 0;
  private _height = 0;
  private _pivotX = 0;
  private _pivotY = 0;
  private _anchor = false;

  constructor() {
    this.node = this.createNode();
    this.node.owner = this;
  }

  /** The display object; a subclass brings its own kind. */
  protected createNode(): Node {
    return new Node();
  }
  get displayObject(): Node {
    return this.node;
  }

  /** Called once for each change. */
  protected abstract onMoved(dx: number, dy: number): void;
  protected abstract onResized(dWidth: number, dHeight: number): void;

  get x(): number {
    return this._x;
  }
  set x(value: number) {
    this.setXY(value, this.y);
  }
  get y(): number {
    return this._y;
  }
  set y(value: number) {
    this.setXY(this.x, value);
  }
  setXY(x: number, y: number): void {
    const dx = x - this._x;
    const dy = y - this._y;
    if (dx === 0 && dy === 0) return;
    this._x = x;
    this._y = y;
    this.handlePositionChanged();
    this.onMoved(dx, dy);
  }

  /** Left and upper edge, wherever the anchor is. */
  get xMin(): number {
    return this._anchor ? this.x - this._pivotX * this._width : this.x;
  }
  set xMin(value: number) {
    this.setEdges(value, this.yMin);
  }
  get yMin(): number {
    return this._anchor ? this.y - this._pivotY * this._height : this.y;
  }
  set yMin(value: number) {
    this.setEdges(this.xMin, value);
  }
  setEdges(left: number, top: number): void {
    this.setXY(this.x + left - this.xMin, this.y + top - this.yMin);
  }

  get width(): number {
    return this._width;
  }
  set width(value: number) {
    this.setSize(value, this._height);
  }
  get height(): number {
    return this._height;
  }
  set height(value: number) {
    this.setSize(this._width, value);
  }
  setSize(width: number, height: number): void {
    const w = Math.max(this.minWidth, width);
    const h = Math.max(this.minHeight, height);
    if (w === this._width && h === this._height) return;
    const dWidth = w - this._width;
    const dHeight = h - this._height;
    this._width = w;
    this._height = h;
    this.handleSizeChanged();
    this.handlePositionChanged();
    this.onResized(dWidth, dHeight);
  }
  get actualWidth(): number {
    return this._width * Math.abs(this.node.scaleX);
  }
  get actualHeight(): number {
    return this._height * Math.abs(this.node.scaleY);
  }

  get pivotX(): number {
    return this._pivotX;
  }
  get pivotY(): number {
    return this._pivotY;
  }
  /** Shares of the size. As anchor the pivot is also what x and y tell. */
  setPivot(x: number, y: number, anchor = this._anchor): void {
    this._pivotX = x;
    this._pivotY = y;
    this._anchor = anchor;
    this.handlePositionChanged();
  }
  get pivotAsAnchor(): boolean {
    return this._anchor;
  }

  protected handlePositionChanged(): void {
    const px = this._pivotX * this._width;
    const py = this._pivotY * this._height;
    const { node } = this;
    if (px !== node.anchorOffsetX) node.anchorOffsetX = px;
    if (py !== node.anchorOffsetY) node.anchorOffsetY = py;
    node.x = this._anchor ? this._x : this._x + px;
    node.y = this._anchor ? this._y : this._y + py;
  }

  protected handleSizeChanged(): void {
    this.node.width = this._width;
    this.node.height = this._height;
  }
}
