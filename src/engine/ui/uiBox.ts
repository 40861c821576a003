import { Node } from '../display/node';

/** Position and size of a UI object, and their mapping to its display node. */
export abstract class UIBox {
  readonly node: Node;
  /** Size in the package, before any resizing. */
  designWidth = 0;
  designHeight = 0;
  minWidth = 0;
  minHeight = 0;
  private _x = 0;
  private _y = 0;
  private _width = 0;
  private _height = 0;
  private _pivotX = 0;
  private _pivotY = 0;
  private _pivotIsAnchor = false;

  constructor() {
    this.node = this.createNode();
    this.node.owner = this;
  }

  /** Creates the display node. Subclasses return their own type. */
  protected createNode(): Node {
    return new Node();
  }
  get displayObject(): Node {
    return this.node;
  }

  /** Called after each change. */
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

  /** Left and top edge, whether or not there is an anchor. */
  get xMin(): number {
    return this._pivotIsAnchor ? this.x - this._pivotX * this._width : this.x;
  }
  set xMin(value: number) {
    this.setTopLeft(value, this.yMin);
  }
  get yMin(): number {
    return this._pivotIsAnchor ? this.y - this._pivotY * this._height : this.y;
  }
  set yMin(value: number) {
    this.setTopLeft(this.xMin, value);
  }
  setTopLeft(left: number, top: number): void {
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
    const newWidth = Math.max(this.minWidth, width);
    const newHeight = Math.max(this.minHeight, height);
    if (newWidth === this._width && newHeight === this._height) return;
    const dWidth = newWidth - this._width;
    const dHeight = newHeight - this._height;
    this._width = newWidth;
    this._height = newHeight;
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
  /**
   * Sets the centre of rotation and scaling, as a fraction of the size. With `isAnchor`, x and y are the position of this
   * centre instead of the top left corner.
   */
  setPivot(x: number, y: number, isAnchor = this._pivotIsAnchor): void {
    this._pivotX = x;
    this._pivotY = y;
    this._pivotIsAnchor = isAnchor;
    this.handlePositionChanged();
  }
  get pivotAsAnchor(): boolean {
    return this._pivotIsAnchor;
  }

  protected handlePositionChanged(): void {
    const pivotOffsetX = this._pivotX * this._width;
    const pivotOffsetY = this._pivotY * this._height;
    const { node } = this;
    if (pivotOffsetX !== node.anchorOffsetX) node.anchorOffsetX = pivotOffsetX;
    if (pivotOffsetY !== node.anchorOffsetY) node.anchorOffsetY = pivotOffsetY;
    node.x = this._pivotIsAnchor ? this._x : this._x + pivotOffsetX;
    node.y = this._pivotIsAnchor ? this._y : this._y + pivotOffsetY;
  }

  protected handleSizeChanged(): void {
    this.node.width = this._width;
    this.node.height = this._height;
  }
}
