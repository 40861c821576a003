// Snowy mountain pass: firs, ice and paw prints.

import { PAW } from '../paw';
import { transform } from '../svg';
import type { Biome } from './biome';
import { type Bezier, ellipse, GROUND_AREA, pointAlong, scatter } from './ground';

const fir = `
  <ellipse cx="7" cy="2" rx="28" ry="7" fill="#33528a" opacity=".28"/><rect x="-5" y="-12" width="10" height="15" rx="3" fill="#6b4a4a"/>
  <path d="M0 -88 L17 -58 H9 L25 -34 H14 L32 -8 Q0 2 -32 -8 L-14 -34 H-25 L-9 -58 H-17Z" fill="#3f8a86"/>
  <path d="M0 -88 L17 -58 H9 L25 -34 H14 L32 -8 Q18 -3 5 -3 Q12 -40 0 -88Z" fill="#296471"/>
  <path d="M0 -90 L16 -60 Q8 -64 3 -58 Q-4 -65 -9 -58 Q-12 -61 -17 -58Z M-10 -50 L-25 -34 Q-16 -37 -11 -31 Q-5 -38 2 -31 Q8 -37 22 -35 L10 -50 Q0 -44 -10 -50Z M-15 -27 L-32 -8 Q-20 -11 -14 -5 Q-6 -12 2 -5 Q10 -12 30 -9 L15 -27 Q0 -20 -15 -27Z" fill="#fafdff"/>
  <path d="M8 -76 L16 -60 Q10 -63 6 -61Z M10 -50 L22 -35 Q14 -36 10 -34 Q12 -42 6 -47Z M15 -27 L30 -9 Q20 -11 14 -9 Q16 -18 8 -24Z" fill="#bcd6f0"/>`;

const snowdrift = `
  <path d="M-44 6 Q-36 -16 -12 -18 Q16 -24 44 6 Q0 14 -44 6Z" fill="#a9c8ea"/><path d="M-44 5 Q-34 -16 -12 -18 Q8 -20 22 -8 Q0 -6 -8 6 Q-24 10 -44 5Z" fill="#fbfdff"/>`;

const iceSpikes = `
  <ellipse cx="6" cy="2" rx="28" ry="6" fill="#33528a" opacity=".25"/>
  <path d="M-24 2 L-18 -30 L-8 -20 L0 -54 L14 -22 L20 -32 L26 2 Q0 8 -24 2Z" fill="#8fd0f4"/>
  <path d="M0 -54 L14 -22 L20 -32 L26 2 Q14 5 4 5Z" fill="#4f97d2"/><path d="M-16 -22 L-14 -4 M-2 -38 L-6 -8" stroke="#eefaff" stroke-width="4" stroke-linecap="round"/>`;

/** Rock wall of the pass. */
const cliff = `
  <ellipse cx="8" cy="3" rx="92" ry="13" fill="#33528a" opacity=".28"/>
  <path d="M-86 3 L-70 -50 L-50 -62 L-34 -108 L-8 -84 L10 -122 L38 -70 L58 -58 L86 3 Q0 14 -86 3Z" fill="#7f90bd"/>
  <path d="M10 -122 L38 -70 L58 -58 L86 3 Q44 9 14 9 L22 -30 L4 -60Z" fill="#56659a"/>
  <path d="M-34 -108 L-8 -84 L10 -122 L38 -70 L58 -58 L66 -40 L48 -46 L40 -32 L24 -58 L10 -44 L-4 -70 L-18 -52 L-32 -72 L-46 -36 L-56 -46 L-74 -34 L-70 -50 L-50 -62Z" fill="#fafdff"/>
  <path d="M10 -122 L38 -70 L58 -58 L66 -40 L48 -46 L40 -32 L24 -58Z" fill="#c3d8f0"/>
  <path d="M-60 -20 L-52 -4 M-26 -34 L-22 -12" stroke="#a5b4d8" stroke-width="5" stroke-linecap="round"/>`;

const cabin = `
  <ellipse cx="6" cy="2" rx="36" ry="7" fill="#33528a" opacity=".28"/>
  <path d="M-26 0 V-28 H26 V0 Q0 5 -26 0Z" fill="#a4714c"/><path d="M8 2 V-28 H26 V0Z" fill="#754a38"/><path d="M-26 -19 H26 M-26 -9 H26" stroke="#5f3b30" stroke-width="2.500"/>
  <path d="M-7 2 V-12 Q0 -20 7 -12 V2Z" fill="#4b2d2a"/><rect x="13" y="-21" width="9" height="9" rx="2" fill="#ffd76a"/>
  <path d="M-38 -24 L-4 -58 Q0 -61 4 -58 L38 -24 Q24 -16 12 -22 Q2 -16 -8 -22 Q-24 -16 -38 -24Z" fill="#fafdff"/><path d="M0 -60 Q2 -60 4 -58 L38 -24 Q28 -18 18 -20 Q14 -44 0 -60Z" fill="#bcd6f0"/>`;

/** Frozen pond with cracks. */
const frozenPond = (x: number, y: number, size: number): string =>
  transform(
    `<path d="M-92 6 Q-96 -24 -50 -30 Q0 -46 50 -30 Q100 -26 92 4 Q84 34 20 34 Q-70 42 -92 6Z" fill="#ffffff" opacity=".75"/>
    <path d="M-84 6 Q-86 -19 -46 -24 Q0 -38 46 -25 Q90 -21 84 4 Q76 28 18 28 Q-64 34 -84 6Z" fill="#a5d0ec"/>
    <path d="M-60 -4 L-20 4 L6 -12 L50 -8 M-20 4 L-8 22 M6 -12 L0 -28 M50 -8 L64 8" stroke="#e4f4fd" stroke-width="3" fill="none" stroke-linejoin="round"/>
    <path d="M-52 12 l22 4 M26 14 l24 -4" stroke="#d0eaf8" stroke-width="5" stroke-linecap="round"/>`,
    { x, y, scale: size },
  );

/** Curves that the paw prints follow. */
const TRACK_CURVES: Bezier[] = [
  [
    [170, 930],
    [60, 640],
    [330, 560],
  ],
  [
    [330, 560],
    [560, 470],
    [470, 250],
  ],
  [
    [560, 1290],
    [600, 980],
    [430, 960],
  ],
];
const PRINTS_PER_TRACK = 16;
const pawPrints = TRACK_CURVES.flatMap((curve) =>
  Array.from({ length: PRINTS_PER_TRACK }, (_, i) => {
    const {
      position: [x, y],
      direction: [dx, dy],
    } = pointAlong(curve, (i + 0.5) / PRINTS_PER_TRACK);
    // Left and right paws alternate, 9 px beside the curve.
    const side = i % 2 ? 9 : -9;
    const length = Math.hypot(dx, dy);
    const [normalX, normalY] = [-dy / length, dx / length];
    return transform(PAW, {
      x: Math.round(x + normalX * side),
      y: Math.round(y + normalY * side),
      rotation: Math.round((Math.atan2(dy, dx) * 180) / Math.PI + 90),
      scale: 0.55,
    });
  }),
).join('');

/** Flat snowdrift with a blue shadow. */
const flatDrift = (x: number, y: number, width: number): string => {
  const start = `M${(x - width).toFixed(0)} ${y.toFixed(0)}`;
  return `<path d="${start} q${width} -34 ${2 * width} 0 q${-width} -14 ${-2 * width} 0Z" fill="#ffffff" opacity=".7"/><path d="${start} q${width} -14 ${2 * width} 0 q${-width} 14 ${-2 * width} 0Z" fill="#a3bfe0" opacity=".4"/>`;
};

const SLEDGE_TRACK = 'M-20 470 C160 430 250 640 420 700 S600 820 660 800';

export const snow: Biome = {
  seed: 12,
  groundColors: ['#d3e2f3', '#d8e7f6', '#c9dbef'],
  shadowColor: '#4a6aa6',
  surface: (random) => `
    ${scatter(random, 22, GROUND_AREA, (x, y) => flatDrift(x, y, 60 + random() * 50)).join('')}
    <path d="${SLEDGE_TRACK}" stroke="#a9c3e2" stroke-width="5" fill="none" opacity=".7"/><path d="${SLEDGE_TRACK}" stroke="#a9c3e2" stroke-width="5" fill="none" opacity=".7" transform="translate(-4 26)"/>
    <g fill="#9db9dc" opacity=".75">${pawPrints}</g>
    ${frozenPond(470, 400, 0.9)}${frozenPond(150, 760, 1)}${frozenPond(500, 1130, 1.2)}`,
  enemyArea: {
    groundColors: ['#7e97cc', '#93aedb', '#aac4e8'],
    surface: (random) =>
      scatter(random, 26, { x: 0, y: -160, width: 640, height: 370 }, (x, y) =>
        ellipse(x, y, 20 + random() * 34, 4 + random() * 6, '#dcebfa', 0.4),
      ).join(''),
    borderHeights: [8, -8, 4, 14, -6, -12, -2, 12, 2, -10, 6],
    ledgeColors: ['#ffffff', '#7d9fd0'],
    houseGroundColors: ['#6f8cc4', '#dbe9f8', '#f2fbff'],
    house: {
      roofCoverColors: ['#ffffff', '#b9d3ee'],
      objects: [
        [snowdrift, -76, 6, 1.1],
        [snowdrift, 70, 6, 1.2],
        [iceSpikes, 104, 8, 0.8],
      ],
    },
  },
  houseGroundColors: ['#8fa9cc', '#f3f8fd', '#c3d5e8'],
  sideObjects: {
    drawings: [
      { drawing: fir, inset: 2 },
      { drawing: snowdrift, inset: -8 },
      { drawing: fir, inset: 0 },
      { drawing: transform(iceSpikes, { scale: 0.8 }), inset: 8 },
      { drawing: fir, inset: 3 },
      { drawing: snowdrift, inset: -12 },
    ],
    spacing: 54,
  },
  largeObjects: [
    [cliff, 200, -40, 1.1],
    [cliff, 440, -44, 1.2],
    [fir, 320, -30, 1],
    [fir, 90, -50, 0.9],
    [fir, 560, -40, 0.9],
    [cliff, 62, 118, 0.84],
    [cliff, 584, 112, 0.8],
    [fir, 160, 100, 0.85],
    [fir, 212, 128, 0.8],
    [cabin, 118, 138, 0.95],
    [snowdrift, 44, 140, 0.9],
    [fir, 444, 128, 0.85],
    [iceSpikes, 492, 136, 0.9],
    [fir, 552, 138, 0.85],
    [snowdrift, 606, 140, 0.9],
    [snowdrift, 76, 936, 1.1],
    [iceSpikes, 122, 926, 0.8],
    [snowdrift, 570, 940, 1.1],
  ],
  landscape: {
    skyColors: ['#7fa9ea', '#eaf4ff'],
    sunColor: '#ffffff',
    hillColors: ['#bcd3f0', '#a6c3e8'],
    objects: [
      [cliff, 90, 126, 0.95],
      [cliff, 330, 128, 0.9],
      [cliff, 480, 134, 1.1],
      [fir, 190, 126, 0.6],
      [fir, 222, 132, 0.65],
      [fir, 402, 142, 0.8],
      [fir, 196, 152, 0.95],
      [cabin, 128, 166, 1.2],
      [fir, 50, 178, 1.25],
      [fir, 282, 160, 1],
      [iceSpikes, 236, 190, 0.9],
      [snowdrift, 150, 202, 1.2],
      [snowdrift, 352, 206, 1.3],
    ],
  },
};
