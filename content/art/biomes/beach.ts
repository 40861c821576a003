// Sunny coast: golden sand between the surf and palms, with a lighthouse out at sea.

import { PAW } from '../paw';
import { transform } from '../svg';
import type { Biome } from './biome';
import { ellipse, GROUND_AREA, type Point, placeRandomly, ripple, scatter } from './ground';

/** Attributes of shadows on the sand. */
const SHADOW = 'fill="#8a5f30" opacity=".28"';

/**
 * The foot of the trunk is at the origin and negative y goes up, so a placed x and y say where the
 * palm touches the ground. Later shapes cover earlier ones, which is why the shadow comes first
 * and the coconuts last. `islet` embeds this string while the module loads, so this constant has
 * to stay above it.
 */
const palm = `
  <ellipse cx="12" cy="2" rx="34" ry="7" ${SHADOW}/>
  <path d="M-7 3 Q-12 -34 6 -68 L13 -64 Q2 -32 8 3 Q0 7 -7 3Z" fill="#c08a58"/><path d="M1 5 Q-5 -32 9 -66 L13 -64 Q2 -32 8 3Z" fill="#8a5c40"/>
  <path d="M-8 -10 L6 -8 M-7 -24 L5 -21 M-4 -38 L6 -34 M0 -52 L9 -47" stroke="#7a4e38" stroke-width="2.500"/>
  <path d="M10 -68 Q30 -92 54 -74 Q58 -62 54 -52 Q44 -66 28 -64 Q44 -54 42 -34 Q34 -30 30 -34 Q28 -54 10 -62Z" fill="#2f8a5a"/>
  <path d="M10 -66 Q4 -92 -18 -92 Q-34 -90 -40 -76 Q-24 -82 -12 -74 Q-34 -70 -38 -46 Q-32 -40 -28 -42 Q-22 -58 -4 -62 Q-16 -46 -8 -32 Q-2 -30 2 -34 Q0 -50 10 -62Z" fill="#4db365"/>
  <path d="M8 -68 Q14 -98 36 -98 Q46 -94 48 -86 Q30 -88 12 -64Z" fill="#3f9f60"/>
  <path d="M4 -72 Q-6 -86 -24 -86 M2 -68 Q-20 -68 -32 -50" stroke="#a0dd78" stroke-width="4" stroke-linecap="round" fill="none"/>
  <circle cx="4" cy="-62" r="5.500" fill="#9a6240"/><circle cx="14" cy="-60" r="5.500" fill="#7a4a34"/><circle cx="2.500" cy="-64" r="1.800" fill="#d39a68"/>`;

/**
 * The pole comes before the canopy, which hides its upper end: the pole reaches y = -60, while the
 * canopy's top is at -68.
 */
const parasol = `
  <ellipse cx="10" cy="2" rx="36" ry="7" ${SHADOW}/>
  <path d="M-2 2 L4 -60" stroke="#fff6e2" stroke-width="4.500" stroke-linecap="round"/>
  <path d="M-38 -36 Q-32 -66 6 -68 Q42 -62 44 -30 Q2 -44 -38 -36Z" fill="#fff6e6"/>
  <path d="M-38 -36 Q-32 -66 6 -68 Q-14 -56 -19 -39Z M6 -68 Q-4 -54 -2 -40 L20 -38 Q22 -56 6 -68Z M6 -68 Q42 -62 44 -30 L34 -34 Q30 -56 6 -68Z" fill="#ff6a55"/>
  <path d="M6 -68 Q42 -62 44 -30 Q32 -36 18 -38 Q22 -56 6 -68Z" fill="#7a2440" opacity=".22"/><circle cx="6" cy="-69" r="3.500" fill="#ffd04a"/>`;

/**
 * The last ellipse has the colour of sand and covers the board's tip, which reaches below y = 0,
 * so the board seems to be stuck in the ground. It therefore has to stay last. Both colours go
 * into attributes unchanged, so they must be valid SVG colours.
 */
const surfboard = (color: string, stripeColor: string): string => `
  <ellipse cx="8" cy="1" rx="18" ry="5" ${SHADOW}/>
  <path d="M-10 0 Q-18 -42 0 -72 Q18 -42 10 0 Q0 4 -10 0Z" fill="${color}"/><path d="M2 1.500 Q8 -40 0 -72 Q18 -42 10 0Z" fill="#3a2a50" opacity=".2"/>
  <path d="M-13.500 -34 H13.500 V-26 H-13Z" fill="${stripeColor}"/><path d="M0 -66 V0" stroke="#ffffff" stroke-width="2.500" opacity=".7"/>
  <ellipse cx="1" cy="1" rx="15" ry="4.500" fill="#f7e0a0"/>`;
/**
 * The second board is painted over the first where they overlap. The first is slightly smaller and
 * 3 px higher, which makes it look further away, and the opposite rotations tilt the boards in
 * different directions.
 */
const surfboards = `${transform(surfboard('#ffd04a', '#ff6a55'), { x: 9, y: -3, scale: 0.95, rotation: 6 })}${transform(surfboard('#4fc3d8', '#ffffff'), { x: -9, rotation: -6 })}`;

/**
 * Painted from the outside in: hull, red band, rim, dark interior, then the benches and the oar
 * that lie on top. The hull reaches 8 px below the origin, so a placed y is slightly above its
 * lowest edge.
 */
const rowingBoat = `
  <ellipse cx="6" cy="5" rx="50" ry="9" ${SHADOW}/>
  <path d="M-50 -18 Q-4 -30 50 -18 Q46 4 28 8 H-26 Q-46 4 -50 -18Z" fill="#ffffff"/><path d="M4 8 Q18 -6 18 -22 L50 -18 Q46 4 28 8Z" fill="#c9d6de"/>
  <path d="M-49 -12 Q-4 0 49 -12 L47 -5 Q0 8 -47 -5Z" fill="#ff6a55"/><path d="M-50 -18 Q0 -34 50 -18 Q0 -4 -50 -18Z" fill="#a06a44"/><path d="M-40 -18 Q0 -28 40 -18 Q0 -14 -40 -18Z" fill="#6f4430"/>
  <path d="M-14 -24 L-10 -14 H-2 L-5 -25Z M12 -25 L14 -14 H22 L20 -23Z" fill="#d9a46c"/><path d="M-28 -14 L36 -36" stroke="#e5bb80" stroke-width="4" stroke-linecap="round"/><path d="M30 -36 L44 -42 L46 -36 L33 -31Z" fill="#e5bb80"/>`;

/**
 * Stands on pale foam instead of `SHADOW`, whose brown is meant for sand. The lighthouse, the
 * sailing boat and the islet do the same, so these drawings suit water.
 */
const rocks = `
  <ellipse cx="2" cy="3" rx="36" ry="9" fill="#e6fbf6"/>
  <path d="M-26 3 L-22 -16 L-8 -26 L6 -16 L12 3 Q-6 9 -26 3Z" fill="#a9a3a0"/><path d="M-4 6 L-2 -15 L6 -16 L12 3Z" fill="#736f7a"/><path d="M-22 -16 L-8 -26 L6 -16 L-3 -12Z" fill="#d8d2c6"/>
  <path d="M8 5 L12 -8 L21 -12 L28 4 Q18 8 8 5Z" fill="#8f8a8e"/><path d="M12 -8 L21 -12 L24 -5 L17 -4Z" fill="#c9c3ba"/>`;

/**
 * The red bands have to follow the taper of the tower, whose half width shrinks from 18 at y = -14
 * to 12 at y = -84. At y = -48, for example, it is 18 - 34 * 6 / 70, or about 15, which is the x
 * used there. If the outline changes, the corners of the bands must change too.
 */
const lighthouse = `
  <ellipse cx="2" cy="6" rx="56" ry="13" fill="#e6fbf6"/>
  <path d="M-44 5 L-38 -10 L-22 -18 L24 -18 L38 -8 L46 5 Q0 16 -44 5Z" fill="#a9a3a0"/><path d="M10 11 L14 -18 H24 L38 -8 L46 5 Q28 11 10 11Z" fill="#736f7a"/>
  <path d="M-18 -14 L-12 -84 H12 L18 -14 Q0 -8 -18 -14Z" fill="#fffaf0"/><path d="M-16.800 -30 L-15 -48 H15 L16.800 -30Z M-13.500 -66 L-12 -84 H12 L13.500 -66Z" fill="#f2553f"/>
  <path d="M5 -11 L4 -84 H12 L18 -14 Q12 -11.500 5 -11Z" fill="#3a2a50" opacity=".24"/>
  <path d="M-17 -90 H17 V-84 H-17Z" fill="#5a6a80"/><rect x="-9" y="-104" width="18" height="14" fill="#ffe88a"/><path d="M0 -104 V-90 M9 -104 V-90 M-9 -104 V-90" stroke="#5a6a80" stroke-width="2.500"/>
  <path d="M-14 -103 Q-8 -118 0 -120 Q8 -118 14 -103Z" fill="#f2553f"/><path d="M3 -119 Q9 -116 14 -103 H5Z" fill="#b23438"/><path d="M-5 -11 V-24 Q0 -30 5 -24 V-11Z" fill="#6f4430"/>`;

/**
 * The sails end 4 px to the left and right of x = 0, which keeps the mast visible between them, as
 * its stroke reaches just 2 px to each side.
 */
const sailingBoat = `
  <ellipse cx="2" cy="3" rx="36" ry="6" fill="#e6fbf6" opacity=".8"/>
  <path d="M-30 -10 H32 Q28 4 18 5 H-18 Q-28 2 -30 -10Z" fill="#a8623f"/><path d="M6 -10 H32 Q28 4 18 5 H4Z" fill="#75402f"/><path d="M0 -10 V-64" stroke="#75402f" stroke-width="4"/>
  <path d="M-4 -60 V-15 H-28 Q-10 -34 -4 -60Z" fill="#ffffff"/><path d="M4 -64 Q30 -40 30 -15 H4Z" fill="#ffe9c8"/><path d="M14 -54 Q30 -38 30 -15 H18 Q22 -36 14 -54Z" fill="#e0bf98"/>`;

/** Island with a palm. */
const islet = `<ellipse cy="4" rx="52" ry="13" fill="#e6fbf6"/><ellipse cy="1" rx="44" ry="10" fill="#f6dc9a"/>${transform(palm, { x: -6, y: 0, scale: 0.95 })}`;

/**
 * The darker second path retraces corners of the first one, such as those of the right tower, so
 * both must be edited together. The flagpole starts at (20, -35), a corner of that tower's
 * battlements.
 */
const sandcastle = `
  <ellipse cx="6" cy="3" rx="38" ry="8" ${SHADOW}/>
  <path d="M-30 3 V-20 H-26 V-25 H-20 V-20 H-16 V-25 H-10 V-14 H10 V-30 H14 V-35 H20 V-30 H24 V-35 H30 V3 Q0 10 -30 3Z" fill="#efc878"/><path d="M22 5 V-30 H24 V-35 H30 V3Z M-14 6 V-20 H-10 V-14 H-4 V7Z" fill="#c49450"/>
  <path d="M-5 6 V-3 Q0 -9 5 -3 V6Z" fill="#9a6a3c"/><path d="M20 -35 V-50" stroke="#8a5c40" stroke-width="2.500"/><path d="M20 -51 L33 -46 L20 -41Z" fill="#ff6a55"/>`;

/**
 * Centred near the origin, unlike the upright objects, so it can be rotated without leaving its
 * place. The stroke has the colour of the fill and rounds the tips.
 */
export const starfish = `<path d="M0 -12 Q3 -4 11 -4 Q5 2 7 10 Q0 5 -7 10 Q-5 2 -11 -4 Q-3 -4 0 -12Z" fill="#f58a5a" stroke="#f58a5a" stroke-width="3" stroke-linejoin="round"/>`;
/**
 * The ribs need no `fill="none"`, because a straight line encloses no area. Curved ribs would be
 * filled with black, the default of SVG.
 */
export const shell = `<path d="M0 9 Q-12 2 -10 -5 Q0 -14 10 -5 Q12 2 0 9Z" fill="#fff3ea"/><path d="M0 8 L-6 -6 M0 8 V-8 M0 8 L6 -6" stroke="#f0b0a0" stroke-width="2" stroke-linecap="round"/>`;

/** Sea of the popup's landscape. */
const bay = `<path d="M0 98 H552 V140 Q440 132 350 146 Q230 166 120 150 Q50 142 0 158Z" fill="#e9c987"/><path d="M0 98 H552 V134 Q440 126 350 140 Q230 160 120 144 Q50 136 0 152Z" fill="#ffffff"/>
  <path d="M0 98 H552 V129 Q440 121 350 135 Q230 155 120 139 Q50 131 0 147Z" fill="#7fdcd6"/><path d="M0 98 H552 V114 Q440 108 350 120 Q230 136 120 122 Q50 116 0 126Z" fill="#3fb4c8"/>
  <path d="M40 108 h34 M320 106 h30 M440 104 h26 M200 104 h22" stroke="#a8ecea" stroke-width="2.500" stroke-linecap="round"/>`;

/** Points of the shoreline, from top to bottom. The sea is on the left. */
const SHORELINE: Point[] = [
  [360, 190],
  [240, 320],
  [90, 430],
  [170, 600],
  [70, 780],
  [60, 960],
  [190, 1130],
  [60, 1320],
];
/** Returns the outline of the sea. A negative `offset` moves the shoreline to the left, by that many pixels. */
const seaOutline = (offset: number): string => {
  // The first point just starts the outline. Each of the others becomes the end of a curve.
  const [[startX, startY], ...points] = SHORELINE;
  // End of the previous curve, with the offset already applied. The callback below updates it, so
  // the points must be processed in order.
  let [previousX, previousY] = [startX + offset, startY];
  const curves = points.map(([pointX, y]) => {
    // Just x is shifted, so a band between two outlines has its full width where the shore is
    // vertical, and looks narrower where the shore is slanted.
    const x = pointX + offset;
    const middleY = (previousY + y) / 2;
    // Both control points are at middle height, each straight below or above its end of the curve.
    // The shoreline is therefore vertical at every point, and the curves join without a corner.
    // The first one with offset 0 is "C360 255 240 255 240 320".
    const curve = `C${previousX} ${middleY} ${x} ${middleY} ${x} ${y}`;
    [previousX, previousY] = [x, y];
    return curve;
  });
  // Closes the shape far to the left, at x = -400, so that the fill covers all water beside the
  // shore. In `sea`, the fills are painted after the strokes and hide their inner halves: of the
  // 76 px of wet sand, 38 px remain on the land side.
  return `M-400 ${startY}H${startX + offset}${curves.join('')}H-400Z`;
};
/** Wet sand, foam, shallow water, a second line of foam, and deeper water. */
const sea = `
  <path d="${seaOutline(0)}" fill="none" stroke="#ecca84" stroke-width="76"/><path d="${seaOutline(0)}" fill="none" stroke="#fffdf0" stroke-width="17"/>
  <path d="${seaOutline(0)}" fill="#a3e6da"/><path d="${seaOutline(-36)}" fill="#d6f7ee"/><path d="${seaOutline(-43)}" fill="#95e0da"/>`;

/** Sun, fish and paw, drawn in the sand with a stick. */
const sandDrawings = `<g fill="none" stroke="#cf9f56" stroke-width="6" stroke-linecap="round" stroke-linejoin="round">
  <g transform="translate(500 410) scale(1 .75)"><circle r="32"/><path d="M0 -46 V-62 M0 46 V62 M46 0 H62 M-46 0 H-62 M33 -33 L44 -44 M-33 33 L-44 44 M33 33 L44 44 M-33 -33 L-44 -44 M-11 -6 v-3 M11 -6 v-3 M-13 9 Q0 20 13 9"/></g>
  <path d="M300 664 Q350 622 410 664 L438 640 V694 L410 668 Q350 712 300 664Z M326 658 v-1 M352 648 Q362 664 352 682"/></g>
  <g transform="translate(520 800) rotate(14) scale(3.4 2.7)" fill="#cf9f56">${PAW}</g>`;

/**
 * Rows are 26 px apart, from y = -150 to 214. Their starts cycle through -30, -50, -70 and -90, so
 * that the crests of neighbouring rows don't line up. Row 5, for example, starts at x = -50 and y
 * = -20.
 */
const waves = Array.from({ length: 15 }, (_, i) =>
  ripple({ startX: -30 - (i % 4) * 20, y: -150 + i * 26, halfWaveLength: 60, amplitude: 7 }),
);

/**
 * In the landscape, `bay` has to stay the first object: it fills the full width from y = 98 down,
 * and would cover the islets and boats if it came later.
 */
export const beach: Biome = {
  seed: 5,
  groundColors: ['#f8e0a0', '#fae4a8', '#f2d592'],
  shadowColor: '#5a8f9c',
  // The order of the calls of `random` is part of the design: another ellipse, or one more call
  // per ellipse, moves all the starfish and shells after it. These are limited to x = 260 to 620,
  // because the waterline stays to the left of 260 from y = 320 down.
  surface: (random) => `
    ${scatter(random, 24, GROUND_AREA, (x, y) => ellipse(x, y, 40 + random() * 40, 6 + random() * 6, '#fff3c8', 0.5)).join('')}
    ${sea}<g opacity=".4">${sandDrawings}</g>
    <g opacity=".6">${scatter(random, 18, { ...GROUND_AREA, x: 260, width: 360 }, (x, y) => placeRandomly(random, random() < 0.5 ? starfish : shell, x, y, 0.9)).join('')}</g>`,
  enemyArea: {
    groundColors: ['#2f9fb8', '#45b4c4', '#62c8cf'],
    // Ignores `random`, so the waves are the same for any seed. All rows share one path, which
    // applies the opacity to them as a whole.
    surface: () =>
      `<path d="${waves.join('')}" fill="none" stroke="#a8ecea" stroke-width="3" opacity=".45"/>`,
    borderHeights: [6, -8, 10, -6, 12, -10, -4, 10, -8, 12, -2],
    ledgeColors: ['#ffffff', '#5cc4cc'],
    houseGroundColors: ['#d8f7f0', '#d9b878', '#57c2cb'],
    house: {
      roofCoverColors: ['#ffe9a8', '#e0b060'],
      objects: [
        [surfboards, -94, 8, 0.8],
        [sandcastle, 96, 10, 0.8],
      ],
    },
  },
  houseGroundColors: ['#c9a05c', '#fff2cc', '#e6cd94'],
  sideObjects: {
    drawings: [
      { drawing: rocks, rightDrawing: palm, inset: 4 },
      { drawing: transform(islet, { scale: 0.75 }), rightDrawing: parasol, inset: 2 },
      { drawing: rocks, rightDrawing: surfboards, inset: 8 },
      { drawing: rocks, rightDrawing: palm, inset: 4 },
    ],
    spacing: 92,
  },
  largeObjects: [
    [islet, 90, -50, 1.1],
    [sailingBoat, 250, -40, 1.1],
    [rocks, 380, -30, 1],
    [islet, 520, -60, 1.1],
    [lighthouse, 96, 126, 0.95],
    [rocks, 186, 130, 0.8],
    [sailingBoat, 190, 70, 0.8],
    [sailingBoat, 450, 66, 0.7],
    [islet, 552, 124, 1],
    [rocks, 462, 134, 0.8],
    [rowingBoat, 80, 936, 0.9],
    [sandcastle, 560, 936, 1],
  ],
  landscape: {
    skyColors: ['#4fb6f5', '#e6fbff'],
    sunColor: '#fff6c0',
    hillColors: ['#a5e2cf', '#74cbab'],
    objects: [
      [bay, 0, 0],
      [islet, 300, 112, 0.5],
      [sailingBoat, 236, 118, 0.65],
      [sailingBoat, 410, 114, 0.5],
      [lighthouse, 130, 130, 0.95],
      [islet, 500, 122, 0.7],
      [rocks, 196, 136, 0.6],
      [parasol, 300, 170, 1.05],
      [rowingBoat, 402, 172, 1],
      [palm, 506, 186, 1.35],
      [surfboards, 92, 184, 1],
      [palm, 38, 196, 1.4],
      [sandcastle, 180, 192, 1.1],
      [transform(starfish, { rotation: 20 }), 256, 196, 0.9],
      [shell, 350, 200, 0.9],
    ],
  },
};
