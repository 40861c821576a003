// Areas that check whether they contain a point. Each kind has one shared instance: set its owner and data before each
// use, and don't store it.

import { Point } from '../../../base/point';
import { SinglonUtil } from '../../../base/singlon';
import { MathUtil, type XY } from './mathUtil';
import { RectVir } from './virtualShapes';

/** Values of `areaType` in skill scripts. */
export const ColliderType = { wholeField: 1, circle: 2, rect: 3, sector: 4 } as const;

/** Draws areas for debugging. */
interface DebugGraphics {
  circle(radius: number, color: number): void;
  polygon(points: readonly XY[], color: number): void;
  pie(radius: number, start: number, end: number, color: number): void;
  alpha: number;
  x: number;
  y: number;
}

/** An area, relative to its owner. */
export abstract class BaseCollider {
  protected readonly _owner = new Point();

  constructor(readonly type: number) {}

  setOwner(owner: XY): this {
    return this.setOwnerXY(owner.x, owner.y);
  }

  setOwnerXY(x: number, y: number): this {
    this._owner.setTo(x, y);
    return this;
  }

  contains(point: XY | null | undefined): boolean {
    return point ? this.containsXY(point.x, point.y) : false;
  }

  abstract containsXY(x: number, y: number): boolean;

  draw(graphics: DebugGraphics | null, color = 0xff0000, alpha = 1): void {
    if (!graphics) return;
    this.drawOutline(graphics, color);
    graphics.alpha = alpha;
    graphics.x = this._owner.x;
    graphics.y = this._owner.y;
  }

  /** Draws the outline of the area. */
  protected abstract drawOutline(graphics: DebugGraphics, color: number): void;
}

export class CircleCollider extends BaseCollider {
  private _radius = 0;

  constructor() {
    super(ColliderType.circle);
  }

  setData(radius: number): this {
    this._radius = radius;
    return this;
  }

  override containsXY(x: number, y: number): boolean {
    return MathUtil.disSquare(this._owner.x, this._owner.y, x, y) <= this._radius * this._radius;
  }

  protected override drawOutline(graphics: DebugGraphics, color: number): void {
    graphics.circle(this._radius, color);
  }
}

/** A rectangle rotated around its pivot, which is at the owner's position. */
export class RectCollider extends BaseCollider {
  private _width = 0;
  private _height = 0;
  private _angle = 0;
  private _pivotX = 0;
  private _pivotY = 0;
  /** True if the cached corners match the current data. Many points are checked with the same data. */
  private _areCornersValid = false;
  private readonly _rect = new RectVir();

  constructor() {
    super(ColliderType.rect);
  }

  setData(width: number, height: number, angle = 0, pivotX = 0, pivotY = 0): this {
    const normalizedAngle = MathUtil.normAngle(angle);
    const isUnchanged =
      this._width === width &&
      this._height === height &&
      this._angle === normalizedAngle &&
      this._pivotX === pivotX &&
      this._pivotY === pivotY;
    if (isUnchanged) return this;
    this._areCornersValid = false;
    this._width = width;
    this._height = height;
    this._angle = normalizedAngle;
    this._pivotX = pivotX;
    this._pivotY = pivotY;
    return this;
  }

  override containsXY(x: number, y: number): boolean {
    return MathUtil.pInPolygon(x, y, this.corners(this._owner.x, this._owner.y));
  }

  protected override drawOutline(graphics: DebugGraphics, color: number): void {
    graphics.polygon(this.corners(0, 0), color);
  }

  /** Returns the corners for a position of the owner, valid until the next call. */
  private corners(x: number, y: number): readonly Point[] {
    if (!this._areCornersValid) {
      this._rect.setData(x, y, this._width, this._height, this._pivotX, this._pivotY);
      this._rect.angle = this._angle;
      this._areCornersValid = true;
    }
    this._rect.pos(x, y);
    return this._rect.getPointAll();
  }
}

export class SectorCollider extends BaseCollider {
  private _start = 0;
  private _end = 0;
  private _radius = 0;

  constructor() {
    super(ColliderType.sector);
  }

  /** Angles in degrees with `start` < `end`. They may exceed a full turn. */
  setData(start: number, end: number, radius: number): this {
    this._start = start;
    this._end = end;
    this._radius = radius;
    return this;
  }

  override containsXY(x: number, y: number): boolean {
    const { x: ownerX, y: ownerY } = this._owner;
    if (MathUtil.disSquare(ownerX, ownerY, x, y) > this._radius * this._radius) return false;
    // Angles repeat every 360°, so compare the deviation from the centre of the sector.
    const centerAngle = (this._start + this._end) / 2;
    const deviation = MathUtil.normAngle(MathUtil.getDisAngle(ownerX, ownerY, x, y) - centerAngle);
    return Math.min(deviation, 360 - deviation) <= (this._end - this._start) / 2;
  }

  protected override drawOutline(graphics: DebugGraphics, color: number): void {
    graphics.pie(this._radius, this._start, this._end, color);
  }
}

export class ColliderFactory {
  static get me(): ColliderFactory {
    return SinglonUtil.getSinglon(ColliderFactory);
  }

  readonly circle = new CircleCollider();
  readonly rect = new RectCollider();
  readonly sector = new SectorCollider();

  // All below is unused so far, meant for callers that only know the type of an area.
  getCollider(type: number): BaseCollider | undefined {
    return [this.circle, this.rect, this.sector].find((collider) => collider.type === type);
  }
}
