// Village: mown grass, a path between the houses, fences and thatched roofs.

import { bush, flower, tree, tuft } from '../scenery';
import { transform } from '../svg';
import type { Biome, SideObject } from './biome';
import { GROUND_AREA, scatter } from './ground';

/**
 * The origin is at the foot of the wall. The roof has to come after the walls, beams and chimney,
 * because it hides their upper or lower ends: the walls reach up to -32, behind the eaves, and the
 * chimney starts inside the slope. Darker shapes over the right-hand parts put that side in the
 * shade.
 */
const cottage = `
  <ellipse cx="8" cy="1" rx="46" ry="8" fill="#23452f" opacity=".28"/>
  <path d="M-32 0 V-32 H32 V0 Q0 5 -32 0Z" fill="#f8e8c8"/><path d="M12 2 V-32 H32 V0 Q22 2 12 2Z" fill="#d8bb8c"/>
  <path d="M-30 -13 H30 M-13 -30 V1 M12 -30 V2" stroke="#a06c42" stroke-width="3.5"/>
  <path d="M-8 2 V-13 Q-1 -22 6 -13 V2Z" fill="#7d4a2e"/><rect x="17" y="-24" width="10" height="10" rx="2" fill="#ffe27a"/>
  <path d="M17 -48 V-72 H27 V-40Z" fill="#b98d76"/><rect x="15" y="-75" width="14" height="6" rx="2" fill="#d9b09a"/>
  <path d="M-45 -24 Q-38 -34 -27 -56 Q-22 -66 -12 -66 H12 Q22 -66 27 -56 Q38 -34 46 -24 Q30 -17 0 -20 Q-30 -17 -45 -24Z" fill="#e6ae4e"/>
  <path d="M8 -66 H12 Q22 -66 27 -56 Q38 -34 46 -24 Q34 -18 18 -20 Q20 -44 8 -66Z" fill="#bd7f34"/>
  <path d="M-32 -34 Q-26 -44 -20 -56 M-14 -30 L-8 -46" stroke="#fbd987" stroke-width="5" stroke-linecap="round" fill="none"/>`;

/**
 * The dark shape repeats the right edge of the stack exactly, so a change to that outline has to
 * be made in both paths.
 */
const haystack = `
  <ellipse cx="6" cy="1" rx="34" ry="7" fill="#23452f" opacity=".28"/>
  <path d="M-27 0 Q-31 -20 -16 -32 Q0 -46 15 -32 Q31 -20 27 0 Q0 7 -27 0Z" fill="#eebd4e"/>
  <path d="M4 -39 Q10 -38 15 -32 Q31 -20 27 0 Q18 3 8 3.500 Q20 -18 4 -39Z" fill="#c58d33"/>
  <path d="M-20 -8 Q-20 -22 -9 -30 M-9 -4 Q-9 -14 -4 -22" stroke="#fde08f" stroke-width="4.500" stroke-linecap="round" fill="none"/>`;

/**
 * Serves as the length of a section and as the spacing of the side objects, so that the sections
 * join up. The posts stand at 0 and 24, which keeps them 24 px apart across a joint. The rail runs
 * from -12 to 38 and the next one starts at 36, so they overlap by 2 px.
 */
const FENCE_SPACING = 48;
/** Distance of the fence from the side of the battlefield. */
const FENCE_INSET = 19;
/**
 * The y is the foot of the post. For y 24 the sides go up to 7 and the rounded top to about 3.5.
 * The second path shades the right half.
 */
const post = (y: number): string =>
  `<path d="M-5 ${y} V${y - 17} Q0 ${y - 24} 5 ${y - 17} V${y}Z" fill="#fff6e2"/><path d="M1 ${y} V${y - 20} Q3 ${y - 20} 5 ${y - 17} V${y}Z" fill="#d9c09a"/>`;
/** Section of a fence along the side of the battlefield. */
const fence = `
  <path d="M7 -4 V${FENCE_SPACING}" stroke="#3f7a38" stroke-width="8" opacity=".3"/><path d="M0 -12 V${FENCE_SPACING - 10}" stroke="#e3cda6" stroke-width="4"/>
  ${post(0)}${post(FENCE_SPACING / 2)}`;
/** Section of the fence, with a plant on its outer side. */
const fenceWithPlant = (plant: string, distance: number): SideObject => ({
  drawing: `${transform(plant, { x: -distance })}${fence}`,
  rightDrawing: `${transform(plant, { x: distance })}${fence}`,
  inset: FENCE_INSET,
});
/**
 * The stem uses relative steps: up 20 px, back down 12 for the left leaf, then 4 px lower than
 * that leaf's tip for the right one. The head is centred 24 px above the foot with a radius of 8,
 * so it covers the end of the stem.
 */
const sunflower = (x: number, y: number): string => `
  <path d="M${x} ${y} v-20 m0 12 q-7 -1 -8 -6 m8 4 q7 -2 7 -6" stroke="#3f8a34" stroke-width="3" fill="none" stroke-linecap="round"/>
  <circle cx="${x}" cy="${y - 24}" r="8" fill="#ffc93c"/><circle cx="${x}" cy="${y - 24}" r="4" fill="#8a5128"/>`;

/**
 * The origin is the middle of the water and not a foot, unlike the buildings and trees. Grass,
 * sand, deep water and shallow water are stacked from large to small, so each ellipse leaves a rim
 * of the one below. A missing cx or cy counts as 0 in SVG.
 */
const pond = `
  <ellipse cy="3" rx="66" ry="27" fill="#5f9a45"/><ellipse rx="62" ry="24" fill="#e3d3a0"/><ellipse cy="1" rx="57" ry="21" fill="#4fa9d8"/>
  <ellipse cx="-5" cy="4" rx="48" ry="15" fill="#74c8ea"/>
  <path d="M-36 0 h22 M-6 9 h30 M8 -6 h18" stroke="#d9f5ff" stroke-width="3" stroke-linecap="round" opacity=".8"/>
  <path d="M-24 10 a10 5 0 1 1 8 3 l-2 -4Z M22 2 a9 4.500 0 1 1 7 3 l-1 -4Z" fill="#5fb24c"/><circle cx="-20" cy="6" r="3" fill="#ffb3d1"/>
  <path d="M48 8 q-1 -18 2 -26 m6 28 q2 -14 6 -20 m-20 22 q-3 -14 -6 -18" stroke="#4c9440" stroke-width="3.500" stroke-linecap="round" fill="none"/>
  <path d="M50 -19 v-8 M62 -12 v-8" stroke="#9a5f36" stroke-width="5" stroke-linecap="round"/>`;

/**
 * Drawn at the origin in full size, so that the lists below can place and scale the same drawing.
 */
const roundTree = tree(0, 0, 1);
/**
 * The apples have fixed positions that must lie within the crown that tree draws. If the shape of
 * that crown changes, they have to move with it.
 */
const appleTree = `${roundTree}<g fill="#f0523f"><circle cx="-14" cy="-44" r="4"/><circle cx="6" cy="-54" r="4"/><circle cx="12" cy="-36" r="4"/><circle cx="-4" cy="-32" r="4"/></g>`;

/**
 * One sail is drawn pointing upwards from the hub and repeated at four quarter turns. SVG applies
 * the rightmost transform first, so the cross is tilted by 22 degrees around its own hub and then
 * lifted to the cap. In the opposite order the hub would swing to about (23, -57). The hub circle
 * comes last and covers the inner ends of the sails.
 */
const windmill = `
  <ellipse cx="8" cy="1" rx="30" ry="7" fill="#23452f" opacity=".28"/>
  <path d="M-18 0 L-12 -62 H12 L18 0 Q0 6 -18 0Z" fill="#f8ecd6"/><path d="M4 3 L3 -62 H12 L18 0 Q12 3 4 3Z" fill="#d5bd9c"/>
  <path d="M-16 -60 Q0 -92 16 -60 Q0 -54 -16 -60Z" fill="#d9623f"/><path d="M4 -79 Q12 -72 16 -60 Q10 -57 4 -57Z" fill="#a8432f"/>
  <path d="M-6 3 V-10 Q0 -17 6 -10 V3Z" fill="#7d4a2e"/>
  <g transform="translate(0 -62) rotate(22)">${[0, 90, 180, 270]
    .map(
      (rotation) =>
        `<g transform="rotate(${rotation})"><rect x="-2" y="-46" width="4" height="46" fill="#8a5a38"/><path d="M2 -46 h11 v34 h-11Z" fill="#fff6e0"/><path d="M2 -35 h11 m-11 11 h11" stroke="#cda87c" stroke-width="2"/></g>`,
    )
    .join('')}<circle r="4.500" fill="#8a5a38"/></g>`;

/**
 * The middle flower stands 5 px lower, which breaks up the row. The group extends to the right
 * from its origin and isn't centred on it.
 */
const sunflowers = [0, 15, 31].map((x, i) => sunflower(x, i % 2 ? 5 : 0)).join('');
/**
 * The coordinates are those of the landscape itself, which is why the list places it at 0, 0. The
 * road widens from about 10 px at the far end to 100 px at the bottom, which gives it depth.
 */
const dirtRoad = `<path d="M320 124 Q250 128 240 144 Q230 162 150 168 Q60 176 90 212 H190 Q170 184 232 172 Q280 160 276 146 Q280 132 330 126Z" fill="#efe2ae"/>`;

/** Field with furrows. Its colours show whether it is ploughed, sown or ripe. */
const drawField = (
  x: number,
  y: number,
  width: number,
  height: number,
  earthColor: string,
  furrowColor: string,
): string => {
  // The furrows are 13 px apart, with 8 px free at both ends. A height of 58 gives four, at 10,
  // 23, 36 and 49 px from the top. Rounding down keeps the last one at least 3 px above the lower
  // edge.
  const furrows = Array.from(
    { length: Math.floor(height / 13) },
    (_, i) => `M${x + 8} ${y + 10 + i * 13}h${width - 16}`,
  );
  // The furrows share one path, as each starts with its own M. The round caps add 2 px to both
  // ends of a dash, so 26 and 7 show as dashes of 30 px with gaps of 3.
  return `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="12" fill="${earthColor}" opacity=".75"/><path d="${furrows.join('')}" stroke="${furrowColor}" stroke-width="4" stroke-linecap="round" stroke-dasharray="26 7" opacity=".55"/>`;
};
/**
 * Joined once into fixed markup. The first two fields mirror each other around x 320: one starts
 * at 34, the other ends at 606.
 */
const fields = [
  drawField(34, 142, 108, 58, '#8a7350', '#6a5540'),
  drawField(498, 142, 108, 58, '#b9a85a', '#d8c474'),
  drawField(30, -30, 170, 70, '#b9a85a', '#d8c474'),
  drawField(420, -40, 190, 74, '#8a7350', '#6a5540'),
  drawField(60, -150, 210, 92, '#5f9450', '#86bd62'),
  drawField(350, -150, 230, 84, '#b9a85a', '#d8c474'),
].join('');

/** Chequered pattern of mown grass. Its squares are two lanes wide. */
const SQUARE_SIZE = { width: 117.2, height: 112 };
/**
 * Seven columns by ten rows. The rows start at y 184 and end at 1304.
 */
const mownSquares = Array.from({ length: 70 }, (_, i) => {
  // Counts row by row: index 9 is column 2 of row 1.
  const [column, row] = [i % 7, Math.floor(i / 7)];
  // Neighbours differ by one in either column or row, so their sums are odd and even in turn.
  // Index 9 has the sum 3 and gets the light tint.
  const attributes = (column + row) % 2 ? 'fill="#d6f58a" opacity=".2"' : 'fill="#3f8f3a" opacity=".1"';
  // The first column starts one square to the left of 27, at -90.2, and the last ends at 730.2, so
  // the pattern runs past both sides.
  const x = 27 + (column - 1) * SQUARE_SIZE.width;
  // Multiples of 117.2 can pick up stray decimals, so x is rounded. The y is a sum of whole
  // numbers and needs no rounding.
  return `<rect x="${x.toFixed(1)}" y="${184 + row * SQUARE_SIZE.height}" width="${SQUARE_SIZE.width}" height="${SQUARE_SIZE.height}" ${attributes}/>`;
}).join('');

/**
 * The main path and two side paths, which start close to its bends and run out at x 650 and -10.
 * As subpaths of one path they are stroked as a single shape, so the places where they meet don't
 * look denser.
 */
const VILLAGE_PATH =
  'M320 190 C320 300 236 330 232 430 C228 540 392 560 400 680 C406 780 320 800 320 940 M398 660 C440 600 540 610 650 590 M234 410 C190 370 90 380 -10 360';
/**
 * The wider stroke shows as a soft rim of 6 px on both sides of the narrower one. Both use the
 * same curve, so they stay aligned.
 */
const villagePath = `
  <path d="${VILLAGE_PATH}" fill="none" stroke="#d8d08a" stroke-width="46" stroke-linecap="round" opacity=".45"/>
  <path d="${VILLAGE_PATH}" fill="none" stroke="#efe2ae" stroke-width="34" stroke-linecap="round" opacity=".4"/>`;

/**
 * Entries without a fourth value, such as the bushes and the first pond, give no scale. The bushes
 * already get their size from the call to bush.
 */
export const meadow: Biome = {
  seed: 77,
  groundColors: ['#8fcf5c', '#93d25e', '#7fc44f'],
  shadowColor: '#2c6a35',
  // The plants come last, so they stand on the grass and the path. About three in four are tufts.
  // A flower takes one more random number than a tuft, for its colour, so changing the 0.75 also
  // shifts the numbers for the plants after it.
  surface: (random) =>
    `${mownSquares}${villagePath}${scatter(random, 70, GROUND_AREA, (x, y) =>
      random() < 0.75
        ? tuft(Math.round(x), Math.round(y), '#67b546', 0.9)
        : flower(Math.round(x), Math.round(y), 0.8, random() < 0.5 ? '#ffffff' : '#ffe27a'),
    ).join('')}`,
  enemyArea: {
    groundColors: ['#5f8c56', '#70a05e', '#82b068'],
    // Needs no random numbers, as the fields have fixed places.
    surface: () => fields,
    borderHeights: [-6, 8, -10, 6, -14, -2, -16, 6, -8, 10, -4],
    ledgeColors: ['#a3c27e', '#7a5a44'],
    houseGroundColors: ['#5c4640', '#7d6252', '#ff9a4a'],
    house: {
      roofCoverColors: ['#a6d95e', '#5f9e3e'],
      objects: [
        [bush(0, 0, 0.8), -92, 6],
        [sunflowers, 62, 12, 0.9],
        [bush(0, 0, 0.6), 100, 6],
      ],
    },
  },
  houseGroundColors: ['#c7ae7c', '#ecdcae', '#d2bd8a'],
  sideObjects: {
    drawings: [
      fenceWithPlant(bush(0, 4, 0.6), 24),
      fenceWithPlant(sunflower(0, 2), 13),
      fenceWithPlant(bush(0, 6, 0.5), 22),
      fenceWithPlant(transform(haystack, { y: 6, scale: 0.6 }), 22),
    ],
    spacing: FENCE_SPACING,
  },
  largeObjects: [
    [roundTree, 70, -70, 0.8],
    [cottage, 300, -70, 0.8],
    [appleTree, 590, -64, 0.9],
    [windmill, 440, 20, 1],
    [roundTree, 236, 20, 0.8],
    [cottage, 90, 124, 1],
    [appleTree, 44, 66, 0.9],
    [roundTree, 168, 84, 0.7],
    [haystack, 154, 134, 0.75],
    [roundTree, 206, 128, 0.8],
    [appleTree, 446, 128, 0.8],
    [cottage, 556, 134, 0.95],
    [roundTree, 604, 60, 0.9],
    [pond, 92, 934],
    [haystack, 560, 930, 0.9],
  ],
  landscape: {
    skyColors: ['#6dbdf8', '#dff5ff'],
    sunColor: '#fff3b8',
    hillColors: ['#b4e0a0', '#9ad578'],
    objects: [
      [windmill, 338, 116, 1],
      [roundTree, 30, 124, 0.7],
      [appleTree, 262, 126, 0.75],
      [cottage, 196, 134, 0.9],
      [roundTree, 420, 126, 0.8],
      [cottage, 512, 136, 0.9],
      [dirtRoad, 0, 0],
      [haystack, 36, 152, 0.7],
      [cottage, 104, 158, 1.25],
      [appleTree, 388, 156, 1.1],
      [pond, 292, 182, 1],
      [sunflowers, 30, 202, 1],
      [haystack, 190, 198, 0.9],
      [sunflowers, 420, 206, 1],
    ],
  },
};
