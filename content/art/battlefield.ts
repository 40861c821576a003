// Ground of the battlefield: 640 × 1136, with ten lanes that are 58.6 px wide and start at x = 27. The enemy is at
// the top. Taller screens also show the area above and below. All biomes use this layout.

import type { Biome, PlacedDrawing } from './biomes/biome';
import { ellipse } from './biomes/ground';
import { darken } from './color';
import { createSeededRandom, type DefsBuilder, draw, transform } from './svg';

/** Extra height above and below the standard 1136 px, for taller screens. */
export const FIELD_OVERSCAN = 168;
const FIELD_TOP = -FIELD_OVERSCAN;
const FIELD_BOTTOM = 1136 + FIELD_OVERSCAN;
/** Y coordinate of the border between both sides. */
const BORDER_Y = 215;
/** Height of the step below the enemy's area, which is higher than the player's. */
const LEDGE_HEIGHT = 15;

const fillField = (fill: string): string =>
  `<rect y="${FIELD_TOP}" width="640" height="${FIELD_BOTTOM - FIELD_TOP}" fill="${fill}"/>`;

/** Returns the path of the border between both sides, from left to right. */
function borderPath({ enemyArea: { borderHeights, isBorderSharp } }: Biome, offsetY = 0): string {
  const step = 640 / (borderHeights.length - 1);
  const pointsY = borderHeights.map((height) => BORDER_Y + offsetY - height);
  const segments = pointsY.slice(1).map((y, i) => {
    const [x, previousY] = [(i + 1) * step, pointsY[i]];
    return isBorderSharp ? `L${x} ${y}` : `C${x - step / 2} ${previousY} ${x - step / 2} ${y} ${x} ${y}`;
  });
  return `M0 ${pointsY[0]}${segments.join('')}`;
}
/** Returns the path of the enemy's area, from the top edge down to the border. */
const enemyAreaPath = (biome: Biome, offsetY = 0): string => `${borderPath(biome, offsetY)}V${FIELD_TOP}H0Z`;

/** Draws distant objects first, so that nearer ones cover them. */
export const placeByDepth = (drawings: PlacedDrawing[]): string =>
  drawings
    .map(([drawing, x, y, scale]) => ({ drawing, x, y, scale }))
    .sort((a, b) => a.y - b.y)
    .map(({ drawing, x, y, scale }) => transform(drawing, { x, y, scale }))
    .join('');

function placeSideObjects(
  { sideObjects: { drawings, spacing } }: Biome,
  random: () => number,
): PlacedDrawing[] {
  const placedDrawings: PlacedDrawing[] = [];
  for (let y = FIELD_TOP + spacing, i = 0; y < FIELD_BOTTOM + spacing; y += spacing, i++)
    for (const isRight of [false, true]) {
      // Start in the middle of the list on the right, so that the sides aren't symmetric.
      const index = i + (isRight ? Math.ceil(drawings.length / 2) : 0);
      const { drawing, rightDrawing = drawing, inset } = drawings[index % drawings.length];
      const randomY = y + random() * 8;
      if (isRight) placedDrawings.push([rightDrawing, 640 - inset, Math.round(randomY + spacing / 2)]);
      else placedDrawings.push([drawing, inset, Math.round(randomY)]);
    }
  return placedDrawings;
}

/** Paths of glowing cracks in the ground around the enemy's house. -1 mirrors a crack. */
const CRACKS = [
  [190, 186, 1],
  [450, 182, -1],
  [152, 148, 1],
  [488, 150, -1],
].map(
  ([x, y, direction]) =>
    `M${x} ${y} l${18 * direction} 6 l${8 * direction} 9 l${20 * direction} 4 M${x + 18 * direction} ${y + 6} l${12 * direction} -6`,
);
const enemyHouseGround = ({ enemyArea }: Biome): string => {
  const [edgeColor, surfaceColor, glowColor] = enemyArea.houseGroundColors;
  return `${ellipse(320, 163, 158, 33, edgeColor)}${ellipse(320, 160, 150, 29, surfaceColor)}
    <path d="${CRACKS.join('')}" fill="none" stroke="${glowColor}" stroke-width="3.500" stroke-linecap="round" stroke-linejoin="round"/>`;
};

const SLAB_COUNT = 32;
/** Angle in radians between successive points of a spiral that fills a circle evenly. */
const GOLDEN_ANGLE = 2.4;
/** Paved ground in front of the player's house. */
function playerHouseGround({ houseGroundColors: [edgeColor, surfaceColor, stoneColor] }: Biome): string {
  const slabs = Array.from({ length: SLAB_COUNT }, (_, i) => {
    const angle = i * GOLDEN_ANGLE;
    // The square root keeps the density of the slabs equal from the centre to the edge.
    const distance = 0.94 * Math.sqrt((i + 3) / (SLAB_COUNT + 3));
    const x = 320 + Math.cos(angle) * 170 * distance;
    const y = 948 + Math.sin(angle) * 32 * distance;
    return `<rect x="${(x - 9).toFixed(1)}" y="${(y - 4).toFixed(1)}" width="18" height="8" rx="4"/>`;
  });
  return `${ellipse(320, 953, 190, 42, edgeColor)}${ellipse(320, 948, 184, 38, surfaceColor)}<g fill="${stoneColor}" opacity=".8">${slabs.join('')}</g>`;
}

const groundGradient = (defs: DefsBuilder, [far, middle, near]: Biome['groundColors']): string =>
  defs.verticalGradient([
    [0, far],
    [0.4, middle],
    [1, near],
  ]);

/** Draws the ground of a biome, from back to front: player's area, ledge, enemy's area, shadows, objects. */
export function battlefield(biome: Biome): string {
  const random = createSeededRandom(biome.seed);
  const { enemyArea, shadowColor } = biome;
  return draw((defs) => {
    const sideShadowGradient = defs.horizontalGradient([
      [0, shadowColor, 0.32],
      [0.1, shadowColor, 0],
      [0.9, shadowColor, 0],
      [1, shadowColor, 0.32],
    ]);
    const [ledgeEdgeColor, ledgeFrontColor] = enemyArea.ledgeColors;
    const enemyAreaClip = defs.clipPath(`<path d="${enemyAreaPath(biome)}"/>`);
    return `
      ${fillField(groundGradient(defs, biome.groundColors))}${biome.surface(random, defs)}
      <path d="${enemyAreaPath(biome, LEDGE_HEIGHT + 9)}" fill="${shadowColor}" opacity=".3"/>
      <path d="${enemyAreaPath(biome, LEDGE_HEIGHT)}" fill="${darken(ledgeFrontColor, 0.07)}"/>
      <path d="${enemyAreaPath(biome, LEDGE_HEIGHT - 6)}" fill="${ledgeFrontColor}"/>
      <g clip-path="${enemyAreaClip}">
        <rect y="${FIELD_TOP}" width="640" height="${BORDER_Y + 60 - FIELD_TOP}" fill="${groundGradient(defs, enemyArea.groundColors)}"/>
        ${enemyArea.surface(random, defs)}
        <path d="${borderPath(biome)}" fill="none" stroke="${ledgeEdgeColor}" stroke-width="9"/>
      </g>
      ${fillField(sideShadowGradient)}
      ${enemyHouseGround(biome)}${playerHouseGround(biome)}
      ${placeByDepth([...placeSideObjects(biome, random), ...biome.largeObjects])}`;
  });
}
