// City at night: paved street with inlays, lanterns, broken columns and crystals.

import { transform } from '../svg';
import type { Biome } from './biome';
import { slabs } from './ground';

const lantern = `
  <circle cy="-52" r="34" fill="#c9a2ff" opacity=".22"/><circle cy="-52" r="20" fill="#e6ccff" opacity=".3"/>
  <ellipse cx="5" cy="1" rx="16" ry="5" fill="#1a1440" opacity=".35"/>
  <path d="M-8 1 Q-7 -6 -3 -8 V-40 H3 V-8 Q7 -6 8 1 Q0 4 -8 1Z" fill="#4a427e"/><path d="M-3 -8 V-40 H-1 V-4Z" fill="#8d84c4"/>
  <path d="M-10 -62 L-7 -40 H7 L10 -62Z" fill="#f3e0ff"/><path d="M3 -40 H7 L10 -62 H3Z" fill="#c39cf5"/><path d="M-13 -61 Q-8 -74 0 -76 Q8 -74 13 -61Z" fill="#4a427e"/><path d="M-9 -63 Q-6 -71 0 -73" stroke="#8d84c4" stroke-width="3" stroke-linecap="round" fill="none"/>`;

const columnPart = (top: number): string => `
  <path d="M-13 0 V${-top} L-6 ${-top - 7} L0 ${-top - 1} L7 ${-top - 10} L13 ${-top + 3} V0Z" fill="#c3c6ea"/><path d="M3 0 V${-top - 4} L7 ${-top - 10} L13 ${-top + 3} V0Z" fill="#7f80b8"/>
  <path d="M-7 -2 V${-top + 2} M0 -2 V${-top + 6}" stroke="#9c9ed0" stroke-width="2.500"/>`;
const brokenColumn = `
  <ellipse cx="6" cy="3" rx="28" ry="7" fill="#1a1440" opacity=".35"/>${columnPart(42)}
  <path d="M-19 4 V-7 H19 V4 Q0 9 -19 4Z" fill="#d5d8f4"/><path d="M4 6 V-7 H19 V4 Q12 6 4 6Z" fill="#8a8cc2"/>`;
const columnStump = `
  <ellipse cx="6" cy="3" rx="28" ry="7" fill="#1a1440" opacity=".35"/>${columnPart(14)}
  <path d="M-19 4 V-7 H19 V4 Q0 9 -19 4Z" fill="#d5d8f4"/><path d="M4 6 V-7 H19 V4 Q12 6 4 6Z" fill="#8a8cc2"/>`;

const crystals = `
  <ellipse cy="-8" rx="36" ry="26" fill="#b98cff" opacity=".22"/><ellipse cx="5" cy="2" rx="26" ry="6" fill="#1a1440" opacity=".35"/>
  <path d="M-8 4 L-14 -34 L-4 -52 L7 -34 L6 4Z" fill="#b07cff"/><path d="M-2 4 L-4 -52 L7 -34 L6 4Z" fill="#6f3fd0"/>
  <path d="M6 4 L8 -16 L17 -26 L22 -14 L18 3Z" fill="#c79aff"/><path d="M13 4 L17 -26 L22 -14 L18 3Z" fill="#7d4cd8"/>
  <path d="M-22 2 L-24 -12 L-17 -22 L-10 -12 L-9 4Z" fill="#8f8cff"/><path d="M-15 4 L-17 -22 L-10 -12 L-9 4Z" fill="#5a50cc"/>
  <path d="M-9 -33 L-5 -42 M-8 -20 V-8" stroke="#f3e6ff" stroke-width="3" stroke-linecap="round"/>`;

/** Tower with lit windows. */
const tower = (width: number, height: number, windowPositions: [number, number][]): string => `
  <path d="M${-width / 2} 2 V${-height} H${width / 2} V2Z" fill="#454078"/><path d="M${width / 6} 2 V${-height} H${width / 2} V2Z" fill="#2f2a5a"/>
  <path d="M${-width / 2 - 6} ${-height + 4} L0 ${-height - width * 1.1} L${width / 2 + 6} ${-height + 4} Q0 ${-height + 10} ${-width / 2 - 6} ${-height + 4}Z" fill="#6a5cb4"/>
  <path d="M${width / 8} ${-height + 8} L0 ${-height - width * 1.1} L${width / 2 + 6} ${-height + 4}Z" fill="#463a86"/>
  ${windowPositions.map(([x, y]) => `<path d="M${x - 4} ${y} V${y - 9} Q${x} ${y - 15} ${x + 4} ${y - 9} V${y}Z" fill="#ffd98a"/>`).join('')}`;
export const houses = `<ellipse cx="6" cy="3" rx="74" ry="9" fill="#1a1440" opacity=".35"/>
  ${transform(
    tower(34, 70, [
      [-5, -50],
      [-5, -26],
    ]),
    { x: -44 },
  )}${transform(
    tower(40, 50, [
      [-8, -26],
      [6, -26],
    ]),
    { x: 42 },
  )}${tower(46, 92, [
    [-10, -66],
    [4, -66],
    [-3, -36],
  ])}`;

/** Width of the fan pattern in the pavement. */
const FAN_WIDTH = 58.6;
/** Radii of the arcs in a fan. */
const ARC_RADII = [0.5, 0.36, 0.21].map((fraction) => FAN_WIDTH * fraction);
/** Upper half of a circle. */
const arc = (x: number, y: number, radius: number): string => {
  const r = radius.toFixed(1);
  return `M${(x - radius).toFixed(1)} ${y}a${r} ${r} 0 0 1 ${(2 * radius).toFixed(1)} 0`;
};
const fanPattern = (): string => {
  let lines = '';
  // Each row covers the lower half of the previous one, and is moved by half a fan.
  for (let row = 0, y = 190; y < 1340; y += FAN_WIDTH / 2, row++)
    for (let x = 27 - FAN_WIDTH * (row % 2 ? 1 : 0.5); x < 680; x += FAN_WIDTH)
      for (const radius of ARC_RADII) lines += arc(x, y, radius);
  return lines;
};

const starPath = (pointCount: number, outerRadius: number, innerRadius: number): string =>
  `M${Array.from({ length: 2 * pointCount }, (_, i) => {
    const [angle, distance] = [(i * Math.PI) / pointCount - Math.PI / 2, i % 2 ? innerRadius : outerRadius];
    return `${(Math.cos(angle) * distance).toFixed(1)} ${(Math.sin(angle) * distance).toFixed(1)}`;
  }).join('L')}Z`;
const pavementInlay = (x: number, y: number, size: number): string =>
  transform(
    `<circle r="100" fill="#98a2d2"/><circle r="92" fill="none" stroke="#c2c8ec" stroke-width="5"/><circle r="72" fill="none" stroke="#7f88bc" stroke-width="3"/>
    <path d="${starPath(8, 70, 30)}" fill="#b4bbe4"/><path d="${starPath(8, 40, 18)}" fill="#8c96c8"/>`,
    { x, y, scaleX: size, scaleY: size * 0.8 },
  );

export const nightCity: Biome = {
  seed: 666,
  groundColors: ['#8b95c6', '#919bcb', '#828cbe'],
  shadowColor: '#2a2260',
  surface: () => `
    <path d="${fanPattern()}" fill="none" stroke="#7c86b8" stroke-width="2.500" opacity=".38"/>
    <rect x="0" y="190" width="30" height="1120" fill="#6a70aa"/><rect x="610" y="190" width="30" height="1120" fill="#6a70aa"/>
    <path d="M30 190 V1310 M610 190 V1310" stroke="#b3baE2" stroke-width="4" opacity=".7"/>
    <g opacity=".7">${pavementInlay(320, 560, 1.25)}${pavementInlay(320, 1150, 1)}</g>`,
  enemyArea: {
    groundColors: ['#5a5596', '#6e69aa', '#827dbc'],
    surface: (random) =>
      `<path d="${slabs(random, { x: -20, y: -180, width: 680, height: 400 }, { size: [76, 52], gap: 1.5, jitter: 0 }).join('')}" fill="#8f8ac8" opacity=".2"/>`,
    borderHeights: [0, 0],
    isBorderSharp: true,
    ledgeColors: ['#b9bce6', '#4c4884'],
    houseGroundColors: ['#3f3974', '#5f589c', '#cfa6ff'],
    house: {
      roofCoverColors: ['#c9a6ff', '#8257d6'],
      objects: [
        [crystals, -90, 8, 1],
        [crystals, 88, 10, 0.8],
        [columnStump, 56, 10, 0.8],
      ],
    },
  },
  houseGroundColors: ['#5f639c', '#c3c9ea', '#a3aad4'],
  sideObjects: {
    drawings: [
      { drawing: lantern, inset: 13 },
      { drawing: columnStump, inset: 4 },
      { drawing: crystals, inset: 6 },
      { drawing: brokenColumn, inset: 8 },
    ],
    spacing: 84,
  },
  largeObjects: [
    [houses, 130, -50, 1],
    [lantern, 240, -30, 1.1],
    [houses, 320, -60, 1],
    [lantern, 400, -30, 1.1],
    [houses, 510, -50, 1],
    [houses, 100, 110, 0.72],
    [houses, 556, 104, 0.76],
    [lantern, 190, 132, 0.95],
    [brokenColumn, 222, 116, 0.8],
    [crystals, 48, 138, 1],
    [columnStump, 132, 138, 0.9],
    [lantern, 452, 132, 0.95],
    [brokenColumn, 424, 112, 0.8],
    [crystals, 594, 138, 1],
    [columnStump, 516, 138, 0.9],
    [crystals, 80, 934, 1.1],
    [brokenColumn, 136, 928, 0.9],
    [crystals, 570, 934, 1],
  ],
  landscape: {
    skyColors: ['#2a2264', '#9184da'],
    sunColor: '#e8e2ff',
    hillColors: ['#6f66b4', '#5a52a0'],
    objects: [
      [houses, 30, 122, 0.7],
      [houses, 262, 124, 0.75],
      [houses, 500, 128, 0.9],
      [houses, 382, 124, 0.7],
      [houses, 130, 136, 0.95],
      [lantern, 226, 158, 1.05],
      [brokenColumn, 296, 170, 1.1],
      [lantern, 366, 178, 1.3],
      [crystals, 60, 184, 1.25],
      [brokenColumn, 166, 196, 1.1],
      [crystals, 330, 206, 1],
    ],
  },
};
