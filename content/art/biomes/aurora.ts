// Polar night: long cracks in dark ice that reflects the aurora, igloos and a ship that is frozen in.

import { draw, transform } from '../svg';
import type { Biome } from './biome';
import { type Area, ellipse, GROUND_AREA, jaggedSides, type Point, scatter, slabs } from './ground';
import { starrySky } from './sky';

const AURORA_GREEN = '#7dffc0';
const AURORA_VIOLET = '#b794ff';

const igloo = `
  <ellipse cx="8" cy="3" rx="50" ry="10" fill="#12305e" opacity=".35"/>
  <path d="M-42 2 Q-42 -46 0 -46 Q42 -46 42 2 Q0 12 -42 2Z" fill="#d9f0fa"/><path d="M8 -45.500 Q42 -42 42 2 Q28 6 14 7 Q28 -22 8 -45.500Z" fill="#86b7da"/>
  <path d="M-41 -11 Q0 -3 41 -11 M-35 -27 Q0 -20 35 -27 M-18 -41 Q0 -38 18 -41 M-22 -8 V-24 M20 -8 V-24 M-8 -23 V-39 M10 -23 V-39 M-32 4 V-10" stroke="#9cc6e2" stroke-width="2.500" fill="none"/>
  <path d="M-19 -37 Q-29 -30 -33 -18" stroke="#ffffff" stroke-width="5" stroke-linecap="round" fill="none"/>
  <rect x="18" y="-23" width="11" height="10" rx="3" fill="#ffd070"/>
  <ellipse cx="-8" cy="10" rx="24" ry="6" fill="#ffcf7a" opacity=".4"/>
  <path d="M-25 8 V-10 Q-24 -27 -7 -27 Q10 -27 11 -10 V8 Q-7 12 -25 8Z" fill="#eefaff"/><path d="M2 -25 Q11 -21 11 -10 V8 Q7 9.500 2 10Z" fill="#9cc6e2"/>
  <path d="M-18 9 V-8 Q-17 -19 -7 -19 Q3 -19 4 -8 V9 Q-7 11 -18 9Z" fill="#ffb84e"/><path d="M-13 10 V-4 Q-12 -12 -7 -12 Q-2 -12 -1 -4 V10Z" fill="#ffe9a8"/>`;

/** Ice cube of 28 px with its lower corner at the given position. */
const iceCube = (x: number, y: number): string =>
  transform(
    `<path d="M0 0 L-14 -6 V-22 L0 -16Z" fill="#8fe0ea"/><path d="M0 0 L14 -6 V-22 L0 -16Z" fill="#3f8fc0"/><path d="M-14 -22 L0 -28 L14 -22 L0 -16Z" fill="#e2fdff"/>
    <path d="M-10 -17 V-11" stroke="#e2fdff" stroke-width="3" stroke-linecap="round"/>`,
    { x, y },
  );
const iceBlocks = `<ellipse cx="5" cy="0" rx="34" ry="9" fill="#12305e" opacity=".35"/>
  ${iceCube(0, -8)}${iceCube(-15, -1)}${iceCube(15, -1)}${iceCube(0, -24)}${iceCube(0, 6)}`;
const lowIceBlocks = `<ellipse cx="5" cy="0" rx="28" ry="8" fill="#12305e" opacity=".35"/>${iceCube(-8, -3)}${iceCube(8, 4)}`;

/** Ice floes that were pushed up by the pressure of the ice. They reflect the colours of the aurora. */
const raisedFloes = `
  <ellipse cx="7" cy="3" rx="38" ry="9" fill="#12305e" opacity=".35"/>
  <path d="M-6 3 L-2 -58 L12 -70 L28 -52 L26 4Z" fill="#93a6f6"/><path d="M14 4 L17 -50 L12 -70 L28 -52 L26 4Z" fill="#5a6acc"/><path d="M-2 -58 L12 -70 L28 -52 L20 -46 L13 -54 L6 -46Z" fill="#f2f2ff"/>
  <path d="M-30 3 L-26 -30 L-14 -44 L2 -34 L6 5 Q-12 9 -30 3Z" fill="#7fe8d2"/><path d="M-8 7 L-8 -26 L-14 -44 L2 -34 L6 5Z" fill="#3fa0b8"/><path d="M-26 -30 L-14 -44 L2 -34 L-3 -26 L-9 -32 L-17 -23Z" fill="#f0fffc"/>
  <path d="M12 5 L16 -18 L26 -26 L36 -14 L38 3 Q24 8 12 5Z" fill="#8fd8ee"/><path d="M26 6 L25 -13 L26 -26 L36 -14 L38 3Z" fill="#3f86c0"/><path d="M16 -18 L26 -26 L36 -14 L25 -12Z" fill="#eefcff"/>
  <path d="M-21 -17 L-23 -5 M3 -36 L2 -22" stroke="#eafffb" stroke-width="4" stroke-linecap="round"/>`;

/** Lantern of ice with a candle inside. */
const iceLantern = `
  <circle cy="-15" r="30" fill="#ffc76a" opacity=".2"/><circle cy="-15" r="20" fill="#ffd98a" opacity=".28"/><ellipse cx="5" cy="1" rx="18" ry="5" fill="#12305e" opacity=".35"/>
  <path d="M-14 -1 L-16 -22 L-6 -31 H6 L16 -22 L14 -1 Q0 5 -14 -1Z" fill="#ffdf9a"/><path d="M5 2 L7 -31 L16 -22 L14 -1 Q10 1 5 2Z" fill="#e59a58"/>
  <path d="M-16 -22 L-6 -31 H6 L16 -22 L6 -18 H-7Z" fill="#eafeff"/><path d="M0 -2 Q-6 -8 0 -17 Q6 -8 0 -2Z" fill="#fffbe0"/><path d="M-11 -16 L-10 -5" stroke="#fffbe8" stroke-width="3" stroke-linecap="round"/>`;

const frozenShip = `
  <ellipse cx="10" cy="4" rx="76" ry="13" fill="#12305e" opacity=".35"/>
  <g transform="rotate(-7)">
    <path d="M-4 -24 V-104" stroke="#7a5244" stroke-width="6"/><path d="M-3 -24 V-104" stroke="#543640" stroke-width="3"/>
    <path d="M-36 -92 Q-6 -84 30 -92 Q36 -66 28 -40 L18 -46 L10 -38 L0 -47 L-12 -38 L-20 -46 L-32 -40 Q-26 -66 -36 -92Z" fill="#d6e6f4"/><path d="M8 -88 Q20 -89 30 -92 Q36 -66 28 -40 L18 -46 L10 -38Q16 -66 8 -88Z" fill="#8fb0d4"/>
    <path d="M-31 -72 Q-4 -64 32 -72 L32 -60 Q-4 -53 -30 -60Z" fill="#d8505a"/><path d="M-38 -93 Q-4 -84 32 -93" stroke="#7a5244" stroke-width="5" stroke-linecap="round" fill="none"/>
    <path d="M-4 -104 L-26 -99 L-4 -94Z" fill="#d8505a"/>
    <path d="M-62 -34 Q-50 -22 -30 -22 H36 Q54 -24 62 -42 Q66 -14 46 4 H-40 Q-60 -8 -62 -34Z" fill="#a06a4c"/><path d="M20 -22 H36 Q54 -24 62 -42 Q66 -14 46 4 H16Z" fill="#6b4248"/>
    <path d="M-56 -14 Q-40 -8 0 -8 Q44 -8 58 -18 M-48 0 Q0 4 52 -4" stroke="#5c3a3c" stroke-width="3" fill="none"/>
    <path d="M-63 -37 Q-50 -26 -30 -26 H36 Q54 -28 63 -45 L61 -33 Q54 -22 48 -20 L46 -10 L41 -18 H22 L18 -8 L14 -18 H-10 L-15 -6 L-20 -18 H-32 L-38 -8 L-43 -20 Q-56 -24 -63 -37Z" fill="#eafaff"/>
  </g>
  <path d="M-65 -28 Q-62 -56 -76 -54 V-47" stroke="#543640" stroke-width="3" fill="none"/><circle cx="-76" cy="-42" r="15" fill="#ffd98a" opacity=".35"/><circle cx="-76" cy="-42" r="6" fill="#ffd070"/>
  <path d="M-70 8 L-58 -8 L-44 -2 L-30 -12 L-14 0 L4 -8 L22 0 L40 -12 L52 -4 L62 -10 L76 6 Q0 20 -70 8Z" fill="#a5ecf0"/><path d="M22 0 L40 -12 L52 -4 L62 -10 L76 6 Q50 13 20 14Z" fill="#4f9fc8"/>`;

/** Whale that dives into a hole in the ice. */
const whaleTail = `
  <ellipse cy="2" rx="54" ry="19" fill="#d4f8fb"/><ellipse cy="4" rx="47" ry="15" fill="#1f4a86"/><ellipse cx="-4" cy="7" rx="38" ry="10" fill="#2f68a4"/>
  <path d="M-13 8 Q-6 -14 -7 -30 Q-32 -26 -42 -50 Q-18 -58 0 -40 Q18 -58 42 -50 Q32 -26 7 -30 Q6 -14 13 8 Q0 13 -13 8Z" fill="#5f8fd8"/>
  <path d="M0 -40 Q18 -58 42 -50 Q32 -26 7 -30 Q6 -14 13 8 Q8 10 3 10.500 Q4 -20 0 -40Z" fill="#3a5fae"/><path d="M-34 -46 Q-18 -48 -7 -37" stroke="#a9cdf8" stroke-width="4" stroke-linecap="round" fill="none"/>
  <path d="M-22 11 Q0 17 22 11" stroke="#c8f4fa" stroke-width="3" stroke-linecap="round" fill="none"/>`;

/** Returns the path of a jagged crack with branches. The angle is in radians. */
function crackPath(random: () => number, [startX, startY]: Point, angle: number, stepCount: number): string {
  let [x, y] = [startX, startY];
  let path = `M${x.toFixed(0)} ${y.toFixed(0)}`;
  let branches = '';
  for (let i = 0; i < stepCount; i++) {
    const stepAngle = angle + (random() - 0.5) * 1.1;
    const length = 26 + random() * 34;
    x += Math.cos(stepAngle) * length;
    y += Math.sin(stepAngle) * length;
    path += `L${x.toFixed(0)} ${y.toFixed(0)}`;
    if (stepCount > 5 && i % 3 === 1)
      branches += crackPath(
        random,
        [x, y],
        angle + (random() < 0.5 ? -0.9 : 0.9),
        2 + Math.floor(random() * 3),
      );
  }
  return path + branches;
}
/** Starting points of the long cracks, and their angles in radians. */
const CRACKS: [Point, number][] = [
  [[-10, 300], 0.3],
  [[650, 470], 2.8],
  [[-10, 800], -0.25],
  [[650, 840], 2.75],
  [[-10, 1080], 0.2],
];
const cracks = (random: () => number): string => {
  const path = CRACKS.map(([start, angle]) => crackPath(random, start, angle, 12)).join('');
  return `<g fill="none" stroke-linejoin="round" stroke-linecap="round"><path d="${path}" stroke="#2f7ba0" stroke-width="6" opacity=".5" transform="translate(1 3)"/><path d="${path}" stroke="#a9e2ec" stroke-width="3.500"/></g>`;
};

interface Curtain {
  startX: number;
  endX: number;
  /** Average height in px of the bright lower edge. */
  y: number;
  height: number;
  /** Shifts the folds of the curtain, in radians. */
  phase: number;
}
/** Width in px of a ray. Images with a pixel ratio of 0.75 or 1.5 draw its edges sharp. */
const RAY_WIDTH = 8;
/** Curtain of light, made of vertical rays. */
const auroraCurtain = ({ startX, endX, y, height, phase }: Curtain, gradient: string): string => {
  const bottomOf = (i: number): number =>
    y + height * (0.3 * Math.sin(phase + i * 0.13) + 0.12 * Math.sin(2.7 * (phase + i * 0.13)));
  const rays = Array.from({ length: Math.round((endX - startX) / RAY_WIDTH) }, (_, i) => {
    // Neighbouring rays differ, so that folds become visible.
    const rayHeight = height * (0.85 + 0.25 * Math.sin(i * 1.9) * Math.cos(i * 0.6));
    const top = bottomOf(i) - rayHeight;
    return `<path d="M${startX + i * RAY_WIDTH} ${top.toFixed(1)}h${RAY_WIDTH}V${bottomOf(i + 1).toFixed(1)}L${startX + i * RAY_WIDTH} ${bottomOf(i).toFixed(1)}Z"/>`;
  });
  return `<g fill="${gradient}">${rays.join('')}</g>`;
};

/** Soft curtains on the ice. */
const reflections = draw((defs) => {
  const gradientOf = (color: string, fadedColor: string): string =>
    defs.verticalGradient([
      [0, fadedColor, 0],
      [0.4, fadedColor, 0.35],
      [0.72, color, 0.8],
      [1, color, 0],
    ]);
  const gradients = [gradientOf(AURORA_GREEN, AURORA_VIOLET), gradientOf(AURORA_VIOLET, AURORA_GREEN)];
  return [420, 680, 960, 1240]
    .map((y, i) => auroraCurtain({ startX: 0, endX: 640, y, height: 190, phase: i * 2.1 }, gradients[i % 2]))
    .join('');
});

const sky = draw((defs) => {
  const gradientOf = (color: string, fadedColor: string): string =>
    defs.verticalGradient([
      [0, fadedColor, 0],
      [0.45, fadedColor, 0.4],
      [0.85, color, 0.75],
      [1, color, 0.95],
    ]);
  return `${starrySky(62)}
    ${auroraCurtain({ startX: 0, endX: 552, y: 32, height: 52, phase: 2.4 }, gradientOf(AURORA_VIOLET, AURORA_GREEN))}
    ${auroraCurtain({ startX: 0, endX: 552, y: 44, height: 60, phase: -0.5 }, gradientOf(AURORA_GREEN, AURORA_VIOLET))}`;
});

const snowBanks = jaggedSides(
  [
    [9, 34],
    [-5, 46],
    [6, 28],
    [-10, 52],
  ],
  [
    { width: 24, color: '#2b6896', opacity: 0.45 },
    { width: 19, color: '#e2fafc' },
    { width: 14, color: '#b4e0ee' },
  ],
);

/** Air bubbles below the surface of the ice. */
const bubbles = [
  [0, 0, 12],
  [25, 5, 8],
  [12, 14, 5],
  [-20, 9, 6],
  [36, -5, 4],
]
  .map(
    ([x, y, radius]) =>
      `${ellipse(x, y + 2, radius, radius * 0.6, '#3a86a8')}${ellipse(x, y, radius, radius * 0.6, '#b6ecf2')}`,
  )
  .join('');

const ENEMY_GROUND: Area = { x: -20, y: -180, width: 680, height: 400 };

export const aurora: Biome = {
  seed: 90,
  groundColors: ['#468fb4', '#4c99bb', '#3e83aa'],
  shadowColor: '#16346e',
  surface: (random) => `<g opacity=".42">${reflections}</g>
    ${scatter(random, 14, GROUND_AREA, (x, y) => transform(bubbles, { x: Math.round(x), y: Math.round(y), opacity: 0.5 })).join('')}
    <g opacity=".44">${cracks(random)}</g>${snowBanks}`,
  enemyArea: {
    groundColors: ['#2c4a8c', '#3a629e', '#4c80b2'],
    surface: (random) =>
      `<path d="${slabs(random, ENEMY_GROUND, { size: [130, 84], gap: 3, jitter: 0.4 }).join('')}" fill="#9fe8f0" opacity=".16"/>`,
    borderHeights: [0, 12, -6, 8, -10, 2, 14, -4, 8, -8, 4, 12, -2],
    isBorderSharp: true,
    ledgeColors: ['#dcfcff', '#3a86b4'],
    houseGroundColors: ['#2c5590', '#86c4dc', AURORA_GREEN],
    house: {
      roofCoverColors: ['#c8fff0', '#6fcfd0'],
      objects: [
        [lowIceBlocks, -94, 8, 1],
        [iceLantern, -58, 13, 0.7],
        [raisedFloes, 104, 6, 0.8],
      ],
    },
  },
  houseGroundColors: ['#3f7ea8', '#c3e8f2', '#8fc4da'],
  sideObjects: {
    drawings: [
      { drawing: raisedFloes, inset: 3 },
      { drawing: iceBlocks, inset: 2 },
      { drawing: iceLantern, inset: 16 },
      { drawing: raisedFloes, inset: 0 },
      { drawing: lowIceBlocks, inset: 7 },
    ],
    spacing: 58,
  },
  largeObjects: [
    [igloo, 120, -60, 1],
    [frozenShip, 320, -50, 1],
    [igloo, 520, -60, 1],
    [frozenShip, 118, 118, 0.86],
    [raisedFloes, 212, 96, 0.9],
    [iceLantern, 204, 134, 0.8],
    [igloo, 560, 112, 0.95],
    [igloo, 464, 96, 0.7],
    [iceBlocks, 500, 138, 0.8],
    [whaleTail, 90, 934, 1],
    [iceBlocks, 566, 932, 0.9],
  ],
  landscape: {
    skyColors: ['#121a52', '#2f7aa4'],
    sunColor: '#d6fff4',
    hillColors: ['#2f5c94', '#3c78a8'],
    objects: [
      [sky, 0, 0],
      [raisedFloes, 30, 126, 0.8],
      [igloo, 232, 128, 0.6],
      [raisedFloes, 292, 124, 0.7],
      [raisedFloes, 530, 130, 1],
      [frozenShip, 420, 146, 1.1],
      [igloo, 108, 164, 1.3],
      [iceLantern, 196, 178, 1],
      [whaleTail, 300, 182, 1],
      [iceBlocks, 32, 192, 1.1],
      [lowIceBlocks, 390, 196, 1],
      [iceLantern, 500, 196, 1.1],
    ],
  },
};
