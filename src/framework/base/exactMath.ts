// Sine, cosine and arc tangent from the four basic operations alone. The built-in ones differ in the last bit
// between browsers, which is enough to make a repeated battle end otherwise.

const HALF_PI = Math.PI / 2;
// Pi / 2 in two parts, so that subtracting multiples of it keeps its precision.
const HALF_PI_HIGH = 1.5707963267341256;
const HALF_PI_LOW = 6.077100506506192e-11;

function sinPart(x: number): number {
  const z = x * x;
  const tail =
    8.33333333332248946124e-3 +
    z *
      (-1.98412698298579493134e-4 +
        z * (2.75573137070700676789e-6 + z * (-2.50507602534068634195e-8 + z * 1.58969099521155010221e-10)));
  return x + x * z * (-1.66666666666666324348e-1 + z * tail);
}

function cosPart(x: number): number {
  const z = x * x;
  const tail =
    4.16666666666666019037e-2 +
    z *
      (-1.38888888888741095749e-3 +
        z *
          (2.48015872894767294178e-5 +
            z *
              (-2.75573143513906633035e-7 +
                z * (2.0875723212981748279e-9 - z * 1.13596475577881948265e-11))));
  return 1 - (0.5 * z - z * z * tail);
}

/** Value of the sine `quarters` quarter turns further on. */
function wave(x: number, quarters: number): number {
  if (!Number.isFinite(x)) return Number.NaN;
  const turns = Math.round(x / HALF_PI);
  const rest = x - turns * HALF_PI_HIGH - turns * HALF_PI_LOW;
  switch ((((turns + quarters) % 4) + 4) % 4) {
    case 0:
      return sinPart(rest);
    case 1:
      return cosPart(rest);
    case 2:
      return -sinPart(rest);
    default:
      return -cosPart(rest);
  }
}

export function sin(x: number): number {
  return wave(x, 0);
}

export function cos(x: number): number {
  return wave(x, 1);
}

const ATAN = [
  3.33333333333329318027e-1, -1.99999999998764832476e-1, 1.42857142725034663711e-1, -1.1111110405462355788e-1,
  9.09088713343650656196e-2, -7.69187620504482999495e-2, 6.66107313738753120669e-2,
  -5.83357013379057348645e-2, 4.97687799461593236017e-2, -3.6531572744216915527e-2, 1.62858201153657823623e-2,
];

/** Arc tangent of 0 <= x <= 1. */
function atanUnit(x: number): number {
  // Near 1 the series is slow: measure from pi / 4 instead.
  const shifted = x > 0.4375;
  const t = shifted ? (x - 1) / (x + 1) : x;
  const z = t * t;
  let sum = 0;
  for (let i = ATAN.length - 1; i >= 0; i--) sum = ATAN[i] + z * sum;
  const angle = t - t * z * sum;
  return shifted ? Math.PI / 4 + angle : angle;
}

export function atan2(y: number, x: number): number {
  if (Number.isNaN(x) || Number.isNaN(y)) return Number.NaN;
  const ax = Math.abs(x);
  const ay = Math.abs(y);
  if (ax === 0 && ay === 0) return 0;
  let angle = ay <= ax ? atanUnit(ay / ax) : HALF_PI - atanUnit(ax / ay);
  if (x < 0) angle = Math.PI - angle;
  return y < 0 ? -angle : angle;
}
