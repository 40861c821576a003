// Maple forest: moss with fallen leaves, mushrooms and red treetops.

import { tuft } from '../scenery';
import { transform } from '../svg';
import type { Biome, SideObject } from './biome';
import { type Bezier, GROUND_AREA, placeRandomly, pointAlong, scatter } from './ground';

/** Leaf, centred on the origin and 24 px wide. */
const leaf = (color: string): string =>
  `<path d="M0 -12 L2.600 -7 L5.400 -8.400 L4.800 -2.800 L8 -5.400 L8.600 -3.400 L12 -4 L10.400 -.6 L12 1 L6 5 L6.800 7.200 L1 6.400 L1.200 12 H-1.200 L-1 6.400 L-6.800 7.200 L-6 5 L-12 1 L-10.400 -.6 L-12 -4 L-8.600 -3.400 L-8 -5.400 L-4.800 -2.800 L-5.400 -8.400 L-2.600 -7Z" fill="${color}"/>`;
/**
 * The four drawings are built once, when the module loads, and then shared by the drifts and the
 * enemy area. Handing leaf straight to map is fine because leaf reads its first argument and
 * ignores the index that map adds.
 */
const LEAVES = ['#e57a36', '#cf5230', '#f0a63e', '#b8742c'].map(leaf);
/**
 * Takes one number from random and expects it to be at least 0 and below 1. With four leaves, 0.6
 * gives 2.4 and so index 2. A value of exactly 1 would give index 4, which is past the end of the
 * list.
 */
const randomLeaf = (random: () => number): string => LEAVES[Math.floor(random() * LEAVES.length)];

/** Treetop with a jagged outline of leaves. */
const treetop = (x: number, y: number, rx: number, ry: number, spikeCount: number, fill: string): string => {
  // Tips and notches alternate, so the outline needs two points for each spike: 15 spikes give 30
  // points.
  const outline = Array.from({ length: 2 * spikeCount }, (_, i) => {
    // One step is half the angle between two tips. Subtracting a quarter turn puts the first tip
    // at the top, because y grows downwards in SVG.
    const angle = (i * Math.PI) / spikeCount - Math.PI / 2;
    // Even points are tips on the full ellipse, odd points are notches at 84% of it. The number of
    // points is even, so the last one is a notch and the pattern closes without two tips side by
    // side.
    const radiusFactor = i % 2 ? 0.84 : 1;
    // For the dark layer of a tree (2, -50, radii 36 and 31, 15 spikes) the first tip is at 2.0
    // -81.0 and the notch after it at 8.3 -75.5. One decimal keeps the markup short.
    return `${(x + Math.cos(angle) * rx * radiusFactor).toFixed(1)} ${(y + Math.sin(angle) * ry * radiusFactor).toFixed(1)}`;
  });
  // Z draws the edge from the last notch back to the first tip. The stroke has the colour of the
  // fill and round joins, so it blunts the spikes and widens the shape by 1.5 px all round.
  return `<path d="M${outline.join('L')}Z" fill="${fill}" stroke="${fill}" stroke-width="3" stroke-linejoin="round"/>`;
};

/**
 * Takes exactly three colours, from dark to light. The origin is at the foot of the trunk. The
 * treetops get smaller and move up and to the left, so the dark one stays visible at the lower
 * right as shade. Their spike counts differ (15, 13 and 9), which keeps the spikes from lining up.
 */
const mapleTree = ([dark, base, light]: string[]): string => `
  <ellipse cx="8" cy="2" rx="32" ry="8" fill="#4a2a1e" opacity=".3"/>
  <path d="M-7 3 Q-4 -14 -6 -30 H7 Q4 -14 9 3 Q0 7 -7 3Z" fill="#7a4a34"/><path d="M2 5 Q1 -14 3 -30 H7 Q4 -14 9 3Z" fill="#573226"/>
  ${treetop(2, -50, 36, 31, 15, dark)}${treetop(-3, -55, 30, 24, 13, base)}${treetop(-10, -63, 16, 11, 9, light)}`;
const RED_MAPLE = mapleTree(['#a83a28', '#dc5a34', '#f58a4c']);
const ORANGE_MAPLE = mapleTree(['#c0642a', '#ee9038', '#ffbe5c']);
const GOLD_MAPLE = mapleTree(['#b8842c', '#e9b63e', '#ffdc74']);

/**
 * The cap comes after the stem and hides its flat upper end: the stem reaches up to -14, the lower
 * edge of the cap hangs to about -8.
 */
const mushroom = `
  <ellipse cx="3" cy="1" rx="13" ry="4" fill="#4a2a1e" opacity=".3"/>
  <path d="M-5 0 Q-3 -8 -4 -14 H5 Q4 -8 6 0 Q0 3 -5 0Z" fill="#fff0d8"/><path d="M2 1.500 Q2 -8 2 -14 H5 Q4 -8 6 0Z" fill="#d9bd98"/>
  <path d="M-15 -11 Q-13 -27 0 -27 Q14 -27 16 -11 Q0 -5 -15 -11Z" fill="#e0483a"/><path d="M6 -26 Q15 -22 16 -11 Q10 -8.500 4 -8.500 Q10 -17 6 -26Z" fill="#a92f30"/>
  <g fill="#fff6e6"><ellipse cx="-6" cy="-19" rx="3.500" ry="3"/><ellipse cx="4" cy="-15" rx="3" ry="2.500"/><ellipse cx="-9" cy="-12" rx="2" ry="1.600"/></g>`;
/**
 * The small mushroom comes second and 5 px lower, so it stands in front of the large one. It is a
 * scaled copy, so it brings its own shadow.
 */
const mushrooms = `${mushroom}${transform(mushroom, { x: 17, y: 5, scale: 0.65 })}`;

/**
 * The end faces follow the trunk, as they have to cover its straight ends at x -36 and 30. The
 * moss comes last, on top of the bark.
 */
const fallenTrunk = `
  <ellipse cx="4" cy="2" rx="44" ry="8" fill="#4a2a1e" opacity=".3"/>
  <path d="M-36 -20 H30 V2 H-36Z" fill="#94603f"/><path d="M-36 -7 H30 V2 H-36Z" fill="#6b4230"/>
  <path d="M-20 -15 H-2 M6 -13 H20" stroke="#bb8358" stroke-width="3" stroke-linecap="round"/>
  <ellipse cx="-36" cy="-9" rx="8" ry="11" fill="#6b4230"/><ellipse cx="30" cy="-9" rx="8" ry="11" fill="#e8bd84"/><ellipse cx="30" cy="-9" rx="4" ry="6" fill="#c08a58"/>
  <path d="M-30 -20 Q-20 -27 -8 -21 Q-12 -14 -24 -15Z" fill="#7fa04a"/>`;

/**
 * A treetop with flat radii serves as a heap. The layers shrink while their centres rise from -5
 * to -11, which gives the heap its slope.
 */
const leafHeap = `<ellipse cx="4" cy="2" rx="30" ry="7" fill="#4a2a1e" opacity=".25"/>
  ${treetop(0, -5, 28, 12, 11, '#b8502c')}${treetop(-3, -8, 22, 9, 10, '#e58a3a')}${treetop(-7, -11, 11, 4, 7, '#ffc25e')}`;

/** Tree with an object at its base, on the side towards the battlefield. */
const treeWithObject = (tree: string, object: string): SideObject => {
  // The object follows the tree and sits 13 px below its foot, so it appears in front of the
  // trunk. Moving the object instead of mirroring the whole drawing keeps the shaded side of the
  // tree on the right in both versions.
  const drawAt = (x: number): string => `${tree}${transform(object, { x, y: 13, scale: 0.8 })}`;
  return { drawing: drawAt(13), rightDrawing: drawAt(-17), inset: 0 };
};

/** Curves along which fallen leaves have collected. */
const LEAF_DRIFTS: Bezier[] = [
  [
    [-20, 300],
    [190, 350],
    [240, 260],
  ],
  [
    [660, 420],
    [470, 400],
    [360, 520],
  ],
  [
    [-20, 640],
    [170, 560],
    [300, 700],
  ],
  [
    [660, 760],
    [500, 700],
    [420, 860],
  ],
  [
    [-20, 880],
    [90, 820],
    [210, 880],
  ],
  [
    [660, 1100],
    [400, 1020],
    [200, 1180],
  ],
];
/**
 * Number of leaves for one curve. The six curves together get 204.
 */
const LEAVES_IN_DRIFT = 34;
/**
 * The leaves take their numbers from the random function of the caller, so changing how many are
 * drawn here also shifts the numbers left for the tufts that follow in the surface.
 */
const scatterDrifts = (random: () => number): string =>
  LEAF_DRIFTS.flatMap((curve) =>
    Array.from({ length: LEAVES_IN_DRIFT }, (_, i) => {
      // Runs from 0 to 33/34 and so stops just short of the end of the curve. The offset below
      // shrinks with it, from at most 22 px at the start to about 9 px at the last leaf.
      const t = i / LEAVES_IN_DRIFT;
      // The leaves are closer together towards the end of the curve.
      const sideOffset = (): number => (random() - 0.5) * 44 * (1 - t * 0.6);
      const [x, y] = pointAlong(curve, t).position;
      // The leaf is picked first, then come the offsets for x and y, each with its own random
      // number. Reordering these arguments would change the picture for the same seed.
      return placeRandomly(random, randomLeaf(random), x + sideOffset(), y + sideOffset(), 0.85);
    }),
  ).join('');

const mossPatch = (x: number, y: number, size: number): string => {
  // Every other patch is mirrored.
  const direction = Math.round(x) % 2 ? 1 : -1;
  // An odd rounded x keeps the patch as drawn and an even one mirrors it: at size 0.853, x 41.3
  // gives scaleX 0.85 and x 40 gives -0.85. The vertical scale stays positive, so a patch is never
  // upside down. Number turns the text from toFixed back into a number.
  return transform(
    '<path d="M-70 4 Q-78 -14 -46 -18 Q-30 -32 0 -24 Q34 -34 50 -16 Q80 -12 68 6 Q52 24 18 18 Q-10 30 -34 18 Q-64 20 -70 4Z" fill="#b3b768" opacity=".5"/>',
    {
      x: Math.round(x),
      y: Math.round(y),
      scaleX: Number((direction * size).toFixed(2)),
      scaleY: Number(size.toFixed(2)),
    },
  );
};

/**
 * The side trees go through three colours and two objects, which gives six different pairs before
 * the row repeats.
 */
export const maples: Biome = {
  seed: 204,
  groundColors: ['#e3ac7a', '#e9b484', '#dba26f'],
  shadowColor: '#7a4a26',
  // Moss lies at the bottom, then the drifts, then the tufts. The opacity is set on the group and
  // not on single leaves, so overlapping leaves don't become denser. Patch sizes range from 0.7 to
  // just under 1.3.
  surface: (random) => `
    ${scatter(random, 16, GROUND_AREA, (x, y) => mossPatch(x, y, 0.7 + random() * 0.6)).join('')}
    <g opacity=".36">${scatterDrifts(random)}</g>
    ${scatter(random, 34, GROUND_AREA, (x, y) => tuft(Math.round(x), Math.round(y), '#a8a052', 0.9)).join('')}`,
  enemyArea: {
    groundColors: ['#8f574a', '#ae7357', '#c58f66'],
    // The rectangle starts at y -160 and ends at 220. As in the drifts, one opacity covers the
    // whole group.
    surface: (random) =>
      `<g opacity=".32">${scatter(random, 90, { x: 0, y: -160, width: 640, height: 380 }, (x, y) => placeRandomly(random, randomLeaf(random), x, y, 0.9)).join('')}</g>`,
    borderHeights: [4, -8, 6, 12, -4, -14, -6, 8, 12, -4, 2],
    ledgeColors: ['#e79a4a', '#8a4630'],
    houseGroundColors: ['#5f3a36', '#8a5743', '#ffc05a'],
    house: {
      roofCoverColors: ['#ffb84e', '#d9692e'],
      objects: [
        [leafHeap, -82, 8, 1.2],
        [mushrooms, -48, 12, 1],
        [leafHeap, 84, 8, 1.1],
      ],
    },
  },
  houseGroundColors: ['#a87a4a', '#f0d6a4', '#d6b27a'],
  sideObjects: {
    drawings: [
      treeWithObject(RED_MAPLE, mushrooms),
      treeWithObject(GOLD_MAPLE, leafHeap),
      treeWithObject(ORANGE_MAPLE, mushrooms),
      treeWithObject(RED_MAPLE, leafHeap),
      treeWithObject(GOLD_MAPLE, mushrooms),
      treeWithObject(ORANGE_MAPLE, leafHeap),
    ],
    spacing: 98,
  },
  largeObjects: [
    [GOLD_MAPLE, 80, -60, 1.1],
    [RED_MAPLE, 180, -80, 1],
    [ORANGE_MAPLE, 290, -50, 1.1],
    [RED_MAPLE, 420, -76, 1.1],
    [GOLD_MAPLE, 540, -50, 1.1],
    [RED_MAPLE, 70, 56, 1.15],
    [ORANGE_MAPLE, 134, 92, 1.15],
    [GOLD_MAPLE, 206, 74, 1],
    [RED_MAPLE, 58, 134, 1.1],
    [fallenTrunk, 150, 138, 0.9],
    [mushrooms, 204, 132, 1],
    [ORANGE_MAPLE, 440, 78, 1],
    [RED_MAPLE, 512, 100, 1.15],
    [GOLD_MAPLE, 590, 70, 1.15],
    [ORANGE_MAPLE, 582, 136, 1.1],
    [leafHeap, 462, 134, 1],
    [fallenTrunk, 92, 936, 1],
    [mushrooms, 142, 930, 1],
    [leafHeap, 570, 930, 1.1],
  ],
  landscape: {
    skyColors: ['#ffc27c', '#fff2cf'],
    sunColor: '#fff6c8',
    hillColors: ['#f0b878', '#dc9150'],
    objects: [
      [ORANGE_MAPLE, 30, 118, 0.8],
      [GOLD_MAPLE, 84, 116, 0.75],
      [RED_MAPLE, 170, 120, 0.8],
      [GOLD_MAPLE, 226, 118, 0.8],
      [ORANGE_MAPLE, 290, 122, 0.85],
      [RED_MAPLE, 352, 118, 0.8],
      [GOLD_MAPLE, 420, 122, 0.85],
      [ORANGE_MAPLE, 490, 118, 0.8],
      [RED_MAPLE, 540, 122, 0.9],
      [GOLD_MAPLE, 46, 150, 1.2],
      [ORANGE_MAPLE, 334, 150, 1.15],
      [RED_MAPLE, 130, 164, 1.5],
      [fallenTrunk, 226, 172, 1],
      [leafHeap, 300, 190, 1],
      [mushrooms, 60, 194, 1.3],
      [mushrooms, 400, 198, 1],
      [leafHeap, 168, 204, 0.9],
    ],
  },
};
