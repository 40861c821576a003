import { cos, sin } from './deterministicMath';
import { Point } from './point';

interface XY {
  x: number;
  y: number;
}

/** Functions for points and vectors. Those with `out` write their result to it, by default a new point. */
export const PointUtils = {
  distance(a: XY, b: XY): number {
    return Math.sqrt(PointUtils.distance2(a, b));
  },

  /** Returns the squared distance, which needs no square root. */
  distance2(a: XY, b: XY): number {
    const x = a.x - b.x;
    const y = a.y - b.y;
    return x * x + y * y;
  },

  add(a: XY, b: XY, out = new Point()): Point {
    return out.setTo(a.x + b.x, a.y + b.y);
  },

  substract(a: XY, b: XY, out = new Point()): Point {
    return out.setTo(a.x - b.x, a.y - b.y);
  },

  scale(a: XY, factor: number, out = new Point()): Point {
    return out.setTo(a.x * factor, a.y * factor);
  },

  /** Rotates around the origin, clockwise on the screen. */
  rotate(a: XY, degrees: number, out = new Point()): Point {
    const angle = (degrees * Math.PI) / 180;
    const sine = sin(angle);
    const cosine = cos(angle);
    return out.setTo(a.x * cosine - a.y * sine, a.x * sine + a.y * cosine);
  },

  /** Moves `point` by `step` towards the target. Returns true if it has arrived. */
  moveToTarget(point: XY, target: XY, step: number): boolean {
    const x = target.x - point.x;
    const y = target.y - point.y;
    const distance = Math.sqrt(x * x + y * y);
    if (distance <= step) {
      point.x = target.x;
      point.y = target.y;
      return true;
    }
    point.x += (x / distance) * step;
    point.y += (y / distance) * step;
    return false;
  },

  /** Returns the point at t (0 to 1) on the quadratic Bézier curve from a to c with control point b. */
  bezier2(a: XY, b: XY, c: XY, t: number, out = new Point()): Point {
    const u = 1 - t;
    return out.setTo(
      u * u * a.x + 2 * u * t * b.x + t * t * c.x,
      u * u * a.y + 2 * u * t * b.y + t * t * c.y,
    );
  },

  /** Checks if a rectangle overlaps a circle. The rectangle is rotated around its `center` by `angle` radians. */
  isRectCircleIntersect(
    center: XY,
    width: number,
    height: number,
    angle: number,
    circle: XY,
    radius: number,
  ): boolean {
    const sine = sin(-angle);
    const cosine = cos(-angle);
    const dx = circle.x - center.x;
    const dy = circle.y - center.y;
    // Position of the circle if the rectangle is turned back, relative to its centre.
    const localX = dx * cosine - dy * sine;
    const localY = dx * sine + dy * cosine;
    const distanceX = Math.max(0, Math.abs(localX) - width / 2);
    const distanceY = Math.max(0, Math.abs(localY) - height / 2);
    return distanceX * distanceX + distanceY * distanceY <= radius * radius;
  },

  // All below is unused so far, meant for code that compares directions.
  dotProduct(a: XY, b: XY): number {
    return a.x * b.x + a.y * b.y;
  },
};
