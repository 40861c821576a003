// Oasis on a moonlit night: rows of rose dunes, a pond that mirrors the moon, date palms and the tents of a caravan.

import { draw, transform } from '../svg';
import type { Biome } from './biome';
import { ellipse, type Point } from './ground';
import { starrySky } from './sky';

/**
 * Attributes shared by the ground shadows of the objects, so that these have the same tone. The
 * ellipse that uses it adds its own position and radii.
 */
const SHADOW = 'fill="#4a2a5e" opacity=".32"';

/** Leaf of a palm from the crown at (0, 0) to its tip. */
const palmLeaf = (tipX: number, tipY: number, color: string): string =>
  `<path d="M0 0 Q${tipX * 0.45} ${Math.min(tipY, 0) - 20} ${tipX} ${tipY} Q${tipX * 0.8} ${tipY - 4} ${tipX * 0.72} ${tipY + 3} Q${tipX * 0.62} ${tipY * 0.5 - 6} ${tipX * 0.48} ${tipY * 0.5 + 2} Q${tipX * 0.36} ${tipY * 0.2 - 4} 0 6Z" fill="${color}"/>`;
/**
 * The sign of x decides to which side the bunch hangs: -10 starts the stalk at -4 and ends it at
 * -10. The highlight stays on the left of the fruit for either sign, as the light doesn't change
 * sides.
 */
const dates = (x: number): string =>
  `<path d="M${x * 0.4} 0 Q${x} 2 ${x} 10" stroke="#d98a3e" stroke-width="2.500" fill="none"/><g fill="#f59a3e"><circle cx="${x - 3}" cy="11" r="4"/><circle cx="${x + 3}" cy="12" r="4"/><circle cx="${x}" cy="18" r="4"/></g><circle cx="${x - 4}" cy="10" r="1.500" fill="#ffd98a"/>`;
/**
 * The origin is at the foot, and the group moves the crown to the top of the trunk at -82, where
 * the leaves and dates have their own origin. Four leaves come first, then the dates, then the two
 * widest leaves, which cover the tops of the stalks. A leaf bends upwards before it falls: with
 * its tip at y 26 the control point is at -20, with its tip at -26 it is at -46.
 */
const datePalm = `
  <ellipse cx="12" cy="2" rx="34" ry="7" ${SHADOW}/>
  <path d="M-7 3 Q-1 -40 -4 -82 H5 Q8 -40 8 3 Q0 7 -7 3Z" fill="#b07a72"/><path d="M2 5 Q5 -40 1 -82 H5 Q8 -40 8 3 Q5 5 2 5Z" fill="#754a62"/>
  <path d="M-6 -8 L1 -3 L8 -9 M-4 -22 L2 -17 L8 -23 M-3 -36 L2 -31 L8 -37 M-3 -50 L2 -45 L7 -51 M-3 -64 L1 -59 L6 -65" stroke="#5f3c58" stroke-width="2.500" fill="none"/>
  <g transform="translate(0 -82)">
    ${palmLeaf(40, 26, '#24596c')}${palmLeaf(-38, 28, '#2f7a7c')}${palmLeaf(26, -26, '#2a6a74')}${palmLeaf(-24, -28, '#3f9488')}
    ${dates(-10)}${dates(11)}${palmLeaf(50, 4, '#2f7a7c')}${palmLeaf(-50, 4, '#4faa92')}
    <path d="M-6 -4 Q-22 -18 -40 -4 M-2 -6 Q-10 -22 -19 -24 M6 -4 Q20 -14 32 -6" stroke="#a5e0b8" stroke-width="3" stroke-linecap="round" fill="none"/>
  </g>`;

/**
 * The colours that differ between tents. The flag, the lit entrance and the shade on the roof are
 * fixed in the drawing, so they look the same in each tent.
 */
interface TentColors {
  /**
   * Used for the wall and for the roof beneath its stripes.
   */
  base: string;
  /**
   * Covers the right part of the wall. The roof doesn't use it: its shade is a transparent violet
   * layer, which also darkens the stripes.
   */
  dark: string;
  /**
   * Used for the stripes on wall and roof and for the two curtains at the entrance.
   */
  stripe: string;
}
/** Round tent with warm light inside. */
const tent = ({ base, dark, stripe }: TentColors): string => `
  <ellipse cx="10" cy="3" rx="60" ry="10" ${SHADOW}/><path d="M0 -78 V-94" stroke="#6a4060" stroke-width="3.500" stroke-linecap="round"/><path d="M1 -95 L20 -89 L1 -83Z" fill="#ffc24e"/>
  <path d="M-42 2 V-36 H42 V2 Q0 11 -42 2Z" fill="${base}"/><path d="M18 6 V-36 H42 V2 Q30 5 18 6Z" fill="${dark}"/>
  <path d="M-33 4 V-34 M33 4 V-34" stroke="${stripe}" stroke-width="7"/>
  <ellipse cx="-4" cy="9" rx="34" ry="7" fill="#ffc46a" opacity=".4"/><path d="M-20 7 Q-20 -20 0 -36 Q20 -20 20 7 Q0 10 -20 7Z" fill="#ffb548"/><path d="M-10 8 Q-10 -10 0 -22 Q10 -10 10 8 Q0 9.500 -10 8Z" fill="#ffe9a0"/>
  <path d="M-22 7 Q-27 -16 0 -38 Q-10 -12 -13 8Z" fill="${stripe}"/><path d="M22 7 Q27 -16 0 -38 Q10 -12 13 8Z" fill="${stripe}"/>
  <path d="M-52 -32 Q-14 -48 0 -82 Q14 -48 52 -32 L46 -24 L36 -29 L25 -21 L13 -27 L0 -20 L-13 -27 L-25 -21 L-36 -29 L-46 -24Z" fill="${base}"/>
  <path d="M0 -82 Q-10 -46 -36 -29 L-25 -21 L-13 -27 Q-4 -50 0 -82Z M0 -82 Q4 -50 13 -27 L25 -21 L36 -29 Q10 -46 0 -82Z" fill="${stripe}"/>
  <path d="M0 -82 Q14 -48 52 -32 L46 -24 L36 -29 L25 -21 L13 -27 Q10 -56 0 -82Z" fill="#3a1c58" opacity=".26"/><circle cy="-82" r="4" fill="#ffc24e"/>`;
/**
 * Built once and used at the side, among the large objects and in the landscape, with the scale
 * set there.
 */
const violetTent = tent({ base: '#fff0dc', dark: '#c9a8bc', stripe: '#8a5cc0' });
/**
 * Same shape as the violet tent, so the two can be exchanged in the lists without changing the
 * positions.
 */
const tealTent = tent({ base: '#ffe2b4', dark: '#d0a09c', stripe: '#2f9aa4' });

/** Clay house with a blue dome. */
const domedHouse = `
  <ellipse cx="10" cy="3" rx="60" ry="10" ${SHADOW}/>
  <path d="M20 2 V-58 H44 V2Z" fill="#efd2d0"/><path d="M35 2 V-58 H44 V2Z" fill="#a87e9e"/><path d="M18 -58 H46 V-64 H18Z" fill="#fff2e4"/><path d="M22 -64 Q20 -78 32 -86 Q44 -78 42 -64Z" fill="#4fa6ba"/><path d="M33 -64 Q38 -76 32 -86 Q44 -78 42 -64Z" fill="#2f6f96"/><path d="M32 -86 V-94" stroke="#ffc24e" stroke-width="3" stroke-linecap="round"/>
  <path d="M-48 3 V-40 H26 V3 Q-10 9 -48 3Z" fill="#fbe8dc"/><path d="M6 6 V-40 H26 V3 Q16 5 6 6Z" fill="#bf98b2"/><path d="M-52 -46 H30 V-39 H-52Z" fill="#fffaf0"/><path d="M6 -46 H30 V-39 H6Z" fill="#d8b4c2"/>
  <path d="M-38 -46 Q-42 -66 -11 -80 Q20 -66 16 -46Z" fill="#5bb4c4"/><path d="M-4 -46 Q4 -66 -11 -80 Q20 -66 16 -46Z" fill="#33789e"/><path d="M-30 -54 Q-29 -64 -18 -70" stroke="#c0f0ea" stroke-width="4" stroke-linecap="round" fill="none"/><path d="M-11 -80 V-90" stroke="#ffc24e" stroke-width="3.500" stroke-linecap="round"/>
  <path d="M-20 6 V-16 Q-20 -25 -11 -30 Q-2 -25 -2 -16 V6Z" fill="#7a4668"/><path d="M-16 6.500 V-14 Q-16 -20 -11 -24 Q-6 -20 -6 -14 V6.500Z" fill="#ffc95e"/>
  <path d="M-41 -12 V-22 Q-36 -32 -31 -22 V-12Z M9 -12 V-22 Q14 -32 19 -22 V-12Z M28 -36 V-44 Q32 -52 36 -44 V-36Z" fill="#ffd478"/>`;

/**
 * The camel faces left. Its far legs come first in a darker colour, then the near ones, and the
 * body covers the tops of both pairs. The neck is a thick stroke that starts inside the body and
 * ends beneath the head, so those three have to move together. The rug follows the body, as it
 * lies over the hump.
 */
const camel = `
  <ellipse cx="6" cy="2" rx="42" ry="7" ${SHADOW}/>
  <path d="M-14 -24 V1 M24 -24 V1" stroke="#a0646a" stroke-width="7" stroke-linecap="round"/><path d="M-20 -24 V2 M17 -24 V2" stroke="#e2a684" stroke-width="7" stroke-linecap="round"/>
  <path d="M30 -34 Q37 -28 34 -16" stroke="#a0646a" stroke-width="3.500" stroke-linecap="round" fill="none"/>
  <path d="M-26 -28 Q-28 -42 -12 -44 Q-6 -46 -2 -58 Q4 -66 10 -58 Q14 -46 24 -44 Q34 -38 30 -24 Q14 -16 -8 -18 Q-22 -18 -26 -28Z" fill="#e9b08c"/><path d="M8 -60 Q14 -46 24 -44 Q34 -38 30 -24 Q18 -18 6 -18 Q18 -36 8 -60Z" fill="#b87874"/>
  <path d="M-20 -32 Q-36 -26 -37 -42 V-58" stroke="#e9b08c" stroke-width="10" stroke-linecap="round" stroke-linejoin="round" fill="none"/>
  <path d="M-33 -68 Q-30 -58 -38 -55 L-52 -55 Q-57 -58 -53 -63 L-43 -69 Q-37 -72 -33 -68Z" fill="#e9b08c"/><path d="M-36 -70 L-32 -76 L-31 -67Z" fill="#b87874"/><circle cx="-43" cy="-63" r="1.900" fill="#3a1c48"/><path d="M-52 -57 H-46" stroke="#8a4e5c" stroke-width="1.800" stroke-linecap="round"/>
  <path d="M-10 -44 Q-4 -47 -2 -56 Q4 -64 10 -56 Q13 -47 20 -44 L17 -24 L11 -28 L5 -22 L-1 -28 L-8 -23Z" fill="#d8486a"/><path d="M-8 -38 Q4 -32 18 -38" stroke="#ffc24e" stroke-width="3.500" fill="none"/><path d="M-36 -50 H-42" stroke="#d8486a" stroke-width="4"/>`;

/** Brass lantern with patterned windows. */
const brassLantern = `
  <circle cy="-19" r="32" fill="#ffb45a" opacity=".18"/><circle cy="-19" r="20" fill="#ffd07a" opacity=".28"/><ellipse cx="4" cy="1" rx="16" ry="5" ${SHADOW}/>
  <path d="M-10 1 L-7 -5 H7 L10 1 Q0 5 -10 1Z" fill="#c47a44"/><path d="M-8 -5 L-13 -18 L-8 -30 H8 L13 -18 L8 -5Z" fill="#ffe08a"/><path d="M3 -5 L5 -18 L3 -30 H8 L13 -18 L8 -5Z" fill="#f0a048"/>
  <path d="M-3 -5 L-5 -18 L-3 -30 M-13 -18 H13" stroke="#b5683e" stroke-width="2.500" fill="none"/><path d="M-11 -29 Q-4 -34 0 -44 Q4 -34 11 -29Z" fill="#e5a04e"/><path d="M2 -29 Q4 -36 0 -44 Q4 -34 11 -29Z" fill="#a8603e"/><circle cy="-47" r="3.500" fill="none" stroke="#e5a04e" stroke-width="2.500"/>`;

/** Cushions on a carpet, with a pot of tea. */
const teaCarpet = `
  <path d="M-38 4 L-28 -12 H32 L40 4Z" fill="#b83a62"/><path d="M-31 1 L-24 -9 H28 L33 1Z" fill="none" stroke="#ffc24e" stroke-width="2.500"/><path d="M-38 6 H40" stroke="#ffe0b0" stroke-width="4" stroke-dasharray="2.500 3"/>
  <path d="M-30 -8 Q-32 -22 -20 -22 Q-8 -24 -8 -10 Q-18 -4 -30 -8Z" fill="#35a0a8"/><path d="M-14 -22.500 Q-8 -20 -8 -10 Q-12 -7.500 -17 -7 Q-12 -14 -14 -22.500Z" fill="#23707e"/>
  <path d="M-2 -2 Q-6 -12 2 -16 H10 Q18 -12 14 -2 Q6 1 -2 -2Z" fill="#ffd06a"/><path d="M8 0 Q12 -8 8 -16 H10 Q18 -12 14 -2 Q11 0 8 0Z" fill="#c98240"/><path d="M-2 -6 L-9 -13 M2 -17 Q6 -22 10 -17" stroke="#ffd06a" stroke-width="3" stroke-linecap="round" fill="none"/>
  <circle cx="24" cy="-3" r="3.500" fill="#ffe9c8"/>`;

/** Shrub with flowers that open at night. */
const desertShrub = `
  <ellipse cx="5" cy="1" rx="24" ry="6" ${SHADOW}/>
  <path d="M0 2 Q-14 -8 -26 -12 Q-20 4 0 4 Q-14 -18 -14 -32 Q0 -20 1 2 Q4 -20 18 -30 Q18 -10 3 4 Q16 -8 28 -8 Q20 6 0 5Z" fill="#3f9488"/><path d="M1 2 Q4 -20 18 -30 Q18 -10 3 4 Q16 -8 28 -8 Q20 6 0 5Z" fill="#2a6a74"/>
  <g fill="#fff0d8"><circle cx="-14" cy="-32" r="4.500"/><circle cx="18" cy="-30" r="4.500"/><circle cx="-25" cy="-12" r="3.500"/><circle cx="27" cy="-9" r="3.500"/></g><g fill="#ff9aa8"><circle cx="-14" cy="-32" r="2"/><circle cx="18" cy="-30" r="2"/></g>`;

/**
 * The two ponds share their shape and differ in these colours: pale ones for the battlefield, deep
 * blues for the landscape.
 */
interface PondColors {
  /**
   * Fills the largest ellipse, of which a rim of 5 to 7 px stays visible above and below the
   * water.
   */
  shore: string;
  /**
   * Shows mainly along the far edge. The shallow water lies 4 px lower, which leaves about 9 px of
   * this colour at the top and 1 px at the bottom.
   */
  deep: string;
  /**
   * Fills the inner ellipse, on which the moon and most of the ripples lie.
   */
  shallow: string;
  /**
   * Used for the mirror image and, slightly transparent, for the ripples, so that they look lit by
   * the same moon.
   */
  moon: string;
}
/** Pond of 208 × 80 px with the mirror image of the moon. */
const moonPond = ({ shore, deep, shallow, moon }: PondColors): string => `
  ${ellipse(0, 4, 104, 39, '#9a6486', 0.6)}${ellipse(0, 0, 104, 39, shore)}${ellipse(0, 1, 94, 33, deep)}${ellipse(0, 5, 88, 28, shallow)}
  ${ellipse(0, 2, 27, 9, moon)}<path d="M-30 15 H26 M-18 22 H18 M-70 -2 H-44 M46 -6 H72 M40 14 H64" stroke="${moon}" stroke-width="3" stroke-linecap="round" opacity=".7"/>`;

/**
 * The colours for one set of rows. The battlefield and the enemy area each pass their own.
 */
interface DuneColors {
  /**
   * Colour of the 3 px line along the top edge. It comes last in a row, so it also runs over the
   * edge of the steep sides.
   */
  crest: string;
  /**
   * First colour of the gradient. duneRow doesn't read it, but gets the finished gradient as its
   * fill.
   */
  light: string;
  /**
   * Second colour of the gradient and also the flat colour of the steep sides.
   */
  dark: string;
}
/** Distance in px between two rows of dunes. */
const DUNE_SPACING = 88;
/**
 * Must equal the length of one dune in the crest path, 210 px of rise plus 130 px of fall. The
 * steep sides and the sideways shift of the rows rely on it. Three dunes make a row of 1020 px, so
 * a row shifted by the full 340 px to the left still reaches x 680.
 */
const DUNE_WIDTH = 340;
/** Row of dunes, which rise slowly and fall steeply. Their steep sides are in the shade. */
const duneRow = (height: number, { crest, dark }: DuneColors, fill: string): string => {
  // The steps are relative, and a dune ends at the level where it began, so repeating the text
  // three times joins the dunes without a gap. The s command mirrors the last control point, which
  // is level with the crest, and so keeps the top smooth. Only the inner text is repeated, not the
  // starting M0 0.
  const crestPath = `M0 0${`c90 ${-height * 0.1} 150 ${-height} 210 ${-height}s60 ${height} 130 ${height}`.repeat(3)}`;
  // Each shape starts on a crest, at 210, 550 and 890, and follows the same falling curve as the
  // crest path, so the two must be changed together. It then runs back below the foot and up
  // again. The steps add up to zero: 130 - 150 + 20 across, and the 35.2 px added below the foot
  // are taken off on the way up. That ends it exactly where it started.
  const steepSides = [0, 1, 2].map(
    (i) =>
      `M${i * DUNE_WIDTH + 210} ${-height}c60 0 60 ${height} 130 ${height}q-90 4 -150 ${DUNE_SPACING * 0.4}q50 ${-height * 0.9} 20 ${-height - DUNE_SPACING * 0.4}Z`,
  );
  // Each row reaches below the crest of the next one.
  return `<path d="${crestPath}v${DUNE_SPACING + 4}H0Z" fill="${fill}"/><path d="${steepSides.join('')}" fill="${dark}"/><path d="${crestPath}" fill="none" stroke="${crest}" stroke-width="3"/>`;
};
/**
 * Stacks rows from top to bottom, 88 px apart. The number is rounded up, so the last row reaches
 * past bottom: 230 to 1330 gives 13 rows, the last with its foot at 1286. The caller has to accept
 * this overlap at the lower edge.
 */
const duneRows = (top: number, bottom: number, colors: DuneColors): string =>
  draw((defs) => {
    // One gradient serves the whole set. It is made inside the callback, since defs is available
    // there. The rows below take heights of 34, 58, 50 and 42 px in turn, and shifts of -340,
    // -203, -66 and -269 px for the first four. As 137 and 340 have no common divisor, a shift
    // doesn't return until 340 rows later.
    const gradient = defs.gradient(colors.light, colors.dark);
    // The remainders vary the rows, so that neighbours aren't parallel.
    const rows = Array.from({ length: Math.ceil((bottom - top) / DUNE_SPACING) }, (_, i) =>
      transform(duneRow(34 + ((i * 7) % 4) * 8, colors, gradient), {
        x: ((i * 137) % DUNE_WIDTH) - DUNE_WIDTH,
        y: top + i * DUNE_SPACING,
      }),
    );
    // The order from top to bottom matters: each row covers the lower part of the one before it.
    // Reversed, the fills would hide the crests of the rows in front.
    return rows.join('');
  });

/** Carpet seen from above. */
const carpet = (color: string): string => `
  <path d="M-62 -36 V36 M62 -36 V36" stroke="#e6c2be" stroke-width="8" stroke-dasharray="3 4"/><rect x="-60" y="-38" width="120" height="76" fill="${color}"/><rect x="-52" y="-31" width="104" height="62" fill="none" stroke="#e2b8b2" stroke-width="4"/>
  <path d="M0 -22 L36 0 L0 22 L-36 0Z" fill="#e2b8b2"/><path d="M0 -12 L20 0 L0 12 L-20 0Z" fill="${color}"/><path d="M-44 -23 h12 l-12 9Z M44 -23 h-12 l12 9Z M-44 23 h12 l-12 -9Z M44 23 h-12 l12 -9Z" fill="#e2b8b2"/>`;
/**
 * The position is the centre of the carpet, because carpet draws around the origin, and it is also
 * the point around which the carpet turns. The colours are muted, so that the carpets stay part of
 * the ground.
 */
const CARPETS: [color: string, position: Point, rotation: number][] = [
  ['#bd869f', [150, 420], -14],
  ['#ae92b8', [500, 730], 12],
  ['#bd869f', [170, 1090], 8],
];

/**
 * Both surfaces here ignore the random function, so the ground is the same whatever the seed. The
 * side objects have one drawing for both sides, without a rightDrawing. Their inset varies with
 * their width: the wide tents have -12, the narrow lanterns 16. In the landscape the sky comes
 * first, at 0, 0, ahead of the objects that belong in front of it.
 */
export const moonOasis: Biome = {
  seed: 16,
  groundColors: ['#d0a0ac', '#d3a4ae', '#c696a6'],
  shadowColor: '#553068',
  // The dunes fill the ground, so they have to come before the pond and the carpets, or they would
  // cover them. At scale 1.3 the pond is about 270 px wide and reaches from x 295 to 565. The
  // carpets lie above and below it.
  surface: () => `${duneRows(230, 1330, { crest: '#e6bcc0', light: '#d9acb5', dark: '#c494a6' })}
    ${transform(moonPond({ shore: '#e4bcbc', deep: '#9c96c6', shallow: '#a9a5d2', moon: '#f2dcd4' }), { x: 430, y: 520, scale: 1.3 })}
    ${CARPETS.map(([color, [x, y], rotation]) => transform(carpet(color), { x, y, rotation, scale: 0.85 })).join('')}`,
  enemyArea: {
    groundColors: ['#5c4484', '#7a558f', '#966a9a'],
    // The height of 410 px gives five rows. The last has its foot at 202 and its fill reaches down
    // to 294. The colours are darker than on the battlefield, in keeping with the ground colours
    // of this area.
    surface: () => duneRows(-150, 260, { crest: '#b088b8', light: '#946a9e', dark: '#73508a' }),
    borderHeights: [-10, 4, 16, 8, -12, -14, 0, 14, 10, -8, -10],
    ledgeColors: ['#ffdccb', '#7c4a78'],
    houseGroundColors: ['#503468', '#8f6488', '#ffc46a'],
    house: {
      roofCoverColors: ['#ffdcc8', '#d08a9c'],
      objects: [
        [brassLantern, -94, 8, 0.9],
        [teaCarpet, 100, 10, 0.9],
      ],
    },
  },
  houseGroundColors: ['#8f5a7c', '#ffe6d4', '#e8bcb0'],
  sideObjects: {
    drawings: [
      { drawing: datePalm, inset: 2 },
      { drawing: violetTent, inset: -12 },
      { drawing: brassLantern, inset: 16 },
      { drawing: desertShrub, inset: 8 },
      { drawing: datePalm, inset: 0 },
      { drawing: tealTent, inset: -12 },
      { drawing: brassLantern, inset: 16 },
      { drawing: desertShrub, inset: 10 },
    ],
    spacing: 72,
  },
  largeObjects: [
    [datePalm, 70, -60, 1.1],
    [domedHouse, 190, -50, 1],
    [datePalm, 320, -60, 1.1],
    [violetTent, 440, -50, 1],
    [datePalm, 560, -60, 1.1],
    [domedHouse, 96, 108, 0.9],
    [datePalm, 184, 98, 0.9],
    [camel, 150, 140, 0.8],
    [tealTent, 474, 104, 0.85],
    [datePalm, 596, 104, 1],
    [violetTent, 554, 138, 0.85],
    [camel, 90, 934, 1],
    [teaCarpet, 566, 936, 1],
  ],
  landscape: {
    skyColors: ['#3a2a78', '#ffb0a0'],
    sunColor: '#fff0d8',
    hillColors: ['#a66f98', '#bd839c'],
    objects: [
      [starrySky(72), 0, 0],
      [datePalm, 172, 126, 0.7],
      [domedHouse, 370, 126, 0.85],
      [datePalm, 300, 128, 0.75],
      [datePalm, 436, 128, 0.8],
      [moonPond({ shore: '#f2c4b8', deep: '#4a5aa6', shallow: '#6478c0', moon: '#fff2d8' }), 236, 164, 1.05],
      [violetTent, 92, 146, 1],
      [datePalm, 30, 170, 1.25],
      [tealTent, 486, 164, 1.15],
      [camel, 386, 197, 1],
      [brassLantern, 446, 200, 1],
      [teaCarpet, 118, 194, 1.2],
      [desertShrub, 306, 204, 1],
      [datePalm, 538, 200, 1.35],
    ],
  },
};
