import { cos, sin } from './deterministicMath';
import { Point } from './point';

interface XY {
  x: number;
  y: number;
}

export const PointUtils = {
  distance(a: XY, b: XY): number {
    return Math.sqrt(PointUtils.distance2(a, b));
  },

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

  /** Degrees, clockwise on the screen. */
  rotate(a: XY, degrees: number, out = new Point()): Point {
    const angle = (degrees * Math.PI) / 180;
    const s = sin(angle);
    const c = cos(angle);
    return out.setTo(a.x * c - a.y * s, a.x * s + a.y * c);
  },

  /** Moves the point a step; true when it has landed exactly on the target. */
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

  /** The place at t (0 to 1) on the curve from a to c that b pulls. */
  bezier2(a: XY, b: XY, c: XY, t: number, out = new Point()): Point {
    const u = 1 - t;
    return out.setTo(
      u * u * a.x + 2 * u * t * b.x + t * t * c.x,
      u * u * a.y + 2 * u * t * b.y + t * t * c.y,
    );
  },

  /** A rectangle around `center`, turned by `angle` (radians), against a circle. */
  isRectCircleIntersect(
    center: XY,
    width: number,
    height: number,
    angle: number,
    circle: XY,
    radius: number,
  ): boolean {
    const s = sin(-angle);
    const c = cos(-angle);
    const dx = circle.x - center.x;
    const dy = circle.y - center.y;
    const x = Math.max(0, Math.abs(dx * c - dy * s) - width / 2);
    const y = Math.max(0, Math.abs(dx * s + dy * c) - height / 2);
    return x * x + y * y <= radius * radius;
  },

  // Unused so far: for code that compares directions.
  dotProduct(a: XY, b: XY): number {
    return a.x * b.x + a.y * b.y;
  },
};
