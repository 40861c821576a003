// Volcanic gorge: basalt slabs over lava, with columns along the streams on both sides.

import { darken } from '../color';
import { transform } from '../svg';
import type { Biome } from './biome';
import { ellipse, GROUND_AREA, scatter, slabs } from './ground';

/**
 * The left and right corners stand on y and the front corner sits 6 lower. At the front edge both
 * side faces start at y - height + 5, while the cap, drawn last, reaches down to + 6, so it covers
 * the seam. column(2, -10, 46) has its top at -56.
 */
const column = (x: number, y: number, height: number): string => `
  <path d="M${x - 11} ${y} V${y - height} L${x} ${y - height + 5} V${y + 6}Z" fill="#7a6470"/><path d="M${x} ${y + 6} V${y - height + 5} L${x + 11} ${y - height} V${y}Z" fill="#443342"/>
  <path d="M${x - 11} ${y - height} L${x - 5} ${y - height - 6} H${x + 5} L${x + 11} ${y - height} L${x} ${y - height + 6}Z" fill="#a8929a"/>`;
/**
 * Columns run from back to front by their base y (-10, -4, -4, 0, 3), since later shapes paint
 * over earlier ones. A new column has to be inserted by its y, or it will cut across one standing
 * before it.
 */
const basaltColumns = `<ellipse cx="4" cy="4" rx="30" ry="8" fill="#2a1420" opacity=".35"/>
  ${column(2, -10, 46)}${column(-18, -4, 30)}${column(20, -4, 24)}${column(-6, 0, 16)}${column(12, 3, 8)}`;
const lowColumns = `<ellipse cx="4" cy="4" rx="24" ry="7" fill="#2a1420" opacity=".35"/>${column(-12, -4, 20)}${column(8, -5, 28)}${column(0, 2, 9)}`;

/**
 * The second path repeats the right part of the silhouette as its shaded side, so points such as 2
 * -50, 12 -14 and 20 -28 must change in both paths.
 */
const rockSpikes = `
  <ellipse cx="5" cy="2" rx="28" ry="7" fill="#2a1420" opacity=".35"/>
  <path d="M-26 2 L-20 -26 L-10 -12 L2 -50 L12 -14 L20 -28 L26 2 Q0 8 -26 2Z" fill="#6b5060"/><path d="M2 -50 L12 -14 L20 -28 L26 2 Q14 5 4 5Z" fill="#3d2a3a"/>
  <path d="M-12 3 L-8 -8 L-12 -14 M6 4 L8 -8" stroke="#ff9440" stroke-width="3.500" stroke-linecap="round" stroke-linejoin="round" fill="none"/>`;

/**
 * Both strokes follow nearly the same branches: the wide dark one gives the wood, the thin pale
 * one, shifted slightly left, its lit side.
 */
const burntTree = `
  <ellipse cx="6" cy="1" rx="20" ry="5" fill="#2a1420" opacity=".35"/>
  <g fill="none" stroke-linecap="round" stroke-linejoin="round"><path d="M0 0 Q-3 -24 2 -42 L-4 -60 M1 -34 L18 -50 L18 -60 M-1 -24 L-16 -38" stroke="#3a2530" stroke-width="8"/>
  <path d="M-2 -2 Q-5 -24 0 -42 L-5 -58 M-2 -25 L-16 -38" stroke="#7d626a" stroke-width="2.500"/></g>`;

/**
 * The crater ellipses come after the cone to cover its rim, and the lava flows start inside the
 * crater's lower edge, so no rock shows between them.
 */
const volcano = `
  <ellipse cx="8" cy="3" rx="96" ry="14" fill="#2a1420" opacity=".35"/>
  <g fill="#8d7480" opacity=".8"><circle cx="6" cy="-112" r="15"/><circle cx="22" cy="-126" r="19"/><circle cx="46" cy="-136" r="14"/></g>
  <path d="M-90 3 Q-44 -22 -26 -90 Q0 -80 26 -90 Q44 -22 90 3 Q0 16 -90 3Z" fill="#6e525e"/><path d="M6 -85 Q18 -86 26 -90 Q44 -22 90 3 Q50 9 16 9 Q26 -40 6 -85Z" fill="#463242"/>
  <ellipse cy="-90" rx="26" ry="8" fill="#ffb24a"/><ellipse cy="-89" rx="19" ry="5" fill="#fff0a0"/>
  <path d="M-14 -85 Q-16 -60 -26 -44 Q-30 -36 -24 -32 Q-18 -34 -17 -42 Q-6 -60 -4 -83Z M4 -83 Q6 -50 2 -28 Q0 -12 8 -8 Q15 -12 12 -26 Q16 -56 16 -86Z" fill="#ff8a30"/>
  <path d="M-10 -84 Q-11 -64 -20 -48 M9 -83 Q10 -50 7 -22" stroke="#ffe07a" stroke-width="3" stroke-linecap="round" fill="none"/>`;

/** Slabs with a visible thickness, in alternating colours. */
const basalt = (slabPaths: string[], tones: string[]): string => {
  // Joins all outlines into one path element. The stroke in the fill colour rounds the corners and
  // grows each slab by 1 on every side, so the space between neighbours shrinks by 2.
  const drawSlabs = (color: string, paths: string[]): string =>
    `<path d="${paths.join('')}" fill="${color}" stroke="${color}" stroke-width="2" stroke-linejoin="round"/>`;
  // The same slabs, darkened and moved 3.5 down, are painted first; the tops then leave just a
  // lower rim visible. Every side takes its colour from the first tone, so the list must not be
  // empty.
  const sides = transform(drawSlabs(darken(tones[0], 0.055), slabPaths), { y: 3.5 });
  const topSides = tones.map((tone, toneIndex) => {
    // Deals the slabs out in turn: with three tones, slabs 0, 3, 6 get the first and 1, 4, 7 the
    // second.
    const pathsOfTone = slabPaths.filter((_, i) => i % tones.length === toneIndex);
    return drawSlabs(tone, pathsOfTone);
  });
  return `${sides}${topSides.join('')}`;
};

const lavaRiver = `
  <path d="M142 124 Q150 142 116 156 Q60 174 106 212 H224 Q150 182 180 160 Q198 140 154 124Z" fill="#f0702c"/>
  <path d="M146 126 Q160 144 130 160 Q90 178 132 212 H194 Q132 182 164 160 Q182 140 151 126Z" fill="#ffc04e"/>`;

/** Outline of the lava stream along the left edge. The right one is mirrored. */
const streamOutline = (inset: number): string => {
  // Each curve drops 60 and returns to the same x, bulging right and left in turn by 4.5, half the
  // control offset. Nineteen of them run from y 200 to 1340, past the ground rectangle's end at
  // 1310.
  const bankCurves = Array.from({ length: 19 }, (_, i) => `q${i % 2 ? -9 : 9} 30 0 60`).join('');
  return `M-20 200H${20 - inset}${bankCurves}H-20Z`;
};
/** From the dark bank to the hottest lava. */
const STREAM_LAYERS = [
  { inset: -5, color: '#4a2f38' },
  { inset: 0, color: '#f0702c' },
  { inset: 6, color: '#ffa83e' },
  { inset: 13, color: '#ffe07a' },
];
/**
 * Layers must stay ordered from widest to narrowest, as each covers the middle of the one before.
 * An inset of -5 puts the edge at x 25, one of 13 at x 7.
 */
const lavaStream = STREAM_LAYERS.map(
  ({ inset, color }) => `<path d="${streamOutline(inset)}" fill="${color}"/>`,
).join('');
/**
 * Mirroring maps x to 640 - x, so a lava edge at 20 lands at 620.
 */
const lavaStreams = transform(lavaStream, {}) + transform(lavaStream, { x: 640, scaleX: -1 });

/**
 * Reaches 20 beyond both sides of the 640 wide ground, so uneven slab ends fall outside it.
 */
const ENEMY_GROUND = { x: -20, y: -180, width: 680, height: 400 };

export const lava: Biome = {
  seed: 55,
  groundColors: ['#9a7f88', '#a0858e', '#90767f'],
  shadowColor: '#e0602c',
  // The slabs and the pale patches draw from the same random source, slabs first. Changing how
  // many numbers one step takes changes everything after it.
  surface(random, defs) {
    // The stops mirror each other around the middle: brightest at the edges, where the streams
    // run, and flat from x 192 to 448.
    const glowGradient = defs.horizontalGradient([
      [0, '#ff9a3c'],
      [0.12, '#d8663c'],
      [0.3, '#b06a60'],
      [0.7, '#b06a60'],
      [0.88, '#d8663c'],
      [1, '#ff9a3c'],
    ]);
    const tones = ['#9b8089', '#a1868f', '#957a83'];
    const slabPaths = slabs(
      random,
      { ...GROUND_AREA, x: -20, width: 680 },
      { size: [92, 66], gap: 4, jitter: 0.2 },
    );
    // The gradient lies at the bottom and glows through the slab gaps. The streams come last to
    // cover the slab ends along both edges.
    return `<rect y="190" width="640" height="1120" fill="${glowGradient}"/>
      ${basalt(slabPaths, tones)}
      ${scatter(random, 26, GROUND_AREA, (x, y) => ellipse(x, y, 16 + random() * 24, 5 + random() * 5, '#b59aa0', 0.2)).join('')}${lavaStreams}`;
  },
  enemyArea: {
    groundColors: ['#e8682e', '#e8682e', '#ee7a34'],
    surface: (random) => {
      const slabPaths = slabs(random, ENEMY_GROUND, { size: [110, 70], gap: 4.5, jitter: 0.3 });
      // With two tones the slabs simply alternate between even and odd index.
      return basalt(slabPaths, ['#7b616d', '#816772']);
    },
    borderHeights: [0, 10, -8, 6, 16, -6, -12, 4, 14, -4, 6],
    isBorderSharp: true,
    ledgeColors: ['#ffb04a', '#d2502a'],
    houseGroundColors: ['#46313f', '#665060', '#ffcf5a'],
    house: {
      roofCoverColors: ['#a28d97', '#5f4a59'],
      objects: [
        [rockSpikes, -100, 8, 1],
        [lowColumns, 90, 8, 1.1],
      ],
    },
  },
  houseGroundColors: ['#5d434c', '#b8a0a2', '#98808a'],
  sideObjects: {
    drawings: [
      { drawing: basaltColumns, inset: 0 },
      { drawing: lowColumns, inset: 4 },
      { drawing: rockSpikes, inset: 2 },
      { drawing: lowColumns, inset: 2 },
    ],
    spacing: 78,
  },
  largeObjects: [
    [basaltColumns, 90, -50, 1.4],
    [rockSpikes, 250, -30, 1.3],
    [basaltColumns, 400, -50, 1.4],
    [burntTree, 500, -30, 1.1],
    [basaltColumns, 570, -60, 1.3],
    [volcano, 108, 126, 0.66],
    [basaltColumns, 36, 92, 1],
    [burntTree, 196, 126, 0.9],
    [rockSpikes, 42, 138, 0.8],
    [basaltColumns, 604, 76, 1.4],
    [basaltColumns, 534, 100, 1.3],
    [basaltColumns, 452, 126, 0.9],
    [basaltColumns, 586, 136, 1.1],
    [burntTree, 512, 138, 0.9],
    [basaltColumns, 88, 930, 1],
    [burntTree, 138, 934, 0.9],
    [rockSpikes, 566, 934, 1],
  ],
  landscape: {
    skyColors: ['#5a2c4c', '#ff9a5c'],
    sunColor: '#ffd08a',
    hillColors: ['#a35a50', '#7d464c'],
    objects: [
      [volcano, 130, 134, 1],
      [basaltColumns, 268, 128, 1.1],
      [basaltColumns, 520, 132, 1.3],
      [burntTree, 330, 138, 0.9],
      [basaltColumns, 420, 140, 1.2],
      [lavaRiver, 0, 0],
      [basaltColumns, 30, 164, 1.2],
      [rockSpikes, 218, 176, 1.1],
      [basaltColumns, 330, 186, 1.3],
      [burntTree, 36, 204, 1.1],
      [rockSpikes, 420, 204, 1.2],
    ],
  },
};
