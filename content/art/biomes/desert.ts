// Desert: dunes, cracked earth, and the ribs of a giant skeleton around the battlefield.

import { type DefsBuilder, transform } from '../svg';
import type { Biome } from './biome';
import { type Area, ellipse, GROUND_AREA, ripple, scatter, slabs } from './ground';

/**
 * The width is the radius of the ellipse, so a heap of 19 is 38 px wide. The darker ellipse is
 * slightly taller and moved by 3 px to the right and down, which leaves a shaded edge there.
 * Drawings add the heap last, so that it buries their foot.
 */
const sandHeap = (width: number): string =>
  `<ellipse cx="3" cy="3" rx="${width}" ry="${width * 0.3}" fill="#c99a58"/><ellipse rx="${width}" ry="${width * 0.28}" fill="#f3d89c"/>`;

/**
 * Stands on the left and bends to the right, with its tip at 34 -76. The darker path follows the
 * right edge and shares the tip with the bright one.
 */
const leftRib = `
  <path d="M-8 6 Q24 4 44 -2 Q24 12 -4 12Z" fill="#8a5f3c" opacity=".3"/>
  <path d="M-15 4 Q-20 -56 34 -76 Q9 -48 11 4 Q0 10 -15 4Z" fill="#fffaea"/>
  <path d="M1 7 Q-2 -44 34 -76 Q9 -48 11 4Q6 7 1 7Z" fill="#d6c09a"/>${sandHeap(19)}`;

/**
 * The bright outline is that of leftRib with the sign of each x reversed, but the shade is not
 * mirrored: it lies on the right edge in both ribs. That's why this is a drawing of its own, since
 * a mirrored leftRib would be lit from the other side.
 */
const rightRib = `
  <path d="M8 6 Q-24 4 -44 -2 Q-24 12 4 12Z" fill="#8a5f3c" opacity=".3"/>
  <path d="M15 4 Q20 -56 -34 -76 Q-9 -48 -11 4 Q0 10 15 4Z" fill="#fffaea"/>
  <path d="M15 4 Q20 -56 -34 -76 Q6 -52 5 7 Q11 6 15 4Z" fill="#d6c09a"/>${sandHeap(19)}`;

/**
 * Trunk and arms are lines that are stroked twice. The dark trunk covers x -7 to 7 and the green
 * one, moved to the left, x -6.5 to 2.5, so most of the dark rim appears on the right. Changes to
 * an arm are needed in both paths and in the highlights.
 */
const cactus = `
  <ellipse cx="7" cy="1" rx="22" ry="6" fill="#8a5f3c" opacity=".3"/>
  <g fill="none" stroke-linecap="round" stroke-linejoin="round">
    <path d="M0 -2 V-50 M0 -18 H17 V-34 M0 -12 H-16 V-28" stroke="#3f7a52" stroke-width="14"/>
    <path d="M-2 -2 V-50 M-1 -19 H15 V-34 M-2 -13 H-17 V-28" stroke="#69ad63" stroke-width="9"/>
    <path d="M-4 -12 V-48 M-19 -17 V-27" stroke="#a9db83" stroke-width="3"/></g>
  <circle cx="1" cy="-58" r="5" fill="#ff7f8e"/>`;

/**
 * The small stone comes last and overlaps the shaded side of the large one. The large stone has
 * three faces, which meet near 0 -13.
 */
const stones = `
  <ellipse cx="5" cy="2" rx="26" ry="7" fill="#8a5f3c" opacity=".3"/>
  <path d="M-22 2 L-18 -16 L-4 -24 L10 -16 L14 2 Q-4 7 -22 2Z" fill="#c98e5c"/><path d="M-2 5 L0 -14 L10 -16 L14 2Z" fill="#94603f"/>
  <path d="M-18 -16 L-4 -24 L10 -16 L0 -13Z" fill="#edbd84"/><path d="M10 4 L13 -7 L22 -10 L28 3 Q18 7 10 4Z" fill="#b57a4c"/>`;

/**
 * The horns are painted before the head, which covers their roots. The sand heap is moved down by
 * 6 px and comes last, so it hides the lower edge of the jaw and the skull seems half buried.
 */
const skull = `
  <ellipse cx="8" cy="4" rx="62" ry="13" fill="#8a5f3c" opacity=".35"/>
  <path d="M-30 -48 Q-60 -50 -66 -84 Q-46 -70 -24 -66Z M30 -48 Q60 -50 66 -84 Q46 -70 24 -66Z" fill="#e6d2ac"/>
  <path d="M-40 -42 Q-40 -72 0 -72 Q40 -72 40 -42 Q40 -26 26 -22 L22 0 Q0 8 -22 0 L-26 -22 Q-40 -26 -40 -42Z" fill="#fffaea"/>
  <path d="M12 -71 Q40 -68 40 -42 Q40 -26 26 -22 L22 0 Q14 4 6 4 Q20 -30 12 -71Z" fill="#dcc8a2"/>
  <path d="M-28 -44 Q-16 -50 -8 -38 Q-10 -26 -20 -26 Q-30 -30 -28 -44Z M28 -44 Q16 -50 8 -38 Q10 -26 20 -26 Q30 -30 28 -44Z M0 -24 L6 -13 H-6Z" fill="#6b4634"/>
  <path d="M-12 4 V-6 M-4 5 V-6 M4 5 V-6 M12 4 V-6" stroke="#a98c68" stroke-width="3"/>${transform(sandHeap(34), { y: 6 })}`;

/**
 * The rock layers are half-transparent strokes over both the lit and the shaded side, so they take
 * on the tone below them. The bright top is painted afterwards and has the same upper outline as
 * the body.
 */
const mesa = `
  <ellipse cx="10" cy="2" rx="66" ry="12" fill="#8a5f3c" opacity=".3"/>
  <path d="M-58 2 L-44 -50 Q-40 -58 -30 -58 H20 Q30 -58 34 -48 L40 -26 L52 -22 L60 2 Q0 12 -58 2Z" fill="#d9925c"/>
  <path d="M12 -58 H20 Q30 -58 34 -48 L40 -26 L52 -22 L60 2 Q36 7 14 7Z" fill="#a8623f"/>
  <path d="M-48 -34 Q-10 -28 38 -34 M-54 -14 Q0 -6 56 -14" stroke="#f2bd84" stroke-width="5" fill="none" opacity=".7"/>
  <path d="M-44 -50 Q-40 -58 -30 -58 H20 Q30 -58 34 -48 Q0 -42 -44 -50Z" fill="#f4c890"/>`;

/**
 * The arcs use the flag for the larger part of the circle, which makes them bulge out as knobs.
 * The bone lies around the origin, so it turns in place.
 */
const bone = `<path d="M-13 -3 a4 4 0 1 0 -3 5 a4 4 0 1 0 5 2 L11 3 a4 4 0 1 0 5 -3 a4 4 0 1 0 -4 -4Z" fill="#fffaea"/>`;

/** Dune with its steep side in the shade. */
const dune = (x: number, y: number, width: number, height: number): string => `
  <path d="M${x} ${y} q${width * 0.3} ${-height} ${width * 0.55} ${-height * 0.4} t${width * 0.45} ${height * 0.4} q${-width * 0.3} ${height * 0.1} ${-width * 0.45} ${height * 0.5} t${-width * 0.55} ${-height * 0.5}Z" fill="#fff0c4" opacity=".4"/>
  <path d="M${x + width} ${y} q${-width * 0.3} ${height * 0.1} ${-width * 0.45} ${height * 0.5} t${-width * 0.55} ${-height * 0.5} q${width * 0.3} ${height * 1.1} ${width * 0.55} ${height * 0.9} t${width * 0.45} ${-height * 0.9}Z" fill="#c4935a" opacity=".26"/>`;

/** Wave lines in the sand. The remainders vary them, so that neighbours aren't parallel. */
const ripples = Array.from({ length: 44 }, (_, i) =>
  ripple({
    startX: -30 - (i % 5) * 17,
    y: 236 + i * 25,
    halfWaveLength: 74 + (i % 4) * 9,
    amplitude: 5 + (i % 3),
  }),
);
/**
 * Lines from y -150 to 214, 26 px apart. The start moves in a cycle of four, from -30 to -90, so
 * that the waves of neighbouring lines are shifted against each other.
 */
const enemyAreaRipples = Array.from({ length: 15 }, (_, i) =>
  ripple({ startX: -30 - (i % 4) * 20, y: -150 + i * 26, halfWaveLength: 90, amplitude: 6 }),
);

/** Oval area of cracked earth. */
function crackedEarth(random: () => number, defs: DefsBuilder, area: Area): string {
  const { x, y, width, height } = area;
  // The oval touches the sides of the area: for x 420, y 300, width 180 and height 110 its centre
  // is 510 355 and its radii are 90 and 55. The black is irrelevant, because a clip path uses only
  // the shape.
  const oval = ellipse(x + width / 2, y + height / 2, width / 2, height / 2, '#000');
  const clipPath = defs.clipPath(oval);
  // The plates fill the whole rectangle, including the corners that the clip path cuts off. Plates
  // at the edge are therefore cut along the oval instead of ending in a jagged line.
  const earthPlates = slabs(random, area, { size: [40, 30], gap: 2, jitter: 0.3 });
  // The cracks are the rectangle showing through between the plates, so it has to be painted
  // first. The clip path is on the group and cuts both.
  return `<g clip-path="${clipPath}"><rect x="${x}" y="${y}" width="${width}" height="${height}" fill="#b98a56" opacity=".5"/><path d="${earthPlates.join('')}" fill="#ecd9b2"/></g>`;
}
/**
 * Bounding boxes of the ovals. They don't overlap vertically, so no oval covers another one.
 */
const CRACKED_AREAS: Area[] = [
  { x: 420, y: 300, width: 180, height: 110 },
  { x: 60, y: 520, width: 210, height: 130 },
  { x: 380, y: 720, width: 200, height: 120 },
];

/** Draws ripples, dunes, cracked earth and bones. */
const drawSurface: Biome['surface'] = (random, defs) => {
  // The cracked earth is computed before the bones, and both draw from the same random function.
  // Another order, or one more area, would also change the places of the bones.
  const crackedAreas = CRACKED_AREAS.map((area) => crackedEarth(random, defs, area));
  // Half a turn is enough for variety, since both ends of a bone look alike. Rounding keeps the
  // attributes short.
  const bones = scatter(random, 9, GROUND_AREA, (x, y) =>
    transform(bone, {
      x: Math.round(x),
      y: Math.round(y),
      rotation: Math.round(random() * 180),
      scale: 0.7,
    }),
  );
  // Ripples are at the bottom and the translucent dunes tint them. Cracked earth and bones come
  // later, so that no dune lies over them.
  return `<path d="${ripples.join('')}" fill="none" stroke="#c99c62" stroke-width="3" opacity=".22"/>
      ${dune(-40, 330, 330, 60)}${dune(300, 520, 400, 70)}${dune(-80, 720, 380, 66)}${dune(330, 900, 380, 60)}${dune(-40, 1100, 420, 70)}
      <g opacity=".45">${crackedAreas.join('')}</g>
      <g opacity=".5">${bones.join('')}</g>`;
};

/**
 * Ribs at the sides have a separate drawing for the right, so that both rows bend towards the
 * middle. In the landscape the pairs grow from 0.75 to 1.2 while their distance widens from 104 to
 * 182 px, which makes the skeleton recede into the distance.
 */
export const desert: Biome = {
  seed: 31,
  groundColors: ['#ecdab4', '#f0dfbc', '#e5d0a8'],
  shadowColor: '#9a6238',
  surface: drawSurface,
  enemyArea: {
    groundColors: ['#a06a58', '#b87f64', '#cb9670'],
    // Needs neither random nor defs, because its lines are computed once when the module loads.
    surface: () =>
      `<path d="${enemyAreaRipples.join('')}" fill="none" stroke="#8a5648" stroke-width="3.500" opacity=".35"/>`,
    borderHeights: [-10, -4, 10, 16, 6, -10, -16, -8, 8, 14, 2],
    ledgeColors: ['#f6d29a', '#8f5742'],
    houseGroundColors: ['#6b4238', '#8f5e4c', '#ffb45a'],
    house: {
      roofCoverColors: ['#fbe7b4', '#d6ab6a'],
      objects: [
        [leftRib, -128, 4, 0.9],
        [stones, -66, 10, 0.9],
        [rightRib, 128, 4, 0.9],
      ],
    },
  },
  houseGroundColors: ['#b98d58', '#f8e6bc', '#dcc08c'],
  sideObjects: {
    drawings: [
      { drawing: leftRib, rightDrawing: rightRib, inset: 0 },
      { drawing: leftRib, rightDrawing: rightRib, inset: 0 },
      { drawing: cactus, inset: 8 },
      { drawing: leftRib, rightDrawing: rightRib, inset: 0 },
      { drawing: leftRib, rightDrawing: rightRib, inset: 0 },
      { drawing: stones, inset: 5 },
    ],
    spacing: 74,
  },
  largeObjects: [
    [mesa, 180, -40, 1.1],
    [cactus, 300, -30, 1],
    [mesa, 440, -60, 1.2],
    [cactus, 560, -40, 1],
    [stones, 90, -60, 1],
    [mesa, 206, 78, 0.66],
    [skull, 112, 132, 0.84],
    [cactus, 200, 130, 0.9],
    [mesa, 566, 96, 0.9],
    [cactus, 446, 130, 0.85],
    [stones, 504, 136, 1],
    [cactus, 574, 138, 0.95],
    [transform(bone, { scale: 1.6, rotation: -16 }), 152, 930],
    [stones, 70, 940, 1.2],
    [cactus, 110, 928, 0.8],
    [stones, 560, 934, 1],
  ],
  landscape: {
    skyColors: ['#f9b56a', '#fff0c8'],
    sunColor: '#fffbe0',
    hillColors: ['#eec28c', '#e0a870'],
    objects: [
      [mesa, 236, 116, 0.7],
      [mesa, 470, 120, 0.95],
      [mesa, 40, 122, 0.9],
      [cactus, 180, 134, 0.7],
      [leftRib, 262, 146, 0.75],
      [rightRib, 366, 146, 0.75],
      [leftRib, 246, 166, 0.95],
      [rightRib, 386, 166, 0.95],
      [leftRib, 226, 192, 1.2],
      [rightRib, 408, 192, 1.2],
      [skull, 112, 180, 1.1],
      [cactus, 30, 196, 1.1],
      [stones, 172, 200, 0.9],
    ],
  },
};
