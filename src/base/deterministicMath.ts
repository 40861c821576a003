// Sine, cosine and arctangent that only use the basic operations. The built-in functions differ in the last bit between
// browsers, which is enough to change the result of a replayed battle.

const HALF_PI = Math.PI / 2;
// Pi / 2 in two parts, so that subtracting multiples of it keeps its precision.
const HALF_PI_HIGH = 1.5707963267341256;
const HALF_PI_LOW = 6.077100506506192e-11;

// Coefficients of polynomials in x * x, lowest power first.
const SIN = [
  -0.16666666666666632, 0.00833333333332249, -0.0001984126982985795, 2.7557313707070068e-6,
  -2.5050760253406863e-8, 1.58969099521155e-10,
];
const COS = [
  0.0416666666666666, -0.001388888888887411, 2.480158728947673e-5, -2.7557314351390663e-7,
  2.087572321298175e-9, -1.1359647557788195e-11,
];

function polynomial(coefficients: readonly number[], value: number): number {
  let sum = 0;
  for (let i = coefficients.length - 1; i >= 0; i--) sum = coefficients[i] + value * sum;
  return sum;
}

function sinNearZero(x: number): number {
  const z = x * x;
  return x + x * z * polynomial(SIN, z);
}

function cosNearZero(x: number): number {
  const z = x * x;
  return 1 - (0.5 * z - z * z * polynomial(COS, z));
}

/** Returns the sine of x plus `quarters` quarter turns. */
function shiftedSine(x: number, quarters: number): number {
  if (!Number.isFinite(x)) return Number.NaN;
  const quarterTurns = Math.round(x / HALF_PI);
  const remainder = x - quarterTurns * HALF_PI_HIGH - quarterTurns * HALF_PI_LOW;
  // 0 to 3, also for negative angles.
  switch ((((quarterTurns + quarters) % 4) + 4) % 4) {
    case 0:
      return sinNearZero(remainder);
    case 1:
      return cosNearZero(remainder);
    case 2:
      return -sinNearZero(remainder);
    default:
      return -cosNearZero(remainder);
  }
}

export function sin(x: number): number {
  return shiftedSine(x, 0);
}

export function cos(x: number): number {
  return shiftedSine(x, 1);
}

const ATAN = [
  0.3333333333333293, -0.19999999999876483, 0.14285714272503466, -0.11111110405462356, 0.09090887133436507,
  -0.0769187620504483, 0.06661073137387531, -0.058335701337905735, 0.049768779946159324,
  -0.036531572744216916, 0.016285820115365782,
];

/** Returns the arctangent for 0 <= x <= 1. */
function atanUnit(x: number): number {
  // Near 1 the polynomial is inaccurate, so the angle is calculated relative to pi / 4.
  const isNearOne = x > 0.4375;
  const t = isNearOne ? (x - 1) / (x + 1) : x;
  const z = t * t;
  const angle = t - t * z * polynomial(ATAN, z);
  return isNearOne ? Math.PI / 4 + angle : angle;
}

export function atan2(y: number, x: number): number {
  if (Number.isNaN(x) || Number.isNaN(y)) return Number.NaN;
  const absX = Math.abs(x);
  const absY = Math.abs(y);
  if (absX === 0 && absY === 0) return 0;
  let angle = absY <= absX ? atanUnit(absY / absX) : HALF_PI - atanUnit(absX / absY);
  if (x < 0) angle = Math.PI - angle;
  return y < 0 ? -angle : angle;
}
