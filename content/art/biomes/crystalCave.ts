// Crystal mine: faceted rock with rails, mine carts, lanterns and wooden props.

import { radialGlow } from '../light';
import { draw, transform } from '../svg';
import type { Biome } from './biome';
import { type Area, type Bezier, GROUND_AREA, type Point, scatter } from './ground';
import { curvesPath, parallelLinesPath } from './tracks';

/**
 * The order matters, because the tones are read by position: crystals takes the glow from index 1,
 * and splinter uses just the first two tones.
 */
type CrystalColors = [light: string, base: string, dark: string];
const CYAN: CrystalColors = ['#d8fffb', '#4fdff0', '#1f93c4'];
const PINK: CrystalColors = ['#ffe0f2', '#ff86c4', '#c8438e'];
const GREEN: CrystalColors = ['#e6ffd0', '#74e68a', '#2a9f6c'];

/**
 * Measures of one crystal. There is no y, because a crystal stands on y 0; to raise one, wrap it
 * in another transform, as the mine cart does.
 */
interface CrystalShape {
  /**
   * Middle of the foot on the ground line.
   */
  x: number;
  /**
   * Full width. It also sets the length of the pointed end, which is 0.7 times as long as the
   * crystal is wide.
   */
  width: number;
  /**
   * Distance from the ground line to the tip. It should be clearly more than 0.7 times the width,
   * or there is no room for the straight sides below the point.
   */
  height: number;
  /** Degrees by which the crystal leans to the right. */
  lean: number;
}
/** Crystal with three facets. */
const crystal = ([light, base, dark]: CrystalColors, { x, width, height, lean }: CrystalShape): string => {
  // The facets are placed relative to this half. With a width of 17 it is 8.5, and the tip is at x
  // -1.7, slightly left of the middle, so that the crystal doesn't look symmetrical.
  const half = width / 2;
  // Height at which the left side bends towards the tip. A crystal 64 px high and 17 px wide has
  // it at y -52.1, and the right side bends 3 px lower, at y -49.1.
  const shoulder = -height + width * 0.7;
  // The first path is the whole outline; the light and dark facets cover its left and right parts.
  // With a width of 17 the light facet ends at x -2.55 and the dark one starts at about x 2.98, so
  // the base colour remains visible between them. All three paths meet in the same tip and reach 3
  // px below the ground line, where the bed of rock hides them in a cluster.
  return transform(
    `<path d="M${-half} 3 V${shoulder} L${-half * 0.2} ${-height} L${half} ${shoulder + 3} V3Z" fill="${base}"/>
    <path d="M${-half} 3 V${shoulder} L${-half * 0.2} ${-height} L${-half * 0.3} ${shoulder + 5} V3Z" fill="${light}"/>
    <path d="M${half * 0.35} 3 V${shoulder + 7} L${-half * 0.2} ${-height} L${half} ${shoulder + 3} V3Z" fill="${dark}"/>`,
    { x, rotation: lean },
  );
};
/** Cluster of crystals in a bed of rock. */
const crystals = (tall: CrystalColors, low: CrystalColors): string => `
  ${transform(radialGlow(tall[1], 50, 0.4), { y: -24 })}
  <ellipse cx="6" cy="3" rx="34" ry="7" fill="#142c40" opacity=".38"/>
  ${crystal(tall, { x: -13, width: 13, height: 40, lean: -24 })}${crystal(tall, { x: 12, width: 13, height: 44, lean: 20 })}${crystal(tall, { x: -1, width: 17, height: 64, lean: -2 })}${crystal(low, { x: -20, width: 10, height: 22, lean: -40 })}${crystal(low, { x: 22, width: 11, height: 24, lean: 38 })}${crystal(low, { x: 7, width: 11, height: 26, lean: 8 })}
  <path d="M-28 4 L-24 -6 L-14 -3 L-6 -8 L4 -2 L14 -7 L22 -3 L30 4 Q0 11 -28 4Z" fill="#6f93a6"/><path d="M4 -2 L14 -7 L22 -3 L30 4 Q18 8 6 8Z" fill="#456579"/>`;
/**
 * The first colour is for the glow and the three tall crystals, the second for the three low ones.
 * Across the three clusters each colour is used once as the tall one and once as the low one.
 */
const cyanCrystals = crystals(CYAN, GREEN);
const pinkCrystals = crystals(PINK, CYAN);
const greenCrystals = crystals(GREEN, PINK);

/**
 * The darker path follows the right-hand outline from the highest tip at 2 -62, so both paths need
 * the same points there. The light strokes mark the left sides of two of the cones.
 */
const stalagmites = `
  <ellipse cx="6" cy="2" rx="32" ry="7" fill="#142c40" opacity=".38"/>
  <path d="M-28 2 Q-20 -8 -17 -30 Q-12 -12 -9 -6 Q-2 -30 2 -62 Q8 -28 12 -8 Q17 -16 20 -26 Q22 -8 30 2 Q0 9 -28 2Z" fill="#7d9fb2"/>
  <path d="M2 -62 Q8 -28 12 -8 Q17 -16 20 -26 Q22 -8 30 2 Q18 6 6 6 Q6 -30 2 -62Z" fill="#4a6a80"/>
  <path d="M-2 -26 Q-4 -14 -8 -4 M-18 -14 Q-19 -6 -21 -1" stroke="#bfdbe2" stroke-width="3.500" stroke-linecap="round" fill="none"/>`;

/**
 * The glow is centred at 12 -40, in the middle of the glass and not on the post. It comes first,
 * so that it lies behind the post and doesn't wash out the edges of the lamp.
 */
const lantern = `
  ${transform(radialGlow('#ffd27a', 44, 0.4), { x: 12, y: -40 })}
  <ellipse cx="4" cy="1" rx="14" ry="4" fill="#142c40" opacity=".38"/>
  <path d="M-5 2 V-62 H2 V2Z" fill="#a8714a"/><path d="M-1 3 V-62 H2 V2Z" fill="#74483a"/><path d="M-4 -58 H14 M-2 -44 L9 -57" stroke="#8a5a40" stroke-width="5" stroke-linecap="round"/>
  <path d="M12 -56 V-50" stroke="#4a4a58" stroke-width="2.500"/><path d="M6 -33 L7 -47 H17 L18 -33Z" fill="#ffe79a"/><path d="M13 -33 V-47 H17 L18 -33Z" fill="#ffb84a"/>
  <path d="M5 -46 Q12 -54 19 -46Z M5 -34 H19 V-30 H5Z" fill="#4f5468"/>`;

const cartWheel = (x: number): string =>
  `<circle cx="${x}" cy="-3" r="7.500" fill="#39465a"/><circle cx="${x}" cy="-3" r="3.500" fill="#9fb4c2"/>`;
/**
 * The crystals stand on y 0 by themselves, so they are raised together by 28 px. The body of the
 * cart starts at y -30 and is painted after them, which hides their feet and makes them look like
 * a load. The wheels come last, in front of the body.
 */
const mineCart = `
  ${transform(radialGlow('#9ff4ff', 46, 0.4), { y: -34 })}
  <ellipse cx="6" cy="4" rx="38" ry="7" fill="#142c40" opacity=".38"/>
  <path d="M-42 8 h9 M-23 8 h9 M-4 8 h9 M15 8 h9 M34 8 h9" stroke="#84523c" stroke-width="4"/><path d="M-46 5 H46" stroke="#b6cbd6" stroke-width="3" stroke-linecap="round"/>
  ${transform(crystal(PINK, { x: -15, width: 12, height: 26, lean: -20 }) + crystal(CYAN, { x: 13, width: 13, height: 26, lean: 16 }) + crystal(CYAN, { x: -3, width: 14, height: 34, lean: -4 }) + crystal(GREEN, { x: 6, width: 11, height: 22, lean: 8 }), { y: -28 })}
  <path d="M-31 -30 H31 L24 -4 Q0 0 -24 -4Z" fill="#a5744e"/><path d="M10 -30 H31 L24 -4 Q16 -2 8 -2Z" fill="#74483a"/>
  <path d="M-28 -20 H28 M-26 -12 H26" stroke="#74483a" stroke-width="2"/><path d="M-33 -30 H33" stroke="#5f7286" stroke-width="6" stroke-linecap="round"/><path d="M-31 -32 H4" stroke="#b6cbd6" stroke-width="2.500" stroke-linecap="round"/>
  <path d="M-17 -27 L-14 -3 M17 -27 L14 -3" stroke="#5f7286" stroke-width="4"/>${cartWheel(-15)}${cartWheel(15)}`;

/** Entrance to a shaft, in a wall of rock. */
const shaft = `
  <ellipse cx="8" cy="3" rx="74" ry="11" fill="#142c40" opacity=".38"/>
  <path d="M-66 3 L-62 -34 L-44 -58 L-20 -82 L8 -76 L30 -86 L50 -54 L62 -38 L70 3 Q0 13 -66 3Z" fill="#6a8da2"/>
  <path d="M30 -86 L50 -54 L62 -38 L70 3 Q50 8 32 9 L38 -34 L20 -62Z" fill="#40607a"/><path d="M-44 -58 L-20 -82 L8 -76 L-10 -64 L-30 -58 L-40 -40Z" fill="#a3c3ce"/>
  <path d="M-26 8 V-42 H26 V8 Q0 10 -26 8Z" fill="#1d3448"/><path d="M-10 9 L-4 -24 H4 L10 9Z" fill="#33536a"/><path d="M-8 9 L-3 -22 M8 9 L3 -22" stroke="#9fb4c2" stroke-width="2"/>
  <path d="M-33 8 L-30 -46 H-21 L-22 9Z" fill="#b57c52"/><path d="M22 9 L21 -46 H30 L33 8Z" fill="#84523c"/><path d="M-38 -54 H38 V-43 H-38Z" fill="#b57c52"/><path d="M10 -54 H38 V-43 H10Z" fill="#84523c"/><path d="M-34 -51 H4" stroke="#dba878" stroke-width="2.500" stroke-linecap="round"/>
  ${transform(crystal(CYAN, { x: 0, width: 9, height: 22, lean: -14 }) + crystal(PINK, { x: 8, width: 8, height: 16, lean: 16 }), { x: -50, y: 4 })}${transform(crystal(GREEN, { x: 0, width: 9, height: 20, lean: 12 }), { x: 48, y: 5 })}`;

/** Wooden prop with a beam. */
const prop = `
  <ellipse cx="4" cy="2" rx="14" ry="4" fill="#142c40" opacity=".38"/>
  <path d="M-6 3 V-44 H6 V3 Q0 5 -6 3Z" fill="#b57c52"/><path d="M2 4 V-44 H6 V3Z" fill="#84523c"/><path d="M-14 -53 H14 V-43 H-14Z" fill="#c98d60"/><path d="M4 -53 H14 V-43 H4Z" fill="#84523c"/>
  <path d="M-6 -7 H6 M-6 -32 H6" stroke="#4f5468" stroke-width="3.500"/>`;

/** Shrinks a wide drawing, so that it fits between the lanes and the side. */
const shrink = (drawing: string): string => transform(drawing, { scale: 0.72 });

/** Rock floor of triangles in slightly different tones. */
function facets(random: () => number, { x, y, width, height }: Area, size: number, tones: string[]): string {
  // Rounded up, so that the grid covers the area even if the size doesn't divide it. A width of
  // 720 with a size of 96 gives 7.5 and thus 8 columns, which are 768 px wide and stick out on the
  // right.
  const columns = Math.ceil(width / size);
  const rows = Math.ceil(height / size);
  // A row of n fields has n + 1 corners, hence the additional row and column. Each corner moves by
  // at most 0.35 of the size in both directions, which is 33.6 px for a size of 96, so neighbours
  // in a row keep their order from left to right. All corners are computed before the triangles,
  // since adjacent triangles have to use the same points.
  const corners = Array.from({ length: rows + 1 }, (_, row) =>
    Array.from(
      { length: columns + 1 },
      (_, column): Point => [
        x + (column + (random() - 0.5) * 0.7) * size,
        y + (row + (random() - 0.5) * 0.7) * size,
      ],
    ),
  );
  // One path per tone collects all triangles of that tone, which takes far fewer elements than a
  // path per triangle.
  const paths = tones.map(() => '');
  const addTriangle = (...points: Point[]): void => {
    // Results in an index from 0 to the last tone, provided that random stays below 1. With four
    // tones, 0.8 becomes 3.
    const tone = Math.floor(random() * tones.length);
    // Whole pixels keep the path short. Shared corners are rounded to the same values in each
    // triangle, so their edges still coincide.
    paths[tone] += `M${points.map(([px, py]) => `${px.toFixed(0)} ${py.toFixed(0)}`).join('L')}Z`;
  };
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < columns; column++) {
      // Two neighbouring corners of this row and, below, of the next one. Both exist for the last
      // field too, thanks to the additional row and column.
      const [topLeft, topRight] = corners[row].slice(column, column + 2);
      const [bottomLeft, bottomRight] = corners[row + 1].slice(column, column + 2);
      // Both triangles of a field use the diagonal from top right to bottom left. With different
      // diagonals they would overlap and leave part of the field empty.
      addTriangle(topLeft, topRight, bottomLeft);
      addTriangle(topRight, bottomRight, bottomLeft);
    }
  // The stroke in the same colour closes the hairlines that smoothed edges would otherwise show
  // between neighbouring triangles.
  return paths.map((path, i) => `<path d="${path}" fill="${tones[i]}" stroke="${tones[i]}"/>`).join('');
}

/** Flat splinter of a crystal in the ground. */
const splinter = (x: number, y: number, [light, base]: CrystalColors): string =>
  `<path d="M${x - 8} ${y} l5 -7 l7 1 l5 6 l-7 5Z" fill="${base}"/><path d="M${x - 8} ${y} l5 -7 l7 1 l-4 5Z" fill="${light}"/>`;

/**
 * Two quadratic curves, each with start, control point and end. The second has to start where the
 * first ends, at 360 540. The control points on both sides of this joint are almost in line with
 * it, so the track doesn't get a visible kink; keep that when moving one of them.
 */
const RAIL_ROUTE: Bezier[] = [
  [
    [470, 180],
    [540, 400],
    [360, 540],
  ],
  [
    [360, 540],
    [210, 660],
    [230, 940],
  ],
];
/**
 * The sleepers are one wide dashed line: dashes 9 px long and 50 px wide, repeated every 24 px
 * along the route. The rails are stroked twice with the same path, first 6 px and then 3.5 px
 * wide, which leaves a dark edge of 1.25 px on both sides. Without fill="none" the curves would be
 * filled as areas.
 */
const rails = `<g fill="none">
  <path d="${curvesPath(RAIL_ROUTE)}" stroke="#8a7068" stroke-width="50" stroke-dasharray="9 15" opacity=".42"/>
  <path d="${parallelLinesPath(RAIL_ROUTE, 32)}" stroke="#4f7086" stroke-width="6" opacity=".6"/><path d="${parallelLinesPath(RAIL_ROUTE, 32)}" stroke="#c6dde6" stroke-width="3.500"/></g>`;

/** Ceiling with a hole above the sun's position in the landscape, and the light that falls through it. */
const ceiling = draw((defs) => {
  // The light fades out towards the ground, so that the wide lower end of the beam has no visible
  // edge.
  const beamGradient = defs.verticalGradient([
    [0, '#eafff6', 0.5],
    [1, '#b8fff0', 0],
  ]);
  // The beam is painted first, and the rock covers its upper end at y 62. The second part of the
  // rock path is the hole, and the evenodd rule cuts it out whatever its direction is. The
  // coordinates are those of the landscape, so the ceiling is placed at 0 0 without a scale;
  // moving the sun means moving the hole and the beam.
  return `<path d="M218 62 H254 L306 168 Q206 192 106 168Z" fill="${beamGradient}"/>
    <path fill-rule="evenodd" d="M0 0 H552 V50 L538 34 L520 62 L508 30 L470 26 L456 48 L444 24 L400 30 L388 74 L374 34 L340 30 L326 46 L312 34 L290 62 L276 66 L250 72 L222 66 L202 70 L186 40 L170 30 L158 54 L146 26 L110 30 L98 66 L86 30 L50 28 L36 50 L22 32 L0 58Z M210 36 L222 20 L246 16 L264 30 L262 48 L244 60 L220 56Z" fill="#1b3348"/>
    <path d="M0 0 H552 V22 L500 14 L452 20 L400 10 L340 18 L290 8 L230 8 L180 14 L120 10 L60 18 L0 12Z" fill="#12263a"/>`;
});

/**
 * The wide clusters and stalagmites are shrunk only for the sides. The bed of rock of a cluster,
 * for example, goes from 58 px to about 42 px there, while the other lists use the full drawing
 * with their own scale.
 */
export const crystalCave: Biome = {
  seed: 41,
  groundColors: ['#79b0c6', '#80b8ca', '#699fba'],
  shadowColor: '#1d3a58',
  // The floor starts at x -40 instead of the edge of the ground, because its outer corners move
  // too: they can shift 33.6 px inwards and still end up at x -6.4, outside the picture. The rails
  // lie between the floor and the splinters and are not part of the faint groups. The splinters
  // draw after the floor from the same random function, so another facet size also changes their
  // places.
  surface: (random) => `
    <g opacity=".5">${facets(random, { ...GROUND_AREA, x: -40, width: 720 }, 96, ['#7bb2c6', '#8ec6d0', '#6c9fba', '#82bec2'])}</g>${rails}
    <g opacity=".7">${scatter(random, 26, GROUND_AREA, (x, y) => splinter(Math.round(x), Math.round(y), [CYAN, PINK, GREEN][Math.floor(random() * 3)])).join('')}</g>`,
  enemyArea: {
    groundColors: ['#35566e', '#456c82', '#578296'],
    // Starts at x -40 for the same reason as the ground. With a size of 84 the corners move by up
    // to 29.4 px, which leaves the left edge at x -10.6 or further out.
    surface: (random) =>
      `<g opacity=".5">${facets(random, { x: -40, y: -180, width: 720, height: 440 }, 84, ['#3f667d', '#4f7a90', '#5a889a'])}</g>`,
    borderHeights: [6, -6, 10, 2, -10, -4, -12, 4, 12, -4, 4],
    isBorderSharp: true,
    ledgeColors: ['#a9d3da', '#33526a'],
    houseGroundColors: ['#263f54', '#486a7e', '#6ff2ff'],
    house: {
      roofCoverColors: ['#8df3ff', '#2fa6d0'],
      objects: [
        [pinkCrystals, -98, 8, 0.8],
        [greenCrystals, 92, 10, 0.75],
      ],
    },
  },
  houseGroundColors: ['#4f6f84', '#cbdfe2', '#a2bec8'],
  sideObjects: {
    drawings: [
      { drawing: prop, inset: 9 },
      { drawing: shrink(cyanCrystals), inset: 6 },
      { drawing: shrink(stalagmites), inset: 4 },
      { drawing: shrink(pinkCrystals), inset: 6 },
      { drawing: prop, inset: 9 },
      { drawing: shrink(stalagmites), inset: 4 },
      { drawing: shrink(greenCrystals), inset: 6 },
    ],
    spacing: 64,
  },
  largeObjects: [
    [shaft, 100, -60, 1.1],
    [cyanCrystals, 230, -50, 1.1],
    [stalagmites, 330, -60, 1.3],
    [shaft, 520, -60, 1.2],
    [shaft, 104, 118, 0.9],
    [stalagmites, 200, 80, 0.9],
    [lantern, 184, 134, 0.9],
    [pinkCrystals, 36, 140, 0.8],
    [greenCrystals, 444, 84, 0.9],
    [stalagmites, 520, 62, 0.9],
    [cyanCrystals, 600, 92, 1],
    [mineCart, 530, 134, 0.95],
    [lantern, 458, 136, 0.9],
    [pinkCrystals, 596, 142, 0.7],
    [mineCart, 80, 938, 0.95],
    [cyanCrystals, 566, 936, 1],
  ],
  landscape: {
    skyColors: ['#1f3a52', '#5f9fae'],
    sunColor: '#d8fff4',
    hillColors: ['#4b7a90', '#3d667e'],
    objects: [
      [stalagmites, 40, 124, 1],
      [greenCrystals, 290, 126, 0.8],
      [stalagmites, 350, 132, 1.1],
      [shaft, 450, 140, 1.15],
      [shaft, 98, 140, 0.95],
      [ceiling, 0, 0],
      [lantern, 376, 172, 1.2],
      [cyanCrystals, 190, 174, 1.55],
      [mineCart, 84, 192, 1.2],
      [greenCrystals, 250, 194, 0.85],
      [pinkCrystals, 326, 190, 0.9],
      [greenCrystals, 512, 192, 1.3],
    ],
  },
};
