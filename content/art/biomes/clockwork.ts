// Old city of machines: riveted plates of bronze and verdigris with inlaid gears, clock towers, pipes and steam.

import { radialGlow } from '../light';
import { cloud } from '../scenery';
import { transform } from '../svg';
import type { Biome } from './biome';
import type { Area, Point } from './ground';

/**
 * Attributes for the ellipse below an object. It has to come before the object's own shapes, which
 * would otherwise be darkened by it.
 */
const SHADOW = 'fill="#2a3428" opacity=".34"';

/**
 * Three tones of a metal lit from the top left: `light` is for highlights, `base` for surfaces,
 * and `dark` for sides that face right or down.
 */
interface MetalColors {
  light: string;
  base: string;
  dark: string;
}
/**
 * Several drawings repeat the values of these three metals as literals, for example the workshop's
 * roof (verdigris), the boiler (copper) and the robot's head (brass). Changing a constant doesn't
 * recolour those.
 */
const BRASS: MetalColors = { light: '#fff0ae', base: '#e9bd58', dark: '#a87436' };
const COPPER: MetalColors = { light: '#ffc298', base: '#d97f50', dark: '#984a3c' };
const VERDIGRIS: MetalColors = { light: '#b4f0d4', base: '#62b89c', dark: '#357a70' };

/** Corners of a tooth: fraction of its angle, and height as a fraction of the tooth's. */
const TOOTH_CORNERS: Point[] = [
  [0, 0],
  [0.12, 1],
  [0.44, 1],
  [0.56, 0],
];
/**
 * Limited by the proportions in `gearPath`. With 5 holes, neighbouring centres are 2 * 0.58 *
 * sin(36°) = 0.68 radii apart, and the holes are 0.42 wide, which leaves spokes of 0.26. From 9
 * holes on they would overlap, and "evenodd" would fill the overlaps.
 */
const HOLE_COUNT = 5;
/**
 * Draws two half circles, from the leftmost point to the rightmost and back, because SVG omits an
 * arc that ends where it starts. The second half uses the negative diameter, as the arcs are
 * relative.
 */
const circlePath = (x: number, y: number, radius: number): string => {
  // Radius and diameter are rounded separately, so the diameter can be slightly more than twice
  // the radius: 19.53 gives 19.5 and 39.1. SVG then enlarges the radius until the arc fits.
  const r = radius.toFixed(1);
  return `M${(x - radius).toFixed(1)} ${y.toFixed(1)}a${r} ${r} 0 1 0 ${(2 * radius).toFixed(1)} 0a${r} ${r} 0 1 0 ${(-2 * radius).toFixed(1)} 0`;
};
/** Returns the path of a gear around the origin, for the fill rule "evenodd". `radius` is without the teeth. */
const gearPath = (radius: number, toothCount: number, toothHeight: number): string => {
  // Angle of a tooth together with the gap after it, so the teeth close the circle exactly for any
  // whole `toothCount`.
  const toothAngle = (2 * Math.PI) / toothCount;
  const outline = Array.from({ length: toothCount }, (_, i) =>
    TOOTH_CORNERS.map(([fraction, height]) => {
      // With 12 teeth, each takes 30°. The corners of the first are at 0°, 3.6°, 13.2° and 16.8°,
      // and the gap lasts until the next tooth starts at 30°. As y points down, the outline runs
      // clockwise.
      const angle = (i + fraction) * toothAngle;
      // `height` is 0 at the foot of a tooth and 1 at its tip, so the distance is either `radius`
      // or `radius + toothHeight`.
      const distance = radius + height * toothHeight;
      return `${(Math.cos(angle) * distance).toFixed(1)} ${(Math.sin(angle) * distance).toFixed(1)}`;
    }).join('L'),
  );
  const holes = Array.from({ length: HOLE_COUNT }, (_, i) => {
    // Subtracting a quarter turn puts the first hole at the top. The others follow in steps of
    // 72°.
    const angle = (i * 2 * Math.PI) / HOLE_COUNT - Math.PI / 2;
    // Holes reach from 0.37 to 0.79 of the radius. Hubs and rings that are drawn on a gear must
    // stay outside this range, or they cover the holes.
    return circlePath(Math.cos(angle) * radius * 0.58, Math.sin(angle) * radius * 0.58, radius * 0.21);
  });
  // "Z" ends the outline before the circles start as shapes of their own. A point in a hole is
  // then enclosed twice, by the outline and by its circle, which "evenodd" leaves empty.
  return `M${outline.join('L')}Z${holes.join('')}`;
};

/** Upright gear around the origin, 52 px wide. */
const gear = ({ light, base, dark }: MetalColors): string => {
  // 21 px plus teeth of 5 px give a radius of 26, hence the width of 52. If these numbers change,
  // the fixed highlight and hub below have to be adjusted as well.
  const path = gearPath(21, 12, 5);
  // The dark copy comes first and is shifted to the bottom right. It shows at the edges and
  // through the holes, which makes the gear look thick.
  return `<path d="${path}" fill="${dark}" fill-rule="evenodd" transform="translate(3 2)"/><path d="${path}" fill="${base}" fill-rule="evenodd"/>
    <path d="M-18.500 -4 Q-16 -15 -5 -18.500" stroke="${light}" stroke-width="3" stroke-linecap="round" fill="none"/><circle r="6" fill="${dark}"/><circle cx="-1" cy="-1" r="3.500" fill="${light}"/>`;
};
/**
 * Built once and embedded as a string by several drawings below, so it must be defined before
 * them.
 */
const brassGear = gear(BRASS);
const copperGear = gear(COPPER);

/** Two gears that turn each other, on a stand. */
const gearwork = `
  <ellipse cx="8" cy="2" rx="44" ry="8" ${SHADOW}/>
  <path d="M-30 2 L-12 -40 L6 2 M18 2 L26 -20 L36 2" stroke="#4c5a54" stroke-width="7" stroke-linecap="round" stroke-linejoin="round" fill="none"/>
  ${transform(copperGear, { x: 26, y: -19, rotation: 9, scale: 0.72 })}${transform(brassGear, { x: -12, y: -42, scale: 1.3 })}`;

/**
 * The puffs fade from 0.8 to 0.3 as they drift up and to the right. The origin is the centre of
 * the first puff, so drawings place it just outside the opening of a chimney or pipe.
 */
const steam = `<g fill="#ffffff"><circle cx="0" cy="0" r="6" opacity=".8"/><circle cx="6" cy="-11" r="8.500" opacity=".66"/><circle cx="17" cy="-22" r="10.500" opacity=".48"/><circle cx="32" cy="-31" r="8" opacity=".3"/></g>`;

/** Bent pipe with a valve. Steam escapes at its end. */
const steamPipe = ({ light, base, dark }: MetalColors): string => `
  <ellipse cx="4" cy="1" rx="20" ry="5" ${SHADOW}/>
  <path d="M-8 0 V-34 Q-8 -44 2 -44 H9" stroke="${dark}" stroke-width="13" fill="none"/><path d="M-9.500 0 V-34 Q-9.500 -45.500 2 -45.500 H9" stroke="${base}" stroke-width="9.500" fill="none"/><path d="M-11.500 -4 V-32 Q-11 -45 -1 -47" stroke="${light}" stroke-width="2.500" stroke-linecap="round" fill="none"/>
  <path d="M-17 2 V-6 H1 V2 Q-8 5 -17 2Z M8 -53 H14 V-35 H8Z M-17 -29 H1 V-23 H-17Z" fill="#53635c"/>
  <path d="M-4 -14 H6" stroke="#53635c" stroke-width="4"/><circle cx="10" cy="-14" r="7" fill="none" stroke="#f0563e" stroke-width="3.500"/><path d="M3 -14 H17 M10 -21 V-7" stroke="#f0563e" stroke-width="2.500"/>
  ${transform(steam, { x: 20, y: -46, scale: 0.62 })}`;
/**
 * The metal is used just for the pipe, while flanges and valve have fixed colours. Its dark stroke
 * is 13 px wide, and the base stroke of 9.5 px on top is shifted left by 1.5 px. On the upright
 * part, this leaves about 3 px of shade at the right and almost none at the left.
 */
const copperPipe = steamPipe(COPPER);
const greenPipe = steamPipe(VERDIGRIS);

/**
 * The glow comes first, so that it lies behind the lamp. Its y of -66 is the centre of the glass
 * globe, and both must be moved together.
 */
const streetLamp = `
  ${transform(radialGlow('#ffd97a', 40, 0.5), { y: -66 })}
  <ellipse cx="5" cy="1" rx="15" ry="4" ${SHADOW}/>
  <path d="M-9 2 V-6 L-3 -12 V-54 H3 V-12 L9 -6 V2 Q0 5 -9 2Z" fill="#4f7a6e"/><path d="M1 4 V-54 H3 V-12 L9 -6 V2 Q5 4 1 4Z" fill="#33584f"/><path d="M-5 -30 H5 M-8 -53 H8" stroke="#e9bd58" stroke-width="4" stroke-linecap="round"/>
  <circle cy="-66" r="12" fill="#ffe694"/><path d="M4 -77.500 A12 12 0 0 1 4 -54.500 Q12 -66 4 -77.500Z" fill="#f7b84c"/><path d="M-3 -57 V-66 L0 -70 L3 -66 V-57" stroke="#d97f30" stroke-width="2" fill="none"/><circle cx="-5" cy="-71" r="2.500" fill="#ffffff"/>
  <path d="M-7 -76 Q0 -84 7 -76Z" fill="#a87436"/><circle cy="-82" r="3" fill="#e9bd58"/>`;

/** Tall tower with a large clock and a domed roof. */
const clockTower = ({ light, base, dark }: MetalColors): string => `
  <ellipse cx="8" cy="3" rx="40" ry="8" ${SHADOW}/>
  <path d="M-23 2 V-62 H23 V2 Q0 8 -23 2Z" fill="#f0dca6"/><path d="M9 5 V-62 H23 V2 Q17 4.500 9 5Z" fill="#b59a6c"/>
  <path d="M-23 -14 H23 M-23 -36 H23" stroke="#a87436" stroke-width="3.500"/><path d="M-18 -25 h.1 M-18 -47 h.1 M18 -25 h.1 M18 -47 h.1" stroke="#a87436" stroke-width="4" stroke-linecap="round"/>
  <path d="M-8 5 V-6 Q-8 -15 0 -15 Q8 -15 8 -6 V5 Q0 6.500 -8 5Z" fill="#6a4a38"/><path d="M-5 -20 V-28 Q0 -34 5 -28 V-20Z" fill="#ffd86a"/>
  <path d="M-30 -56 H30 V-104 H-30Z" fill="#f7e6b6"/><path d="M14 -56 H30 V-104 H14Z" fill="#bfa474"/><path d="M-33 -58 H33 V-51 H-33Z M-33 -107 H33 V-100 H-33Z" fill="#a87436"/><path d="M-33 -58 H8 V-55 H-33Z M-33 -107 H8 V-104 H-33Z" fill="#e9bd58"/>
  <circle cy="-79" r="20" fill="#a87436"/><circle cx="-1" cy="-80" r="18.500" fill="#e9bd58"/><circle cy="-79" r="15" fill="#fffbe6"/>
  <path d="M0 -91 v2 M0 -69 v2 M-12 -79 h2 M10 -79 h2" stroke="#a87436" stroke-width="3" stroke-linecap="round"/><path d="M0 -79 V-88 M0 -79 L7 -75" stroke="#4a3a3c" stroke-width="3" stroke-linecap="round"/><circle cy="-79" r="2.500" fill="#f0563e"/>
  <path d="M-34 -106 Q-28 -118 -22 -122 Q-12 -142 0 -150 Q12 -142 22 -122 Q28 -118 34 -106Z" fill="${base}"/><path d="M12 -106 Q12 -132 0 -150 Q12 -142 22 -122 Q28 -118 34 -106Z" fill="${dark}"/><path d="M-18 -118 Q-12 -132 -5 -138" stroke="${light}" stroke-width="4" stroke-linecap="round" fill="none"/>
  <path d="M0 -148 V-164" stroke="#a87436" stroke-width="4" stroke-linecap="round"/><circle cy="-164" r="4.500" fill="#ffd86a"/>`;
/**
 * The metal colours just the domed roof; walls, trim and clock are the same in both towers. With
 * its tip, a tower is about 168 px high, which matters when it is placed near the top of the
 * landscape: at y = 156 and scale 0.86 it ends about 11 px below the edge.
 */
const greenClockTower = clockTower(VERDIGRIS);
const copperClockTower = clockTower(COPPER);

/** Workshop with a chimney, and a gear above its door. */
const workshop = `
  <ellipse cx="8" cy="3" rx="60" ry="10" ${SHADOW}/>
  <path d="M22 -40 V-86 H36 V-40Z" fill="#c9744c"/><path d="M30 -40 V-86 H36 V-40Z" fill="#8a483c"/><path d="M19 -90 H39 V-82 H19Z" fill="#53635c"/>${transform(steam, { x: 29, y: -98, scale: 0.8 })}
  <path d="M-44 2 V-42 H44 V2 Q0 11 -44 2Z" fill="#f0dca6"/><path d="M20 6.500 V-42 H44 V2 Q33 5.500 20 6.500Z" fill="#b59a6c"/><path d="M-44 -5 Q0 4 44 -5" stroke="#a87436" stroke-width="4" fill="none"/>
  <path d="M-54 -36 L-38 -64 H38 L54 -36 Q0 -29 -54 -36Z" fill="#62b89c"/><path d="M18 -32.500 L14 -64 H38 L54 -36 Q36 -33.500 18 -32.500Z" fill="#357a70"/><path d="M-44 -42 L-35 -58 M-24 -40 L-19 -58 M-3 -39 L-2 -58" stroke="#b4f0d4" stroke-width="3" stroke-linecap="round" opacity=".8"/>
  <path d="M-13 6 V-14 Q-13 -24 -1 -24 Q11 -24 11 -14 V6 Q0 7 -13 6Z" fill="#6a4a38"/><path d="M-8 6 V-13 Q-7 -19 -1 -19 Q5 -19 6 -13 V6Z" fill="#ffd86a"/>
  <circle cx="-29" cy="-18" r="9" fill="#a87436"/><circle cx="-29" cy="-18" r="6" fill="#ffd86a"/><path d="M-35 -18 h12 M-29 -24 v12" stroke="#a87436" stroke-width="2"/><circle cx="30" cy="-17" r="8.500" fill="#7a5636"/><circle cx="30" cy="-17" r="5.500" fill="#f7b84c"/>
  ${transform(brassGear, { x: -1, y: -45, scale: 0.84 })}`;

/**
 * Chimney and legs are painted before the body, which hides their inner ends. The chimney goes
 * down to y = -44, below the curved top of the body, so no gap appears between them.
 */
const boiler = `
  <ellipse cx="6" cy="2" rx="32" ry="7" ${SHADOW}/>
  <path d="M6 -44 V-62 H16 V-44Z" fill="#984a3c"/><path d="M3 -66 H19 V-59 H3Z" fill="#53635c"/>${transform(steam, { x: 11, y: -72, scale: 0.6 })}
  <path d="M-18 4 L-15 -8 M18 4 L15 -8" stroke="#4c5a54" stroke-width="7" stroke-linecap="round"/>
  <path d="M-24 -8 V-34 Q-22 -50 0 -50 Q22 -50 24 -34 V-8 Q0 4 -24 -8Z" fill="#d97f50"/><path d="M9 -2.500 V-49 Q23 -46 24 -34 V-8 Q17 -4 9 -2.500Z" fill="#984a3c"/><path d="M-17 -34 Q-16 -43 -6 -44" stroke="#ffc298" stroke-width="4" stroke-linecap="round" fill="none"/>
  <path d="M-24 -32 Q0 -25 24 -32 M-24 -11 Q0 0 24 -11" stroke="#e9bd58" stroke-width="3.500" fill="none"/><circle cx="-3" cy="-18" r="9" fill="#e9bd58"/><circle cx="-3" cy="-18" r="6.500" fill="#fffbe6"/><path d="M-3 -18 L1 -22" stroke="#f0563e" stroke-width="2.500" stroke-linecap="round"/>`;

/** Friendly robot with a wind-up key. */
const windUpRobot = `
  <ellipse cx="5" cy="2" rx="24" ry="6" ${SHADOW}/>
  <path d="M14 -20 H26" stroke="#a87436" stroke-width="4"/><circle cx="29" cy="-26" r="5" fill="none" stroke="#e9bd58" stroke-width="4"/><circle cx="29" cy="-14" r="5" fill="none" stroke="#c08a3c" stroke-width="4"/>
  <path d="M-13 3 V-7 H-3 V3 Q-8 5 -13 3Z M4 3 V-7 H14 V3 Q9 5 4 3Z" fill="#4c5a54"/><path d="M-17 -24 Q-26 -20 -24 -10" stroke="#357a70" stroke-width="5" stroke-linecap="round" fill="none"/>
  <path d="M-18 -6 V-26 Q0 -33 18 -26 V-6 Q0 1 -18 -6Z" fill="#62b89c"/><path d="M8 -3 V-29 Q14 -28 18 -26 V-6 Q13 -4 8 -3Z" fill="#357a70"/><path d="M-4 -12.500 C-16 -20 -6 -26 -4 -20 C-2 -26 8 -20 -4 -12.500Z" fill="#ff8a5c"/>
  <path d="M0 -54 V-62" stroke="#a87436" stroke-width="3"/><circle cy="-64" r="4" fill="#ff8a5c"/>
  <path d="M-20 -32 V-48 Q-18 -57 0 -57 Q18 -57 20 -48 V-32 Q0 -26 -20 -32Z" fill="#e9bd58"/><path d="M10 -29.500 V-56 Q19 -54 20 -48 V-32 Q15 -30 10 -29.500Z" fill="#a87436"/><path d="M-15 -48 Q-13 -52 -6 -53" stroke="#fff0ae" stroke-width="3" stroke-linecap="round" fill="none"/>
  <circle cx="-10" cy="-42" r="6" fill="#3a4644"/><circle cx="6" cy="-42" r="6" fill="#3a4644"/><circle cx="-10" cy="-42" r="3.800" fill="#a8fff0"/><circle cx="6" cy="-42" r="3.800" fill="#a8fff0"/><path d="M-6 -33.500 Q-2 -30.500 2 -33.500" stroke="#3a4644" stroke-width="2.500" stroke-linecap="round" fill="none"/>`;

/** Crane that lifts a gear. */
const crane = `
  <ellipse cx="8" cy="3" rx="36" ry="8" ${SHADOW}/>
  <path d="M-12 2 L-7 -92 M12 2 L7 -92 M-11 -8 L9 -28 L-9 -48 L8 -68 L-7 -88 M11 -8 L-9 -28 L9 -48 L-8 -68 L7 -88" stroke="#357a70" stroke-width="4" fill="none"/><path d="M-12 2 L-7 -92" stroke="#62b89c" stroke-width="5"/>
  <path d="M-20 4 V-8 H20 V4 Q0 9 -20 4Z" fill="#e9bd58"/><path d="M8 6 V-8 H20 V4Z" fill="#a87436"/>
  <path d="M-30 -88 L66 -108 M0 -116 L66 -108 M0 -116 L-30 -88" stroke="#a87436" stroke-width="3"/><path d="M-32 -88 L68 -108" stroke="#e9bd58" stroke-width="7" stroke-linecap="round"/>
  <path d="M-40 -94 H-22 V-74 H-40Z" fill="#984a3c"/><path d="M-40 -94 H-29 V-74 H-40Z" fill="#d97f50"/><path d="M-13 -80 H13 V-100 H-13Z" fill="#62b89c"/><path d="M-8 -85 H4 V-95 H-8Z" fill="#ffe694"/><path d="M6 -80 H13 V-100 H6Z" fill="#357a70"/>
  <path d="M60 -106 V-66" stroke="#4c5a54" stroke-width="2.500"/>${transform(brassGear, { x: 60, y: -48, scale: 0.76 })}`;

/**
 * Has no shadow, and its origin is the centre of the balloon instead of a base on the ground. At y
 * = 36 and scale 0.74, the gondola ends at about y = 72 in the landscape, well above the horizon.
 * The ropes come first, so that the balloon covers their upper ends.
 */
const airship = `
  <path d="M-26 20 L-16 36 M26 20 L16 36" stroke="#6a4a38" stroke-width="2.500"/>
  <path d="M46 -4 L72 -22 L68 0 L72 22 L46 6Z" fill="#d97f50"/><path d="M52 2 L68 0 L72 22 L46 6Z" fill="#984a3c"/>
  <path d="M-62 0 Q-48 -27 0 -27 Q44 -26 62 0 Q44 26 0 27 Q-48 27 -62 0Z" fill="#fff0c4"/><path d="M-36 -21 Q-46 0 -36 21 Q-28 24.500 -18 26 Q-28 0 -18 -26 Q-28 -24.500 -36 -21Z M0 -27 Q10 0 0 27 Q12 27 20 25 Q30 0 20 -25 Q10 -27 0 -27Z" fill="#62b89c"/>
  <path d="M-60 4 Q0 20 60 3 Q44 26 0 27 Q-46 27 -60 4Z" fill="#4a3a4c" opacity=".24"/><path d="M-44 -12 Q-34 -20 -14 -21" stroke="#ffffff" stroke-width="3.500" stroke-linecap="round" fill="none"/>
  <path d="M-24 34 H24 L18 48 H-18Z" fill="#a86a44"/><path d="M8 34 H24 L18 48 H8Z" fill="#74463a"/><path d="M-12 41 h.1 M-2 41 h.1" stroke="#ffe694" stroke-width="6" stroke-linecap="round"/>`;

/** Size of a grid cell in px. */
const CELL = { width: 107, height: 94 };
/**
 * Measured in grid cells, unlike `Area`, which `layPlates` uses for the finished plates in px.
 */
interface PlateSize {
  columns: number;
  rows: number;
}
/** Sizes of plates in cells. The last one fits everywhere. */
const PLATE_SIZES: PlateSize[] = [
  { columns: 2, rows: 2 },
  { columns: 2, rows: 1 },
  { columns: 1, rows: 2 },
  { columns: 1, rows: 1 },
];
/** Covers an area with plates of random sizes. The bottom ones can extend beyond the area. */
function layPlates(random: () => number, { x, y, width, height }: Area): Area[] {
  // A partial cell counts as a whole one. The width should be a multiple of 107, as in 642 (6
  // columns) and 749 (7 columns), or else plates also extend beyond the right side.
  const [columnCount, rowCount] = [Math.ceil(width / CELL.width), Math.ceil(height / CELL.height)];
  // Cells as "column row", the format that `cellsOf` returns. Both have to match, or plates would
  // overlap. It can include cells below the last row, which the loop doesn't visit.
  const coveredCells = new Set<string>();
  // Lists the cells of a plate row by row. A plate of 2 × 2 at column 3 and row 1 has "3 1", "4
  // 1", "3 2" and "4 2".
  const cellsOf = (column: number, row: number, { columns, rows }: PlateSize): string[] =>
    Array.from(
      { length: columns * rows },
      (_, i) => `${column + (i % columns)} ${row + Math.floor(i / columns)}`,
    );
  const plates: Area[] = [];
  // Goes from left to right and from top to bottom, so the current cell is the top left one of any
  // new plate, and everything before it is already covered.
  for (let row = 0; row < rowCount; row++)
    for (let column = 0; column < columnCount; column++) {
      // Skips the cell before a random number is drawn, so exactly one is used per plate.
      if (coveredCells.has(`${column} ${row}`)) continue;
      // Starts at a random size and takes the first that fits from there on. In the last column, a
      // start at 2 × 2 fails twice and ends at 1 × 2. The `!` relies on the 1 × 1 plate being
      // last: it fits any uncovered cell, and each slice contains it, as `random()` is below 1.
      // Rows aren't checked, which is why plates can extend at the bottom.
      const size = PLATE_SIZES.slice(Math.floor(random() * PLATE_SIZES.length)).find(
        (candidate) =>
          column + candidate.columns <= columnCount &&
          !cellsOf(column, row, candidate).some((cell) => coveredCells.has(cell)),
      )!;
      // Has to happen before the next column is visited, because a wide plate covers that cell
      // too.
      for (const cell of cellsOf(column, row, size)) coveredCells.add(cell);
      // Neighbouring plates touch here. `platedFloor` makes the joints by shrinking them.
      plates.push({
        x: x + column * CELL.width,
        y: y + row * CELL.height,
        width: size.columns * CELL.width,
        height: size.rows * CELL.height,
      });
    }
  return plates;
}

/**
 * Each plate gives up half of this on every side, so two neighbours are 4 px apart. The joint
 * shows whatever is drawn below the floor.
 */
const JOINT_WIDTH = 4;
/** Distance in px of rivets from the edges of a plate. */
const RIVET_INSET = 14;
/** Floor of riveted plates. `tones` must be similarly light. */
function platedFloor(random: () => number, area: Area, tones: string[]): string {
  // One path per tone, at the same index as in `tones`, so that a floor needs few elements however
  // many plates it has. `tones` must not be empty, since each plate picks one.
  const paths = tones.map(() => '');
  let edges = '';
  let rivets = '';
  for (const plate of layPlates(random, area)) {
    // For a floor that starts at x = -1, a plate of one column covers x = 1 to 104, and the next
    // starts at 108.
    const [x, y] = [plate.x + JOINT_WIDTH / 2, plate.y + JOINT_WIDTH / 2];
    const [width, height] = [plate.width - JOINT_WIDTH, plate.height - JOINT_WIDTH];
    // Rectangle whose corners are cut by 9 px. The tones are drawn after the whole layout is
    // finished, so more or fewer tones change the colours but not the arrangement of this floor.
    paths[Math.floor(random() * tones.length)] +=
      `M${x + 9} ${y}h${width - 18}l9 9v${height - 18}l-9 9h${18 - width}l-9 -9v${18 - height}Z`;
    // Highlight 2 px inside the plate. It runs up the left side, across the cut corner and along
    // the top, which are the edges that face the light.
    edges += `M${x + 2} ${y + height - 12}V${y + 10}l8 -8H${x + width - 12}`;
    // Adds four rivets per plate. Each is a line of 0.1 px that the round caps below turn into a
    // dot of 7 px.
    for (const rivetX of [x + RIVET_INSET, x + width - RIVET_INSET])
      for (const rivetY of [y + RIVET_INSET, y + height - RIVET_INSET]) rivets += `M${rivetX} ${rivetY}h.1`;
  }
  // Edges and rivets come after all plates, so no plate covers them. The rivets are drawn twice,
  // first dark and slightly shifted as their shadow. A tone that no plate picked leaves an empty
  // path, which draws nothing.
  return `${paths.map((path, i) => `<path d="${path}" fill="${tones[i]}"/>`).join('')}
    <path d="${edges}" stroke="#fff6cc" stroke-width="2.500" fill="none" opacity=".22"/>
    <g stroke-width="7" stroke-linecap="round"><path d="${rivets}" stroke="#3c4a38" opacity=".3" transform="translate(1 1.500)"/><path d="${rivets}" stroke="#fff0b8" opacity=".5"/></g>`;
}

/** Gear that is laid into the ground. */
const inlaidGear = (radius: number, toothCount: number, { light, base, dark }: MetalColors): string => {
  // All inlaid gears have teeth of 17 px, so that they can mesh. Radius and tooth count must also
  // keep the same ratio: 116 / 20, 81 / 14, 104 / 18 and 93 / 16 all give about 36 px per tooth
  // along the circumference.
  const path = gearPath(radius, toothCount, 17);
  // The ring at 0.88 of the radius lies outside the holes and the hub at 0.27 inside them, so the
  // floor stays visible through the gear.
  return `<path d="${path}" fill="${base}" fill-rule="evenodd" stroke="${dark}" stroke-width="4" stroke-linejoin="round"/>
    <circle r="${radius * 0.88}" fill="none" stroke="${light}" stroke-width="3.500"/><circle r="${radius * 0.27}" fill="${light}" stroke="${dark}" stroke-width="3"/><circle r="${radius * 0.12}" fill="${dark}"/>`;
};
/**
 * The inlay tones are closer to each other than those of `BRASS` and `COPPER`, so these gears look
 * flat and don't compete with what stands on the ground.
 */
const INLAY_BRASS: MetalColors = { light: '#e3cd8f', base: '#d9c081', dark: '#b59f66' };
const INLAY_COPPER: MetalColors = { light: '#deb888', base: '#d0a573', dark: '#b99468' };
const INLAY_GREEN: MetalColors = { light: '#abcfb0', base: '#98c4a6', dark: '#82ad92' };
/**
 * The first two gears are about 217 px apart, close to 116 + 81 + 17 = 214, where the tips of one
 * reach the feet of the other's teeth. The rotations shift teeth towards gaps. When moving or
 * resizing one of them, adjust its neighbours; the last gear stands alone.
 */
const inlaidGears = `
  ${transform(inlaidGear(116, 20, INLAY_COPPER), { x: 424, y: 452 })}${transform(inlaidGear(81, 14, INLAY_GREEN), { x: 262, y: 596, rotation: 6 })}
  ${transform(inlaidGear(104, 18, INLAY_BRASS), { x: 408, y: 750, rotation: 3 })}${transform(inlaidGear(93, 16, INLAY_GREEN), { x: 190, y: 1140 })}`;

/**
 * Equals the height of a grid cell. As the plates start at y = 200 and the flanges at 240, each
 * flange is 40 px below a line of the grid.
 */
const FLANGE_SPACING = 94;
/**
 * Each flange spans x = -3 to 20, which is 3 px more than the 17 px wide pipe on both sides. The
 * last is at y = 240 + 11 * 94 = 1274, before the pipe ends at 1310.
 */
const flanges = Array.from({ length: 12 }, (_, i) => `M-3 ${240 + i * FLANGE_SPACING}h23`).join('');
/** Copper pipe along the left edge. */
const pipeline = `
  <path d="M22 190V1310" stroke="#3c4a38" stroke-width="10" opacity=".25"/><path d="M8.500 190V1310" stroke="#9a5a44" stroke-width="17"/><path d="M6.500 190V1310" stroke="#c98560" stroke-width="12"/><path d="M4 190V1310" stroke="#ecb08a" stroke-width="3"/>
  <path d="${flanges}" stroke="#6a7a68" stroke-width="11"/><path d="${flanges}" stroke="#93a58c" stroke-width="4" transform="translate(0 -2.500)"/>`;

/** Gear in the ground of the popup's landscape. */
const landscapeGear = transform(inlaidGear(116, 20, INLAY_COPPER), {
  x: 268,
  y: 186,
  scaleX: 1.2,
  scaleY: 0.3,
});

/**
 * Exactly 7 × 5 cells. It extends about 54 px beyond both sides of the 640 px wide battlefield.
 */
const ENEMY_GROUND: Area = { x: -54, y: -190, width: 749, height: 470 };

/**
 * The 79 border heights make 78 steps, which are 13 teeth of six steps each: three points at 8,
 * then three at -6. The extra point ends the border at the height where it began. Without
 * `isBorderSharp`, curves would round off the teeth.
 */
export const clockwork: Biome = {
  seed: 12,
  groundColors: ['#cfb26b', '#d3b770', '#bca262'],
  shadowColor: '#2f4038',
  // The rectangle is the colour of the joints, so it has to be below the plates. Gears and pipes
  // come last, on top of the floor. The right pipe is moved by 623 px instead of mirrored, which
  // keeps its highlight on the left and ends it at 623 + 17 = 640.
  surface: (random) => `
    <rect y="190" width="640" height="1120" fill="#b3a069"/>
    ${platedFloor(random, { x: -1, y: 200, width: 642, height: 1128 }, ['#d2b46c', '#c9ad69', '#d8bd78', '#98c4a6', '#a6c699'])}
    ${inlaidGears}${pipeline}${transform(pipeline, { x: 623 })}`,
  enemyArea: {
    groundColors: ['#2f5a56', '#3c6b64', '#4c7d72'],
    // The opacity belongs to the group, so the finished floor fades as a whole and the ground
    // colours show through plates and joints.
    surface: (random) =>
      `<g opacity=".8">${platedFloor(random, ENEMY_GROUND, ['#44776e', '#4d8277', '#3f6f68'])}</g>`,
    // Teeth of a rack.
    borderHeights: Array.from({ length: 79 }, (_, i) => (i % 6 < 3 ? 8 : -6)),
    isBorderSharp: true,
    ledgeColors: ['#f2cb68', '#8f5f38'],
    houseGroundColors: ['#6a4434', '#bb7a50', '#ffd86a'],
    house: {
      roofCoverColors: ['#8fe0c0', '#3f9484'],
      objects: [
        [boiler, -98, 8, 0.85],
        [gearwork, 94, 10, 0.7],
      ],
    },
  },
  houseGroundColors: ['#7f6a3c', '#f3e6b8', '#d2bd84'],
  sideObjects: {
    drawings: [
      { drawing: copperPipe, inset: 10 },
      { drawing: transform(gearwork, { scale: 0.66 }), inset: 4 },
      { drawing: streetLamp, inset: 11 },
      { drawing: greenPipe, inset: 10 },
      { drawing: transform(boiler, { scale: 0.8 }), inset: 4 },
      { drawing: streetLamp, inset: 11 },
    ],
    spacing: 78,
  },
  largeObjects: [
    [workshop, 90, -60, 1],
    [greenClockTower, 200, -40, 0.9],
    [crane, 310, -50, 0.9],
    [workshop, 440, -60, 1],
    [copperClockTower, 570, -44, 0.9],
    [greenClockTower, 62, 112, 0.74],
    [workshop, 134, 128, 0.74],
    [streetLamp, 192, 138, 0.74],
    [crane, 462, 116, 0.74],
    [copperClockTower, 580, 112, 0.74],
    [gearwork, 514, 142, 0.6],
    [gearwork, 84, 936, 0.9],
    [boiler, 566, 936, 0.95],
  ],
  landscape: {
    skyColors: ['#74b5a6', '#f6e3a6'],
    sunColor: '#fff2bc',
    hillColors: ['#a3b48a', '#829c7c'],
    objects: [
      [cloud(60, 34, 0.36, 0.7), 0, 0],
      [cloud(520, 24, 0.3, 0.6), 0, 0],
      [airship, 436, 36, 0.74],
      [greenClockTower, 16, 122, 0.5],
      [copperClockTower, 290, 124, 0.5],
      [workshop, 250, 130, 0.62],
      [greenClockTower, 404, 128, 0.36],
      [crane, 112, 136, 0.76],
      [landscapeGear, 0, 0],
      [workshop, 484, 150, 1],
      [greenClockTower, 190, 156, 0.86],
      [workshop, 56, 166, 1.05],
      [copperClockTower, 342, 164, 0.84],
      [streetLamp, 392, 180, 1],
      [copperPipe, 136, 192, 1.05],
      [gearwork, 444, 194, 1.1],
      [windUpRobot, 262, 194, 1.15],
      [boiler, 522, 198, 1.05],
    ],
  },
};
