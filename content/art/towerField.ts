// Battlefields of the tower: stone halls with lamps. They have the size of the other battlefields.

import { darken, lighten, mix } from './color';
import { createSeededRandom, type DefsBuilder, draw } from './svg';

interface HallStyle {
  stoneColor: string;
  carpetColor: string;
  lightColor: string;
}

/** Styles of the halls, from the lowest floor up. They repeat above the last one. */
export const HALLS: HallStyle[] = [
  { stoneColor: '#7a6cc0', carpetColor: '#a04fa8', lightColor: '#ffc46a' },
  { stoneColor: '#5b78b8', carpetColor: '#5a4fc0', lightColor: '#8fe8ff' },
  { stoneColor: '#5c8a8f', carpetColor: '#3f6f9e', lightColor: '#b6ff8f' },
  { stoneColor: '#9a6488', carpetColor: '#b03a58', lightColor: '#ff9a5a' },
  { stoneColor: '#5d55a0', carpetColor: '#2f3f8e', lightColor: '#fff0a8' },
];

/** Lanes in px, as on all battlefields. */
const LANES = { x: 27, width: 58.6, count: 10 };
const SLAB_HEIGHT = 58;
/** Y coordinate at which the enemy's platform ends and the carpet starts. */
const PLATFORM_BOTTOM = 222;
/** The carpet covers the two lanes in the centre. */
const CARPET = { x: 320 - LANES.width, width: 2 * LANES.width };

/** Draws slabs as wide as a lane, in a chequered pattern. */
function drawSlabs({ stoneColor }: HallStyle, top: number, bottom: number): string {
  const random = createSeededRandom(31);
  const slabColors = [lighten(stoneColor, 0.015), stoneColor, darken(stoneColor, 0.015)];
  let markup = '';
  for (let row = 0, y = top; y < bottom; row++, y += SLAB_HEIGHT)
    for (let lane = 0; lane < LANES.count; lane++) {
      const x = LANES.x + lane * LANES.width;
      const slabColor = slabColors[(lane + row) % 2 === 0 ? 0 : 1 + Math.floor(random() * 1.3)];
      markup += `<rect x="${(x + 1.5).toFixed(1)}" y="${y + 1.5}" width="${LANES.width - 3}" height="${SLAB_HEIGHT - 3}" rx="6" fill="${slabColor}"/>`;
    }
  return markup;
}

/** Moonlight from high windows. */
const moonlight = (): string =>
  [300, 560, 820]
    .map((y, i) => `<path d="M${i % 2 ? 470 : 90} ${y} h90 l60 110 h-90z" fill="#e6e0ff" opacity=".1"/>`)
    .join('');

/** Draws the side walls with their lamps, which repeat every 4 slabs. */
function drawWalls(
  { stoneColor, lightColor }: HallStyle,
  defs: DefsBuilder,
  top: number,
  bottom: number,
): string {
  const wallColor = darken(stoneColor, 0.24);
  const glowGradient = defs.radialGradient([
    [0, lightColor, 0.5],
    [1, lightColor, 0],
  ]);
  const pillar = (x: number, y: number): string =>
    `<rect x="${x - 18}" y="${y - 14}" width="36" height="40" rx="9" fill="${darken(stoneColor, 0.3)}"/>
        <rect x="${x - 16}" y="${y - 14}" width="32" height="28" rx="8" fill="${mix(stoneColor, '#2b1a3c', 0.28)}"/>`;
  /** Glow, flame and bowl. */
  const lamp = (x: number, y: number): string =>
    `<circle cx="${x}" cy="${y}" r="74" fill="${glowGradient}"/>
        <path d="M${x} ${y - 15} Q${x + 11} ${y - 1} ${x + 5} ${y + 7} H${x - 5} Q${x - 11} ${y - 1} ${x} ${y - 15}Z" fill="${lightColor}"/>
        <rect x="${x - 8}" y="${y + 6}" width="16" height="7" rx="3" fill="#3a2a5a"/>`;
  let markup = `<rect y="${top}" width="${LANES.x - 3}" height="${bottom - top}" fill="${wallColor}"/><rect x="616" y="${top}" width="24" height="${bottom - top}" fill="${wallColor}"/>`;
  for (let y = top; y < bottom; y += 4 * SLAB_HEIGHT)
    for (const x of [10, 630])
      markup += `${pillar(x, y)}
        ${lamp(x, y + 2 * SLAB_HEIGHT)}`;
  return markup;
}

/** Platform with the enemy's house at the far end: shadow, front, surface, edge, and the ground of the house. */
function drawPlatform({ stoneColor }: HallStyle, defs: DefsBuilder, top: number): string {
  const platformColor = darken(stoneColor, 0.26);
  return `
    <rect y="${top}" width="640" height="${PLATFORM_BOTTOM + 22 - top}" fill="#1d1238" opacity=".28"/>
    <rect y="${top}" width="640" height="${PLATFORM_BOTTOM + 12 - top}" fill="${darken(stoneColor, 0.34)}"/>
    <rect y="${top}" width="640" height="${PLATFORM_BOTTOM - top}" fill="${defs.gradient(darken(stoneColor, 0.3), platformColor)}"/>
    <rect y="${PLATFORM_BOTTOM - 5}" width="640" height="5" fill="${lighten(platformColor, 0.12)}"/>
    <ellipse cx="320" cy="158" rx="176" ry="40" fill="#2a1a4c" opacity=".55"/>
    <ellipse cx="320" cy="158" rx="176" ry="40" fill="none" stroke="${lighten(platformColor, 0.16)}" stroke-width="3" opacity=".7"/>`;
}

/** Draws a hall from y = `top` to y = `bottom`. */
export const towerField = (style: HallStyle, top: number, bottom: number): string =>
  draw((defs) => {
    const { stoneColor, carpetColor } = style;
    const carpetEdge = `<rect x="${CARPET.x + 5}" y="${PLATFORM_BOTTOM}" width="4" height="${bottom}" fill="#ffd36a" opacity=".5"/>`;
    return `
      <rect y="${top}" width="640" height="${bottom - top}" fill="${darken(stoneColor, 0.08)}"/>
      ${drawSlabs(style, PLATFORM_BOTTOM - 4 * SLAB_HEIGHT, bottom)}
      <rect x="${CARPET.x}" y="${PLATFORM_BOTTOM}" width="${CARPET.width}" height="${bottom}" fill="${carpetColor}" opacity=".42"/>
      ${carpetEdge}<g transform="translate(${CARPET.width - 14} 0)">${carpetEdge}</g>
      ${moonlight()}${drawPlatform(style, defs, top)}${drawWalls(style, defs, top, bottom)}
      <ellipse cx="320" cy="953" rx="190" ry="42" fill="${darken(stoneColor, 0.16)}"/>
      <ellipse cx="320" cy="948" rx="184" ry="38" fill="${lighten(stoneColor, 0.14)}"/>
      <ellipse cx="320" cy="948" rx="150" ry="29" fill="none" stroke="${darken(stoneColor, 0.02)}" stroke-width="3"/>`;
  });
