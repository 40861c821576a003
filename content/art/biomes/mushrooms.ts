// Valley of giant mushrooms at dusk: clover with glowing fairy rings, ferns and fireflies.

import { placeByDepth } from '../battlefield';
import { radialGlow } from '../light';
import { type DefsBuilder, transform } from '../svg';
import type { Biome, PlacedDrawing } from './biome';
import { type Area, type Bezier, ellipse, GROUND_AREA, placeRandomly, pointAlong, scatter } from './ground';

interface CapColors {
  light: string;
  base: string;
  dark: string;
  /** Colour of the gills and of the light around them. */
  glow: string;
}
const PINK: CapColors = { light: '#ff9fd0', base: '#e85fa8', dark: '#a83a8a', glow: '#ffd0ec' };
const CYAN: CapColors = { light: '#8cf4f0', base: '#35c3d2', dark: '#1d83a8', glow: '#d2fff4' };
const AMBER: CapColors = { light: '#ffcf7a', base: '#f79442', dark: '#c4592f', glow: '#fff0b0' };

/** Mushroom as tall as a tree, with a domed cap. */
const giantMushroom = (colors: CapColors): string => `
  ${transform(radialGlow(colors.glow, 62, 0.4), { y: -50 })}
  <ellipse cx="8" cy="2" rx="30" ry="7" fill="#123c4c" opacity=".35"/>
  <path d="M-13 2 Q-5 -16 -7 -48 H8 Q6 -16 15 2 Q1 8 -13 2Z" fill="#f1edda"/><path d="M4 6 Q5 -16 3 -48 H8 Q6 -16 15 2 Q10 5 4 6Z" fill="#a8b4b8"/>
  <path d="M-7 -36 H7 Q9 -28 14 -24 Q8 -19 4 -23 Q0 -18 -4 -23 Q-8 -19 -13 -24 Q-8 -28 -7 -36Z" fill="#fffdf0"/><path d="M3 -36 H7 Q9 -28 14 -24 Q8 -19 4 -23Z" fill="#c9cfcc"/>
  <ellipse cx="0" cy="-47" rx="37" ry="10" fill="${colors.glow}"/>
  <path d="M-6 -46 L-26 -43 M-4 -42 L-13 -38 M6 -46 L26 -43 M4 -42 L13 -38 M0 -44 V-37" stroke="${colors.base}" stroke-width="2.500" stroke-linecap="round" opacity=".6"/>
  <path d="M-41 -45 Q-43 -70 -22 -82 Q0 -92 22 -82 Q43 -70 41 -45 Q22 -54 0 -54 Q-22 -54 -41 -45Z" fill="${colors.base}"/>
  <path d="M16 -84.500 Q43 -74 41 -45 Q30 -50 18 -52.500 Q28 -68 16 -84.500Z" fill="${colors.dark}"/>
  <path d="M-32 -62 Q-30 -74 -16 -79" stroke="${colors.light}" stroke-width="5" stroke-linecap="round" fill="none"/>
  <g fill="${colors.glow}"><ellipse cx="-16" cy="-65" rx="6" ry="5"/><ellipse cx="5" cy="-76" rx="5.500" ry="4"/><ellipse cx="9" cy="-61" rx="4" ry="3.500"/><ellipse cx="29" cy="-60" rx="3.500" ry="5"/><ellipse cx="-29" cy="-54" rx="3" ry="3"/></g>`;

/** Slender mushroom with a pointed cap. */
const bellMushroom = (colors: CapColors): string => `
  ${transform(radialGlow(colors.glow, 34, 0.4), { y: -30 })}
  <ellipse cx="4" cy="1" rx="14" ry="4" fill="#123c4c" opacity=".35"/>
  <path d="M-5 1 Q0 -14 -3 -32 H3 Q4 -12 6 1 Q0 4 -5 1Z" fill="#f1edda"/><path d="M2 2.500 Q3 -14 1 -32 H3 Q4 -12 6 1Z" fill="#a8b4b8"/>
  <ellipse cy="-29" rx="15" ry="5" fill="${colors.glow}"/>
  <path d="M-17 -27 Q-15 -42 -4 -53 Q0 -57 4 -53 Q15 -42 17 -27 Q8 -33 0 -33 Q-8 -33 -17 -27Z" fill="${colors.base}"/>
  <path d="M2 -54.500 Q15 -44 17 -27 Q12 -31 7 -32 Q9 -44 2 -54.500Z" fill="${colors.dark}"/>
  <path d="M-10 -37 Q-8 -43 -4 -47" stroke="${colors.light}" stroke-width="3.500" stroke-linecap="round" fill="none"/>`;

const bellMushrooms = (tall: CapColors, low: CapColors): string =>
  transform(bellMushroom(tall), { x: -4 }) + transform(bellMushroom(low), { x: 14, y: 5, scale: 0.62 });

const pinkGiant = giantMushroom(PINK);
const cyanGiant = giantMushroom(CYAN);
const amberGiant = giantMushroom(AMBER);
const cyanBells = bellMushrooms(CYAN, PINK);
const pinkBells = bellMushrooms(PINK, AMBER);
const amberBells = bellMushrooms(AMBER, CYAN);

/** House in the stem of a mushroom. */
const mushroomHouse = `
  ${transform(radialGlow('#ffe08a', 58, 0.4), { x: -2, y: -22 })}
  <ellipse cx="8" cy="2" rx="48" ry="9" fill="#123c4c" opacity=".35"/>
  <path d="M20 -60 V-90 H31 V-52Z" fill="#a8604f"/><rect x="18" y="-94" width="15" height="6" rx="2" fill="#e0a084"/>
  <path d="M-30 1 Q-24 -18 -26 -44 H26 Q24 -18 31 1 Q0 10 -30 1Z" fill="#f8ecd2"/><path d="M11 6 Q15 -18 13 -44 H26 Q24 -18 31 1 Q22 5 11 6Z" fill="#c4b3a8"/>
  <path d="M-11 5 V-14 Q-1 -28 9 -14 V5 Q-1 7 -11 5Z" fill="#8a5136"/><path d="M-4 5 V-20 M3 5 V-19" stroke="#683a2c" stroke-width="2"/><circle cx="5" cy="-6" r="1.800" fill="#ffd35a"/>
  <circle cx="-18" cy="-24" r="6.500" fill="#8a5136"/><circle cx="-18" cy="-24" r="4.500" fill="#ffe27a"/><circle cx="18" cy="-23" r="6.500" fill="#8a5136"/><circle cx="18" cy="-23" r="4.500" fill="#ffe27a"/>
  <path d="M-50 -36 Q-50 -64 -24 -78 Q0 -90 24 -78 Q50 -64 50 -36 Q26 -29 0 -33 Q-26 -29 -50 -36Z" fill="#e2574a"/>
  <path d="M18 -81 Q50 -68 50 -36 Q36 -31 20 -31.500 Q36 -56 18 -81Z" fill="#a63548"/><path d="M-40 -52 Q-36 -66 -22 -73" stroke="#ff9a7c" stroke-width="5" stroke-linecap="round" fill="none"/>
  <g fill="#fff0d0"><ellipse cx="-18" cy="-56" rx="7" ry="6"/><ellipse cx="6" cy="-70" rx="7" ry="5"/><ellipse cx="10" cy="-46" rx="5.500" ry="5"/><ellipse cx="36" cy="-52" rx="4" ry="6"/><ellipse cx="-36" cy="-42" rx="4" ry="3.500"/></g>`;

const LEAFLET_GAPS = [0.3, 0.42, 0.54, 0.66, 0.78, 0.9];
/** Frond that bends over. Lines in the colour of its shadow divide it into leaflets. */
const frond = (tipX: number, tipY: number, color: string, shadowColor: string): string => {
  const controlX = tipX * 0.4;
  const curve: Bezier = [
    [0, 0],
    [controlX, tipY - 16],
    [tipX, tipY],
  ];
  const gaps = LEAFLET_GAPS.map((t) => {
    const {
      position: [x, y],
      direction: [dx, dy],
    } = pointAlong(curve, t);
    const fraction = 9 / Math.hypot(dx, dy);
    const end = (side: number): string =>
      `${(x + (dx * 0.6 - dy * side) * fraction).toFixed(1)} ${(y + (dy * 0.6 + dx * side) * fraction).toFixed(1)}`;
    return `M${end(1)}L${x.toFixed(1)} ${y.toFixed(1)}L${end(-1)}`;
  });
  // The edges bulge to both sides of the curve.
  const bulge = tipX < 0 ? -8 : 8;
  const blade = `M0 2Q${controlX - bulge} ${tipY - 27} ${tipX} ${tipY}Q${controlX + bulge} ${tipY - 5} 0 2Z`;
  return `<path d="${blade}" fill="${color}" stroke="${color}" stroke-width="3" stroke-linejoin="round"/><path d="${gaps.join('')}" stroke="${shadowColor}" stroke-width="1.600" fill="none"/>`;
};
const fern = `<ellipse cx="4" cy="1" rx="28" ry="6" fill="#123c4c" opacity=".3"/>
  ${frond(-24, -36, '#2f8a5e', '#1f6a52')}${frond(26, -35, '#2f8a5e', '#1f6a52')}${frond(4, -44, '#3f9f62', '#2a7c55')}
  ${frond(-40, -8, '#6fc46a', '#3a9a5c')}${frond(40, -7, '#4fae62', '#2f8a58')}
  <path d="M-3 2 Q-11 -14 -9 -28 q1 -9 8 -8 q6 2 4 7 q-3 4 -6 0" stroke="#a9e07a" stroke-width="3.500" stroke-linecap="round" fill="none"/>`;

const firefly = (x: number, y: number): string =>
  `<circle cx="${x}" cy="${y}" r="7" fill="#fff3a0" opacity=".28"/><circle cx="${x}" cy="${y}" r="2.500" fill="#fffcd8"/>`;
const fireflies = [
  [-26, -18],
  [-6, -34],
  [18, -12],
  [30, -40],
]
  .map(([x, y]) => firefly(x, y))
  .join('');

const cloverLeaf = '<path d="M0 0 Q-7 -4 -5 -9 Q-2 -12 0 -8 Q2 -12 5 -9 Q7 -4 0 0Z"/>';
const clover = [0, 120, 240].map((rotation) => transform(cloverLeaf, { rotation })).join('');

const ringMushroom = (color: string): string =>
  `<ellipse cx="2" cy="1" rx="8" ry="3" fill="#17525c" opacity=".5"/><path d="M-2.500 1 V-7 H2.500 V1Z" fill="#f1edda"/><path d="M-9 -5 Q-8 -15 0 -15 Q8 -15 9 -5 Q0 -2 -9 -5Z" fill="${color}"/>`;
const RING_MUSHROOMS = ['#a8fff0', '#ffb4dc', '#a8fff0', '#ffdf9a'].map(ringMushroom);

/** Height of fairy rings, as a fraction of their width. */
const RING_FLATNESS = 0.66;

/** Glowing thread of fungus, which winds away from a fairy ring and forks. */
function fungusThread(random: () => number, startAngle: number, ringRadius: number): string {
  const length = ringRadius * (0.7 + random() * 0.6);
  const bend = random() < 0.5 ? 0.3 : -0.3;
  /** Point at a fraction of the length. `turn` is its angle relative to the start, as seen from the ring's centre. */
  const point = (fraction: number, turn: number): string => {
    const [angle, distance] = [startAngle + turn, ringRadius + length * fraction];
    return `${(Math.cos(angle) * distance).toFixed(1)} ${(Math.sin(angle) * distance * RING_FLATNESS).toFixed(1)}`;
  };
  const fork = point(0.5, 0);
  return `M${point(0, 0)}Q${point(0.25, bend * 0.6)} ${fork}Q${point(0.75, -bend * 0.5)} ${point(1, -bend * 0.3)}M${fork}Q${point(0.7, bend * 0.2)} ${point(0.85, bend)}`;
}

/** Circle of small mushrooms on glowing ground. */
function fairyRing(random: () => number, defs: DefsBuilder, x: number, y: number, radius: number): string {
  const count = Math.round(radius / 6);
  const angles = Array.from({ length: count }, (_, i) => ((i + random() * 0.4) * 2 * Math.PI) / count);
  const glowGradient = defs.radialGradient([
    [0, '#c8ffd8', 0.32],
    [0.6, '#a8ffd0', 0.2],
    [1, '#a8ffd0', 0],
  ]);
  const threads = angles.map((angle) => fungusThread(random, angle, radius));
  const caps = angles.map((angle, i): PlacedDrawing => {
    const capY = Math.sin(angle) * radius * RING_FLATNESS;
    return [
      RING_MUSHROOMS[i % RING_MUSHROOMS.length],
      Math.round(Math.cos(angle) * radius),
      Math.round(capY),
      0.8 + (i % 3) * 0.2,
    ];
  });
  return transform(
    `<ellipse rx="${radius * 1.7}" ry="${radius * 1.7 * RING_FLATNESS}" fill="${glowGradient}"/><path d="${threads.join('')}" fill="none" stroke="#c8ffe0" stroke-width="2.500" stroke-linecap="round" opacity=".4"/><g opacity=".7">${placeByDepth(caps)}</g>`,
    { x, y },
  );
}

const spore = (x: number, y: number): string =>
  `${ellipse(x, y, 6, 4.5, '#d6ffe6', 0.25)}${ellipse(x, y, 2.2, 1.8, '#efffe0', 0.9)}`;

const scatterClover = (random: () => number, count: number, area: Area): string =>
  scatter(random, count, area, (x, y) => {
    const size = 0.8 + random() * 0.3;
    return `${placeRandomly(random, clover, x, y, size)}${placeRandomly(random, clover, x + 17, y + 5, size * 0.8)}${placeRandomly(random, clover, x + 3, y + 16, size * 0.65)}`;
  }).join('');

export const mushrooms: Biome = {
  seed: 88,
  groundColors: ['#5aac95', '#60b39b', '#509f8c'],
  shadowColor: '#1c3f6a',
  surface: (random, defs) => `
    <g fill="#9fe8ae" opacity=".3">${scatterClover(random, 70, GROUND_AREA)}</g>
    ${fairyRing(random, defs, 440, 400, 66)}${fairyRing(random, defs, 180, 640, 78)}${fairyRing(random, defs, 490, 800, 54)}${fairyRing(random, defs, 190, 1130, 76)}
    ${scatter(random, 50, GROUND_AREA, spore).join('')}`,
  enemyArea: {
    groundColors: ['#2c5f6c', '#3a7679', '#4d8c84'],
    surface: (random) =>
      `<g fill="#8fe0b0" opacity=".22">${scatterClover(random, 50, { x: 0, y: -160, width: 640, height: 380 })}</g>`,
    borderHeights: [0, 10, -4, 12, 2, 14, -6, 4, -10, 4, -8, 8, -2, 14, 0, 10, -4],
    ledgeColors: ['#a4f0b8', '#2f5f66'],
    houseGroundColors: ['#234654', '#3f6a74', '#8dffd8'],
    house: {
      roofCoverColors: ['#8ff5dc', '#35b0b4'],
      objects: [
        [cyanBells, -92, 8, 0.9],
        [fern, -66, 10, 0.7],
        [amberBells, 82, 10, 0.9],
      ],
    },
  },
  houseGroundColors: ['#3d7480', '#b9dccb', '#8fbdb2'],
  sideObjects: {
    drawings: [
      { drawing: pinkBells, inset: 6 },
      { drawing: fern, inset: 2 },
      { drawing: transform(cyanGiant, { scale: 0.66 }), inset: 2 },
      { drawing: amberBells, inset: 7 },
      { drawing: fern, inset: 0 },
      { drawing: transform(pinkGiant, { scale: 0.66 }), inset: 0 },
    ],
    spacing: 62,
  },
  largeObjects: [
    [cyanGiant, 84, -66, 1.1],
    [fern, 190, -50, 1.1],
    [mushroomHouse, 300, -60, 0.9],
    [pinkGiant, 440, -70, 1.1],
    [amberGiant, 560, -54, 1],
    [pinkGiant, 60, 60, 1],
    [cyanGiant, 196, 92, 0.9],
    [mushroomHouse, 108, 134, 0.85],
    [fern, 48, 140, 0.8],
    [cyanBells, 172, 140, 0.9],
    [amberGiant, 452, 94, 0.8],
    [cyanGiant, 584, 74, 1.05],
    [pinkGiant, 540, 132, 0.95],
    [fern, 590, 140, 0.9],
    [amberBells, 486, 138, 0.9],
    [fireflies, 140, 50],
    [fireflies, 510, 60],
    [fern, 70, 938, 1],
    [cyanBells, 112, 930, 1],
    [pinkBells, 566, 934, 1],
  ],
  landscape: {
    skyColors: ['#b8709c', '#ffd9a8'],
    sunColor: '#ffe0b4',
    hillColors: ['#8a7fb4', '#4f8a9c'],
    objects: [
      [cyanGiant, 64, 116, 0.65],
      [pinkGiant, 322, 124, 0.85],
      [cyanGiant, 476, 126, 1],
      [amberGiant, 534, 136, 0.8],
      [fern, 272, 140, 0.7],
      [mushroomHouse, 398, 150, 0.9],
      [pinkGiant, 54, 170, 1.25],
      [mushroomHouse, 154, 170, 1.2],
      [cyanGiant, 256, 184, 1.3],
      [fern, 330, 178, 0.9],
      [fern, 104, 200, 0.9],
      [amberBells, 206, 202, 1],
      [pinkBells, 466, 194, 1.3],
      [fern, 532, 200, 0.9],
      [fireflies, 120, 76],
      [fireflies, 316, 70],
      [fireflies, 428, 196],
    ],
  },
};
