// Bamboo grove in the rain: wet earth with stepping stones, puddles and paper umbrellas.

import { createSeededRandom, transform } from '../svg';
import type { Biome } from './biome';
import { type Area, type Bezier, GROUND_AREA, placeRandomly, pointAlong, scatter } from './ground';

/** Returns the path of a slender leaf. The angle is in degrees, clockwise from the right. */
const leafPath = (x: number, y: number, length: number, angle: number): string => {
  const radians = (angle * Math.PI) / 180;
  const [dx, dy] = [Math.cos(radians) * length, Math.sin(radians) * length];
  // The control points are beside the first third of the leaf, where it is widest.
  const [sideX, sideY] = [-dy * 0.2, dx * 0.2];
  const [middleX, middleY] = [x + dx * 0.35, y + dy * 0.35];
  const format = (...values: number[]): string => values.map((value) => value.toFixed(1)).join(' ');
  return `M${format(x, y)}Q${format(middleX + sideX, middleY + sideY, x + dx, y + dy)}Q${format(middleX - sideX, middleY - sideY, x, y)}Z`;
};

/** Angles of the leaves on a twig. They hang down, heavy with rain. */
const LEAF_ANGLES = [22, 54, 86, 122, 158];
const twig = (x: number, y: number, length: number): string =>
  LEAF_ANGLES.map((angle, i) => leafPath(x, y, length * (i % 2 ? 1 : 0.8), angle)).join('');
const twigs = (positions: [x: number, y: number][], length: number, fill: string): string => {
  const paths = positions.map(([x, y]) => twig(x, y, length));
  return `<path d="${paths.join('')}" fill="${fill}" stroke="${fill}" stroke-width="2" stroke-linejoin="round"/>`;
};

/** Distance in px between the joints of a stalk. */
const JOINT_DISTANCE = 19;
const stalk = (x: number, height: number): string => {
  const joints = Array.from(
    { length: Math.floor(height / JOINT_DISTANCE) },
    (_, i) => `M${x - 4} ${-10 - i * JOINT_DISTANCE}h8`,
  );
  return `<path d="M${x - 3.5} 2 L${x - 2.5} ${-height} H${x + 2.5} L${x + 3.5} 2 Q${x} 4 ${x - 3.5} 2Z" fill="#7dbb6e"/><path d="M${x + 0.5} 3 V${-height} H${x + 2.5} L${x + 3.5} 2Z" fill="#46855c"/>
    <path d="${joints.join('')}" stroke="#d0eba4" stroke-width="2.500"/>`;
};

const tallBamboo = `
  <ellipse cx="7" cy="2" rx="25" ry="7" fill="#1f4a44" opacity=".3"/>
  ${twigs(
    [
      [-16, -62],
      [16, -66],
      [-8, -88],
      [14, -96],
      [2, -112],
    ],
    25,
    '#2c6a58',
  )}
  ${stalk(-12, 82)}${stalk(12, 94)}${stalk(0, 116)}
  ${twigs(
    [
      [-18, -70],
      [10, -60],
      [20, -82],
      [-6, -94],
      [10, -108],
      [0, -122],
    ],
    20,
    '#4a9066',
  )}
  ${twigs(
    [
      [-14, -84],
      [-4, -106],
      [6, -88],
      [-1, -125],
    ],
    13,
    '#93c97e',
  )}`;
const youngBamboo = `
  <ellipse cx="6" cy="2" rx="20" ry="6" fill="#1f4a44" opacity=".3"/>
  ${twigs(
    [
      [-12, -36],
      [12, -46],
      [2, -66],
    ],
    22,
    '#357457',
  )}
  ${stalk(-7, 50)}${stalk(7, 70)}
  ${twigs(
    [
      [-9, -54],
      [13, -56],
      [4, -76],
    ],
    18,
    '#5da265',
  )}
  ${twigs(
    [
      [-11, -57],
      [1, -80],
    ],
    12,
    '#aad884',
  )}`;

const shoot = `
  <ellipse cx="3" cy="1" rx="11" ry="4" fill="#1f4a44" opacity=".3"/>
  <path d="M-9 0 Q-9 -18 1 -32 Q10 -18 9 0 Q0 4 -9 0Z" fill="#c79a62"/><path d="M2 2 Q7 -14 1 -32 Q10 -18 9 0 Q6 2 2 2Z" fill="#8f6644"/>
  <path d="M-8 -7 Q-2 -12 2 -2 M-5 -17 Q1 -21 5 -10" stroke="#ecca8c" stroke-width="3" stroke-linecap="round" fill="none"/><path d="M1 -32 Q-3 -36 -3 -40 M1 -32 Q4 -36 6 -38" stroke="#7ab868" stroke-width="3" stroke-linecap="round"/>`;
const shoots = `${shoot}${transform(shoot, { x: 15, y: 5, scale: 0.65 })}`;

/** Open paper umbrella that lies on its edge. */
const umbrella = `
  <ellipse cx="5" cy="2" rx="31" ry="7" fill="#1f4a44" opacity=".3"/>
  <g transform="translate(0 -9) rotate(-24)">
    <path d="M0 -4 V19" stroke="#8a5a38" stroke-width="4" stroke-linecap="round"/>
    <path d="M-31 0 Q0 13 31 0 Q0 -9 -31 0Z" fill="#8f2430"/>
    <path d="M-31 0 Q-22 -25 0 -31 Q22 -25 31 0 Q24 -3 19 2 Q13 -2 6.500 4 Q0 0 -6.500 4 Q-13 -2 -19 2 Q-24 -3 -31 0Z" fill="#ea5340"/>
    <path d="M0 -31 Q22 -25 31 0 Q24 -3 19 2 Q13 -2 6.500 4 Q8 -18 0 -31Z" fill="#bb3038"/>
    <path d="M0 -29 Q-14 -18 -19 1 M0 -29 Q-5 -14 -6.500 3" stroke="#ffb48a" stroke-width="2" fill="none"/><path d="M0 -29 Q6 -14 6.500 3 M0 -29 Q15 -18 19 1" stroke="#8f2430" stroke-width="2" fill="none"/>
    <path d="M-23 -13 Q0 -5 23 -13" stroke="#ffe2b0" stroke-width="3" fill="none" opacity=".8"/><path d="M0 -29 V-34" stroke="#7a4632" stroke-width="5" stroke-linecap="round"/>
  </g>`;

const stoneLantern = `
  <circle cy="-30" r="24" fill="#ffe2a0" opacity=".25"/>
  <ellipse cx="5" cy="1" rx="19" ry="5" fill="#1f4a44" opacity=".3"/>
  <path d="M-12 1 V-6 H12 V1 Q0 5 -12 1Z" fill="#b4c2b8"/><path d="M3 3 V-6 H12 V1 Q8 3 3 3Z" fill="#76897f"/><path d="M-5 -6 V-20 H5 V-6Z" fill="#9fb0a6"/><path d="M1 -6 V-20 H5 V-6Z" fill="#6d8077"/>
  <path d="M-10 -20 V-36 H10 V-20Z" fill="#a9b8ae"/><path d="M4 -20 V-36 H10 V-20Z" fill="#76897f"/><rect x="-6" y="-34" width="11" height="11" rx="2" fill="#ffd878"/>
  <path d="M-19 -34 Q-8 -39 -4 -49 H4 Q8 -39 19 -34 Q0 -29 -19 -34Z" fill="#c3d0c6"/><path d="M1 -49 H4 Q8 -39 19 -34 Q12 -31.500 5 -31.500 Q6 -41 1 -49Z" fill="#84968c"/>
  <path d="M-17 -34.500 Q-8 -40 -5 -46 Q0 -42 -2 -37 Q-10 -32 -17 -34.500Z" fill="#7fae62"/><circle cy="-51" r="4" fill="#c3d0c6"/>`;

const pavilion = `
  <ellipse cx="10" cy="3" rx="64" ry="11" fill="#1f4a44" opacity=".3"/>
  <path d="M-48 2 V-8 H48 V2 Q0 10 -48 2Z" fill="#c6d0c4"/><path d="M10 6 V-8 H48 V2 Q30 6 10 6Z" fill="#8fa096"/><path d="M-48 -8 H48 L42 -13 H-42Z" fill="#e4eadc"/>
  <path d="M-34 -13 V-52 H34 V-13Z" fill="#4a5f5a"/><path d="M-30 -13 V-24 H30 V-13 M-20 -24 V-13 M-10 -24 V-13 M10 -24 V-13 M20 -24 V-13" stroke="#b8503c" stroke-width="3" fill="none"/>
  <path d="M-36 -12 V-52 M-13 -12 V-52" stroke="#d8563f" stroke-width="6"/><path d="M13 -12 V-52 M36 -12 V-52" stroke="#a23a36" stroke-width="6"/>
  <circle cy="-40" r="11" fill="#ffd878" opacity=".3"/><ellipse cy="-40" rx="6" ry="7" fill="#ffcf62"/><path d="M0 -52 V-47" stroke="#8a5a38" stroke-width="2"/>
  <path d="M-60 -56 Q-46 -50 -34 -57 Q-12 -66 -7 -88 H7 Q12 -66 34 -57 Q46 -50 60 -56 Q54 -44 38 -45 Q0 -38 -38 -45 Q-54 -44 -60 -56Z" fill="#62857f"/>
  <path d="M2 -88 H7 Q12 -66 34 -57 Q46 -50 60 -56 Q54 -44 38 -45 Q26 -42 12 -41.500 Q14 -66 2 -88Z" fill="#41625f"/>
  <path d="M-38 -50 Q-14 -58 -6 -78 M-20 -46 Q-6 -56 -2 -74" stroke="#9dbdb0" stroke-width="4" stroke-linecap="round" fill="none"/>
  <path d="M-9 -86 Q0 -82 9 -86 L5 -93 H-5Z" fill="#41625f"/><circle cy="-97" r="5" fill="#ffcf62"/>`;

const STONE_OUTLINE = 'M-27 -4 L-16 -15 L8 -17 L26 -9 L28 6 L14 16 L-14 17 L-27 8Z';
/** Flat stone with a dark lower edge. */
const steppingStone = (x: number, y: number, size: number): string =>
  transform(
    `<path d="${STONE_OUTLINE}" fill="#7f9082" stroke="#7f9082" stroke-width="7" stroke-linejoin="round" transform="translate(0 5)"/>
    <path d="${STONE_OUTLINE}" fill="#ccd4ca" stroke="#ccd4ca" stroke-width="7" stroke-linejoin="round"/><path d="M-27 -4 L-16 -15 L8 -17 L-4 -4 L-20 4Z" fill="#e2e8de"/>`,
    {
      x: Math.round(x),
      y: Math.round(y),
      // Every other stone is mirrored.
      scaleX: Number((Math.round(x) % 2 ? size : -size).toFixed(2)),
      scaleY: Number((size * 0.84).toFixed(2)),
    },
  );
const PATHS: { curve: Bezier; stoneCount: number }[] = [
  {
    curve: [
      [340, 240],
      [130, 350],
      [230, 550],
    ],
    stoneCount: 6,
  },
  {
    curve: [
      [250, 580],
      [400, 700],
      [330, 890],
    ],
    stoneCount: 6,
  },
  {
    curve: [
      [320, 1020],
      [440, 1120],
      [350, 1290],
    ],
    stoneCount: 5,
  },
  {
    curve: [
      [330, 520],
      [460, 470],
      [690, 430],
    ],
    stoneCount: 4,
  },
];
const steppingStones = PATHS.flatMap(({ curve, stoneCount }) =>
  Array.from({ length: stoneCount }, (_, i) => {
    const {
      position: [x, y],
      direction: [dx, dy],
    } = pointAlong(curve, (i + 0.5) / stoneCount);
    // The stones alternate between both sides of the curve.
    const offset = (i % 2 ? 13 : -13) / Math.hypot(dx, dy);
    return steppingStone(x - dy * offset, y + dx * offset, 1.02 + (i % 3) * 0.12);
  }),
).join('');

const rings = (x: number, y: number, radii: number[]): string =>
  radii.map((radius) => `<ellipse cx="${x}" cy="${y}" rx="${radius}" ry="${radius * 0.42}"/>`).join('');
/** Puddle with the rings of raindrops. */
const puddle = `
  <path d="M-80 4 Q-88 -16 -48 -20 Q-20 -36 22 -26 Q76 -28 82 -4 Q86 18 44 20 Q10 34 -24 24 Q-72 26 -80 4Z" fill="#8aa58c"/>
  <path d="M-74 5 Q-80 -12 -44 -16 Q-18 -30 22 -21 Q70 -23 76 -3 Q78 14 40 16 Q10 28 -22 19 Q-66 21 -74 5Z" fill="#a3d0d6"/>
  <path d="M-62 2 Q-62 -8 -38 -11 Q-16 -22 14 -17 Q-10 -8 -18 2 Q-40 12 -62 2Z" fill="#bde0e2"/>
  <g fill="none" stroke="#e6f6f4" stroke-width="2.500">${rings(-28, 2, [8, 18])}${rings(34, -4, [6, 14, 23])}</g>`;

const fallenLeaf = (color: string): string =>
  `<path d="${leafPath(-11, 0, 22, 0)}${leafPath(-11, 0, 17, 38)}" fill="${color}"/>`;
const FALLEN_LEAVES = ['#6f9468', '#c2b968', '#86a870'].map(fallenLeaf);

/** Flat band of mist, 200 px wide. */
const mist = (x: number, y: number, scale: number, opacity: number): string =>
  transform(
    '<path d="M-58 -14 H26 a8 8 0 0 1 8 8 H82 a9 9 0 0 1 0 18 H40 a7 7 0 0 1 -7 7 H-38 a7 7 0 0 1 -7 -7 H-86 a9 9 0 0 1 0 -18 H-66 a8 8 0 0 1 8 -8Z" fill="#f4fbf5"/>',
    { x: Math.round(x), y: Math.round(y), scale: Number(scale.toFixed(2)), opacity },
  );

/** Wet patch of moss with a ragged edge. */
const moss = `<path d="M-76 2 Q-84 -12 -58 -14 Q-52 -26 -30 -20 Q-8 -32 14 -22 Q40 -30 52 -16 Q82 -16 78 0 Q84 12 58 13 Q46 26 24 18 Q2 28 -16 19 Q-40 26 -50 14 Q-78 16 -76 2Z" fill="#8bab76"/>
  <path d="M-50 -2 Q-52 -12 -32 -11 Q-14 -20 8 -13 Q34 -16 36 -4 Q30 6 8 4 Q-12 12 -28 5 Q-48 8 -50 -2Z" fill="#9cba80"/>`;

const rain = (random: () => number, count: number, area: Area): string => {
  const drops = scatter(random, count, area, (x, y) => `M${x.toFixed(0)} ${y.toFixed(0)}l-5 20`);
  return `<path d="${drops.join('')}" stroke="#ffffff" stroke-width="2" stroke-linecap="round" opacity=".3"/>`;
};

/** Steep limestone hills in the distance. */
const peaks = (color: string, shadeColor: string): string => `
  <path d="M-96 20 Q-84 -30 -66 -34 Q-50 -34 -42 -4 Q-34 -66 -14 -72 Q8 -74 18 -20 Q28 -46 44 -46 Q64 -44 82 20Z" fill="${color}"/>
  <path d="M-14 -72 Q8 -74 18 -20 Q28 -46 44 -46 Q64 -44 82 20 H14 Q10 -52 -14 -72Z" fill="${shadeColor}"/>`;
const landscapeRain = rain(createSeededRandom(3), 46, { x: 0, y: -10, width: 552, height: 210 });

export const bamboo: Biome = {
  seed: 88,
  groundColors: ['#b3c7a4', '#b9ccab', '#a7bb99'],
  shadowColor: '#2c5a50',
  surface: (random) => `
    <g opacity=".5">${scatter(random, 16, GROUND_AREA, (x, y) => transform(moss, { x: Math.round(x), y: Math.round(y), scale: Number((0.7 + random() * 0.5).toFixed(2)) })).join('')}</g>
    <g opacity=".68">${transform(puddle, { x: 480, y: 320, scale: 0.9 })}${transform(puddle, { x: 120, y: 690 })}${transform(puddle, { x: 500, y: 780, scale: 0.8 })}${transform(puddle, { x: 130, y: 1120 })}</g>
    <g opacity=".58">${steppingStones}</g>
    <g opacity=".55">${scatter(random, 70, GROUND_AREA, (x, y) => placeRandomly(random, FALLEN_LEAVES[Math.floor(random() * FALLEN_LEAVES.length)], x, y, 0.8)).join('')}</g>
    ${rain(random, 60, GROUND_AREA)}`,
  enemyArea: {
    groundColors: ['#536e60', '#678271', '#819a84'],
    surface: (random) =>
      scatter(random, 16, { x: 0, y: -160, width: 640, height: 370 }, (x, y) =>
        mist(x, y, 0.8 + random() * 0.5, 0.2),
      ).join(''),
    borderHeights: [6, -6, -12, 4, 12, 2, -10, -4, 10, 4, -8],
    ledgeColors: ['#a8c88c', '#5a6a5e'],
    houseGroundColors: ['#455a52', '#6f8a7c', '#ffd27a'],
    house: {
      roofCoverColors: ['#a8d8c4', '#4f9088'],
      objects: [
        [youngBamboo, -108, 4, 0.9],
        [umbrella, -70, 12, 0.8],
        [stoneLantern, 92, 10, 0.9],
      ],
    },
  },
  houseGroundColors: ['#7d9486', '#dbe3d2', '#b2c2b2'],
  sideObjects: {
    // Low objects follow each other, so that no bamboo covers them.
    drawings: [
      { drawing: tallBamboo, inset: 0 },
      { drawing: tallBamboo, inset: 4 },
      { drawing: youngBamboo, inset: 6 },
      { drawing: transform(umbrella, { scale: 0.85 }), inset: 20 },
      { drawing: shoots, inset: 12 },
      { drawing: tallBamboo, inset: 2 },
      { drawing: youngBamboo, inset: 7 },
      { drawing: tallBamboo, inset: 0 },
      { drawing: transform(stoneLantern, { scale: 0.9 }), inset: 16 },
      { drawing: shoots, inset: 10 },
    ],
    spacing: 52,
  },
  largeObjects: [
    [tallBamboo, 70, -60, 1.2],
    [youngBamboo, 150, -70, 1.2],
    [pavilion, 300, -50, 1],
    [tallBamboo, 430, -70, 1.2],
    [tallBamboo, 560, -50, 1.2],
    [tallBamboo, 44, 70, 1.1],
    [tallBamboo, 96, 56, 1.1],
    [pavilion, 130, 128, 0.86],
    [youngBamboo, 208, 118, 0.9],
    [tallBamboo, 446, 100, 1],
    [tallBamboo, 500, 78, 1.1],
    [tallBamboo, 560, 92, 1.15],
    [tallBamboo, 606, 74, 1.1],
    [stoneLantern, 482, 138, 0.9],
    [youngBamboo, 590, 138, 1],
    [umbrella, 536, 140, 0.8],
    [umbrella, 92, 936, 1],
    [shoots, 136, 930, 0.8],
    [stoneLantern, 562, 934, 1],
  ],
  landscape: {
    skyColors: ['#9cbfb8', '#eaf3e8'],
    sunColor: '#fbfff0',
    hillColors: ['#bcd3c8', '#a3c2b2'],
    objects: [
      [peaks('#a5c5bb', '#97b9af'), 396, 98, 0.9],
      [peaks('#8fb4aa', '#7fa69c'), 484, 95, 1.15],
      [mist(0, 0, 1, 0.5), 250, 96],
      [mist(0, 0, 1.1, 0.55), 470, 100],
      [youngBamboo, 236, 124, 0.8],
      [tallBamboo, 196, 130, 0.75],
      [youngBamboo, 398, 132, 0.85],
      [pavilion, 318, 146, 1.12],
      [tallBamboo, 524, 170, 1.2],
      [youngBamboo, 470, 164, 1.1],
      [tallBamboo, 156, 152, 1.05],
      [puddle, 292, 180, 0.95],
      [tallBamboo, 24, 168, 1.3],
      [tallBamboo, 76, 178, 1.25],
      [umbrella, 148, 190, 1.2],
      [stoneLantern, 212, 198, 1],
      [umbrella, 396, 200, 0.9],
      [shoots, 36, 204, 1.1],
      [landscapeRain, 0, 0],
    ],
  },
};
