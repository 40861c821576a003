// Ruins above the clouds: marble floor with worn mosaics, a sun gate, and floating islands with waterfalls.

import { tuft } from '../scenery';
import { createSeededRandom, transform } from '../svg';
import type { Biome } from './biome';
import { GROUND_AREA, jaggedSides, type Point, scatter } from './ground';

const cloudBank = `
  <path d="M-60 14 Q-74 -2 -54 -12 Q-52 -32 -30 -30 Q-16 -50 8 -40 Q28 -46 36 -26 Q58 -26 56 -8 Q72 4 58 14 Q0 24 -60 14Z" fill="#b4dfe2"/>
  <path d="M-58 6 Q-66 -6 -50 -13 Q-50 -31 -30 -29 Q-16 -48 8 -39 Q24 -43 32 -26 Q46 -24 46 -12 Q30 -16 20 -6 Q4 -14 -8 -2 Q-24 -8 -34 4 Q-48 0 -58 6Z" fill="#fffdf6"/>`;

const COLUMN_SHAFT = '#f4e8d2';
const COLUMN_SHADE = '#b9b4b4';
const columnBase = `
  <ellipse cx="8" cy="3" rx="28" ry="7" fill="#4a6a7a" opacity=".3"/>
  <path d="M-18 3 V-7 H18 V3 Q0 8 -18 3Z" fill="#fffaf0"/><path d="M5 5.500 V-7 H18 V3 Q12 5 5 5.500Z" fill="#c4bcb6"/>`;
/** Ivy that winds around a column. */
const ivy = (y: number): string =>
  `<path d="M-12 ${y} Q2 ${y - 1} 12 ${y - 13}" stroke="#4fa882" stroke-width="3.500" fill="none"/><path d="M-10 ${y - 2} q-6 -8 2 -10 q5 5 -2 10Z M0 ${y - 3} q-1 -10 7 -8 q2 7 -7 8Z M3 ${y - 5} q0 10 7 8 q2 -7 -7 -8Z M-7 ${y + 1} q-2 9 5 8 q3 -6 -5 -8Z" fill="#7ccf9a"/>`;
const column = `${columnBase}
  <path d="M-12 -6 L-11 -72 H11 L12 -6Z" fill="${COLUMN_SHAFT}"/><path d="M3 -6 V-72 H11 L12 -6Z" fill="${COLUMN_SHADE}"/><path d="M-6 -9 V-70 M0 -9 V-70" stroke="#d8cdbd" stroke-width="2.500"/>
  <path d="M-13 -66 H13 V-73 H-13Z" fill="#ffcf5a"/><path d="M4 -66 H13 V-73 H4Z" fill="#d3952f"/>
  <path d="M-20 -84 H20 L14 -73 H-14Z" fill="#fffaf0"/><path d="M5 -84 H20 L14 -73 H4Z" fill="#c4bcb6"/><rect x="-21" y="-90" width="42" height="7" rx="2" fill="#fffdf6"/><path d="M6 -90 H19 a2 2 0 0 1 2 2 V-83 H6Z" fill="#cfc6be"/>${ivy(-28)}`;
const brokenColumn = `${columnBase}
  <path d="M-12 -6 L-11.500 -42 L-5 -50 L1 -43 L6 -47 L11.500 -34 L12 -6Z" fill="${COLUMN_SHAFT}"/><path d="M3 -6 V-44.500 L6 -47 L11.500 -34 L12 -6Z" fill="${COLUMN_SHADE}"/><path d="M-6 -9 V-42 M0 -9 V-38" stroke="#d8cdbd" stroke-width="2.500"/>${ivy(-14)}`;

/** Pieces of a fallen column. */
const columnDrums = `
  <ellipse cx="4" cy="3" rx="34" ry="7" fill="#4a6a7a" opacity=".3"/>
  <path d="M-26 -18 H0 V3 H-26Z" fill="${COLUMN_SHAFT}"/><path d="M-26 -7 H0 V3 H-26Z" fill="${COLUMN_SHADE}"/><path d="M-24 -13 H-2" stroke="#d8cdbd" stroke-width="2.500"/><ellipse cx="-26" cy="-7.500" rx="6" ry="10.500" fill="${COLUMN_SHADE}"/><ellipse cy="-7.500" rx="6" ry="10.500" fill="#fffdf6"/><ellipse cy="-7.500" rx="2.500" ry="4.500" fill="#ffcf5a"/>
  <path d="M12 4 L14 -9 L24 -13 L33 -5 L32 4 Q22 7 12 4Z" fill="${COLUMN_SHAFT}"/><path d="M23 6 L24 -13 L33 -5 L32 4 Q28 6 23 6Z" fill="${COLUMN_SHADE}"/>`;

const amphora = `
  <ellipse cx="4" cy="1" rx="15" ry="4" fill="#4a6a7a" opacity=".3"/>
  <path d="M-8 -27 Q-19 -30 -14 -16 M8 -27 Q19 -30 14 -16" stroke="#d3952f" stroke-width="3.500" fill="none"/>
  <path d="M-6 1 Q-17 -10 -13 -19 Q-6 -25 -6 -33 H6 Q6 -25 13 -19 Q17 -10 6 1 Q0 3 -6 1Z" fill="#4fc0bc"/><path d="M2 2 Q9 -14 2 -33 H6 Q6 -25 13 -19 Q17 -10 6 1 Q4 2 2 2Z" fill="#2f8f9a"/>
  <path d="M-14 -15 Q0 -10 14 -15 M-13 -9 Q0 -4 13 -9" stroke="#ffd870" stroke-width="3" fill="none"/><path d="M-9 -33 H9" stroke="#ffd870" stroke-width="5" stroke-linecap="round"/>`;

/** Golden bell under a stone arch. */
const bell = `
  <ellipse cx="8" cy="3" rx="42" ry="9" fill="#4a6a7a" opacity=".3"/>
  <path d="M-34 3 V-44 Q-32 -76 0 -76 Q32 -76 34 -44 V3 H20 V-42 Q19 -60 0 -60 Q-19 -60 -20 -42 V3Z" fill="#eedfc4"/><path d="M20 3 V-42 Q19 -60 0 -60 V-76 Q32 -76 34 -44 V3Z" fill="#c4bcb6"/>
  <path d="M-38 4 V-5 H-16 V4 Q-27 7 -38 4Z" fill="#fffdf6"/><path d="M16 4 V-5 H38 V4 Q27 7 16 4Z" fill="#aaa4a6"/><path d="M-7 -78 H7 L5 -58 H-5Z" fill="#ffcf5a"/>
  <path d="M0 -58 V-50" stroke="#a86f28" stroke-width="4"/><circle cy="-13" r="5" fill="#a86f28"/>
  <path d="M-18 -16 Q-11 -22 -11 -36 Q-10 -50 0 -50 Q10 -50 11 -36 Q11 -22 18 -16 Q0 -9 -18 -16Z" fill="#ffc94a"/><path d="M4 -49 Q10 -46 11 -36 Q11 -22 18 -16 Q12 -13 5 -12.500 Q9 -32 4 -49Z" fill="#d08c2a"/>
  <path d="M-6 -40 Q-7 -30 -9 -23" stroke="#fff2b0" stroke-width="4" stroke-linecap="round" fill="none"/>`;

/** Points of the rays around the ring of the sun gate. */
const sunRays = Array.from({ length: 16 }, (_, i) => {
  const point = (step: number, radius: number): string => {
    const angle = ((i + step) * Math.PI) / 8;
    return `${(Math.sin(angle) * radius).toFixed(1)} ${(-Math.cos(angle) * radius).toFixed(1)}`;
  };
  return `M${point(-0.36, 36)}L${point(0, i % 2 ? 46 : 53)}L${point(0.36, 36)}Z`;
}).join('');
const sunGate = `
  <ellipse cx="10" cy="4" rx="70" ry="12" fill="#4a6a7a" opacity=".3"/>
  <circle cy="-58" r="30" fill="#fff3c0" opacity=".75"/><circle cy="-58" r="20" fill="#ffffff" opacity=".6"/>
  <path d="${sunRays}" fill="#ffc94a" transform="translate(0 -58)"/>
  <circle cy="-58" r="33" fill="none" stroke="#ffd662" stroke-width="11"/><path d="M11.500 -89 A33 33 0 0 1 11.500 -27" fill="none" stroke="#dc9a34" stroke-width="11"/><path d="M-24 -78 A31 31 0 0 1 -6 -88" fill="none" stroke="#fff6c4" stroke-width="4" stroke-linecap="round"/>
  <path d="M-52 2 V-34 L-44 -42 H-34 V2Z" fill="#fbf4e6"/><path d="M-42 2 V-42 H-34 V2Z" fill="#c4bcb6"/><path d="M34 2 V-42 H46 L52 -36 V2Z" fill="#fbf4e6"/><path d="M43 2 V-42 H46 L52 -36 V2Z" fill="#c4bcb6"/>
  <path d="M-60 4 V-6 H60 V4 Q0 14 -60 4Z" fill="#efe6d6"/><path d="M14 8.500 V-6 H60 V4 Q40 8 14 8.500Z" fill="#bdb5b0"/><path d="M-60 -6 H60 L50 -14 H-50Z" fill="#fffdf6"/><path d="M-40 -14 H40 L34 -20 H-34Z" fill="#f3ead8"/>`;

/** Island with a waterfall that ends in the clouds. */
const floatingIsland = `
  <path d="M-52 -2 Q-44 18 -28 22 Q-20 44 -4 54 Q6 40 18 34 Q26 20 40 16 Q50 8 54 -2Z" fill="#c49c7c"/><path d="M6 -2 Q10 24 -4 54 Q6 40 18 34 Q26 20 40 16 Q50 8 54 -2Z" fill="#8f6e6c"/>
  <path d="M-36 8 L-26 14 M-20 18 L-12 34" stroke="#e6c4a0" stroke-width="4" stroke-linecap="round"/>
  <path d="M-56 -4 Q-50 -16 0 -17 Q52 -16 57 -4 Q50 8 36 6 Q26 14 14 7 Q0 14 -14 7 Q-28 14 -38 6 Q-52 8 -56 -4Z" fill="#5fb98a"/><path d="M-52 -5 Q-46 -14 0 -15 Q44 -14 50 -6 Q20 2 -52 -5Z" fill="#8fdca0"/>
  <path d="M14 -8 Q30 -10 30 4 V56 Q24 62 14 56Z" fill="#8fe0ee"/><path d="M18 -5 Q22 -4 21 8 V52 M26 4 V46" stroke="#f2feff" stroke-width="3" stroke-linecap="round" fill="none"/>
  ${transform(cloudBank, { x: 22, y: 62, scale: 0.36 })}
  ${transform(column, { x: -24, y: -9, scale: 0.5 })}${transform(brokenColumn, { x: -2, y: -6, scale: 0.5 })}
  <circle cx="38" cy="-22" r="12" fill="#3f9a78"/><path d="M26 -23 A12 12 0 0 1 49 -26 Q44 -16 36 -15 Q28 -16 26 -23Z" fill="#74cc8c"/>`;

const TILE = { width: 83.7, height: 66 };
/** Octagon that fills a tile but for the joints. */
const OCTAGON = 'm22 2h39.700l20 16v30l-20 16h-39.700l-20 -16v-30Z';
/** Small tile between the cut corners of four octagons. */
const DIAMOND = 'm0 -13l17 13l-17 13l-17 -13Z';
/** Returns path commands that move to the top left corner of each tile. */
const tileCorners = (top: number, bottom: number): string[] => {
  const [columnCount, rowCount] = [9, Math.ceil((bottom - top) / TILE.height)];
  return Array.from({ length: columnCount * rowCount }, (_, i) => {
    const [column, row] = [i % columnCount, Math.floor(i / columnCount)];
    return `M${(27 + (column - 1) * TILE.width).toFixed(1)} ${top + row * TILE.height}`;
  });
};

/** White marble is the most frequent. */
const MARBLE_COLORS = ['#faf4e6', '#faf4e6', '#f5ecda', '#d3ebe4', '#dff0e8'];
const INLAY_COLORS = ['#b9e0da', '#b9e0da', '#b9e0da', '#f1daa0'];
const marbleFloor = (random: () => number): string => {
  const drawTiles = (shape: string, colors: string[]): string =>
    tileCorners(190, 1310)
      .map((corner) => `<path d="${corner}${shape}" fill="${colors[Math.floor(random() * colors.length)]}"/>`)
      .join('');
  return `<rect y="190" width="640" height="1120" fill="#ebdfc7"/>${drawTiles(OCTAGON, MARBLE_COLORS)}${drawTiles(DIAMOND, INLAY_COLORS)}`;
};

const MOSAIC_RADIUS = 150;
/** Radius of the disc from which the rays of the sun start. */
const SUN_RADIUS = 60;
const RING_WIDTH = 15;
const MOSAIC_COLORS = { gold: '#f2dca8', lightGold: '#f8ebc8', turquoise: '#d0e9e2' };
type MosaicColor = keyof typeof MOSAIC_COLORS;

/** Returns the colour of a stone in a sun with eight rays. The direction is from 0 to 1. */
function mosaicColorAt(radius: number, direction: number): MosaicColor {
  if (radius < SUN_RADIUS) return (radius / RING_WIDTH) % 2 ? 'lightGold' : 'gold';
  // From 0 in the centre of a ray to 1 between two rays.
  const distanceFromRay = Math.abs(((direction * 8) % 1) - 0.5) * 2;
  return distanceFromRay < (0.8 * (MOSAIC_RADIUS - radius)) / (MOSAIC_RADIUS - SUN_RADIUS)
    ? 'gold'
    : 'turquoise';
}

/** Sun of small stones. The further out, the more of them are missing. */
const sunMosaic = (random: () => number): string => {
  const paths: Record<MosaicColor, string> = { gold: '', lightGold: '', turquoise: '' };
  for (let radius = RING_WIDTH; radius < MOSAIC_RADIUS; radius += RING_WIDTH) {
    const stoneCount = 8 * Math.round((2 * Math.PI * radius) / RING_WIDTH / 8);
    const point = (index: number, distance: number): string => {
      const angle = (index / stoneCount) * 2 * Math.PI;
      return `${(Math.cos(angle) * distance).toFixed(1)} ${(Math.sin(angle) * distance).toFixed(1)}`;
    };
    for (let i = 0; i < stoneCount; i++) {
      const isMissing = random() < 0.34 * (radius / MOSAIC_RADIUS) ** 3;
      if (isMissing) continue;
      const outerRadius = radius + RING_WIDTH - 2;
      paths[mosaicColorAt(radius, (i + 0.5) / stoneCount)] +=
        `M${point(i + 0.08, radius)}L${point(i + 0.92, radius)}L${point(i + 0.92, outerRadius)}L${point(i + 0.08, outerRadius)}Z`;
    }
  }
  const stones = Object.entries(paths).map(
    ([color, path]) => `<path d="${path}" fill="${MOSAIC_COLORS[color as MosaicColor]}"/>`,
  );
  return `<circle r="${MOSAIC_RADIUS + 8}" fill="#faf4e6"/><circle r="${RING_WIDTH - 2}" fill="${MOSAIC_COLORS.gold}"/>${stones.join('')}`;
};

/** Broken edges of the floor, with the sky beside them. */
const brokenEdges = jaggedSides(
  [
    [9, 12],
    [-3, 46],
    [-8, 9],
    [2, 38],
  ],
  [
    { width: 23, color: '#fffaf0' },
    { width: 19, color: '#c9ab86' },
    { width: 13, color: '#7fcbe0' },
  ],
);

const TERRACE_OUTLINE =
  'M-20 300 V150 L40 150 L52 128 L112 128 L124 84 L196 84 L204 52 H436 L444 84 H516 L528 128 H588 L600 150 H660 V300Z';
/** Terrace of the enemy, with the sky behind it. */
const drawTerrace: Biome['surface'] = (random, defs) => {
  const clouds = scatter(random, 16, { x: 0, y: -170, width: 640, height: 330 }, (x, y) =>
    transform(cloudBank, { x: Math.round(x), y: Math.round(y), opacity: 0.8 }),
  );
  const tiles = tileCorners(40, 270).map((corner) => corner + OCTAGON);
  return `${clouds.join('')}<path d="${TERRACE_OUTLINE}" fill="#74b3b5"/>
    <g clip-path="${defs.clipPath(`<path d="${TERRACE_OUTLINE}"/>`)}"><path d="${tiles.join('')}" fill="#8cc6c4"/></g>
    <path d="${TERRACE_OUTLINE}" fill="none" stroke="#f2dfae" stroke-width="7" stroke-linejoin="round"/>`;
};

const MOSAICS: Point[] = [
  [120, 420],
  [530, 740],
  [130, 1140],
];
/** Floor in the foreground of the popup. */
const landscapeFloor = transform(sunMosaic(createSeededRandom(5)), {
  x: 290,
  y: 182,
  scaleX: 1.1,
  scaleY: 0.26,
});

export const skyRuins: Biome = {
  seed: 41,
  groundColors: ['#fdf6e6', '#f1f1e4', '#cfe8e2'],
  shadowColor: '#3f8296',
  surface: (random) => `${marbleFloor(random)}
    ${scatter(random, 22, GROUND_AREA, (x, y) => tuft(Math.round(x), Math.round(y), '#9ccdaa', 0.9)).join('')}
    ${MOSAICS.map(([x, y]) => transform(sunMosaic(random), { x, y, scaleX: 1, scaleY: 0.8 })).join('')}${brokenEdges}`,
  enemyArea: {
    groundColors: ['#5fb8dc', '#8fd4e6', '#bfe8e6'],
    surface: drawTerrace,
    borderHeights: [8, 8, -6, -6, -6, 8, 8, 8, -6, -6, -6, 8, 8],
    isBorderSharp: true,
    ledgeColors: ['#ffe6a0', '#5f9ea4'],
    houseGroundColors: ['#4f8f96', '#e8dcbc', '#ffdf7a'],
    house: {
      roofCoverColors: ['#ffea94', '#e2a93a'],
      objects: [
        [brokenColumn, -104, 6, 0.8],
        [amphora, -64, 12, 0.8],
        [columnDrums, 92, 10, 0.9],
      ],
    },
  },
  houseGroundColors: ['#c4a568', '#fff6dc', '#e6cd94'],
  sideObjects: {
    drawings: [
      { drawing: column, inset: 10 },
      { drawing: cloudBank, inset: -22 },
      { drawing: brokenColumn, inset: 10 },
      { drawing: cloudBank, inset: -16 },
      { drawing: amphora, inset: 16 },
      { drawing: cloudBank, inset: -24 },
    ],
    spacing: 56,
  },
  largeObjects: [
    [floatingIsland, 110, -80, 1],
    [sunGate, 320, -50, 1],
    [cloudBank, 276, -38, 0.8],
    [cloudBank, 362, -34, 0.9],
    [floatingIsland, 530, -90, 1],
    [floatingIsland, 74, 60, 0.8],
    [sunGate, 150, 134, 0.8],
    [column, 216, 92, 0.9],
    [bell, 484, 130, 0.9],
    [column, 430, 92, 0.9],
    [floatingIsland, 568, 50, 0.8],
    [columnDrums, 566, 140, 1],
    [columnDrums, 92, 936, 1],
    [amphora, 136, 926, 1],
    [bell, 566, 934, 0.8],
  ],
  landscape: {
    skyColors: ['#5cc0dc', '#fff0cc'],
    sunColor: '#fff6c0',
    hillColors: ['#d6efec', '#fbf8ec'],
    objects: [
      [floatingIsland, 304, 44, 0.8],
      [floatingIsland, 468, 40, 0.62],
      [cloudBank, 20, 112, 1],
      [cloudBank, 216, 114, 0.8],
      [cloudBank, 330, 116, 0.9],
      [cloudBank, 520, 118, 1.1],
      [landscapeFloor, 0, 0],
      [column, 42, 142, 0.9],
      [column, 212, 140, 0.9],
      [brokenColumn, 286, 142, 0.9],
      [sunGate, 128, 152, 1.15],
      [column, 358, 144, 0.95],
      [bell, 428, 168, 1.15],
      [column, 522, 172, 1.15],
      [amphora, 52, 184, 1.1],
      [columnDrums, 316, 190, 1.1],
      [amphora, 206, 192, 1.1],
      [cloudBank, 8, 216, 0.9],
      [cloudBank, 490, 214, 1.1],
    ],
  },
};
