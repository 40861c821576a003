// The ground of a battle: 640 × 1136, ten lanes of 58.6 from x 27. The enemy's land lies at the top. Spare rows above and
// below are seen on taller screens.

import { mix } from './color';
import { bush, flower, tuft } from './scenery';
import { draw, randomFrom } from './svg';

/** Rows beyond 1136 at each end. */
export const FIELD_SPARE = 168;
const TOP = -FIELD_SPARE;
const WHOLE = 1136 + 2 * FIELD_SPARE;

const LANES = { x: 27, width: 58.6, count: 10 };

interface FieldLook {
  grass: [string, string, string];
  lane: string;
  tuft: string;
  earth: string;
  enemy: [string, string, string];
  hedge: { base: string; dark: string; light: string };
}

/** The lands through which the chapters lead. */
export const LANDS = {
  meadow: {
    grass: ['#8fcf5c', '#93d25e', '#80c450'],
    lane: '#57a03c',
    tuft: '#5fae42',
    earth: '#e0cf92',
    enemy: ['#6b5391', '#8c74ab', '#a48cba'],
    hedge: { base: '#5fae48', dark: '#39803d', light: '#93da62' },
  },
  autumn: {
    grass: ['#e0b45c', '#e6bd66', '#d2a24c'],
    lane: '#b57a30',
    tuft: '#c98a35',
    earth: '#f2dcae',
    enemy: ['#7a4a5c', '#9a6470', '#b5828a'],
    hedge: { base: '#e0813a', dark: '#a8502c', light: '#ffc06a' },
  },
  snow: {
    grass: ['#dcecfa', '#e6f3fd', '#cfe2f5'],
    lane: '#9fc0e0',
    tuft: '#9dbfe2',
    earth: '#ffffff',
    enemy: ['#4f5f96', '#6f82b5', '#93a6cf'],
    hedge: { base: '#a9cdea', dark: '#6d98c4', light: '#f4fbff' },
  },
  desert: {
    grass: ['#f0d08a', '#f4d894', '#e6c27a'],
    lane: '#cf9f52',
    tuft: '#b9a04a',
    earth: '#fff0c8',
    enemy: ['#6b4a4a', '#8d6660', '#ab8878'],
    hedge: { base: '#8fae58', dark: '#5c7f45', light: '#c4d98a' },
  },
  lava: {
    grass: ['#8a5a52', '#93625a', '#7c4f49'],
    lane: '#5f3836',
    tuft: '#e0703a',
    earth: '#ffb35c',
    enemy: ['#4a2f44', '#6b4258', '#8a5a6c'],
    hedge: { base: '#b5482f', dark: '#6e2a2a', light: '#ff9a4d' },
  },
  shadow: {
    grass: ['#7d76b8', '#867fc0', '#716aac'],
    lane: '#564f92',
    tuft: '#a48cff',
    earth: '#cfc4ff',
    enemy: ['#2f2752', '#463a70', '#5f5090'],
    hedge: { base: '#5a4a9a', dark: '#33286a', light: '#9d8cf0' },
  },
} satisfies Record<string, FieldLook>;
const THORNS = { base: '#5b4a7a', dark: '#3b2d5a', light: '#8a74ab' };

const oddLanes = (height: number, color: string, opacity: number): string =>
  Array.from({ length: LANES.count / 2 }, (_, i) => {
    const x = LANES.x + (2 * i + 1) * LANES.width;
    return `<rect x="${x}" y="${TOP}" width="${LANES.width}" height="${height - TOP}" fill="${color}" opacity="${opacity}"/>`;
  }).join('');

/** The wavy edge of the enemy's land. */
const border = (y: number): string =>
  `M0 ${TOP} H640 V${y} Q612 ${y + 20} 580 ${y + 4} Q548 ${y - 12} 516 ${y + 10} Q474 ${y + 34} 436 ${y + 12} Q398 ${y - 6} 362 ${y + 18} Q322 ${y + 44} 284 ${y + 16} Q248 ${y - 8} 208 ${y + 12} Q166 ${y + 34} 128 ${y + 8} Q92 ${y - 10} 60 ${y + 8} Q26 ${y + 24} 0 ${y + 2}Z`;

const ellipse = (x: number, y: number, rx: number, ry: number, fill: string, opacity = 1): string =>
  `<ellipse cx="${x.toFixed(1)}" cy="${y.toFixed(1)}" rx="${rx.toFixed(1)}" ry="${ry.toFixed(1)}" fill="${fill}" opacity="${opacity}"/>`;

export function battlefield(look: FieldLook): string {
  const random = randomFrom(77);
  return draw((paint) => {
    const grass = paint.linear([
      [0, look.grass[0]],
      [0.4, look.grass[1]],
      [1, look.grass[2]],
    ]);
    const enemy = paint.linear([
      [0, look.enemy[0]],
      [0.5, look.enemy[1]],
      [1, look.enemy[2]],
    ]);
    const shade = mix(look.lane, '#1f2a3c', 0.6);
    const sides = paint.linear(
      [
        [0, shade, 0.34],
        [0.1, shade, 0],
        [0.9, shade, 0],
        [1, shade, 0.34],
      ],
      0,
      0,
      1,
      0,
    );
    // Mown bands across the lanes give a quiet chequer.
    const bands = [-1, 1, 3, 5, 7, 9].map(
      (i) => `<rect y="${49 + i * 112}" width="640" height="112" fill="#f2ffc0" opacity=".1"/>`,
    );
    return `
      <rect y="${TOP}" width="640" height="${WHOLE}" fill="${grass}"/>
      ${oddLanes(1136 + FIELD_SPARE, look.lane, 0.2)}${bands.join('')}${wornEarth(look.earth)}
      <rect y="${TOP}" width="640" height="${WHOLE}" fill="${sides}"/>
      <path d="${border(232)}" fill="#2f5a33" opacity=".35"/>
      <path d="${border(224)}" fill="${mix(look.enemy[0], '#2b1a3c', 0.12)}"/>
      <path d="${border(215)}" fill="${enemy}"/>
      <g clip-path="${paint.clip(`<path d="${border(215)}"/>`)}">
        ${oddLanes(300, '#3f2a66', 0.12)}${stones(random, '#5d4683')}
      </g>
      ${ellipse(320, 158, 156, 32, '#43305f', 0.7)}${cracks()}
      ${growth(random, look.tuft)}${yard(random)}${hedges(random, look.hedge)}`;
  });
}

const wornEarth = (color: string): string =>
  [
    [320, 470, 250, 64, 0.2],
    [230, 498, 120, 34, 0.2],
    [430, 450, 110, 30, 0.2],
    [140, 400, 60, 18, 0.2],
    [500, 640, 70, 20, 0.2],
    [160, 760, 80, 22, 0.16],
  ]
    .map(([x, y, rx, ry, opacity]) => ellipse(x, y, rx, ry, color, opacity))
    .join('');

const stones = (random: () => number, color: string): string =>
  Array.from({ length: 16 }, () =>
    ellipse(random() * 640, 70 + random() * 150, 5 + random() * 8, 2.5 + random() * 2, color, 0.5),
  ).join('');

/** Fire glows through the ground around the enemy's house. */
const cracks = (): string =>
  [
    [236, 176, 1],
    [412, 170, -1],
    [168, 132, 1],
    [480, 138, -1],
  ]
    .map(([x, y, side]) => {
      const run = `M${x} ${y} l${18 * side} 9 l${6 * side} 10 l${20 * side} 5`;
      const branch = ` M${x + 18 * side} ${y + 9} l${10 * side} -6`;
      return `<g fill="none" stroke-linecap="round" stroke-linejoin="round">
        <path d="${run}${branch}" stroke="#ff8a3c" stroke-width="3.4" opacity=".8"/>
        <path d="${run}" stroke="#ffe08a" stroke-width="1.3"/></g>`;
    })
    .join('');

function growth(random: () => number, green: string): string {
  let markup = '';
  for (let i = 0; i < 90; i++) {
    const x = 40 + random() * 560;
    const y = 276 + random() * 650;
    const kind = random();
    if (kind < 0.62) markup += tuft(x, y, green, 0.8 + random() * 0.4);
    else if (kind < 0.8)
      markup +=
        ellipse(x, y + 1.5, 4, 1.4, '#5a8a3c', 0.5) + ellipse(x, y, 3 + random() * 3, 2.6, '#cfd8b0', 0.8);
    else markup += flower(x, y, 0.9, ['#ffffff', '#ffe27a', '#ffb3d1'][Math.floor(random() * 3)]);
  }
  return markup;
}

/** Trodden ground before the player's house. */
function yard(random: () => number): string {
  const slabs = Array.from({ length: 26 }, () => {
    const angle = random() * 2 * Math.PI;
    const out = 0.35 + random() * 0.6;
    const x = 320 + Math.cos(angle) * 170 * out;
    const y = 948 + Math.sin(angle) * 32 * out;
    return `<rect x="${(x - 9).toFixed(1)}" y="${(y - 4).toFixed(1)}" width="18" height="8" rx="4" fill="#cfba8a" opacity=".8"/>`;
  });
  return ellipse(320, 952, 190, 42, '#cdb98c') + ellipse(320, 948, 184, 38, '#e6d5a8') + slabs.join('');
}

function hedges(random: () => number, green: FieldLook['hedge']): string {
  let markup = '';
  for (let y = 150 - 7 * 44; y < 1136 + FIELD_SPARE; y += 44) {
    const leaves = y < 236 ? THORNS : green;
    const one = (x: number, dy: number): string =>
      bush(x, y + dy + random() * 8, 0.72 + random() * 0.12, leaves);
    markup += one(random() * 5, 0) + one(640 - random() * 5, 20);
  }
  return markup;
}
