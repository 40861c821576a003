import { atan2, cos, sin } from '../../../base/deterministicMath';

export interface XY {
  x: number;
  y: number;
}

/** Angles and distances. Angles in degrees are measured clockwise on the screen, from +x to +y. */
export const MathUtil = {
  /** Radians to degrees. */
  R2A: (radians: number): number => (radians * 180) / Math.PI,
  /** Degrees to radians. */
  A2R: (degrees: number): number => (degrees * Math.PI) / 180,

  /** Normalizes an angle to 0 <= a < 360. */
  normAngle(a: number): number {
    const remainder = a % 360;
    return remainder < 0 ? remainder + 360 : remainder + 0; // + 0 converts -0 to 0.
  },

  // Functions with "dis" in their name measure between two points.
  disSquare(x1: number, y1: number, x2: number, y2: number): number {
    const x = x2 - x1;
    const y = y2 - y1;
    return x * x + y * y;
  },
  distance: (x1: number, y1: number, x2: number, y2: number): number =>
    Math.sqrt(MathUtil.disSquare(x1, y1, x2, y2)),
  disPointSquare: (p: XY, q: XY): number => MathUtil.disSquare(p.x, p.y, q.x, q.y),

  getPointRadian: (x: number, y: number): number => atan2(y, x),
  getPointAngle: (x: number, y: number): number => MathUtil.R2A(atan2(y, x)),
  getDisRadian: (x1: number, y1: number, x2: number, y2: number): number => atan2(y2 - y1, x2 - x1),
  getDisAngle: (x1: number, y1: number, x2: number, y2: number): number =>
    MathUtil.getPointAngle(x2 - x1, y2 - y1),

  getPointX: (radians: number, distance: number): number => cos(radians) * distance,
  getPointY: (radians: number, distance: number): number => sin(radians) * distance,

  /** Points on horizontal and vertical edges are inside. On slanted edges, the crossing test decides. */
  pInPolygon(x: number, y: number, vertices: readonly XY[]): boolean {
    let isInside = false;
    for (let i = 0; i < vertices.length; i++) {
      // The edge from the previous vertex to this one.
      const a = vertices[i];
      const b = vertices[i === 0 ? vertices.length - 1 : i - 1];
      if ((a.x === x && a.y === y) || (b.x === x && b.y === y)) return true;
      if (a.y === y && b.y === y && x >= Math.min(a.x, b.x) && x <= Math.max(a.x, b.x)) return true;
      if (a.x === x && b.x === x && y >= Math.min(a.y, b.y) && y <= Math.max(a.y, b.y)) return true;
      // Ray casting: a point is inside if an odd number of edges is to its right.
      const crossesY = a.y > y !== b.y > y;
      if (!crossesY) continue;
      const crossingX = ((b.x - a.x) * (y - a.y)) / (b.y - a.y) + a.x;
      if (x < crossingX) isInside = !isInside;
    }
    return isInside;
  },

  // All below is unused so far, meant for code that mirrors angles or measures shapes, and for random effects of the
  // view.
  /** Mirrors an angle at the vertical axis. */
  HMirrorAngle(a: number): number {
    const angle = MathUtil.normAngle(a);
    return angle <= 180 ? 180 - angle : 540 - angle;
  },

  symmetryAngle: (a: number): number => MathUtil.normAngle(a + 180),
  disPoint: (p: XY, q: XY): number => Math.sqrt(MathUtil.disPointSquare(p, q)),
  getPointXY(radians: number, distance: number, origin?: XY | null, out: XY = { x: 0, y: 0 }): XY {
    const x = cos(radians) * distance;
    const y = sin(radians) * distance;
    out.x = origin ? x + origin.x : x;
    out.y = origin ? y + origin.y : y;
    return out;
  },

  clamp(value: number, low = 0, high = 1): number {
    if (Number.isNaN(value)) return 0;
    if (value > high) return high;
    return Math.max(value, low);
  },
  lerp: (a: number, b: number, t: number): number => a + t * (b - a),

  triangleArea: (a: XY, b: XY, c: XY): number =>
    Math.abs(0.5 * (a.x * b.y + b.x * c.y + c.x * a.y - b.x * a.y - c.x * b.y - a.x * c.y)),

  /** The comparison has no tolerance, so rounding can exclude points with fractions. */
  pInQuadRangle(p: XY, a: XY, b: XY, c: XY, d: XY): boolean {
    const area = MathUtil.triangleArea;
    return area(a, b, p) + area(b, c, p) + area(c, d, p) + area(d, a, p) === area(a, b, c) + area(c, d, a);
  },

  // biome-ignore lint/plugin: not the battle's random numbers, because no rule depends on it
  random: (max: number, min = 0): number => min + Math.random() * (max - min),
  getProb: (chance: number, max: number, min = 0): boolean => MathUtil.random(max, min) <= chance,
};
