import { cos, sin } from './deterministicMath';

const MAX_POOLED = 1000;

/** A mutable point. `create` takes it from a pool, and `recover` returns it. */
export class Point {
  private static readonly _pool: Point[] = [];

  constructor(
    public x = 0,
    public y = 0,
  ) {}

  static create(x = 0, y = 0): Point {
    return (Point._pool.pop() ?? new Point()).setTo(x, y);
  }

  /** Returns the point to the pool. It must not be used afterwards. */
  recover(): void {
    if (Point._pool.length < MAX_POOLED) Point._pool.push(this);
  }

  setTo(x: number, y: number): this {
    this.x = x;
    this.y = y;
    return this;
  }

  copyFrom(other: { x: number; y: number }): this {
    return this.setTo(other.x, other.y);
  }

  clone(): Point {
    return new Point(this.x, this.y);
  }

  add(other: { x: number; y: number }): this {
    return this.setTo(this.x + other.x, this.y + other.y);
  }

  sub(other: { x: number; y: number }): this {
    return this.setTo(this.x - other.x, this.y - other.y);
  }

  mul(factor: number): this {
    return this.setTo(this.x * factor, this.y * factor);
  }

  dot(other: { x: number; y: number }): number {
    return this.x * other.x + this.y * other.y;
  }

  get length(): number {
    return Math.sqrt(this.x * this.x + this.y * this.y);
  }

  /** Scales the vector to length 1. Does nothing if its length is 0. */
  normalize(): this {
    const length = this.length;
    return length > 0 ? this.setTo(this.x / length, this.y / length) : this;
  }
}

/** 2D transform: x' = a x + c y + tx, y' = b x + d y + ty. Each operation is applied after the previous ones. */
export class Matrix2D {
  a = 1;
  b = 0;
  c = 0;
  d = 1;
  tx = 0;
  ty = 0;

  identity(): this {
    return this.setTo(1, 0, 0, 1, 0, 0);
  }

  setTo(a: number, b: number, c: number, d: number, tx: number, ty: number): this {
    this.a = a;
    this.b = b;
    this.c = c;
    this.d = d;
    this.tx = tx;
    this.ty = ty;
    return this;
  }

  translate(x: number, y: number): this {
    this.tx += x;
    this.ty += y;
    return this;
  }

  scale(x: number, y: number): this {
    return this.setTo(this.a * x, this.b * y, this.c * x, this.d * y, this.tx * x, this.ty * y);
  }

  /** `angle` is in radians, clockwise on the screen. */
  rotate(angle: number): this {
    const sine = sin(angle);
    const cosine = cos(angle);
    const { a, b, c, d, tx, ty } = this;
    return this.setTo(
      a * cosine - b * sine,
      a * sine + b * cosine,
      c * cosine - d * sine,
      c * sine + d * cosine,
      tx * cosine - ty * sine,
      tx * sine + ty * cosine,
    );
  }

  transformPoint(x: number, y: number, out: Point = new Point()): Point {
    return out.setTo(this.a * x + this.c * y + this.tx, this.b * x + this.d * y + this.ty);
  }
}
