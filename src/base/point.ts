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
