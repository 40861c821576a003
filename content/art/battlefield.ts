// The ground of a battle: 640 × 1136, ten lanes of 58.6 from x 27. The enemy's end lies at the top. Spare rows above
// and below are seen on taller screens. Any land is laid out here.

import { darker } from './color';
import { ellipse } from './lands/ground';
import type { Land, PlacedDrawing } from './lands/land';
import { type DefsBuilder, draw, place, randomFrom } from './svg';

/** How far the ground goes on above and below the usual 1136 rows, for taller screens. */
export const FIELD_OVERSCAN = 168;
const TOP = -FIELD_OVERSCAN;
const BOTTOM = 1136 + FIELD_OVERSCAN;
/** Height of the line between both sides. */
const LINE = 215;
const LEDGE = 15;

const fillField = (fill: string): string =>
  `<rect y="${TOP}" width="640" height="${BOTTOM - TOP}" fill="${fill}"/>`;

function lineOf({ far: { line, isSharp } }: Land, lower = 0): string {
  const step = 640 / (line.length - 1);
  const heights = line.map((height) => LINE + lower - height);
  const along = heights.slice(1).map((y, i) => {
    const [x, before] = [(i + 1) * step, heights[i]];
    return isSharp ? `L${x} ${y}` : `C${x - step / 2} ${before} ${x - step / 2} ${y} ${x} ${y}`;
  });
  return `M0 ${heights[0]}${along.join('')}`;
}
/** The enemy's end, down to the line between both sides. */
const farEnd = (land: Land, lower = 0): string => `${lineOf(land, lower)}V${TOP}H0Z`;

export const placeByDepth = (things: PlacedDrawing[]): string =>
  things
    .toSorted((a, b) => a[2] - b[2])
    .map(([drawing, x, y, s]) => place(drawing, { x, y, s }))
    .join('');

function border({ border: { things, every } }: Land, random: () => number): PlacedDrawing[] {
  const found: PlacedDrawing[] = [];
  for (let y = TOP + every, i = 0; y < BOTTOM + every; y += every, i++)
    for (const isRight of [false, true]) {
      const turn = i + (isRight ? Math.ceil(things.length / 2) : 0);
      const [left, inside, right = left] = things[turn % things.length];
      const below = (isRight ? every / 2 : 0) + random() * 8;
      found.push([isRight ? right : left, isRight ? 640 - inside : inside, Math.round(y + below)]);
    }
  return found;
}

/** Cracks in the ground around the enemy's house, through which fire and worse glows. */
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

const SLABS = 32;
/** Turned on by this angle each time, any number of things cover a round area evenly. */
const GOLDEN_ANGLE = 2.4;
/** Trodden ground before the player's house. */
function yard({ yard: [rim, ground, stones] }: Land): string {
  const slabs = Array.from({ length: SLABS }, (_, i) => {
    const angle = i * GOLDEN_ANGLE;
    const out = 0.94 * Math.sqrt((i + 3) / (SLABS + 3));
    const x = 320 + Math.cos(angle) * 170 * out;
    const y = 948 + Math.sin(angle) * 32 * out;
    return `<rect x="${(x - 9).toFixed(1)}" y="${(y - 4).toFixed(1)}" width="18" height="8" rx="4"/>`;
  });
  return `${ellipse(320, 953, 190, 42, rim)}${ellipse(320, 948, 184, 38, ground)}<g fill="${stones}" opacity=".8">${slabs.join('')}</g>`;
}

const tones = (paint: DefsBuilder, [far, middle, near]: Land['ground']): string =>
  paint.linear([
    [0, far],
    [0.4, middle],
    [1, near],
  ]);

export function battlefield(land: Land): string {
  const random = randomFrom(land.seed);
  const { far } = land;
  return draw((paint) => {
    const sides = paint.linear(
      [
        [0, land.shade, 0.32],
        [0.1, land.shade, 0],
        [0.9, land.shade, 0],
        [1, land.shade, 0.32],
      ],
      0,
      0,
      1,
      0,
    );
    const end = paint.clip(`<path d="${farEnd(land)}"/>`);
    return `
      ${fillField(tones(paint, land.ground))}${land.surface(random, paint)}
      <path d="${farEnd(land, LEDGE + 9)}" fill="${land.shade}" opacity=".3"/>
      <path d="${farEnd(land, LEDGE)}" fill="${darker(far.ledge[1], 0.07)}"/>
      <path d="${farEnd(land, LEDGE - 6)}" fill="${far.ledge[1]}"/>
      <g clip-path="${end}">
        <rect y="${TOP}" width="640" height="${LINE + 60 - TOP}" fill="${tones(paint, far.ground)}"/>
        ${far.surface(random, paint)}
        <path d="${lineOf(land)}" fill="none" stroke="${far.ledge[0]}" stroke-width="9"/>
      </g>
      ${fillField(sides)}
      ${houseSite(land)}${yard(land)}
      ${placeByDepth([...border(land, random), ...land.landmarks])}`;
  });
}
