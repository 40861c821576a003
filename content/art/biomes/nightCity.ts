// Royal city at night: an avenue in the shadow of the palace, with banners, braziers, lanterns and crystals.

import { radialGlow } from '../light';
import { draw, transform } from '../svg';
import type { Biome } from './biome';
import { ellipse, slabs } from './ground';
import { starrySky } from './sky';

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

const CROWN = '<path d="M-12 8 L-14 -7 L-6 0 L0 -11 L6 0 L14 -7 L12 8Z" fill="#ffd98a"/>';

const outerTower = tower(36, 108, [[-4, -78]]);
const innerTower = tower(40, 140, [
  [-4, -112],
  [-4, -84],
]);
const keep = tower(58, 172, [
  [-13, -144],
  [5, -144],
  [-4, -112],
]);
/** Cloth on the palace wall. */
const wallCloth =
  '<path d="M-11 -38 H11 V-8 L0 0 L-11 -8Z" fill="#c83c8e"/><path d="M3 -38 H11 V-8 L3 -2.500Z" fill="#8a2468"/>';
/** Palace of the shadow king, 208 px wide. */
const palace = `
  <ellipse cx="8" cy="5" rx="118" ry="12" fill="#1a1440" opacity=".35"/>
  ${transform(outerTower, { x: -80 })}${transform(outerTower, { x: 80 })}${transform(innerTower, { x: -38 })}${transform(innerTower, { x: 38 })}${keep}
  <path d="M-104 6 V-50 h14 v8 h14 v-8 h14 v8 h14 v-8 h14 v8 h14 v-8 h40 v8 h14 v-8 h14 v8 h14 v-8 h14 v8 h14 v-8 h14 V6Z" fill="#5b5499"/><path d="M62 6 V-50 h14 v8 h14 v-8 h14 V6Z" fill="#3d3773"/>
  <path d="M-25 8 V-26 Q-24 -50 0 -54 Q24 -50 25 -26 V8Z" fill="#8d84c4"/><path d="M-17 8 V-24 Q-16 -40 0 -43 Q16 -40 17 -24 V8Z" fill="#ffb45a"/><path d="M-9 8 V-20 Q-8 -30 0 -32 Q8 -30 9 -20 V8Z" fill="#ffe9a8"/>
  ${transform(wallCloth, { x: -48 })}${transform(wallCloth, { x: 48 })}
  <path d="M0 -232 V-264" stroke="#ffd98a" stroke-width="4" stroke-linecap="round"/><path d="M2 -264 L32 -254 L2 -243Z" fill="#c83c8e"/>`;

/** Banner of the shadow king. */
const banner = `
  <ellipse cx="6" cy="1" rx="18" ry="5" fill="#1a1440" opacity=".35"/>
  <path d="M-3 2 V-78 H3 V2Z" fill="#8d84c4"/><path d="M0 2 V-78 H3 V2Z" fill="#4a427e"/><path d="M-20 -72 H20" stroke="#ffd98a" stroke-width="5" stroke-linecap="round"/><circle cy="-80" r="5" fill="#ffd98a"/>
  <path d="M-17 -70 H17 V-24 L0 -12 L-17 -24Z" fill="#c83c8e"/><path d="M8 -70 H17 V-24 L8 -17.500Z" fill="#8a2468"/>
  ${transform(CROWN, { x: -1, y: -46, scale: 0.85 })}`;

/** Fire in an iron bowl. */
const brazier = `
  ${transform(radialGlow('#ff9d5a', 52, 0.5), { y: -42 })}<ellipse cx="5" cy="2" rx="20" ry="5" fill="#1a1440" opacity=".35"/>
  <path d="M-14 2 L-5 -24 H5 L14 2 H8 L0 -14 L-8 2Z" fill="#4a427e"/>
  <path d="M-15 -34 Q-20 -52 -8 -60 Q-8 -52 -3 -52 Q-4 -68 8 -76 Q6 -62 14 -54 Q20 -44 15 -34Z" fill="#ff8a4a"/><path d="M-8 -34 Q-10 -46 -2 -46 Q2 -52 3 -58 Q12 -46 8 -34Z" fill="#ffe08a"/>
  <path d="M-21 -36 H21 Q18 -20 0 -20 Q-18 -20 -21 -36Z" fill="#6f66b4"/><path d="M8 -36 H21 Q18 -22 4 -20 Q9 -26 8 -36Z" fill="#4a427e"/>`;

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

/** Avenue between the two houses. */
const avenue = `
  <path d="M258 190 H382 V1310 H258Z" fill="#a7a6dc"/><path d="M258 190 V1310 M382 190 V1310" stroke="#dcc9a8" stroke-width="5"/><path d="M269 190 V1310 M371 190 V1310" stroke="#8f8fca" stroke-width="2.500"/>`;
/** Shadow of the palace. It falls across the ground from the enemy's area. */
const palaceShadow =
  '<path d="M70 190 L86 380 L112 452 L136 380 L138 330 H168 L178 470 L208 556 L236 470 L238 400 H262 L278 590 L328 716 L374 590 L372 400 H398 L410 470 L442 556 L468 470 L462 330 H494 L504 380 L532 452 L552 380 L548 190Z" fill="#3b3a80" opacity=".17"/>';
/** Lantern light on the pavement. The positions are those of the lanterns along the sides. */
const lanternLight = draw((defs) => {
  const gradient = defs.radialGradient([
    [0, '#f0dcff', 0.36],
    [1, '#f0dcff', 0],
  ]);
  return [252, 588, 924, 1260]
    .map((y) => ellipse(24, y, 120, 62, gradient) + ellipse(616, y - 126, 120, 62, gradient))
    .join('');
});

/** The avenue in the popup's landscape. */
const landscapeAvenue =
  '<path d="M218 146 L180 212 H292 L254 146Z" fill="#dcc9a8"/><path d="M222 146 L188 212 H284 L250 146Z" fill="#a7a6dc"/>';

export const nightCity: Biome = {
  seed: 666,
  groundColors: ['#8b95c6', '#919bcb', '#828cbe'],
  shadowColor: '#2a2260',
  surface: () => `
    <path d="${fanPattern()}" fill="none" stroke="#7c86b8" stroke-width="2.500" opacity=".38"/>
    <rect x="0" y="190" width="30" height="1120" fill="#6a70aa"/><rect x="610" y="190" width="30" height="1120" fill="#6a70aa"/>
    <path d="M30 190 V1310 M610 190 V1310" stroke="#b3baE2" stroke-width="4" opacity=".7"/>
    <g opacity=".6">${avenue}</g><g opacity=".8">${pavementInlay(320, 560, 1.25)}${pavementInlay(320, 1150, 1)}</g>
    ${palaceShadow}${lanternLight}`,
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
      { drawing: banner, inset: 12 },
      { drawing: crystals, inset: 6 },
      { drawing: brokenColumn, inset: 8 },
    ],
    spacing: 84,
  },
  largeObjects: [
    [houses, 130, -50, 1],
    [palace, 320, -30, 0.8],
    [houses, 510, -50, 1],
    [palace, 112, 112, 0.56],
    [houses, 556, 104, 0.76],
    [banner, 196, 128, 0.8],
    [crystals, 48, 138, 1],
    [brazier, 160, 140, 0.85],
    [banner, 446, 128, 0.8],
    [crystals, 594, 138, 1],
    [brazier, 484, 140, 0.85],
    [brazier, 84, 936, 1],
    [brazier, 560, 936, 1],
  ],
  landscape: {
    skyColors: ['#2a2264', '#9184da'],
    sunColor: '#e8e2ff',
    hillColors: ['#6f66b4', '#5a52a0'],
    objects: [
      [starrySky(72), 0, 0],
      [houses, 30, 122, 0.7],
      [houses, 382, 124, 0.7],
      [houses, 500, 128, 0.9],
      [houses, 96, 136, 0.9],
      [landscapeAvenue, 0, 0],
      [palace, 236, 148, 0.56],
      [banner, 148, 160, 0.85],
      [banner, 324, 160, 0.85],
      [brazier, 176, 196, 0.8],
      [brazier, 296, 196, 0.8],
      [lantern, 446, 182, 1.2],
      [crystals, 388, 188, 1.1],
    ],
  },
};
