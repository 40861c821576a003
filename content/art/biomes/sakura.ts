// Mountain path in spring: fallen petals, cherry trees, a red gate and a tea house.

import { type DefsBuilder, draw, transform } from '../svg';
import type { Biome, SideObject } from './biome';
import { GROUND_AREA, placeRandomly, scatter, slabs } from './ground';

/** Oval with round bumps along its outline, for treetops and heaps of petals. */
const blossomCloud = (
  x: number,
  y: number,
  rx: number,
  ry: number,
  bumpCount: number,
  fill: string,
): string => {
  const points = Array.from({ length: bumpCount }, (_, i) => {
    const angle = (2 * i * Math.PI) / bumpCount;
    return [x + Math.cos(angle) * rx, y + Math.sin(angle) * ry];
  });
  // Slightly larger than half the distance between two points, so that each arc is almost a semicircle.
  const radius = ((rx + ry) / bumpCount) * 1.9;
  const bumps = [...points.slice(1), points[0]].map(
    ([px, py]) => `A${radius.toFixed(1)} ${radius.toFixed(1)} 0 0 1 ${px.toFixed(1)} ${py.toFixed(1)}`,
  );
  return `<path d="M${points[0][0].toFixed(1)} ${points[0][1].toFixed(1)}${bumps.join('')}Z" fill="${fill}"/>`;
};

const cherryTree = ([dark, base, light]: string[]): string => `
  <ellipse cx="8" cy="2" rx="36" ry="8" fill="#4a3344" opacity=".28"/>
  <path d="M-8 3 Q-2 -12 -7 -24 L-28 -40 L-22 -46 L-2 -34 L14 -50 L30 -46 L8 -22 Q4 -10 10 3 Q0 7 -8 3Z" fill="#7c5052"/>
  <path d="M2 5 Q0 -12 3 -26 L20 -48 L30 -46 L8 -22 Q4 -10 10 3Z" fill="#573644"/>
  ${blossomCloud(25, -48, 17, 11, 8, dark)}${blossomCloud(-23, -46, 17, 11, 8, dark)}${blossomCloud(3, -63, 27, 18, 10, dark)}
  ${blossomCloud(21, -52, 14, 8, 8, base)}${blossomCloud(-25, -50, 14, 8, 8, base)}${blossomCloud(-2, -68, 22, 13, 9, base)}
  ${blossomCloud(-8, -74, 11, 6, 7, light)}${blossomCloud(-30, -53, 6, 3.5, 6, light)}
  <g fill="${light}"><circle cx="12" cy="-62" r="3"/><circle cx="24" cy="-53" r="3"/><circle cx="-16" cy="-45" r="2.500"/><circle cx="0" cy="-56" r="2.500"/></g>`;
const PINK_CHERRY = cherryTree(['#dd7398', '#f7a3be', '#ffd4e0']);
const WHITE_CHERRY = cherryTree(['#e59ab2', '#fcccd9', '#fff3f5']);
const RED_CHERRY = cherryTree(['#c2507c', '#ea7ba2', '#ffb3ca']);

const stoneLantern = `
  <ellipse cx="5" cy="2" rx="20" ry="6" fill="#4a3344" opacity=".28"/>
  <path d="M-14 2 L-11 -7 H11 L14 2 Q0 7 -14 2Z" fill="#b9c0b0"/><path d="M3 4 V-7 H11 L14 2 Q9 4 3 4Z" fill="#858d84"/>
  <path d="M-6 -6 V-26 H6 V-6Z" fill="#d5dacb"/><path d="M1 -6 V-26 H6 V-6Z" fill="#98a096"/>
  <path d="M-14 -26 H14 L10 -32 H-10Z" fill="#c6ccbd"/><rect x="-9" y="-46" width="18" height="15" fill="#ffd98a"/><path d="M-9 -46 V-31 M0 -46 V-31 M9 -46 V-31" stroke="#98a096" stroke-width="3.500"/>
  <path d="M-21 -44 Q-10 -50 -6 -60 H6 Q10 -50 21 -44 Q0 -38 -21 -44Z" fill="#d5dacb"/><path d="M2 -60 H6 Q10 -50 21 -44 Q13 -41.500 5 -41 Q8 -52 2 -60Z" fill="#8f978e"/>
  <circle cy="-63" r="4.500" fill="#c6ccbd"/><path d="M-14 -46 Q-8 -50 -4 -57" stroke="#8fb070" stroke-width="4" stroke-linecap="round" fill="none"/>`;

const redGate = `
  <ellipse cx="8" cy="3" rx="60" ry="8" fill="#4a3344" opacity=".25"/>
  <path d="M-40 3 L-36 -70 H-26 L-28 3 Q-34 6 -40 3Z M28 3 L26 -70 H36 L40 3 Q34 6 28 3Z" fill="#e9503f"/><path d="M-33 5 L-30 -70 H-26 L-28 3Z M34 5 L32 -70 H36 L40 3Z" fill="#b23438"/>
  <path d="M-42 4 V-8 H-26 V4 Q-34 7 -42 4Z M26 4 V-8 H42 V4 Q34 7 26 4Z" fill="#584050"/>
  <path d="M-48 -58 H48 V-48 H-48Z" fill="#e9503f"/><path d="M-48 -52 H48 V-48 H-48Z" fill="#b23438"/><path d="M-7 -74 H7 V-48 H-7Z" fill="#ffd36a"/>
  <path d="M-62 -90 Q0 -78 62 -90 L56 -74 Q0 -66 -56 -74Z" fill="#e9503f"/><path d="M-59 -82 Q0 -72 59 -82 L56 -74 Q0 -66 -56 -74Z" fill="#b23438"/>
  <path d="M-64 -94 Q0 -82 64 -94 L62 -86 Q0 -75 -62 -86Z" fill="#584050"/>`;

const umbrella = `
  <ellipse cx="8" cy="2" rx="34" ry="7" fill="#4a3344" opacity=".28"/>
  <path d="M0 -12 V-50" stroke="#8a5a4c" stroke-width="4"/><path d="M-24 -6 V3 M26 -6 V3" stroke="#7c5052" stroke-width="5" stroke-linecap="round"/>
  <path d="M-26 -17 H26 L32 -9 H-32Z" fill="#ff7d66"/><path d="M-32 -9 H32 V-3 H-32Z" fill="#c23d40"/>
  <path d="M-38 -40 Q-26 -66 0 -70 Q28 -66 40 -40 Q0 -28 -38 -40Z" fill="#ef5a48"/><path d="M0 -70 Q28 -66 40 -40 Q26 -34 12 -33.500 Q14 -54 0 -70Z" fill="#bd3a3c"/>
  <path d="M0 -69 Q-12 -54 -15 -35 M0 -69 Q-26 -58 -33 -41" stroke="#ff9a80" stroke-width="2.500" fill="none"/><circle cy="-71" r="3" fill="#ffd36a"/>`;

const teaHouse = `
  <ellipse cx="8" cy="3" rx="56" ry="9" fill="#4a3344" opacity=".3"/>
  <path d="M-46 3 V-8 H46 V3 Q0 9 -46 3Z" fill="#b98a64"/><path d="M-46 4 V-2 H46 V4 Q0 9 -46 4Z" fill="#855a48"/>
  <path d="M-36 -8 V-40 H36 V-8Z" fill="#fff6e2"/><path d="M12 -8 V-40 H36 V-8Z" fill="#dccbb4"/>
  <path d="M-36 -8 V-40 M-12 -8 V-40 M12 -8 V-40 M36 -8 V-40" stroke="#7c5052" stroke-width="4"/><circle cx="24" cy="-24" r="7.500" fill="#ffd98a"/><path d="M24 -31 V-17 M17 -24 H31" stroke="#7c5052" stroke-width="2"/>
  <path d="M-33 -24 H-15 M-24 -38 V-9" stroke="#d9bf9c" stroke-width="2.500"/>
  <path d="M-12 -40 H12 V-24 H5 V-27 H3 V-24 H-4 V-27 H-6 V-24 H-12Z" fill="#ef5a48"/>
  <path d="M-62 -44 Q-38 -46 -24 -70 H24 Q38 -46 62 -44 Q58 -34 40 -35 H-40 Q-58 -34 -62 -44Z" fill="#8a6a8a"/><path d="M10 -70 H24 Q38 -46 62 -44 Q58 -34 40 -35 H18 Q24 -54 10 -70Z" fill="#604866"/>
  <path d="M-20 -65 Q-30 -48 -44 -42 M-6 -65 Q-10 -50 -16 -42" stroke="#b898b4" stroke-width="4" stroke-linecap="round" fill="none"/><path d="M-28 -72 H28" stroke="#523c58" stroke-width="6" stroke-linecap="round"/>`;

const mossyStone = `
  <ellipse cx="5" cy="2" rx="28" ry="7" fill="#4a3344" opacity=".25"/>
  <path d="M-24 2 Q-26 -14 -12 -20 Q4 -26 14 -16 Q26 -10 25 2 Q0 9 -24 2Z" fill="#bcc3b4"/><path d="M8 -20 Q26 -12 25 2 Q16 5 6 5.500 Q16 -6 8 -20Z" fill="#8b938a"/>
  <path d="M-22 -8 Q-20 -17 -12 -20 Q4 -26 14 -16 Q8 -9 0 -13 Q-8 -7 -14 -11 Q-18 -6 -22 -8Z" fill="#9cc07a"/>`;

const petal = (color: string): string => `<path d="M0 6 Q-7 0 -4 -6 L0 -4 L4 -6 Q7 0 0 6Z" fill="${color}"/>`;
const PETALS = ['#f58fb0', '#ffdfe8', '#f9b3c8'].map(petal);
const randomPetal = (random: () => number): string => PETALS[Math.floor(random() * PETALS.length)];

/** Blossom seen from above. */
const blossom = `<g fill="#ffe9ef">${[0, 72, 144, 216, 288].map((rotation) => `<path d="M0 0 Q-7 -6 -3.500 -11 L0 -9 L3.500 -11 Q7 -6 0 0Z" transform="rotate(${rotation})"/>`).join('')}</g><circle r="2.500" fill="#f07a9c"/>`;

/** Flat heap of fallen petals. */
const petalCarpet = (x: number, y: number, size: number): string =>
  transform(`${blossomCloud(0, 0, 90, 30, 15, '#f3b3c4')}${blossomCloud(-6, -3, 72, 22, 14, '#ffdfe7')}`, {
    x,
    y,
    scale: size,
  });

const PATH_TOP = 190;
const PATH_BOTTOM = 1320;
/** Outline of the path, which winds from one house to the other. */
const pathOutline = (halfWidth: number): string => {
  const left: string[] = [];
  const right: string[] = [];
  for (let y = PATH_TOP; y <= PATH_BOTTOM; y += 20) {
    const centerX = 320 + 120 * Math.sin((y - PATH_TOP) / 120);
    left.push(`${(centerX - halfWidth).toFixed(1)} ${y}`);
    // From bottom to top, so that the outline closes.
    right.unshift(`${(centerX + halfWidth).toFixed(1)} ${y}`);
  }
  return `M${[...left, ...right].join('L')}Z`;
};
const stonePath = (random: () => number, defs: DefsBuilder): string => {
  const area = { x: 110, y: PATH_TOP, width: 420, height: PATH_BOTTOM - PATH_TOP };
  const stones = slabs(random, area, { size: [56, 36], gap: 3, jitter: 0.3 }).join('');
  const drawStones = (color: string): string =>
    `<path d="${stones}" fill="${color}" stroke="${color}" stroke-width="3" stroke-linejoin="round"/>`;
  const clipPath = defs.clipPath(`<path d="${pathOutline(62)}"/>`);
  return `<path d="${pathOutline(68)}" fill="#a9bb92"/>
    <g clip-path="${clipPath}">${transform(drawStones('#98a78a'), { y: 3 })}${drawStones('#e4e8da')}</g>`;
};

/** Distant mountain above the mist. */
const mountain = draw((defs) => {
  const fade = defs.verticalGradient([
    [0, '#8fa6d8'],
    [0.55, '#b5c6e6'],
    [1, '#d5e2ec', 0],
  ]);
  return `<path d="M-150 0 Q-60 -28 -20 -98 Q0 -106 20 -98 Q60 -28 150 0Z" fill="${fade}"/>
    <path d="M-20 -98 Q0 -106 20 -98 Q30 -80 41 -64 L28 -70 L18 -58 L6 -72 L-6 -58 L-16 -70 L-28 -60 L-41 -64 Q-30 -80 -20 -98Z" fill="#ffffff"/><path d="M8 -102 Q14 -101 20 -98 Q30 -80 41 -64 L28 -70 L18 -58 L13 -65Z" fill="#d3def2"/>`;
});
/** Stone steps that lead to the gate in the popup's landscape. */
const stoneSteps = `<path d="M160 140 Q150 160 190 172 Q230 186 180 212 H330 Q320 176 250 164 Q196 154 196 140Z" fill="#e9ebdf"/>
  <path d="M158 150 H204 M170 162 H236 M200 174 H284 M206 187 H312 M194 201 H326" stroke="#b9c4a8" stroke-width="3.500"/>`;

/** Tree with a lantern at its base, on the side towards the battlefield. */
const treeWithLantern = (tree: string): SideObject => {
  const drawAt = (x: number): string => `${tree}${transform(stoneLantern, { x, y: 14, scale: 0.7 })}`;
  return { drawing: drawAt(14), rightDrawing: drawAt(-16), inset: 0 };
};

export const sakura: Biome = {
  seed: 321,
  groundColors: ['#f8d0d9', '#fad7df', '#f2c7d2'],
  shadowColor: '#7d4468',
  surface: (random, defs) => `
    <g opacity=".45">${scatter(random, 24, GROUND_AREA, (x, y) => petalCarpet(Math.round(x), Math.round(y), Number((0.6 + random() * 0.6).toFixed(2)))).join('')}</g>
    <g opacity=".65">${stonePath(random, defs)}</g>
    <g opacity=".6">${scatter(random, 200, GROUND_AREA, (x, y) => placeRandomly(random, randomPetal(random), x, y, 0.9)).join('')}
    ${scatter(random, 30, GROUND_AREA, (x, y) => placeRandomly(random, blossom, x, y, 1)).join('')}</g>`,
  enemyArea: {
    groundColors: ['#66937a', '#7cab86', '#94c094'],
    surface: (random) =>
      `<g opacity=".6">${scatter(random, 150, { x: 0, y: -160, width: 640, height: 380 }, (x, y) => placeRandomly(random, randomPetal(random), x, y, 0.8)).join('')}</g>`,
    borderHeights: [2, -8, 6, 10, -6, -12, -8, 8, 12, -6, 4],
    ledgeColors: ['#dfe6cf', '#7f8a80'],
    houseGroundColors: ['#57605a', '#8a8f86', '#ffb3ca'],
    house: {
      roofCoverColors: ['#ffc6d6', '#ea82a6'],
      objects: [
        [stoneLantern, -92, 8, 0.9],
        [mossyStone, 92, 8, 0.9],
      ],
    },
  },
  houseGroundColors: ['#96a085', '#f3efe0', '#cfd2bf'],
  sideObjects: {
    drawings: [
      treeWithLantern(PINK_CHERRY),
      { drawing: WHITE_CHERRY, inset: 0 },
      treeWithLantern(RED_CHERRY),
      { drawing: PINK_CHERRY, inset: 0 },
      { drawing: mossyStone, inset: 4 },
    ],
    spacing: 92,
  },
  largeObjects: [
    [PINK_CHERRY, 70, -60, 1.1],
    [teaHouse, 200, -50, 1],
    [WHITE_CHERRY, 320, -60, 1.1],
    [RED_CHERRY, 430, -70, 1.1],
    [PINK_CHERRY, 560, -50, 1.1],
    [RED_CHERRY, 50, 70, 1.1],
    [PINK_CHERRY, 180, 78, 1],
    [teaHouse, 100, 128, 0.95],
    [stoneLantern, 190, 134, 0.9],
    [WHITE_CHERRY, 440, 76, 1],
    [redGate, 516, 124, 0.95],
    [PINK_CHERRY, 602, 92, 1.1],
    [stoneLantern, 450, 136, 0.9],
    [mossyStone, 596, 138, 1],
    [umbrella, 92, 934, 1],
    [stoneLantern, 560, 934, 1],
  ],
  landscape: {
    skyColors: ['#a9d3f5', '#fff0f2'],
    sunColor: '#fff6e0',
    hillColors: ['#c9dcc4', '#a9c7a2'],
    objects: [
      [mountain, 372, 124, 1],
      [WHITE_CHERRY, 30, 122, 0.8],
      [RED_CHERRY, 84, 120, 0.75],
      [PINK_CHERRY, 262, 122, 0.75],
      [WHITE_CHERRY, 330, 122, 0.85],
      [RED_CHERRY, 536, 126, 0.9],
      [stoneSteps, 0, 0],
      [redGate, 170, 146, 0.95],
      [teaHouse, 420, 146, 1.15],
      [stoneLantern, 246, 156, 0.95],
      [PINK_CHERRY, 316, 164, 1.25],
      [umbrella, 408, 188, 1.05],
      [RED_CHERRY, 46, 184, 1.4],
      [stoneLantern, 112, 200, 1.1],
      [mossyStone, 322, 204, 1],
      [WHITE_CHERRY, 522, 196, 1.4],
    ],
  },
};
