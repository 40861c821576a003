// Water village: shallow ponds with lily pads and koi, a zigzag boardwalk, and houses on stilts.

import { transform } from '../svg';
import type { Biome } from './biome';
import { ellipse, GROUND_AREA, type Point, scatter } from './ground';

/**
 * The petal grows upwards from its base at 0 0, which is also the centre of rotation, so petals
 * with different angles share one foot. Positive angles lean right. The curves reach only half of
 * the control offset of 9, which makes a petal 9 wide. At 78 degrees and length 25 the tip lies
 * about 24.5 to the side, which sets the width of the whole flower.
 */
const lotusPetal = (rotation: number, length: number, fill: string): string =>
  `<path d="M0 0 Q-9 ${-length / 2} 0 ${-length} Q9 ${-length / 2} 0 0Z" fill="${fill}" transform="rotate(${rotation})"/>`;
/** Open flower, 48 px wide. The petals on the right are in the shade. */
const lotusFlower = `
  ${lotusPetal(-78, 25, '#f78fb3')}${lotusPetal(78, 25, '#d65c8a')}${lotusPetal(-26, 30, '#f58bb0')}${lotusPetal(26, 30, '#dd6994')}
  ${lotusPetal(0, 31, '#f9a3c1')}${lotusPetal(-54, 27, '#ffc3d7')}${lotusPetal(54, 27, '#ec7fa6')}
  ${lotusPetal(-20, 22, '#ffe0ea')}${lotusPetal(20, 22, '#f9a9c5')}<ellipse cy="-2" rx="7" ry="4" fill="#ffd566"/>`;

/** Leaf on a stalk above the water. Its base is at the bottom of the stalk. */
const tallLeaf = (x: number, y: number, height: number, size: number): string => `
  <path d="M${x} ${y} Q${x + 4} ${y - height / 2} ${x} ${y - height}" stroke="#3c8a5c" stroke-width="4" stroke-linecap="round" fill="none"/>
  ${transform(
    `<path d="M-28 0 Q-26 12 0 13 Q27 12 28 0Z" fill="#2c7656"/><ellipse rx="28" ry="11" fill="#4fab6b"/>
    <path d="M-28 0 A28 11 0 0 1 6 -10.700 Q4 -2 -10 2 Q-20 5 -26 4Z" fill="#7fd07c"/>
    <path d="M0 0 L-20 -4 M0 0 L-8 8 M0 0 L12 8 M0 0 L21 -3 M0 0 L4 -9" stroke="#2f8259" stroke-width="1.800" stroke-linecap="round"/>`,
    { x, y: y - height, scale: size },
  )}`;
/**
 * Order gives the depth: the tall leaf stands at the back, the flower hides the tip of its own
 * stalk, and the low leaf comes last to cover the lower part of that stalk.
 */
const lotusPlant = `
  <ellipse cx="6" cy="2" rx="32" ry="7" fill="#1d5650" opacity=".28"/>
  ${tallLeaf(14, 0, 38, 0.85)}<path d="M-2 0 Q-6 -26 -4 -48" stroke="#3c8a5c" stroke-width="4" fill="none"/>
  ${transform(lotusFlower, { x: -4, y: -46, scale: 0.85 })}${tallLeaf(-14, 2, 18, 0.8)}`;
/**
 * The bud starts at y -12 while its stalk runs up to -16, so the two overlap without a gap. The
 * second bud path redraws the right half in a darker pink and shares its right-hand curve with the
 * first.
 */
const lotusLeaves = `
  <ellipse cx="5" cy="2" rx="30" ry="7" fill="#1d5650" opacity=".28"/>
  ${tallLeaf(10, 0, 30, 0.9)}${tallLeaf(-12, 2, 16, 0.75)}
  <path d="M18 3 Q21 -8 19 -16" stroke="#3c8a5c" stroke-width="3" fill="none"/><path d="M19 -12 Q11 -22 19 -34 Q27 -22 19 -12Z" fill="#f78fb3"/><path d="M19 -12 Q20 -22 19 -34 Q27 -22 19 -12Z" fill="#d65c8a"/>`;

/**
 * The group passes its round caps and missing fill on to all four paths. The brown heads are
 * therefore just short, thick lines whose caps add 4 at each end, and they are drawn after the
 * stems to cover their tips.
 */
const reeds = `
  <ellipse cx="5" cy="2" rx="22" ry="6" fill="#1d5650" opacity=".28"/>
  <g fill="none" stroke-linecap="round"><path d="M-4 2 Q-8 -30 -20 -42 M4 2 Q8 -26 22 -36 M0 2 Q2 -30 -3 -58" stroke="#3c8a5c" stroke-width="5"/>
  <path d="M-8 2 Q-12 -16 -22 -22 M8 2 Q12 -14 20 -18 M-2 2 V-34 M6 2 Q8 -34 14 -50" stroke="#74bd6a" stroke-width="4"/>
  <path d="M-3 -50 V-66 M14 -46 V-60" stroke="#8a5436" stroke-width="8"/><path d="M-5 -52 V-64 M12 -48 V-58" stroke="#bd7f50" stroke-width="2.500"/></g>`;

/** White-washed house with a tiled roof. */
const stiltHouse = `
  <ellipse cx="8" cy="3" rx="50" ry="9" fill="#1d5650" opacity=".32"/>
  <path d="M-32 3 V-18 M-11 5 V-18 M11 5 V-18 M32 3 V-18" stroke="#6a4638" stroke-width="6" stroke-linecap="round"/>
  <path d="M-42 -22 H44 V-14 H-42Z" fill="#c98f5e"/><path d="M-42 -17 H44 V-13 H-42Z" fill="#8a5a40"/>
  <path d="M-30 -22 V-52 H32 V-22Z" fill="#fffaec"/><path d="M10 -22 V-52 H32 V-22Z" fill="#d3d6cc"/>
  <path d="M-9 -22 V-42 H6 V-22Z" fill="#7a4b38"/><path d="M-2 -22 V-42" stroke="#4f2f2a" stroke-width="2"/>
  <path d="M-25 -43 h10 v11 h-10Z M15 -43 h11 v11 h-11Z" fill="#ffd97a"/><path d="M-20 -43 v11 M20.500 -43 v11" stroke="#8a5a40" stroke-width="2"/>
  <path d="M-54 -54 Q-34 -54 -20 -78 H22 Q36 -54 56 -54 Q54 -44 38 -44 H-36 Q-52 -44 -54 -54Z" fill="#5d8291"/>
  <path d="M10 -78 H22 Q36 -54 56 -54 Q54 -44 38 -44 H18 Q22 -62 10 -78Z" fill="#3d5c70"/>
  <path d="M-16 -72 Q-24 -56 -36 -50 M-2 -72 Q-6 -58 -12 -50 M12 -72 Q16 -58 18 -50" stroke="#8fb4bd" stroke-width="3" stroke-linecap="round" fill="none"/>
  <path d="M-24 -80 H26" stroke="#34505f" stroke-width="6" stroke-linecap="round"/>
  <path d="M-38 -44 v4 M40 -44 v4" stroke="#4f2f2a" stroke-width="2"/><ellipse cx="-38" cy="-34" rx="6" ry="7" fill="#f2553f"/><ellipse cx="40" cy="-34" rx="6" ry="7" fill="#d23c38"/>
  <path d="M-40 -37 V-32" stroke="#ffb07a" stroke-width="2.500" stroke-linecap="round"/>`;

/**
 * The hull comes first, then the cover, whose lower edge hides the middle of the rim line, and
 * finally the dark opening in the cover's right end.
 */
const boat = `
  <ellipse cx="6" cy="5" rx="54" ry="8" fill="#1d5650" opacity=".3"/>
  <path d="M-54 -14 Q-20 -4 20 -6 Q42 -8 56 -18 Q50 4 30 7 H-28 Q-46 5 -54 -14Z" fill="#a66a44"/>
  <path d="M8 -6 Q42 -7 56 -18 Q50 4 30 7 H2Z" fill="#71432f"/><path d="M-54 -14 Q-20 -4 20 -6 Q42 -8 56 -18" stroke="#d9a06a" stroke-width="3.500" fill="none" stroke-linecap="round"/>
  <path d="M-32 -9 Q-34 -32 -22 -33 H16 Q28 -32 28 -8 Q0 -3 -32 -9Z" fill="#d8b878"/><path d="M-32 -9 Q-33 -18 -30 -26 H20 L22 -6 Q-4 -4 -32 -9Z" fill="#b08a52"/>
  <path d="M6 -7 Q4 -33 16 -33 Q28 -32 28 -8 Q16 -6 6 -7Z" fill="#4d3833"/><path d="M6 -7 Q4 -33 16 -33 Q28 -32 28 -8" stroke="#efd59a" stroke-width="3" fill="none"/>
  <path d="M-21 -8 Q-23 -28 -14 -32 M-8 -6 Q-10 -28 -1 -32" stroke="#84623c" stroke-width="2.500" fill="none"/>`;

/**
 * The crown is painted over the trunk and hides its flat top at y -44. The dark path retraces the
 * right edge of the crown, from 44 -10 to 18 -26, so a change to those hanging strands must be
 * made in both paths.
 */
const willow = `
  <ellipse cx="8" cy="2" rx="36" ry="8" fill="#1d5650" opacity=".3"/>
  <path d="M-8 3 Q-2 -20 -10 -44 H6 Q2 -20 10 3 Q0 7 -8 3Z" fill="#7d5a44"/><path d="M2 5 Q-1 -20 0 -44 H6 Q2 -20 10 3Z" fill="#573c34"/>
  <path d="M-42 -12 Q-50 -72 -14 -84 Q4 -96 22 -84 Q52 -70 44 -10 Q38 -4 35 -20 Q32 -2 25 -2 Q20 -6 18 -26 Q12 -12 6 -16 Q0 -24 -4 -34 Q-8 -14 -14 -12 Q-20 -14 -22 -26 Q-26 0 -32 -2 Q-36 -6 -36 -20 Q-38 -8 -42 -12Z" fill="#5da45c"/>
  <path d="M14 -88 Q52 -76 44 -10 Q38 -4 35 -20 Q32 -2 25 -2 Q20 -6 18 -26 Q14 -14 9 -15 Q26 -50 14 -88Z" fill="#3a7d55"/>
  <path d="M-38 -24 Q-40 -62 -16 -76 M-28 -18 Q-30 -52 -10 -68 M-13 -24 Q-14 -48 0 -62" stroke="#a5d977" stroke-width="4" stroke-linecap="round" fill="none"/>`;

/**
 * The space below the arch is left unfilled, so whatever lies behind stays visible. The light band
 * shares the outer curve of the arch, and the posts start close to that curve: at x 27 it passes
 * near y -26. Reshaping the arch means moving the posts and the handrail too.
 */
const archBridge = `
  <ellipse cx="6" cy="4" rx="66" ry="8" fill="#1d5650" opacity=".28"/>
  <path d="M-64 4 Q-30 -34 0 -34 Q30 -34 64 4 H46 Q24 -18 0 -18 Q-24 -18 -46 4Z" fill="#a8563f"/><path d="M-64 4 Q-30 -34 0 -34 Q30 -34 64 4 H56 Q26 -27 0 -27 Q-26 -27 -56 4Z" fill="#e0a06a"/>
  <path d="M-52 -9 V-28 M-27 -26 V-46 M0 -33 V-54 M27 -26 V-46 M52 -9 V-28" stroke="#c84a3a" stroke-width="5" stroke-linecap="round"/>
  <path d="M-54 -24 Q-26 -49 0 -49 Q26 -49 54 -24" stroke="#ee6a50" stroke-width="5" stroke-linecap="round" fill="none"/>`;

/**
 * The legs are drawn before the body, which covers their upper ends at y -16. The bird looks left,
 * with the tip of its beak at x -22.
 */
const egret = `
  <ellipse cx="4" cy="1" rx="14" ry="4" fill="#1d5650" opacity=".28"/><path d="M-2 0 V-16 M4 0 V-16" stroke="#5a5148" stroke-width="2.200" stroke-linecap="round"/>
  <path d="M-14 -34 Q-8 -40 -10 -48 Q-12 -56 -5 -56 Q2 -54 -2 -44 Q-4 -36 4 -32 Q16 -28 20 -16 Q6 -10 -4 -15 Q-14 -22 -8 -34Z" fill="#ffffff"/>
  <path d="M0 -27 Q14 -27 20 -16 Q10 -12 2 -14 Q8 -20 0 -27Z" fill="#c5dcdc"/><path d="M-10 -53 L-22 -50 L-10 -49Z" fill="#f5a83a"/><circle cx="-6" cy="-52" r="1.600" fill="#34404a"/>`;

/** Floating leaf seen from above. The notch points in the direction of `rotation`. */
const lilyPad = (x: number, y: number, radius: number, rotation: number): string =>
  transform(
    `<g transform="rotate(${rotation})"><path d="M4 0 L29 -7 A30 30 0 1 0 29 7Z" fill="#5fae7c"/><path d="M-3 0 H-22 M-2 -3 L-12 -18 M-2 3 L-12 18 M3 -4 L9 -20 M3 4 L9 20" stroke="#8fd09a" stroke-width="2.500" stroke-linecap="round"/></g>`,
    { x, y, scaleX: radius / 30, scaleY: (radius / 30) * 0.6 },
  );

/**
 * Joined once as a constant because the landscape places the same group several times at different
 * scales. It spans roughly x -50 to 55 around its origin.
 */
const padGroup = lilyPad(-30, 0, 20, 200) + lilyPad(8, 8, 26, -30) + lilyPad(40, -4, 15, 80);

/** Lily pad of a random size. Every third one has a flower. */
const floatingPlant = (random: () => number, x: number, y: number): string => {
  // With random numbers from 0 to 1 this gives a radius of 20 to 42. The leaf is drawn with radius
  // 30 and scaled to fit, its height by a further 0.6 to look flat on the water.
  const radius = Math.round(20 + random() * 22);
  const pad = lilyPad(Math.round(x), Math.round(y), radius, Math.round(random() * 360));
  // The flower is a separate chance of 35 in 100 for each plant, not a fixed cycle, so 30 plants
  // carry about ten. The number is drawn either way, so each call takes exactly three and a flower
  // does not disturb the plants that follow.
  if (random() > 0.35) return pad;
  // Rounded just like the pad, so that both keep the same centre. At 0.75 the flower is about 36
  // wide and fits on the smallest pad, which is 40 across.
  return pad + transform(lotusFlower, { x: Math.round(x), y: Math.round(y), scale: 0.75 });
};

/**
 * Unrotated, the fish points up, with its head at y -20 and its tail at 28. The body stays white;
 * the colour fills just the two patches on the head and back.
 */
const koi = (color: string): string => `
  <path d="M0 -20 Q8 -14 6 0 Q4 10 1 16 Q8 22 7 28 Q2 27 0 23 Q-2 27 -7 28 Q-8 22 -1 16 Q-4 10 -6 0 Q-8 -14 0 -20Z M-6 -6 L-13 2 L-5 3Z M6 -6 L13 2 L5 3Z" fill="#ffffff"/>
  <path d="M0 -20 Q8 -14 6.500 -6 Q0 -2 -6.500 -6 Q-8 -14 0 -20Z M-5 3 Q0 0 5 4 L2 14 Q-3 12 -5 3Z" fill="${color}"/>`;

/**
 * Everything except the colour goes to transform as it is, so a field added to these entries would
 * end up there too. Rotation turns clockwise from pointing up: 60 heads right and slightly up, -95
 * left and slightly down.
 */
const fish = [
  { color: '#ff8a4a', x: 470, y: 396, rotation: 60 },
  { color: '#f0604a', x: 524, y: 430, rotation: 30 },
  { color: '#ff8a4a', x: 130, y: 690, rotation: -60 },
  { color: '#ffb84a', x: 190, y: 722, rotation: -95 },
  { color: '#f0604a', x: 250, y: 1080, rotation: 70 },
]
  .map(({ color, ...position }) => transform(koi(color), position))
  .join('');

/** Start, turns and end of the boardwalk. */
const BOARDWALK_POINTS: Point[] = [
  [320, 180],
  [320, 316],
  [186, 384],
  [186, 520],
  [452, 620],
  [452, 744],
  [320, 810],
  [320, 950],
];
/**
 * Shared by the walkway and the platforms, so that they read as one surface where they meet.
 */
const PLANK_COLOR = '#dfd2a4';
/** Colour of the edges of planks, and of the gaps between them. */
const GAP_COLOR = '#bfa878';
/**
 * Each point turns into text as "x,y", so the result begins M320,180L320,316L186,384. The path
 * stays open and must be drawn with strokes.
 */
const BOARDWALK = `M${BOARDWALK_POINTS.join('L')}`;
/** Square platforms at the turns. */
const platforms = BOARDWALK_POINTS.slice(1, -1)
  .map(
    ([x, y]) =>
      `<rect x="${x - 30}" y="${y - 26}" width="60" height="52" rx="4" fill="${PLANK_COLOR}" stroke="${GAP_COLOR}" stroke-width="4"/><path d="M${x - 28} ${y - 9}h56m-56 18h56" stroke="${GAP_COLOR}" stroke-width="2.500"/>`,
  )
  .join('');
/**
 * One line is stroked four times: a shadow shifted by 6 and 10, a 48 wide edge, a 40 wide surface
 * that leaves 4 of the edge on each side, and dashes across it. A dash of 2.5 and a space of 15
 * give one plank every 17.5. The platforms come last to hide the corners, where the planks change
 * direction, and stay outside the group because they have fills of their own.
 */
const boardwalk = `<g fill="none">
  <path d="${BOARDWALK}" stroke="#72b5a4" stroke-width="48" transform="translate(6 10)"/>
  <path d="${BOARDWALK}" stroke="${GAP_COLOR}" stroke-width="48"/><path d="${BOARDWALK}" stroke="${PLANK_COLOR}" stroke-width="40"/>
  <path d="${BOARDWALK}" stroke="${GAP_COLOR}" stroke-width="40" stroke-dasharray="2.500 15"/></g>${platforms}`;

/**
 * The standing drawings have their foot near 0 0, so the numbers beside them in the object lists
 * place the foot, not the centre.
 */
export const lotusPond: Biome = {
  seed: 88,
  groundColors: ['#8fd2bd', '#96d8c2', '#80c7b2'],
  shadowColor: '#2a7d76',
  // Later layers cover earlier ones: light ripples, plants, boardwalk, fish. Plants may land
  // anywhere because the boardwalk hides those beneath it. Opacity is set on the groups, so a pad
  // does not show through its own flower. Ripples and plants share one random source, so an extra
  // draw for a ripple would rearrange the plants.
  surface: (random) => `
    ${scatter(random, 30, GROUND_AREA, (x, y) => ellipse(x, y, 40 + random() * 40, 8 + random() * 8, '#c5f0dc', 0.3)).join('')}
    <g opacity=".5">${scatter(random, 30, GROUND_AREA, (x, y) => floatingPlant(random, x, y)).join('')}</g>
    ${boardwalk}
    <g opacity=".7">${fish}</g>`,
  enemyArea: {
    groundColors: ['#3f8586', '#529a92', '#68ad9e'],
    // Pads here have a radius of 16 to 28 and carry no flowers. The area runs from y -160 to 210.
    surface: (random) =>
      `<g opacity=".6">${scatter(random, 30, { x: 0, y: -160, width: 640, height: 370 }, (x, y) => lilyPad(Math.round(x), Math.round(y), 16 + Math.round(random() * 12), Math.round(random() * 360))).join('')}</g>`,
    borderHeights: [4, -6, 8, -2, 10, -8, -10, 6, -4, 10, 0],
    ledgeColors: ['#b5e08a', '#4d6f55'],
    houseGroundColors: ['#4a5a4c', '#7d8466', '#a8dc9a'],
    house: {
      roofCoverColors: ['#8fe0a0', '#3f9f78'],
      objects: [
        [lotusPlant, -96, 8, 0.9],
        [lotusLeaves, 92, 10, 0.95],
      ],
    },
  },
  houseGroundColors: ['#6f9a7c', '#e4e6c4', '#bcc79f'],
  sideObjects: {
    drawings: [
      { drawing: lotusPlant, inset: 4 },
      { drawing: reeds, inset: 6 },
      { drawing: lotusLeaves, inset: 2 },
      { drawing: lotusPlant, inset: 0 },
      { drawing: lotusLeaves, inset: 6 },
    ],
    spacing: 72,
  },
  largeObjects: [
    [willow, 70, -60, 1.1],
    [stiltHouse, 210, -50, 1],
    [boat, 350, -20, 1],
    [willow, 470, -60, 1],
    [stiltHouse, 580, -50, 1],
    [stiltHouse, 76, 100, 0.95],
    [willow, 168, 86, 0.9],
    [lotusPlant, 206, 132, 0.9],
    [boat, 112, 140, 0.8],
    [egret, 184, 138, 0.9],
    [archBridge, 474, 84, 0.8],
    [willow, 596, 90, 1],
    [stiltHouse, 540, 136, 0.95],
    [reeds, 450, 132, 0.85],
    [lotusLeaves, 606, 140, 0.9],
    [boat, 84, 936, 0.95],
    [lotusPlant, 560, 934, 1],
    [egret, 604, 926, 1],
  ],
  landscape: {
    skyColors: ['#7fd6dc', '#f2fbe0'],
    sunColor: '#fffbd8',
    hillColors: ['#a5dcc8', '#7cc4ac'],
    objects: [
      [willow, 300, 126, 0.7],
      [stiltHouse, 60, 130, 0.8],
      [archBridge, 168, 134, 0.95],
      [stiltHouse, 372, 132, 0.85],
      [willow, 446, 130, 0.85],
      [stiltHouse, 524, 140, 1],
      [padGroup, 250, 156, 0.8],
      [boat, 316, 162, 1],
      [willow, 26, 164, 1.1],
      [padGroup, 190, 186, 1.1],
      [egret, 214, 180, 1.1],
      [lotusPlant, 112, 194, 1.25],
      [padGroup, 470, 182, 1],
      [lotusLeaves, 276, 204, 1],
      [lotusPlant, 404, 200, 1.15],
      [reeds, 534, 206, 1.1],
    ],
  },
};
