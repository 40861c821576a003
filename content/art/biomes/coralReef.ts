// Bottom of the sea: a net of sunlight on aqua sand, shadows of rays and turtles, bright corals and a sunken ship.

import { draw, transform } from '../svg';
import { shell, starfish } from './beach';
import type { Biome } from './biome';
import { type Area, GROUND_AREA, type Point, placeRandomly, scatter, slabCorners } from './ground';

/**
 * These are only attributes, so each drawing supplies its own ellipse and sets its size there. The
 * ellipse comes first in a drawing, because SVG paints later elements on top and the shadow would
 * otherwise cover the foot.
 */
const SHADOW = 'fill="#14507e" opacity=".3"';

/**
 * Three tones of one coral. The drawing functions take the whole set, so a new colour variant
 * needs no new path.
 */
interface CoralColors {
  base: string;
  /**
   * Shade on the right-hand side, as if the light came from the left. In branch corals it is the
   * wider stroke underneath, and in sponges it also fills the opening of a tube.
   */
  dark: string;
  /**
   * Highlights that are painted last on corals, the rim of a sponge tube and the stripes of a
   * fish.
   */
  light: string;
}
const ORANGE: CoralColors = { base: '#ff8a4c', dark: '#d9543c', light: '#ffc48a' };
const PINK: CoralColors = { base: '#ff7fa6', dark: '#c94a88', light: '#ffc2d4' };
const YELLOW: CoralColors = { base: '#ffd152', dark: '#e2953a', light: '#fff2ae' };
const VIOLET: CoralColors = { base: '#b58af0', dark: '#7a58c0', light: '#e0c8ff' };

/**
 * Centre lines of the trunk and its twigs, with the foot near the origin and negative y pointing
 * up. They are open lines that get their thickness from a stroke, so they need fill="none" around
 * them.
 */
const BRANCHES =
  'M0 -2 V-24 Q-2 -34 -14 -40 V-60 M-14 -40 Q-28 -42 -29 -56 M0 -20 Q16 -24 17 -42 V-68 M17 -42 Q30 -44 31 -58 M1 -28 V-54 M-8 -4 Q-22 -10 -22 -24 M8 -6 Q24 -8 25 -22';
/**
 * Strokes the same lines twice. On a vertical branch the dark stroke reaches 6.5 px to both sides,
 * while the base stroke is 8.5 px wide and moved 2 px to the left, so it covers -6.25 to 2.25.
 * That leaves a rim of 0.25 px on the left and 4.25 px on the right, which looks like shade. The
 * highlights are separate short lines and have to be moved by hand if the branches change.
 */
const branchCoral = ({ base, dark, light }: CoralColors): string => `
  <ellipse cx="6" cy="2" rx="30" ry="7" ${SHADOW}/>
  <g fill="none" stroke-linecap="round"><path d="${BRANCHES}" stroke="${dark}" stroke-width="13"/><path d="${BRANCHES}" stroke="${base}" stroke-width="8.500" transform="translate(-2 -1)"/>
  <path d="M-17 -46 V-59 M-32 -53 V-56 M14 -46 V-67 M28 -55 V-58 M-2 -32 V-53 M-25 -20 V-24 M22 -20 V-22" stroke="${light}" stroke-width="3"/></g>`;

/**
 * The dark path repeats the right-hand outline of the base path, from the top down to the foot at
 * 6 3. Change these points in both paths, or the shade sticks out of the coral or leaves a strip
 * of the base colour.
 */
const fanCoral = ({ base, dark, light }: CoralColors): string => `
  <ellipse cx="6" cy="2" rx="26" ry="6" ${SHADOW}/>
  <path d="M-5 3 Q-6 -12 -22 -18 Q-42 -28 -34 -48 Q-34 -68 -12 -68 Q2 -82 18 -70 Q38 -66 36 -46 Q42 -26 18 -18 Q5 -12 6 3 Q0 6 -5 3Z" fill="${base}"/>
  <path d="M10 -73 Q15 -73 18 -70 Q38 -66 36 -46 Q42 -26 18 -18 Q5 -12 6 3 Q3 5 1 4.500 Q2 -14 14 -30 Q22 -50 10 -73Z" fill="${dark}"/>
  <path d="M0 2 V-60 M0 -14 Q-18 -28 -24 -44 M0 -24 Q-10 -38 -13 -56 M0 -14 Q18 -26 25 -42 M0 -26 Q10 -40 13 -58 M-16 -28 Q-24 -28 -28 -34 M17 -28 Q24 -28 29 -33" stroke="${light}" stroke-width="3" stroke-linecap="round" fill="none"/>`;

/**
 * Builds a tube whose foot is at the given point. Only the length depends on the height: the foot
 * stays 16 px wide and the top 20 px. With a height of 56 the walls end at y -56 and bend at the
 * control points at y -28, and both ellipses of the opening are centred at y -56, so that they sit
 * exactly on the walls.
 */
const spongeTube = (x: number, y: number, height: number, { base, dark, light }: CoralColors): string =>
  transform(
    `<path d="M-8 0 Q-5 ${-height / 2} -10 ${-height} H10 Q5 ${-height / 2} 8 0 Q0 4 -8 0Z" fill="${base}"/><path d="M2 2 Q2 ${-height / 2} 4 ${-height} H10 Q5 ${-height / 2} 8 0 Q5 2 2 2Z" fill="${dark}"/>
    <ellipse cy="${-height}" rx="10" ry="4.500" fill="${light}"/><ellipse cy="${-height}" rx="6" ry="2.500" fill="${dark}"/>`,
    { x, y },
  );
/**
 * The tubes go from the tallest at the back to the shortest at the front. Their feet move down in
 * the same order, from y -2 to 5, so that a later tube overlaps the foot of an earlier one without
 * hiding its opening.
 */
const tubeSponge = (colors: CoralColors): string =>
  `<ellipse cx="5" cy="3" rx="30" ry="7" ${SHADOW}/>${spongeTube(4, -2, 56, colors)}${spongeTube(-13, 1, 38, colors)}${spongeTube(18, 2, 28, colors)}${spongeTube(2, 5, 18, colors)}`;

/**
 * The shaded path shares the right side of the dome with the base path, so both have to change
 * together. The winding grooves are strokes on top and run across the edge of the shade.
 */
const brainCoral = ({ base, dark, light }: CoralColors): string => `
  <ellipse cx="5" cy="3" rx="34" ry="8" ${SHADOW}/>
  <path d="M-28 3 Q-32 -30 0 -32 Q32 -30 28 3 Q0 11 -28 3Z" fill="${base}"/><path d="M8 -31.500 Q32 -28 28 3 Q18 6.500 8 7 Q22 -14 8 -31.500Z" fill="${dark}"/>
  <path d="M-21 -4 Q-22 -14 -14 -13 Q-8 -12 -11 -4 M-16 -21 Q-8 -28 -4 -20 Q-2 -12 4 -18 Q8 -26 13 -21 M-4 0 Q-4 -9 3 -8 Q9 -6 7 1 M13 -10 Q20 -12 20 -3" stroke="${light}" stroke-width="3.500" stroke-linecap="round" fill="none"/>`;

/**
 * The colours are fixed, so this is a finished string and not a function. The four blades are
 * closed shapes, with the two tall ones first, so that the shorter outer blades stand in front of
 * them. The thin light lines come last.
 */
const seaweed = `
  <ellipse cx="4" cy="2" rx="24" ry="6" ${SHADOW}/>
  <path d="M4 3 Q-6 -22 6 -42 Q16 -62 6 -88 Q26 -66 20 -42 Q12 -22 16 3Z" fill="#1f8f86"/><path d="M-6 3 Q-18 -16 -8 -36 Q0 -54 -10 -74 Q10 -58 6 -36 Q-2 -18 6 3Z" fill="#3fb88a"/>
  <path d="M-16 3 Q-30 -10 -24 -26 Q-18 -38 -26 -50 Q-8 -40 -12 -24 Q-16 -10 -6 3Z" fill="#7fd67c"/><path d="M14 3 Q20 -12 18 -24 Q18 -36 30 -46 Q34 -28 28 -18 Q22 -8 24 3Z" fill="#2fa588"/>
  <path d="M0 -2 Q-10 -18 -1 -36 Q5 -48 0 -60 M12 -8 Q6 -24 14 -42 Q18 -54 16 -66" stroke="#a8eea0" stroke-width="2.500" stroke-linecap="round" fill="none"/>`;

/** Open shell with a pearl. */
const giantClam = `
  <ellipse cx="6" cy="5" rx="42" ry="9" ${SHADOW}/>
  <path d="M-34 -10 Q-48 -34 -30 -46 Q-22 -60 -8 -54 Q2 -64 12 -54 Q28 -58 32 -44 Q48 -32 34 -10 Q0 0 -34 -10Z" fill="#fff0f4"/><path d="M16 -55 Q28 -57 32 -44 Q48 -32 34 -10 Q24 -6 12 -5 Q26 -30 16 -55Z" fill="#d8b4d8"/>
  <path d="M-24 -14 L-30 -36 M-10 -12 L-14 -46 M4 -12 V-48 M17 -13 L22 -44 M27 -14 L34 -32" stroke="#f2b0c8" stroke-width="3.500" stroke-linecap="round"/>
  <ellipse cy="-8" rx="35" ry="9" fill="#e0588e"/><circle cy="-16" r="20" fill="#ffffff" opacity=".3"/><circle cy="-16" r="11" fill="#fffaf0"/><path d="M5.500 -25.500 A11 11 0 0 1 -7 -7.500 Q7 -10 5.500 -25.500Z" fill="#d4c4ec"/><circle cx="-4" cy="-20" r="3" fill="#ffffff"/>
  <path d="M-38 -10 Q-30 -2 -20 -8 Q-10 0 0 -7 Q10 0 20 -8 Q30 -2 38 -10 Q36 8 0 10 Q-36 8 -38 -10Z" fill="#ffd9c4"/><path d="M10 -4 Q15 -4 20 -8 Q30 -2 38 -10 Q36 7 8 9.500Z" fill="#d698a8"/><path d="M-26 -2 L-18 5 M-10 0 L-7 7 M10 0 L8 7 M26 -2 L19 5" stroke="#f0a090" stroke-width="3" stroke-linecap="round"/>`;

/**
 * Painted from back to front: lid and dark inside, then the gold, then the front of the box. The
 * gold ellipse spans y -29 to -9 and the metal band starts at y -19, so the front hides the lower
 * half and the gold seems to lie inside.
 */
const openChest = `
  <ellipse cx="6" cy="4" rx="38" ry="8" ${SHADOW}/>
  <path d="M-28 -18 L-32 -40 Q-28 -50 -18 -50 H20 Q30 -50 32 -40 L28 -18Z" fill="#7a4450"/><path d="M-26 -20 L-28 -40 H28 L26 -20Z" fill="#4a2c48"/><path d="M-32 -40 Q-28 -50 -18 -50 H20 Q30 -50 32 -40Z" fill="#b8704c"/>
  <ellipse cy="-19" rx="25" ry="10" fill="#ffc83e"/><g fill="#ffe27a"><circle cx="-13" cy="-23" r="5.500"/><circle cx="0" cy="-28" r="6"/><circle cx="12" cy="-22" r="5.500"/></g><path d="M-2 -14 L5 -22 L12 -14 L5 -8Z" fill="#5fe0e8"/><circle cx="-15" cy="-15" r="4" fill="#ff6a8a"/>
  <path d="M-30 3 V-17 H30 V3 Q0 9 -30 3Z" fill="#b8704c"/><path d="M10 7 V-17 H30 V3 Q20 6 10 7Z" fill="#824a48"/><path d="M-30 -19 H30 V-12 H-30Z" fill="#ffd04a"/><path d="M-22 -12 h7 V6 h-7Z M15 -12 h7 V5 h-7Z" fill="#eaa83c"/><path d="M-6 -17 H6 V-5 Q0 0 -6 -5Z" fill="#ffe27a"/><circle cy="-10" r="2" fill="#6a3a44"/>`;

/**
 * Only the ship is in the rotated group; its shadow and the mound at its keel stay level. The
 * mound is painted after the hull to bury the keel, and the two corals come last to stand in
 * front. The string is built when the module loads, so branchCoral, tubeSponge and their colours
 * must be declared above it.
 */
const wreck = `
  <ellipse cx="10" cy="5" rx="82" ry="13" ${SHADOW}/>
  <g transform="rotate(8)">
    <path d="M-14 -26 V-112 M34 -28 L38 -66" stroke="#6f4a58" stroke-width="7" stroke-linecap="round"/><path d="M-42 -92 H16" stroke="#6f4a58" stroke-width="5" stroke-linecap="round"/>
    <path d="M-38 -90 H12 Q20 -66 10 -44 L2 -54 L-6 -42 L-12 -58 L-22 -40 L-28 -52 L-38 -46 Q-30 -68 -38 -90Z" fill="#e6f0e4"/><path d="M-4 -90 H12 Q20 -66 10 -44 L2 -54 L-4 -45 Q4 -66 -4 -90Z" fill="#a5c4cc"/><path d="M-24 -78 h10 v10 h-10Z" fill="#7fc0d0"/>
    <path d="M-80 -52 Q-64 -26 -30 -26 H40 L48 -40 H72 L68 -4 Q60 10 40 12 H-34 Q-66 6 -80 -52Z" fill="#b07a60"/><path d="M24 -26 H40 L48 -40 H72 L68 -4 Q60 10 40 12 H14Z" fill="#774e5c"/>
    <path d="M-80 -52 Q-64 -26 -30 -26 H40 L48 -40 H72" stroke="#e0ac7c" stroke-width="5" stroke-linecap="round" stroke-linejoin="round" fill="none"/><path d="M-66 -18 Q-40 -10 10 -10 H68 M-54 2 H62" stroke="#6f4654" stroke-width="3" fill="none"/>
    <path d="M-30 -16 L-18 -20 L-8 -14 L4 -18 L8 -4 L0 4 L-12 0 L-24 5 L-34 -4Z" fill="#35264e"/><circle cx="34" cy="-12" r="6" fill="#ffd04a"/><circle cx="34" cy="-12" r="3.500" fill="#35264e"/><circle cx="56" cy="-14" r="6" fill="#ffd04a"/><circle cx="56" cy="-14" r="3.500" fill="#35264e"/>
  </g>
  <path d="M-72 10 Q-52 -10 -24 2 Q6 -6 30 6 Q58 -2 80 14 Q0 26 -72 10Z" fill="#b4eaf0"/><path d="M30 6 Q58 -2 80 14 Q50 20 14 20Z" fill="#74bed6"/>
  ${transform(branchCoral(ORANGE), { x: -46, y: 8, scale: 0.55 })}${transform(tubeSponge(PINK), { x: 62, y: 12, scale: 0.55 })}`;

/** Fish that swims to the left, 40 px long. */
const reefFish = ({ base, dark, light }: CoralColors): string => `
  <path d="M12 0 L25 -10 Q21 0 25 10Z" fill="${dark}"/><path d="M-4 -10 Q4 -19 12 -9Z M-2 10 Q4 17 9 8Z" fill="${dark}"/>
  <path d="M-18 1 Q-8 -13 4 -11 Q14 -8 16 0 Q12 9 2 11 Q-10 12 -18 1Z" fill="${base}"/><path d="M-5 -10.500 Q1 0 -4 11 L2 11 Q7 0 1 -11Z M9 -8.500 Q12 0 8 9 L12 6 Q15 0 13 -6Z" fill="${light}"/><circle cx="-10" cy="-2" r="2.500" fill="#23305a"/>`;

/**
 * Side view with the head on the left. The darker flippers are painted before the shell, so they
 * seem to be on the far side, and the near flipper comes last. It has no ground shadow, because it
 * floats in the water of the landscape.
 */
const seaTurtle = `
  <path d="M-8 -4 Q-18 14 -34 24 Q-18 28 2 8Z M20 4 Q30 14 40 14 Q36 4 28 -2Z" fill="#4fa878"/><path d="M-26 -8 Q-34 -20 -46 -16 Q-54 -10 -48 -4 Q-38 2 -26 2Z" fill="#7fce88"/><circle cx="-43" cy="-10" r="2.200" fill="#23305a"/>
  <path d="M-30 2 Q-24 -24 4 -24 Q28 -20 34 0 Q2 14 -30 2Z" fill="#3a9a80"/><path d="M10 -23.500 Q28 -18 34 0 Q22 6 8 7.500 Q20 -8 10 -23.500Z" fill="#27707a"/><path d="M-18 -6 L-10 -16 H2 L8 -6 L2 2 H-12Z M8 -6 H22 M2 -16 L6 -22 M-18 -6 L-26 -6" stroke="#a0e8a0" stroke-width="2.500" stroke-linejoin="round" fill="none"/>
  <path d="M-32 2 Q0 16 36 0 Q20 12 0 12 Q-20 12 -32 2Z" fill="#f2e6a8"/><path d="M-16 6 Q-20 24 -10 38 Q4 28 4 10Z" fill="#7fce88"/>`;

/**
 * Column of bubbles that rises from the origin to y -46. Each one consists of a faint filling, a
 * clearer rim and a glint whose place and size follow from the radius: the bubble with radius 7 at
 * 0 0 gets a glint with radius 1.75 at -2.45 -2.45.
 */
const bubbles = (
  [
    [0, 0, 7],
    [9, -17, 4.5],
    [-4, -30, 5.5],
    [5, -46, 3.5],
  ] as const
)
  .map(
    ([x, y, radius]) =>
      `<circle cx="${x}" cy="${y}" r="${radius}" fill="#ffffff" opacity=".35"/><circle cx="${x}" cy="${y}" r="${radius}" fill="none" stroke="#ffffff" stroke-width="1.500" opacity=".8"/><circle cx="${x - radius * 0.35}" cy="${y - radius * 0.35}" r="${radius * 0.25}" fill="#ffffff"/>`,
  )
  .join('');

/**
 * Settings that differ between the bright ground and the darker enemy area, which share the same
 * way of drawing the net.
 */
interface WaterLight {
  /**
   * The rectangle that is filled with light, and also the range that is divided into meshes.
   */
  area: Area;
  /** Width and height of a mesh in px. */
  meshSize: Point;
  /**
   * Colour of the meshes, painted over the light. Keep it close to the ground colours, so that
   * only the net stands out.
   */
  water: string;
  /**
   * Colour of the rectangle below the meshes. It shows only where they leave it uncovered, so it
   * becomes the lines of the net.
   */
  light: string;
}
/** Returns the path of a mesh whose sides are curved. They touch the sides of the polygon in the middle. */
const meshPath = (corners: Point[]): string => {
  // Each corner yields one curve, which bends around this corner and ends in the middle of the
  // side that follows it. For a rectangle with the corners 0 0, 100 0, 100 80 and 0 80, the curve
  // of the second corner ends at 100 40.
  const curves = corners.map(([x, y], i) => {
    // The remainder leads from the last corner back to the first, so that the closing side has a
    // middle too.
    const [nextX, nextY] = corners[(i + 1) % corners.length];
    // One decimal place keeps the path data short. The text is reused for the start of the path,
    // so start and end match exactly despite the rounding.
    const middle = `${((x + nextX) / 2).toFixed(1)} ${((y + nextY) / 2).toFixed(1)}`;
    const corner = `${x.toFixed(1)} ${y.toFixed(1)}`;
    // Both control points are in the corner, so that the curve passes close to it.
    return { middle, curve: `C${corner} ${corner} ${middle}` };
  });
  // The path starts where the last curve ends, because the first curve has to arrive from the side
  // before the first corner. In the rectangle of 100 by 80 px it starts at 0 40, bends around 0 0
  // and goes on to 50 0. Halfway along, this curve is at 6.25 5, and the area between it and the
  // corner stays uncovered. The list of corners must not be empty, because the last curve is read
  // without a check.
  return `M${curves[curves.length - 1].middle}${curves.map(({ curve }) => curve).join('')}Z`;
};
/** Net of sunlight that waves cast on the ground. The light is widest where its lines meet. */
const caustics = (random: () => number, { area, meshSize, water, light }: WaterLight): string => {
  const { x, y, width, height } = area;
  // A high jitter makes the meshes irregular, as in moving water, and the small gap keeps the
  // lines thin along the sides. Their width at the crossings comes from the rounded corners of
  // meshPath.
  const meshes = slabCorners(random, area, { size: meshSize, gap: 2, jitter: 0.55 }).map(meshPath);
  // The net itself isn't drawn: it is what remains of the rectangle. The meshes share one path,
  // because they have the same colour, so the order of these two elements matters but not the
  // order of the meshes.
  return `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${light}"/><path d="${meshes.join('')}" fill="${water}"/>`;
};

/**
 * The animals seen from above have no fill of their own and take it from the group in
 * swimmingShadows. The ray looks towards negative y, with its tail reaching down to y 104, so
 * rotations start from this direction.
 */
const mantaRay =
  '<path d="M-8 -36 Q-12 -50 -4 -48 L0 -40 L4 -48 Q12 -50 8 -36 Q50 -34 84 6 Q44 2 22 18 Q8 28 3 36 L1 104 H-1 L-3 36 Q-8 28 -22 18 Q-44 2 -84 6 Q-50 -34 -8 -36Z"/>';
/**
 * Shell, head and flippers overlap. This doesn't show as darker spots, since the fill is opaque
 * and the transparency is applied to the finished group in the surface.
 */
const turtleFromAbove =
  '<ellipse rx="30" ry="38"/><ellipse cy="-48" rx="10" ry="13"/><path d="M-18 -28 Q-50 -44 -64 -14 Q-44 -22 -26 -8Z M18 -28 Q50 -44 64 -14 Q44 -22 26 -8Z M-18 26 Q-36 36 -36 54 Q-20 50 -8 34Z M18 26 Q36 36 36 54 Q20 50 8 34Z"/>';
const fishFromAbove = '<path d="M0 -16 Q7 -6 5 4 L1 12 L7 21 L0 18 L-7 21 L-1 12 L-5 4 Q-7 -6 0 -16Z"/>';
/**
 * Offsets of seven fish. The first one leads at the origin and the others have a larger y, which
 * is behind it, because the fish looks towards negative y. Turning the joined school therefore
 * turns the formation together with each fish.
 */
const fishSchool = [
  [0, 0],
  [-24, 22],
  [22, 26],
  [-4, 46],
  [-46, 50],
  [44, 56],
  [18, 76],
]
  .map(([x, y]) => transform(fishFromAbove, { x, y }))
  .join('');
/** Shadows of animals that swim above the ground. */
const swimmingShadows = `<g fill="#4aa6cc">
  ${transform(mantaRay, { x: 440, y: 400, rotation: -38, scale: 1.15 })}${transform(turtleFromAbove, { x: 170, y: 640, rotation: 50 })}
  ${transform(fishSchool, { x: 480, y: 720, rotation: -60 })}${transform(fishSchool, { x: 130, y: 360, rotation: 35, scale: 0.8 })}${transform(mantaRay, { x: 430, y: 1110, rotation: 60 })}</g>`;

/** Sunbeams below the surface, in the popup's landscape. */
const sunbeams = draw((defs) => {
  // White that loses its opacity towards the bottom, so that the beams dissolve in the water
  // instead of ending at a hard edge.
  const fade = defs.verticalGradient([
    [0, '#ffffff', 0.5],
    [1, '#ffffff', 0],
  ]);
  // Five beams, narrow at y 0 and wider further down. Their coordinates are those of the
  // landscape, so the drawing has to be placed at 0 0 without a scale.
  return `<path d="M196 0 L96 150 H150 L214 0Z M226 0 L206 160 H262 L246 0Z M258 0 L320 160 H390 L282 0Z M296 0 L470 140 H520 L316 0Z M170 0 L10 130 H50 L184 0Z" fill="${fade}"/>`;
});

/**
 * Drawings that are used several times are built once here. The names are matched by position, so
 * both lists need the same order; a swap would exchange the colours without a type error.
 */
const [orangeBranches, pinkBranches] = [ORANGE, PINK].map(branchCoral);
const [pinkFan, violetFan, orangeFan] = [PINK, VIOLET, ORANGE].map(fanCoral);
const [yellowSponge, violetSponge] = [YELLOW, VIOLET].map(tubeSponge);
const [orangeBrain, pinkBrain] = [ORANGE, PINK].map(brainCoral);

/**
 * The rows of objects hold a drawing, x, y and mostly a scale. The drawings have their foot near
 * the origin, so x and y tell where an object stands, except for those that float or, like the
 * sunbeams, already use landscape coordinates.
 */
export const coralReef: Biome = {
  seed: 17,
  groundColors: ['#96e0ec', '#a0e4ee', '#8ad6e8'],
  shadowColor: '#1f6fa4',
  // The net, the shadows and the shells lie on top of each other in this order. The net and the
  // shells draw from the same random function, so another mesh size or jitter can also move the
  // shells. For each position, one more draw decides between starfish and shell with equal
  // chances.
  surface: (random) => `
    ${caustics(random, { area: GROUND_AREA, meshSize: [104, 80], water: '#92dcec', light: '#c0f2f5' })}
    <g opacity=".4">${swimmingShadows}</g>
    <g opacity=".8">${scatter(random, 14, GROUND_AREA, (x, y) => placeRandomly(random, random() < 0.5 ? starfish : shell, x, y, 0.9)).join('')}</g>`,
  enemyArea: {
    groundColors: ['#2c6cb4', '#3a84c6', '#54a2d8'],
    // The meshes have the middle one of the three ground colours and the group is faint, so the
    // gradient of the ground stays visible and mainly the light lines stand out. The meshes are
    // smaller than on the bright ground.
    surface: (random) =>
      `<g opacity=".3">${caustics(random, { area: { x: -20, y: -180, width: 680, height: 460 }, meshSize: [84, 70], water: '#3a84c6', light: '#a8e4f8' })}</g>`,
    borderHeights: [0, 12, -4, 10, -10, 8, -6, 12, -2, 10, -10, 8, -6, 12, 0],
    ledgeColors: ['#ffc49a', '#e8694e'],
    houseGroundColors: ['#c9584c', '#f7a482', '#fff0a8'],
    house: {
      roofCoverColors: ['#ffb48a', '#f0704e'],
      objects: [
        [yellowSponge, -96, 8, 0.8],
        [pinkBrain, 94, 10, 0.8],
      ],
    },
  },
  houseGroundColors: ['#4a9cc0', '#fff2d8', '#f2cfae'],
  sideObjects: {
    drawings: [
      { drawing: orangeBranches, inset: 6 },
      { drawing: yellowSponge, inset: 4 },
      { drawing: pinkFan, inset: 4 },
      { drawing: orangeBrain, inset: 4 },
      { drawing: seaweed, inset: 8 },
      { drawing: pinkBranches, inset: 4 },
      { drawing: violetSponge, inset: 6 },
      { drawing: orangeFan, inset: 4 },
      { drawing: pinkBrain, inset: 2 },
    ],
    spacing: 70,
  },
  largeObjects: [
    [seaweed, 80, -50, 1.2],
    [wreck, 230, -50, 1],
    [orangeBranches, 370, -50, 1.2],
    [giantClam, 460, -40, 1],
    [pinkFan, 560, -50, 1.2],
    [wreck, 126, 118, 0.85],
    [seaweed, 214, 92, 0.8],
    [violetFan, 440, 96, 1],
    [orangeBranches, 500, 110, 1.1],
    [seaweed, 596, 96, 1],
    [giantClam, 556, 138, 0.9],
    [openChest, 88, 936, 1],
    [giantClam, 564, 936, 0.9],
  ],
  landscape: {
    skyColors: ['#a4f2f0', '#1f7cc4'],
    sunColor: '#fffbd8',
    hillColors: ['#5cb8dc', '#46a2d0'],
    objects: [
      [sunbeams, 0, 0],
      [seaweed, 286, 124, 0.8],
      [orangeBrain, 322, 134, 0.8],
      [pinkBranches, 190, 128, 0.8],
      [seaweed, 524, 132, 1],
      [wreck, 426, 142, 1.05],
      [seaTurtle, 300, 62, 0.95],
      [reefFish(ORANGE), 112, 44, 0.85],
      [reefFish(YELLOW), 154, 62, 0.7],
      [reefFish(PINK), 502, 52, 0.8],
      [reefFish(ORANGE), 530, 74, 0.65],
      [violetFan, 96, 146, 1.05],
      [seaweed, 24, 166, 1.25],
      [yellowSponge, 150, 166, 1.05],
      [giantClam, 246, 184, 1.25],
      [bubbles, 196, 130, 1],
      [orangeBranches, 62, 196, 1.3],
      [openChest, 360, 190, 1.15],
      [bubbles, 334, 120, 0.8],
      [pinkBrain, 448, 194, 1.2],
      [orangeBranches, 520, 200, 1.35],
      [transform(starfish, { rotation: 20 }), 164, 196, 1.1],
    ],
  },
};
