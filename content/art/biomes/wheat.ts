// Farm at harvest time: a mown field with stubble, sheaves, hay bales and a red barn.

import { bush, cloud, tree, tuft } from '../scenery';
import { transform } from '../svg';
import type { Biome, SideObject } from './biome';
import { type Bezier, GROUND_AREA, placeRandomly, scatter } from './ground';
import { parallelLinesPath } from './tracks';

const barn = `
  <ellipse cx="10" cy="2" rx="62" ry="9" fill="#5a3a1c" opacity=".32"/>
  <path d="M10 4 V-38 H50 V1Z" fill="#a8322c"/><path d="M21 3 V-34 M31 2.500 V-34 M41 2 V-34" stroke="#8a2628" stroke-width="2"/>
  <rect x="24" y="-27" width="13" height="13" fill="#fff0d4"/><rect x="26.500" y="-24.500" width="8" height="8" fill="#5f2a2c"/>
  <path d="M-48 2 V-38 L-39 -60 L-19 -75 L1 -60 L10 -38 V4 Q-20 8 -48 2Z" fill="#e04a35"/>
  <path d="M-40 4 V-50 M-31 5 V-64 M-7 6 V-64 M2 5 V-50" stroke="#bf3a2e" stroke-width="2"/>
  <path d="M-19 -79 H24 L46 -62 L57 -34 H14 L3 -62Z" fill="#84604e"/><path d="M-19 -79 H24 L46 -62 H3Z" fill="#b08a6c"/>
  <path d="M-52 -34 L-41 -62 L-19 -79 L3 -62 L14 -34" fill="none" stroke="#fff3dc" stroke-width="5.500" stroke-linejoin="round" stroke-linecap="round"/>
  <path d="M-26 -44 V-55 Q-19 -62 -12 -55 V-44Z" fill="#5f2a2c" stroke="#fff3dc" stroke-width="3"/><path d="M-24 -45 Q-19 -53 -14 -45Z" fill="#f6cf63"/>
  <path d="M-34 5 V-32 H-4 V6 Q-19 8 -34 5Z" fill="#b8352c" stroke="#fff3dc" stroke-width="3.500"/><path d="M-19 6 V-32 M-33 4 L-20 -31 M-33 -31 L-20 5 M-5 4 L-18 -31 M-5 -31 L-18 5" stroke="#fff3dc" stroke-width="2.500"/>`;

const silo = `
  <ellipse cx="6" cy="1" rx="24" ry="6" fill="#5a3a1c" opacity=".32"/>
  <path d="M-16 1 V-74 H16 V1 Q0 7 -16 1Z" fill="#efe4d0"/><path d="M5 4 V-74 H16 V1 Q11 3.500 5 4Z" fill="#bda993"/>
  <path d="M-16 -54 Q0 -49 16 -54 M-16 -34 Q0 -29 16 -34 M-16 -14 Q0 -9 16 -14" stroke="#c9b69c" stroke-width="3" fill="none"/>
  <path d="M-19 -72 Q-17 -94 0 -95 Q17 -94 19 -72 Q0 -65 -19 -72Z" fill="#e04a35"/><path d="M6 -94 Q18 -90 19 -72 Q13 -69 6 -68.500 Q12 -82 6 -94Z" fill="#a8322c"/>`;

/** Round bale, with its end to the left. */
const hayBale = `
  <ellipse cx="8" cy="1" rx="34" ry="7" fill="#5a3a1c" opacity=".3"/>
  <path d="M-10 -40 H20 Q32 -38 32 -19 Q32 0 20 2 H-10Z" fill="#d79f38"/><path d="M-10 -10 H31 Q28 1 20 2 H-10Z" fill="#b37c2c"/>
  <path d="M6 -40 Q15 -20 6 2 M19 -40 Q28 -20 19 2" stroke="#f3ce70" stroke-width="2.500" fill="none"/>
  <ellipse cx="-10" cy="-19" rx="17" ry="21" fill="#ffdf82"/><path d="M-10 -19 q4 -6 7 0 q0 11 -9 10 q-11 -4 -7 -17 q8 -13 18 -2 q5 16 -6 22" stroke="#cf9636" stroke-width="2.800" stroke-linecap="round" fill="none"/>`;

/** Ear of wheat, with its base at the origin. */
const ear = `<path d="M0 1 Q-6 -5 -4 -13 Q-2 -19 0 -21 Q2 -19 4 -13 Q6 -5 0 1Z" fill="#ffdc70"/><path d="M0 1 Q6 -5 4 -13 Q2 -19 0 -21Z" fill="#d89b34"/><path d="M-3.500 -6 L0 -3 L3.500 -6 M-3.500 -12 L0 -9 L3.500 -12" stroke="#b87a28" stroke-width="1.600" fill="none"/>`;

/** Rotations of the ears in a sheaf. The outer ones are behind. */
const SHEAF_EARS = [-46, 46, -24, 24, 0];
/** Sheaf that stands on the field. */
const sheaf = `
  <ellipse cx="6" cy="1" rx="22" ry="6" fill="#5a3a1c" opacity=".3"/>
  ${SHEAF_EARS.map((rotation) => transform(ear, { x: rotation * 0.4, y: Math.abs(rotation) * 0.12 - 38, rotation, scale: 1.25 })).join('')}
  <path d="M-17 1 Q-8 -12 -7 -24 L-19 -34 Q0 -42 19 -34 L7 -24 Q8 -12 17 1 Q0 7 -17 1Z" fill="#eab548"/><path d="M3 4 Q4 -12 2 -24 L8 -37 L19 -34 L7 -24 Q8 -12 17 1 Q10 4 3 4Z" fill="#b87f2e"/>
  <path d="M-10 0 Q-5 -12 -4 -20 M-3 2 V-18 M-5 -28 L-10 -34" stroke="#ffe08a" stroke-width="2.500" stroke-linecap="round" fill="none"/>
  <path d="M-8 -24 Q0 -20 8 -24" stroke="#d8452f" stroke-width="5.500" stroke-linecap="round" fill="none"/>`;

const poppy = (x: number, y: number, size: number): string =>
  transform(
    `<path d="M0 0 Q-2 -9 0 -17 M0 -4 Q5 -5 7 -9" stroke="#6f9a3a" stroke-width="2.500" stroke-linecap="round" fill="none"/>
    <path d="M-8 -19 Q-8 -27 0 -25 Q8 -27 8 -19 Q7 -12 0 -12 Q-7 -12 -8 -19Z" fill="#f04a38"/><path d="M0 -25 Q8 -27 8 -19 Q7 -12 0 -12 Q5 -18 0 -25Z" fill="#c22f34"/><circle cy="-19" r="2.600" fill="#47203a"/>`,
    { x, y, scale: size },
  );
const poppies = `${poppy(-12, 0, 1)}${poppy(3, -4, 1.1)}${poppy(14, 3, 0.85)}`;

const scarecrow = `
  <ellipse cx="5" cy="1" rx="16" ry="5" fill="#5a3a1c" opacity=".3"/>
  <path d="M0 1 V-50 M-27 -41 L27 -43" stroke="#8a5a38" stroke-width="5" stroke-linecap="round"/>
  <path d="M-33 -47 L-25 -41 L-34 -36 M33 -49 L25 -43 L34 -38 M-6 -9 L-8 -2 M1 -9 L2 -2 M8 -9 L10 -3" stroke="#f6cf63" stroke-width="3.500" stroke-linecap="round" stroke-linejoin="round" fill="none"/>
  <path d="M-25 -47 L-8 -50 H8 L25 -49 V-37 L11 -36 L13 -9 L5 -12 L0 -8 L-6 -12 L-12 -9 L-10 -35 L-25 -35Z" fill="#4f86c6"/><path d="M3 -50 H8 L25 -49 V-37 L11 -36 L13 -9 L5 -12Z" fill="#35609c"/>
  <rect x="-7" y="-27" width="8" height="8" fill="#f0a03c" transform="rotate(-8 -3 -23)"/>
  <path d="M-10 -51 Q0 -45 10 -51 L6 -46 H-6Z" fill="#e04a35"/><circle cy="-58" r="10" fill="#f8dfae"/><path d="M4 -67 A10 10 0 0 1 4 -49 Q8 -58 4 -67Z" fill="#d2ae78"/>
  <circle cx="-4" cy="-58" r="1.800" fill="#4a2c2a"/><circle cx="3.500" cy="-58" r="1.800" fill="#4a2c2a"/><path d="M-4 -53 Q0 -50.500 4 -53" stroke="#4a2c2a" stroke-width="1.600" fill="none" stroke-linecap="round"/>
  <path d="M-18 -63 Q-10 -67 -8 -72 Q-4 -82 2 -80 Q8 -78 9 -70 Q11 -66 18 -64 Q0 -57 -18 -63Z" fill="#e0a83c"/><path d="M3 -80 Q8 -78 9 -70 Q11 -66 18 -64 Q11 -61 5 -60.500 Q7 -70 3 -80Z" fill="#b07a2c"/><path d="M-8.500 -70 Q0 -66 9 -70" stroke="#c8452f" stroke-width="3.500" fill="none"/>`;

const wheel = (x: number): string =>
  `<circle cx="${x}" cy="-10" r="12" fill="#6b4230"/><circle cx="${x}" cy="-10" r="8" fill="#d9a53c"/><path d="M${x - 9} -10 h18 M${x} -19 v18" stroke="#6b4230" stroke-width="3"/><circle cx="${x}" cy="-10" r="3" fill="#a8714a"/>`;
const hayCart = `
  <ellipse cx="6" cy="2" rx="50" ry="8" fill="#5a3a1c" opacity=".3"/>
  <path d="M-36 -28 Q-36 -50 -18 -54 Q0 -66 18 -54 Q36 -52 38 -28Z" fill="#f2c552"/><path d="M8 -59 Q14 -58 18 -54 Q36 -52 38 -28 H16 Q22 -44 8 -59Z" fill="#c98f33"/>
  <path d="M-26 -36 Q-24 -45 -14 -48 M-8 -38 Q-6 -48 2 -52" stroke="#ffe69a" stroke-width="4" stroke-linecap="round" fill="none"/>
  <path d="M-38 -16 L-62 -5" stroke="#8a5a38" stroke-width="5" stroke-linecap="round"/>
  <path d="M-42 -32 H42 L37 -10 H-37Z" fill="#b0714a"/><path d="M18 -32 H42 L37 -10 H16Z" fill="#84503a"/><path d="M-40 -22 H39" stroke="#6b4230" stroke-width="2.500"/>${wheel(-22)}${wheel(23)}`;

/** Ears of the wheat along the field: position and rotation. Those behind come first. */
const STANDING_EARS = [
  [-20, -32, -10],
  [-4, -37, 2],
  [13, -31, 12],
  [-12, -21, -5],
  [5, -23, 7],
];
const standingWheat = `
  <path d="M-30 8 L-27 -26 Q-4 -38 17 -25 L23 6 Q0 13 -30 8Z" fill="#a8701f"/><path d="M-22 6 V-14 M-13 8 V-16 M-4 8 V-16 M5 8 V-16 M14 7 L12 -12" stroke="#dfa63c" stroke-width="4" stroke-linecap="round"/>
  ${STANDING_EARS.map(([x, y, rotation]) => transform(ear, { x, y, rotation, scale: 1.25 })).join('')}`;
/** Wheat with flowers on the side towards the battlefield. */
const wheatWithFlowers = (flowers: string): SideObject => {
  const drawAt = (x: number): string => `${standingWheat}${transform(flowers, { x, y: 11, scale: 0.72 })}`;
  return { drawing: drawAt(18), rightDrawing: drawAt(-18), inset: 0 };
};
const cornflower = (x: number, y: number): string =>
  `<path d="M${x} ${y} v-15" stroke="#6f9a3a" stroke-width="2.500" stroke-linecap="round"/><path d="M${x} ${y - 15} l-8 -3 l4 -2 l-2 -6 l5 3 l1 -5 l2 5 l5 -3 l-2 6 l4 2Z" fill="#4f7fe0" stroke="#4f7fe0" stroke-width="2" stroke-linejoin="round"/>`;
const cornflowers = `${cornflower(-7, 0)}${cornflower(8, 3)}`;

const FOLIAGE_COLORS = { base: '#8fae3c', dark: '#5f8436', light: '#d2dc62' };
const roundTree = tree(0, 0, 1, FOLIAGE_COLORS);
const roundBush = bush(0, 0, 0.9, FOLIAGE_COLORS);

/** Width of a stripe in the mown field, which is as wide as two lanes. */
const STRIPE_WIDTH = 117.2;
/** Every other stripe is light. */
const lightStripes = [-0.5, 1.5, 3.5]
  .map((i) => `<rect x="${27 + i * STRIPE_WIDTH}" y="180" width="${STRIPE_WIDTH}" height="1130"/>`)
  .join('');
const STUBBLE_SPACING = 19;
/** Rows of stubble. Each dash is a stalk. */
const stubble = Array.from(
  { length: 58 },
  (_, i) => `M${-(i % 3) * 5 - 10} ${208 + i * STUBBLE_SPACING}H650`,
).join('');
const straw =
  '<path d="M-10 0 Q0 -3 10 1" stroke="#fff2b4" stroke-width="2.500" stroke-linecap="round" fill="none"/>';

/** Strip of ripe wheat, seen from above. */
const ripeField = (x: number, y: number, width: number, height: number): string => {
  const rows = Array.from(
    { length: Math.floor(height / 12) },
    (_, i) => `M${x + 8 + (i % 2) * 5} ${y + 10 + i * 12}h${width - 18}`,
  );
  return `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="10" fill="#c99a38"/><path d="${rows.join('')}" stroke="#eec65c" stroke-width="7" stroke-dasharray="3 7" opacity=".8"/>`;
};

const CART_ROUTE: Bezier[] = [
  [
    [420, 180],
    [560, 420],
    [370, 560],
  ],
  [
    [370, 560],
    [180, 700],
    [150, 900],
  ],
  [
    [150, 900],
    [120, 1100],
    [190, 1320],
  ],
];

export const wheat: Biome = {
  seed: 19,
  groundColors: ['#efc94f', '#f2cf58', '#e6ba42'],
  shadowColor: '#a05a1e',
  surface: (random) => `
    <g fill="#fff0a0" opacity=".38">${lightStripes}</g>
    <path d="${stubble}" stroke="#b98a2c" stroke-width="6" stroke-dasharray="2.500 12.150" opacity=".36"/>
    <path d="${parallelLinesPath(CART_ROUTE, 34)}" stroke="#b98230" stroke-width="6" fill="none" opacity=".4"/>
    <g opacity=".8">${scatter(random, 60, GROUND_AREA, (x, y) => placeRandomly(random, straw, x, y, 0.9)).join('')}</g>
    <g opacity=".75">${scatter(random, 14, GROUND_AREA, (x, y) => poppy(Math.round(x), Math.round(y), 0.55)).join('')}</g>`,
  enemyArea: {
    groundColors: ['#7d8a42', '#8f9a48', '#a5a850'],
    surface: (random) =>
      [
        ...scatter(random, 24, { x: 0, y: -160, width: 640, height: 380 }, (x, y) =>
          tuft(Math.round(x), Math.round(y), '#c3c25e'),
        ),
        ripeField(30, 146, 120, 50),
        ripeField(490, 146, 120, 50),
        ripeField(40, -20, 180, 62),
        ripeField(410, -20, 190, 62),
        ripeField(60, -150, 220, 70),
        ripeField(350, -150, 230, 70),
      ].join(''),
    borderHeights: [4, 8, 2, -6, -10, -8, 0, 8, 10, 4, -4],
    ledgeColors: ['#ffe07a', '#9a6a34'],
    houseGroundColors: ['#6a4a34', '#8f6a48', '#ffb84a'],
    house: {
      roofCoverColors: ['#ffdf7a', '#d99a36'],
      objects: [
        [sheaf, -92, 8, 0.9],
        [sheaf, -66, 12, 0.75],
        [hayBale, 88, 10, 0.8],
      ],
    },
  },
  houseGroundColors: ['#b58440', '#f8e4b0', '#dcbd7c'],
  sideObjects: {
    drawings: [
      { drawing: standingWheat, inset: 0 },
      wheatWithFlowers(poppies),
      { drawing: standingWheat, inset: -3 },
      { drawing: standingWheat, inset: 1 },
      wheatWithFlowers(cornflowers),
    ],
    spacing: 44,
  },
  largeObjects: [
    [roundTree, 80, -60, 1],
    [barn, 300, -60, 0.9],
    [hayBale, 410, -40, 0.9],
    [roundTree, 570, -64, 1],
    [silo, 166, 96, 0.85],
    [barn, 100, 132, 1],
    [roundBush, 50, 60, 0.9],
    [sheaf, 188, 138, 0.8],
    [roundTree, 442, 84, 0.8],
    [hayCart, 548, 132, 0.9],
    [scarecrow, 470, 138, 0.85],
    [roundTree, 600, 70, 1],
    [sheaf, 72, 938, 1],
    [sheaf, 108, 930, 0.9],
    [hayBale, 564, 936, 1],
  ],
  landscape: {
    skyColors: ['#74bfe6', '#ffe9a8'],
    sunColor: '#ffeaa0',
    hillColors: ['#c9bc5c', '#a9ac4c'],
    objects: [
      [cloud(0, 0, 1, 0.85), 330, 34, 0.5],
      [cloud(0, 0, 1, 0.85), 486, 52, 0.7],
      [roundTree, 34, 122, 0.7],
      [roundBush, 240, 124, 0.6],
      [roundTree, 420, 124, 0.75],
      [hayBale, 336, 132, 0.6],
      [silo, 204, 134, 1],
      [barn, 140, 150, 1.35],
      [hayCart, 486, 156, 1.1],
      [scarecrow, 280, 168, 1.25],
      [hayBale, 214, 186, 1.1],
      [sheaf, 52, 194, 1.2],
      [hayBale, 380, 190, 1.2],
      [poppies, 128, 200, 1.2],
      [poppies, 320, 206, 1],
      [poppies, 460, 202, 1.3],
    ],
  },
};
