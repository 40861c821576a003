// Polygons that rotate around a pivot. Their points are reused: read them before the next call.

import { Matrix2D, Point } from '../../../base/point';
import { MathUtil } from './mathUtil';

/** Base class of polygons that rotate around a pivot. */
export class BaseVirtua {
  protected _pivotX = 0;
  protected _pivotY = 0;
  /** One matrix per vertex, which moves the pivot to the vertex. */
  protected readonly _matrices: Matrix2D[] = [];
  protected readonly _points: Point[] = [];
  private _angle = 0;
  private _radian = 0;

  constructor(vertexCount: number) {
    for (let i = 0; i < vertexCount; i++) {
      this._matrices.push(new Matrix2D());
      this._points.push(new Point());
    }
  }

  get vertexLen(): number {
    return this._points.length;
  }

  /** Sets the pivot. */
  pviot(x: number, y: number, update = true): void {
    this._pivotX = x;
    this._pivotY = y;
    if (update) this.update();
  }

  get angle(): number {
    return this._angle;
  }
  set angle(degrees: number) {
    this._angle = degrees;
    this.radian = MathUtil.A2R(degrees);
  }

  get radian(): number {
    return this._radian;
  }
  /** Set it only once after `update`, because it adds to the current rotation. */
  set radian(radians: number) {
    this._radian = radians;
    if (radians !== 0) this.rotate(radians);
  }

  /** Like `rotate`, in degrees. */
  rotation(degrees: number): void {
    this.rotate(MathUtil.A2R(degrees));
  }

  /** Adds to previous rotations. Doesn't change `angle` and `radian`. */
  rotate(radians: number): void {
    for (const matrix of this._matrices) matrix.rotate(radians);
  }

  /** Returns the vertex relative to the pivot. */
  getPointN(i: number): Point {
    return this._matrices[i].transformPoint(0, 0, this._points[i]);
  }

  clear(): void {
    for (const point of this._points) point.setTo(0, 0);
    for (const matrix of this._matrices) matrix.identity();
  }

  /** Sets the matrices to the vertices without rotation. */
  update(): void {}

  // All below is unused so far, meant for callers that need the pivot.
  get pviotX(): number {
    return this._pivotX;
  }
  get pviotY(): number {
    return this._pivotY;
  }
}

/** Rectangle that rotates around a pivot. Its vertices are the top left, top right, bottom right and bottom left corner. */
export class RectVir extends BaseVirtua {
  x = 0;
  y = 0;
  width = 0;
  height = 0;

  constructor() {
    super(4);
  }

  setData(x: number, y: number, width: number, height: number, pivotX = 0, pivotY = 0): void {
    this.pviot(pivotX, pivotY, /* update */ false);
    this.size(width, height, /* update */ false);
    this.pos(x, y);
    this.update();
  }

  size(width: number, height: number, update = true): void {
    this.width = width;
    this.height = height;
    if (update) this.update();
  }

  pos(x: number, y: number): void {
    this.x = x;
    this.y = y;
  }

  override update(): void {
    const left = -this._pivotX;
    const top = -this._pivotY;
    const [a, b, c, d] = this._matrices;
    a.identity().translate(left, top);
    b.identity().translate(left + this.width, top);
    c.identity().translate(left + this.width, top + this.height);
    d.identity().translate(left, top + this.height);
  }

  /** Returns the vertex relative to the origin, whereas `getPointN` returns it relative to the pivot. */
  getPoint(i: number): Point {
    const point = this.getPointN(i);
    return point.setTo(point.x + this.x, point.y + this.y);
  }

  getPointAll(): readonly Point[] {
    // Updates the reused points.
    for (let i = 0; i < this.vertexLen; i++) this.getPoint(i);
    return this._points;
  }

  // All below is unused so far, meant for callers with position and size in one object.
  setRect(rect: { x: number; y: number; width: number; height: number }, pivotX = 0, pivotY = 0): void {
    this.setData(rect.x, rect.y, rect.width, rect.height, pivotX, pivotY);
  }
}
