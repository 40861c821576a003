// Ground of the battlefield: 640 × 1136, with ten lanes that are 58.6 px wide and start at x = 27. The enemy is at
// the top. Taller screens also show the area above and below. All lands use this layout.

import { darker } from './color';
import { ellipse } from './lands/ground';
import type { Land, PlacedDrawing } from './lands/land';
import { type DefsBuilder, draw, place, randomFrom } from './svg';

/** Extra height above and below the standard 1136 px, for taller screens. */
export const FIELD_OVERSCAN = 168;
const TOP = -FIELD_OVERSCAN;
const BOTTOM = 1136 + FIELD_OVERSCAN;
/** Y coordinate of the border between both sides. */
const BORDER_Y = 215;
const LEDGE_HEIGHT = 15;

const fillField = (fill: string): string =>
  `<rect y="${TOP}" width="640" height="${BOTTOM - TOP}" fill="${fill}"/>`;

function borderPath({ far: { line, isSharp } }: Land, offsetY = 0): string {
  const step = 640 / (line.length - 1);
  const heights = line.map((height) => BORDER_Y + offsetY - height);
  const segments = heights.slice(1).map((y, i) => {
    const [x, previousY] = [(i + 1) * step, heights[i]];
    return isSharp ? `L${x} ${y}` : `C${x - step / 2} ${previousY} ${x - step / 2} ${y} ${x} ${y}`;
  });
  return `M0 ${heights[0]}${segments.join('')}`;
}
/** Returns the path of the enemy's area, from the top edge down to the border. */
const enemyArea = (land: Land, offsetY = 0): string => `${borderPath(land, offsetY)}V${TOP}H0Z`;

export const placeByDepth = (drawings: PlacedDrawing[]): string =>
  drawings
    .toSorted((a, b) => a[2] - b[2])
    .map(([drawing, x, y, s]) => place(drawing, { x, y, scale: s }))
    .join('');

function border(
  { border: { objects: drawings, every: spacing } }: Land,
  random: () => number,
): PlacedDrawing[] {
  const placed: PlacedDrawing[] = [];
  for (let y = TOP + spacing, i = 0; y < BOTTOM + spacing; y += spacing, i++)
    for (const isRight of [false, true]) {
      // Start in the middle of the list on the right, so that the sides aren't symmetric.
      const index = i + (isRight ? Math.ceil(drawings.length / 2) : 0);
      const [drawing, inside, right = drawing] = drawings[index % drawings.length];
      const offset = (isRight ? spacing / 2 : 0) + random() * 8;
      placed.push([isRight ? right : drawing, isRight ? 640 - inside : inside, Math.round(y + offset)]);
    }
  return placed;
}

/** Glowing cracks in the ground around the enemy's house. */
const CRACKS = [
  [190, 186, 1],
  [450, 182, -1],
  [152, 148, 1],
  [488, 150, -1],
].map(
  ([x, y, side]) =>
    `M${x} ${y} l${18 * side} 6 l${8 * side} 9 l${20 * side} 4 M${x + 18 * side} ${y + 6} l${12 * side} -6`,
);
const houseSite = ({ far: { site } }: Land): string => {
  const [rim, ground, glow] = site;
  return `${ellipse(320, 163, 158, 33, rim)}${ellipse(320, 160, 150, 29, ground)}
    <path d="${CRACKS.join('')}" fill="none" stroke="${glow}" stroke-width="3.500" stroke-linecap="round" stroke-linejoin="round"/>`;
};

const SLAB_COUNT = 32;
/** Rotation between neighbours that fills a circle evenly, whatever their number. */
const GOLDEN_ANGLE = 2.4;
/** Paved ground in front of the player's house. */
function yard({ yard: [rim, ground, stones] }: Land): string {
  const slabs = Array.from({ length: SLAB_COUNT }, (_, i) => {
    const angle = i * GOLDEN_ANGLE;
    const distance = 0.94 * Math.sqrt((i + 3) / (SLAB_COUNT + 3));
    const x = 320 + Math.cos(angle) * 170 * distance;
    const y = 948 + Math.sin(angle) * 32 * distance;
    return `<rect x="${(x - 9).toFixed(1)}" y="${(y - 4).toFixed(1)}" width="18" height="8" rx="4"/>`;
  });
  return `${ellipse(320, 953, 190, 42, rim)}${ellipse(320, 948, 184, 38, ground)}<g fill="${stones}" opacity=".8">${slabs.join('')}</g>`;
}

const groundGradient = (paint: DefsBuilder, [far, middle, near]: Land['ground']): string =>
  paint.linear([
    [0, far],
    [0.4, middle],
    [1, near],
  ]);

export function battlefield(land: Land): string {
  const random = randomFrom(land.seed);
  const { far } = land;
  return draw((paint) => {
    const sideShade = paint.horizontal([
      [0, land.shade, 0.32],
      [0.1, land.shade, 0],
      [0.9, land.shade, 0],
      [1, land.shade, 0.32],
    ]);
    const enemyAreaClip = paint.clip(`<path d="${enemyArea(land)}"/>`);
    return `
      ${fillField(groundGradient(paint, land.ground))}${land.surface(random, paint)}
      <path d="${enemyArea(land, LEDGE_HEIGHT + 9)}" fill="${land.shade}" opacity=".3"/>
      <path d="${enemyArea(land, LEDGE_HEIGHT)}" fill="${darker(far.ledge[1], 0.07)}"/>
      <path d="${enemyArea(land, LEDGE_HEIGHT - 6)}" fill="${far.ledge[1]}"/>
      <g clip-path="${enemyAreaClip}">
        <rect y="${TOP}" width="640" height="${BORDER_Y + 60 - TOP}" fill="${groundGradient(paint, far.ground)}"/>
        ${far.surface(random, paint)}
        <path d="${borderPath(land)}" fill="none" stroke="${far.ledge[0]}" stroke-width="9"/>
      </g>
      ${fillField(sideShade)}
      ${houseSite(land)}${yard(land)}
      ${placeByDepth([...border(land, random), ...land.landmarks])}`;
  });
}
