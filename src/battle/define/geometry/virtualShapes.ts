// Polygons that rotate around a pivot. Their points are reused: read them before the next call.

import { cos, sin } from '../../../base/deterministicMath';
import { Point } from '../../../base/point';
import { MathUtil } from './mathUtil';

/** Base class of polygons that rotate around a pivot. */
export class BaseVirtua {
  protected _pivotX = 0;
  protected _pivotY = 0;
  /** Vertices relative to the pivot, with all rotations. */
  protected readonly _vertices: Point[] = [];
  /** Results of `getPointN` and `getPoint`. */
  protected readonly _points: Point[] = [];
  private _angle = 0;
  private _radian = 0;

  constructor(vertexCount: number) {
    for (let i = 0; i < vertexCount; i++) {
      this._vertices.push(new Point());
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

  // All of these turn the shape further, clockwise on the screen. Only `update` returns it to its original angle.

  /** Rotation in degrees that was set last. Doesn't include `rotation` and `rotate`. */
  get angle(): number {
    return this._angle;
  }
  set angle(degrees: number) {
    this._angle = degrees;
    this.radian = MathUtil.A2R(degrees);
  }
  /** Like `angle`, in radians. */
  get radian(): number {
    return this._radian;
  }
  set radian(radians: number) {
    this._radian = radians;
    if (radians !== 0) this.rotate(radians);
  }
  rotation(degrees: number): void {
    this.rotate(MathUtil.A2R(degrees));
  }
  rotate(radians: number): void {
    const sine = sin(radians);
    const cosine = cos(radians);
    for (const vertex of this._vertices)
      vertex.setTo(vertex.x * cosine - vertex.y * sine, vertex.x * sine + vertex.y * cosine);
  }

  /** Returns a vertex relative to the pivot. */
  getPointN(i: number): Point {
    return this._points[i].copyFrom(this._vertices[i]);
  }

  clear(): void {
    for (const point of [...this._points, ...this._vertices]) point.setTo(0, 0);
  }

  /** Sets the vertices, without rotation. */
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
    const right = left + this.width;
    const bottom = top + this.height;
    const [topLeft, topRight, bottomRight, bottomLeft] = this._vertices;
    topLeft.setTo(left, top);
    topRight.setTo(right, top);
    bottomRight.setTo(right, bottom);
    bottomLeft.setTo(left, bottom);
  }

  /** Returns the vertex relative to the origin, whereas `getPointN` returns it relative to the pivot. */
  getPoint(i: number): Point {
    return this.getPointN(i).add(this);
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
