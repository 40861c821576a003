// Haunted graveyard in the mist: carved pumpkins, crooked tombstones, a chapel and friendly ghosts.

import { radialGlow } from '../light';
import { PAW } from '../paw';
import { tuft } from '../scenery';
import { type DefsBuilder, draw, transform } from '../svg';
import type { Biome } from './biome';
import { ellipse, GROUND_AREA, type Point, placeRandomly, scatter } from './ground';
import { starrySky } from './sky';

const SHADOW = 'fill="#2c3048" opacity=".32"';

const GRIN =
  'M-13 -14 L-8 -21 L-3 -14Z M3 -14 L8 -21 L13 -14Z M-14 -10 Q0 -6 14 -10 Q11 -1 5 0 L3 -4 L-1 0 Q-10 0 -14 -10Z';
const SURPRISE =
  'M-12 -16 a4 4.500 0 1 0 8 0 a4 4.500 0 1 0 -8 0 M4 -16 a4 4.500 0 1 0 8 0 a4 4.500 0 1 0 -8 0 M-5 -5 a5 4.500 0 1 0 10 0 a5 4.500 0 1 0 -10 0';
const SMILE =
  'M-13 -14 Q-8 -23 -3 -14 Q-8 -17 -13 -14Z M3 -14 Q8 -23 13 -14 Q8 -17 3 -14Z M-12 -9 H-6 V-6 H-1 V-9 H12 Q8 1 0 1 Q-8 1 -12 -9Z';
/** Carved pumpkin with a light inside, 44 px wide. */
const pumpkin = (face: string): string => `
  ${transform(radialGlow('#ff9d3c', 42, 0.5), { y: -13 })}
  <ellipse cx="4" cy="2" rx="23" ry="5" ${SHADOW}/>
  <path d="M-2 -27 Q-3 -35 4 -39 L9 -35 Q4 -33 4 -27Z" fill="#7d9a4c"/>
  <path d="M-22 -13 Q-22 -28 -10 -29 Q0 -32 10 -29 Q22 -28 22 -13 Q22 2 10 3 Q0 5 -10 3 Q-22 2 -22 -13Z" fill="#ff8f30"/><path d="M10 -29 Q22 -28 22 -13 Q22 2 10 3 Q18 -13 10 -29Z" fill="#cf561f"/>
  <path d="M-10 -28 Q-18 -13 -10 2 M-2 -30 Q-5 -26 -5 -23" stroke="#de6a20" stroke-width="2.500" fill="none"/><path d="M-18 -17 Q-17 -24 -12 -25" stroke="#ffcf8c" stroke-width="3.500" stroke-linecap="round" fill="none"/>
  <path d="${face}" fill="#8a2f1c" transform="translate(-.8 -1.200)"/><path d="${face}" fill="#fff3a0"/>`;
const [grinningPumpkin, surprisedPumpkin, smilingPumpkin] = [GRIN, SURPRISE, SMILE].map(pumpkin);
const pumpkinPile = `${transform(surprisedPumpkin, { x: -16, y: -8, scale: 0.8 })}${transform(smilingPumpkin, { x: 19, y: -5, scale: 0.7 })}${transform(grinningPumpkin, { x: 1, y: 3 })}`;

/** Motifs on stones, centred on the origin and up to 34 px wide. */
const MOON = '<path d="M4 -12 A12 12 0 1 0 11 6 A10 10 0 0 1 4 -12Z"/>';
const LARGE_PAW = transform(PAW, { scale: 1.6 });
const FISHBONE =
  '<path d="M-10 -1.500 H8 V1.500 H-10Z M-8 -6 H-5 L-2 6 H-5Z M-1 -7 H2 L5 7 H2Z M6 -6 Q14 -4 14 0 Q14 4 6 6Z M-8 0 L-14 -6 V6Z"/>';
const BAT =
  '<path d="M0 -3 L-3 -8 L-4 -3 Q-10 -10 -17 -7 Q-13 -3 -14 3 Q-9 -1 -6 4 Q-3 2 0 7 Q3 2 6 4 Q9 -1 14 3 Q13 -3 17 -7 Q10 -10 4 -3 L3 -8Z"/>';

/** Crooked tombstone. `lean` is in degrees. */
const tombstone = (motif: string, lean: number): string => `
  <ellipse cx="6" cy="2" rx="25" ry="6" ${SHADOW}/>
  ${transform(
    `<path d="M-13 4 V-31 Q-12 -47 5 -47 Q21 -46 21 -31 V4Z" fill="#5d647e"/><path d="M-17 4 V-31 Q-17 -47 0 -47 Q17 -47 17 -31 V4Z" fill="#a3abc0"/>
    <path d="M-13 -30 Q-13 -42 -2 -43" stroke="#dde2ec" stroke-width="3.500" stroke-linecap="round" fill="none"/>
    <g fill="#6b728c">${transform(motif, { y: -27, scale: 0.78 })}</g><path d="M-9 -11 H9" stroke="#6b728c" stroke-width="3" stroke-linecap="round"/><path d="M17 -22 L10 -17 L13 -12" stroke="#6b728c" stroke-width="2" fill="none"/>`,
    { rotation: lean },
  )}
  <path d="M-24 4 Q-22 -6 -12 -4 Q-4 -9 4 -3 Q14 -8 18 -2 Q26 -2 26 4 Q0 10 -24 4Z" fill="#7f9687"/><path d="M-18 1 Q-16 -2 -11 -1" stroke="#b4c7b0" stroke-width="3" stroke-linecap="round" fill="none"/>`;
const moonStone = tombstone(MOON, -7);
const pawStone = tombstone(LARGE_PAW, 6);
const fishStone = tombstone(FISHBONE, -4);

const blackCat = `
  <path d="M10 -2 Q24 -2 22 -14 Q21 -20 16 -18" stroke="#3a3448" stroke-width="5" stroke-linecap="round" fill="none"/><path d="M-11 0 Q-13 -18 -2 -20 Q12 -18 12 0Z" fill="#3a3448"/>
  <path d="M-15 -34 L-13 -21 Q-13 -14 -2 -14 Q9 -14 9 -21 L11 -34 L3 -29 H-7Z" fill="#4b4460"/><circle cx="-7" cy="-23" r="3.500" fill="#ffe070"/><circle cx="3" cy="-23" r="3.500" fill="#ffe070"/><path d="M-7 -25 v4 M3 -25 v4" stroke="#2c2438" stroke-width="1.800"/>`;
const catOnTombstone = `${tombstone(LARGE_PAW, 0)}${transform(blackCat, { x: 1, y: -45, scale: 0.9 })}`;

const bareTree = `
  <ellipse cx="8" cy="2" rx="30" ry="7" ${SHADOW}/>
  <g fill="none" stroke-linecap="round" stroke-linejoin="round">
    <path d="M4 -44 Q20 -62 36 -58 Q48 -54 44 -44 Q39 -38 35 -44 M-4 -50 Q-20 -62 -34 -54 Q-42 -48 -37 -41 M2 -64 Q8 -86 24 -88 Q34 -87 32 -79 M-2 -66 Q-8 -88 -24 -86 Q-32 -84 -29 -77" stroke="#4f4860" stroke-width="6"/>
    <path d="M20 -59 L28 -72 M-18 -58 L-28 -70 M-8 -78 L-6 -92" stroke="#4f4860" stroke-width="4"/>
  </g>
  <path d="M-18 4 Q-8 -4 -9 -28 Q-10 -48 -5 -72 L3 -72 Q7 -50 8 -28 Q9 -6 20 3 Q8 3 4 0 Q0 8 -5 1 Q-10 6 -18 4Z" fill="#5d5570"/><path d="M2 1 Q4 -30 1 -72 H3 Q7 -50 8 -28 Q9 -6 20 3 Q8 3 4 0Z" fill="#3f394e"/>
  <path d="M-6 -14 Q-5 -34 -3 -52" stroke="#8d86a2" stroke-width="3" stroke-linecap="round" fill="none"/><ellipse cx="0" cy="-30" rx="3.500" ry="5.500" fill="#332d42"/>`;
const treeWithPumpkins = `${bareTree}<path d="M-37 -42 V-34 M41 -42 V-30" stroke="#7d9a4c" stroke-width="2"/>${transform(pumpkin(SMILE), { x: -37, y: -20, scale: 0.42 })}${transform(pumpkin(GRIN), { x: 41, y: -14, scale: 0.48 })}`;

/** Ghost that floats above its shadow. */
const ghost = `
  ${transform(radialGlow('#e8f4ff', 46, 0.45), { y: -34 })}<ellipse cx="4" cy="2" rx="18" ry="4" ${SHADOW}/>
  <path d="M-17 -34 Q-28 -34 -28 -44 Q-22 -46 -16 -42Z" fill="#ffffff"/>
  <path d="M-19 -14 V-40 Q-18 -63 1 -63 Q20 -62 20 -40 V-16 Q18 -5 11 -12 Q6 -2 0 -11 Q-7 -3 -11 -11 Q-18 -5 -19 -14Z" fill="#ffffff"/><path d="M9 -61.500 Q20 -57 20 -40 V-16 Q18 -5 11 -12 Q10 -9 8 -7 Q14 -34 9 -61.500Z" fill="#c5cfe6"/>
  <ellipse cx="-9" cy="-44" rx="3.500" ry="5" fill="#3a3448"/><ellipse cx="5" cy="-44" rx="3.500" ry="5" fill="#3a3448"/><path d="M-10 -46 h.1 M4 -46 h.1" stroke="#ffffff" stroke-width="2.500" stroke-linecap="round"/>
  <path d="M-6 -36 H2 Q1 -29 -2 -29 Q-5 -29 -6 -36Z" fill="#c8484c"/><ellipse cx="-14" cy="-37" rx="3.500" ry="2.200" fill="#ffb49a"/><ellipse cx="10" cy="-37" rx="3.500" ry="2.200" fill="#ffb49a"/>`;
const ghostWithPumpkin = `${ghost}${transform(grinningPumpkin, { x: 29, y: -10, scale: 0.56 })}<path d="M14 -33 Q24 -37 30 -31" stroke="#e6ebf6" stroke-width="8" stroke-linecap="round" fill="none"/>`;

const chapel = `
  <ellipse cx="8" cy="4" rx="56" ry="9" ${SHADOW}/>
  <path d="M-44 2 V-30 H-30 V4Z M30 4 V-30 H44 V2Z" fill="#9aa1b8"/><path d="M36 3.500 V-30 H44 V2Z" fill="#6b728c"/><path d="M-47 -29 L-30 -42 V-29Z M30 -29 V-42 L47 -29Z" fill="#514c68"/>
  <path d="M-34 4 V-44 L0 -80 L34 -44 V4 Q0 11 -34 4Z" fill="#c9cfdd"/><path d="M14 7.500 V-65 L34 -44 V4 Q24 6.500 14 7.500Z" fill="#8d94ae"/>
  <path d="M-30 -8 h9 M-26 -20 h8 M20 -12 h9 M-24 -38 h7 M19 -32 h8" stroke="#7d849e" stroke-width="4" stroke-linecap="round" opacity=".5"/>
  <path d="M-12 -72 V-104 H12 V-72Z" fill="#c9cfdd"/><path d="M5 -72 V-104 H12 V-72Z" fill="#8d94ae"/><path d="M-7 -78 V-93 Q0 -101 7 -93 V-78Z" fill="#4a4560"/><path d="M-5 -82 Q-4 -84 -4 -88 Q-3 -92 0 -92 Q3 -92 4 -88 Q4 -84 5 -82Z" fill="#ffc95a"/><circle cy="-81" r="2" fill="#d98a30"/>
  <path d="M-41 -38 L0 -82 L41 -38 L35 -33 L0 -70 L-35 -33Z" fill="#6a6486"/><path d="M0 -82 L41 -38 L35 -33 L0 -70Z" fill="#474260"/><path d="M-34 -40 L-6 -70" stroke="#a49ebe" stroke-width="3" stroke-linecap="round"/>
  <path d="M-18 -101 L0 -136 L18 -101 Q0 -95 -18 -101Z" fill="#6a6486"/><path d="M4 -98 L0 -136 L18 -101 Q11 -98.500 4 -98Z" fill="#474260"/><path d="M0 -134 V-146" stroke="#474260" stroke-width="3"/><g fill="#ffd86a">${transform(MOON, { y: -152, scale: 0.7 })}</g>
  <circle cy="-46" r="12" fill="#6b728c"/><circle cy="-46" r="9" fill="#ffb24a"/><path d="M0 -55 V-37 M-9 -46 H9" stroke="#6b728c" stroke-width="2.500"/>
  <path d="M-13 8 V-14 Q-12 -27 0 -29 Q12 -27 13 -14 V8 Q0 9.500 -13 8Z" fill="#5a4652"/><path d="M-8 8 V-13 Q-7 -21 0 -23 Q7 -21 8 -13 V8Z" fill="#ffcf6a"/><path d="M0 -22 V8" stroke="#c9783c" stroke-width="2"/>`;

/** Spiked bars of an iron fence. */
const bars = (positions: number[], height: number): string =>
  `<path d="${positions.map((x) => `M${x} 2V${-height}`).join('')}" stroke="#4a4a62" stroke-width="3.500"/><path d="${positions.map((x) => `M${x - 4} ${-height}L${x} ${-height - 9}L${x + 4} ${-height}Z`).join('')}" fill="#4a4a62"/>`;
const fence = `<ellipse cx="4" cy="2" rx="30" ry="5" ${SHADOW}/>${bars([-22, -11, 0, 11, 22], 32)}<path d="M-28 -8 H28 M-28 -25 H28" stroke="#6a6a86" stroke-width="4" stroke-linecap="round"/>`;

const pillar = (face: string): string => `
  <ellipse cx="5" cy="2" rx="18" ry="5" ${SHADOW}/>
  <path d="M-11 2 V-38 H11 V2 Q0 6 -11 2Z" fill="#b4bbcd"/><path d="M4 4.500 V-38 H11 V2 Q8 3.500 4 4.500Z" fill="#747b96"/><path d="M-7 -12 h7 M-4 -24 h6" stroke="#8d94ae" stroke-width="3.500" stroke-linecap="round"/>
  <path d="M-15 -38 V-45 H15 V-38Z M-14 4 V-5 H14 V4 Q0 7 -14 4Z" fill="#cdd3e0"/><path d="M5 -38 V-45 H15 V-38Z M5 5.500 V-5 H14 V4Z" fill="#858ca6"/>${transform(pumpkin(face), { y: -47, scale: 0.68 })}`;
/** Open gate between two pillars with pumpkins. */
const gate = `
  ${bars([-30, -21, 21, 30], 44)}<path d="M-38 -10 H-18 M-38 -36 H-18 M18 -10 H38 M18 -36 H38" stroke="#6a6a86" stroke-width="4"/>
  <path d="M-42 -46 Q-36 -88 0 -90 Q36 -88 42 -46 M-36 -60 Q-24 -78 0 -79 Q24 -78 36 -60" stroke="#4a4a62" stroke-width="5" fill="none"/><path d="M-24 -82 V-72 M-12 -88 V-77 M12 -88 V-77 M24 -82 V-72" stroke="#4a4a62" stroke-width="3.500"/>
  <g fill="#ff9d3c">${transform(BAT, { y: -96, scale: 1 })}</g>${transform(pillar(GRIN), { x: -44 })}${transform(pillar(SMILE), { x: 44 })}`;

const candle = (x: number, y: number, height: number): string =>
  `<path d="M${x - 4} ${y} V${y - height} H${x + 4} V${y} Q${x} ${y + 3} ${x - 4} ${y}Z" fill="#fff4dc"/><path d="M${x + 1} ${y + 1.5} V${y - height} H${x + 4} V${y}Z" fill="#d8c0b0"/><path d="M${x} ${y - height - 12} Q${x + 5} ${y - height - 5} ${x} ${y - height - 1} Q${x - 5} ${y - height - 5} ${x} ${y - height - 12}Z" fill="#ffb03c"/>`;
const candles = `${transform(radialGlow('#ffc46a', 30, 0.5), { y: -20 })}<ellipse cx="3" cy="1" rx="18" ry="5" ${SHADOW}/><path d="M-17 1 Q-14 -6 0 -6 Q15 -6 18 1 Q0 8 -17 1Z" fill="#8d94ae"/>${candle(-1, -2, 19)}${candle(-10, 0, 10)}${candle(9, 1, 12)}`;

const bats = (positions: [x: number, y: number, size: number, rotation: number][]): string =>
  `<g fill="#3a3650">${positions.map(([x, y, scale, rotation]) => transform(BAT, { x, y, scale, rotation })).join('')}</g>`;

const STONE_MOTIFS = [MOON, LARGE_PAW, BAT, FISHBONE];
/** Stones that are laid into the ground: position and rotation. */
const FLAT_STONES: [Point, number][] = [
  [[142, 318], -5],
  [[316, 336], 3],
  [[514, 316], 6],
  [[112, 500], 4],
  [[520, 536], -4],
  [[296, 560], -6],
  [[112, 690], -3],
  [[500, 716], 5],
  [[372, 826], 2],
  [[90, 1090], 6],
  [[300, 1100], -4],
  [[520, 1080], 3],
];
const flatStone = (motif: string): string => `
  <path d="M-42 58 V-30 Q-42 -60 0 -60 Q42 -60 42 -30 V58Z" fill="#a1a3b6" transform="translate(0 5)"/><path d="M-42 58 V-30 Q-42 -60 0 -60 Q42 -60 42 -30 V58Z" fill="#c4c5d3"/>
  <path d="M-34 50 V-28 Q-34 -52 0 -52 Q34 -52 34 -28 V50Z" fill="none" stroke="#b0b2c4" stroke-width="3"/><path d="M-20 24 H20 M-13 36 H13" stroke="#b0b2c4" stroke-width="4" stroke-linecap="round"/>
  <g fill="#a9abbf">${transform(motif, { y: -16, scale: 1.5 })}</g>`;

/** Ghost of mist on the ground. */
const mistGhost =
  '<path fill-rule="evenodd" d="M-34 20 Q-44 -52 0 -56 Q44 -52 34 8 Q30 52 78 58 Q44 78 12 62 Q-26 62 -34 20Z M-19 -20 a6 9 0 1 0 12 0 a6 9 0 1 0 -12 0 M7 -20 a6 9 0 1 0 12 0 a6 9 0 1 0 -12 0 M-6 2 a6 7 0 1 0 12 0 a6 7 0 1 0 -12 0"/>';

const leaf = (color: string): string =>
  `<path d="M-9 0 Q0 -8 9 0 Q0 8 -9 0Z M7 -1 H14 V1 H7Z" fill="${color}"/>`;
const LEAVES = ['#e8863c', '#d9704a', '#eda850'].map(leaf);

const mist = (random: () => number, defs: DefsBuilder, count: number, area: typeof GROUND_AREA): string => {
  const gradient = defs.radialGradient([
    [0, '#f4f5ff', 0.36],
    [1, '#f4f5ff', 0],
  ]);
  return scatter(random, count, area, (x, y) =>
    ellipse(x, y, 120 + random() * 90, 22 + random() * 16, gradient),
  ).join('');
};

const landscapeSky = draw(
  (defs) => `${starrySky(70)}
  <circle cx="236" cy="46" r="72" fill="${defs.radialGradient([
    [0.4, '#fff0c0', 0.5],
    [1, '#fff0c0', 0],
  ])}"/>
  <circle cx="236" cy="46" r="37" fill="#fff3cc"/><g fill="#f1d9a4"><circle cx="222" cy="36" r="7"/><circle cx="250" cy="56" r="9"/><circle cx="247" cy="28" r="4"/><circle cx="220" cy="60" r="4.500"/></g>`,
);
const landscapeMist = draw((defs) => {
  const gradient = defs.radialGradient([
    [0, '#eef0fa', 0.75],
    [1, '#eef0fa', 0],
  ]);
  return [
    [90, 130, 170],
    [330, 126, 190],
    [500, 136, 140],
  ]
    .map(([x, y, width]) => ellipse(x, y, width, 17, gradient))
    .join('');
});

/** Flagstones that lead through the gate. */
const landscapePath = [
  [190, 152, 13],
  [172, 160, 15],
  [191, 168, 17],
  [166, 178, 19],
  [196, 187, 21],
  [160, 198, 24],
  [212, 204, 22],
]
  .map(
    ([x, y, width]) =>
      ellipse(x, y + 2, width, width * 0.27, '#8f92aa') + ellipse(x, y, width, width * 0.27, '#d4d6e2'),
  )
  .join('');

export const graveyard: Biome = {
  seed: 31,
  groundColors: ['#acb2ca', '#b3b8ce', '#a3a9c2'],
  shadowColor: '#3a3c58',
  surface: (random, defs) => `
    <g>${scatter(random, 70, GROUND_AREA, (x, y) => tuft(Math.round(x), Math.round(y), '#98a5a2', 1.2)).join('')}</g>
    ${FLAT_STONES.map(([[x, y], rotation], i) => transform(flatStone(STONE_MOTIFS[i % STONE_MOTIFS.length]), { x, y, rotation })).join('')}
    ${mist(random, defs, 16, GROUND_AREA)}
    <g fill="#f4f5ff" opacity=".38">${transform(mistGhost, { x: 400, y: 440, scale: 1.1 })}${transform(mistGhost, { x: 236, y: 724, scaleX: -1.1, scaleY: 1.1 })}</g>
    <g opacity=".8">${scatter(random, 34, GROUND_AREA, (x, y) => placeRandomly(random, LEAVES[Math.floor(random() * LEAVES.length)], x, y, 0.9)).join('')}</g>`,
  enemyArea: {
    groundColors: ['#586078', '#636b83', '#747b92'],
    surface: (random, defs) => {
      const area = { x: -20, y: -180, width: 680, height: 400 };
      return `${scatter(random, 50, area, (x, y) => tuft(Math.round(x), Math.round(y), '#8d9aa2', 1.1)).join('')}<g opacity=".4">${mist(random, defs, 10, area)}</g>`;
    },
    borderHeights: [2, 9, -3, 8, 0, 12, -4, 6, -6, 8, -2, 10, 0],
    ledgeColors: ['#dfe2ee', '#5f6480'],
    houseGroundColors: ['#45425a', '#9094aa', '#ffac48'],
    house: {
      roofCoverColors: ['#ffb04a', '#dd6a26'],
      objects: [
        [pumpkinPile, -98, 8, 0.85],
        [grinningPumpkin, 92, 10, 0.9],
      ],
    },
  },
  houseGroundColors: ['#6d708a', '#e9eaf2', '#c3c6d6'],
  sideObjects: {
    drawings: [
      { drawing: pillar(GRIN), inset: 10 },
      { drawing: fence, inset: -4 },
      { drawing: moonStone, inset: 4 },
      { drawing: surprisedPumpkin, inset: 5 },
      { drawing: fence, inset: -4 },
      { drawing: pawStone, inset: 4 },
      { drawing: candles, inset: 8 },
      { drawing: fence, inset: -4 },
    ],
    spacing: 62,
  },
  largeObjects: [
    [chapel, 90, -50, 1],
    [bareTree, 210, -40, 1.1],
    [gate, 320, -50, 0.9],
    [treeWithPumpkins, 440, -46, 1.1],
    [chapel, 560, -50, 1],
    [treeWithPumpkins, 50, 96, 0.9],
    [chapel, 130, 120, 0.74],
    [moonStone, 186, 136, 0.74],
    [pumpkinPile, 64, 140, 0.8],
    [bareTree, 590, 96, 1],
    [catOnTombstone, 462, 124, 0.84],
    [fishStone, 516, 134, 0.86],
    [pumpkinPile, 590, 142, 0.8],
    [pumpkinPile, 80, 936, 1],
    [catOnTombstone, 566, 936, 1],
  ],
  landscape: {
    skyColors: ['#3a4a63', '#b4bccb'],
    sunColor: '#fff0c8',
    hillColors: ['#8089a0', '#8f96ab'],
    objects: [
      [landscapeSky, 0, 0],
      [
        bats([
          [214, 40, 0.9, -12],
          [256, 62, 0.7, 10],
          [290, 24, 0.8, 14],
          [168, 26, 0.6, -8],
          [330, 50, 0.5, 6],
        ]),
        0,
        0,
      ],
      [bareTree, 24, 128, 0.9],
      [bareTree, 300, 126, 0.7],
      [bareTree, 500, 130, 1],
      [landscapeMist, 0, 0],
      [chapel, 402, 150, 0.88],
      [fence, 122, 148, 0.8],
      [fence, 232, 148, 0.8],
      [fence, 278, 148, 0.8],
      [fence, 324, 148, 0.8],
      [landscapePath, 0, 0],
      [treeWithPumpkins, 54, 166, 1.2],
      [moonStone, 470, 164, 0.9],
      [gate, 178, 172, 1],
      [fishStone, 328, 176, 1.05],
      [ghostWithPumpkin, 272, 192, 1.1],
      [catOnTombstone, 520, 192, 1.15],
      [pumpkinPile, 442, 196, 1.05],
      [pumpkinPile, 40, 198, 1],
      [surprisedPumpkin, 362, 200, 0.85],
    ],
  },
};
