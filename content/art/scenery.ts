// Plants, clouds and houses. Light comes from the top left. Only houses have an outline, because they take part in
// battles.

import { type DefsBuilder, draw, type GradientStop, OUTLINE_COLOR, transform } from './svg';

interface FoliageColors {
  base: string;
  dark: string;
  light: string;
}

const BUSH_COLORS: FoliageColors = { base: '#5fae48', dark: '#3c8440', light: '#8fd75f' };
export const bush = (
  x: number,
  y: number,
  scale: number,
  { base, dark, light }: FoliageColors = BUSH_COLORS,
): string =>
  transform(
    `
    <path d="M-34 8 Q-44 -8 -28 -16 Q-26 -32 -8 -28 Q2 -40 16 -30 Q34 -30 32 -12 Q44 -4 34 8 Q0 14 -34 8Z" fill="${dark}"/>
    <path d="M-32 2 Q-40 -10 -26 -17 Q-24 -31 -8 -27 Q2 -38 15 -29 Q31 -29 29 -13 Q38 -6 30 1 Q14 -6 2 1 Q-14 -7 -32 2Z" fill="${base}"/>
    <path d="M-22 -18 Q-20 -27 -9 -24 M2 -30 Q10 -33 16 -26" stroke="${light}" stroke-width="4.500" stroke-linecap="round" fill="none"/>`,
    { x, y, scale },
  );

const TREE_COLORS: FoliageColors = { base: '#5cb24a', dark: '#37833f', light: '#97dc62' };
export const tree = (
  x: number,
  y: number,
  scale: number,
  { base, dark, light }: FoliageColors = TREE_COLORS,
): string =>
  transform(
    `
    <ellipse cx="6" cy="2" rx="26" ry="7" fill="#16331f" opacity=".25"/>
    <path d="M-6 2 L-4 -26 H5 L7 2 Q0 5 -6 2Z" fill="#7a4a30"/>
    <path d="M2 -26 H5 L7 2 L2 3Z" fill="#5b3424"/>
    <circle cy="-46" r="30" fill="${dark}"/>
    <path d="M-30 -48 A30 30 0 0 1 28 -56 Q22 -32 0 -28 Q-24 -26 -30 -48Z" fill="${base}"/>
    <path d="M-20 -58 Q-14 -70 -1 -70" stroke="${light}" stroke-width="6" stroke-linecap="round" fill="none"/>`,
    { x, y, scale },
  );

const PINE_COLORS: FoliageColors = { base: '#3f9a5c', dark: '#256b4c', light: '#78cf7c' };
export const pine = (
  x: number,
  y: number,
  scale: number,
  { base, dark, light }: FoliageColors = PINE_COLORS,
): string =>
  transform(
    `
    <ellipse cx="5" cy="2" rx="22" ry="6" fill="#16331f" opacity=".25"/>
    <rect x="-5" y="-14" width="10" height="16" rx="3" fill="#6b4030"/>
    <path d="M0 -92 L18 -58 H10 L26 -34 H15 L32 -8 Q0 2 -32 -8 L-15 -34 H-26 L-10 -58 H-18Z" fill="${base}"/>
    <path d="M0 -92 L18 -58 H10 L26 -34 H15 L32 -8 Q16 -3 4 -3Z" fill="${dark}"/>
    <path d="M-4 -76 L-12 -62 M-9 -52 L-18 -40" stroke="${light}" stroke-width="4" stroke-linecap="round"/>`,
    { x, y, scale },
  );

export const cloud = (x: number, y: number, scale: number, opacity = 1): string =>
  draw((defs) =>
    transform(
      `<path opacity="${opacity}" d="M-70 18 Q-92 14 -84 -6 Q-74 -22 -52 -14 Q-46 -44 -14 -40 Q6 -62 32 -42 Q50 -42 54 -22 Q84 -24 86 0 Q86 18 66 18Z" fill="${defs.gradient('#ffffff', '#cfe4ff')}"/>`,
      { x, y, scale },
    ),
  );

/** Three blades of grass. */
export const tuft = (x: number, y: number, color: string, scale = 1): string =>
  `<path d="M${x - 5 * scale} ${y} q-1 ${-6 * scale} -3 ${-8 * scale} M${x} ${y} q0 ${-8 * scale} .5 ${-11 * scale} M${x + 5 * scale} ${y} q1 ${-6 * scale} 3 ${-8 * scale}" stroke="${color}" stroke-width="${2.4 * scale}" stroke-linecap="round" fill="none"/>`;

export const flower = (x: number, y: number, scale: number, color: string): string =>
  transform(
    `<path d="M0 3 V9" stroke="#3f8a34" stroke-width="2"/>
    <g fill="${color}"><circle cx="-2.6" r="2.4"/><circle cx="2.6" r="2.4"/><circle cy="-2.6" r="2.4"/><circle cy="2.6" r="2.4"/></g>
    <circle r="1.8" fill="#f59a1b"/>`,
    { x, y, scale },
  );

/** Grass and flowers at random positions of an area. */
export function meadow(
  random: () => number,
  count: number,
  { left, right, top, bottom }: { left: number; right: number; top: number; bottom: number },
): string {
  const colors = ['#fff', '#ffe27a', '#ff9fc4', '#b9a2ff'];
  let markup = '';
  for (let i = 0; i < count; i++) {
    const x = left + random() * (right - left);
    const y = top + random() * (bottom - top);
    if (random() < 0.6) markup += tuft(x, y, '#5fae42', 0.9 + random() * 0.6);
    else markup += flower(x, y, 1 + random() * 0.5, colors[Math.floor(random() * colors.length)]);
  }
  return markup;
}

interface HouseStyle {
  /** Horizontal gradient of the walls, from the light to the dark side. */
  wallColors: [string, string, string];
  roofColors: [string, string, string];
  flagColor: string;
  flagpoleColor: string;
  /** Finial, a ball on the tip of each roof. */
  finialColor: string;
  windowColor: string;
}

/** 'own', 'grove', 'ice' and 'storm' are forms of the player's house. */
type HouseForm = 'own' | 'enemy' | 'grove' | 'ice' | 'storm';
const HOUSES: Record<HouseForm, HouseStyle> = {
  own: {
    wallColors: ['#fffaf0', '#ecdcc4', '#bfa58c'],
    roofColors: ['#8fd2ff', '#3d7df0', '#2447b0'],
    flagColor: '#ff6b5c',
    flagpoleColor: '#ffd04a',
    finialColor: '#ffd04a',
    windowColor: '#ffe27a',
  },
  enemy: {
    wallColors: ['#8b7aa8', '#5a4a7c', '#3b2d5a'],
    roofColors: ['#ff7a6b', '#c92646', '#7d1436'],
    flagColor: '#e0304e',
    flagpoleColor: '#c9b7e6',
    finialColor: '#ffb23e',
    windowColor: '#ff9d3c',
  },
  grove: {
    wallColors: ['#f7dfb0', '#d9ac6c', '#9a6f3e'],
    roofColors: ['#b6ee7a', '#4fa83c', '#24702c'],
    flagColor: '#ffb23e',
    flagpoleColor: '#fff0c0',
    finialColor: '#ff7a6b',
    windowColor: '#fff2a0',
  },
  ice: {
    wallColors: ['#ffffff', '#d3ecfb', '#8fb9dc'],
    roofColors: ['#e2fbff', '#7cc8f2', '#3a82c8'],
    flagColor: '#7fe0ff',
    flagpoleColor: '#ffffff',
    finialColor: '#d2f5ff',
    windowColor: '#9fe6ff',
  },
  storm: {
    wallColors: ['#e9e0f2', '#b4a6c6', '#75688c'],
    roofColors: ['#ffb26b', '#e0532c', '#9a2430'],
    flagColor: '#ffd04a',
    flagpoleColor: '#ffe27a',
    finialColor: '#ffe14a',
    windowColor: '#ffe14a',
  },
};

/** Cover of a roof, such as snow. The tip of the roof is at (0, 0). It is 64 px wide and 56 px high. */
const roofCover = ([light, dark]: [string, string]): string => `
  <path d="M-3 -2 Q0 -5 3 -2 L23 33 Q20 42 14 36 Q9 48 2 38 Q-4 45 -9 37 Q-16 44 -23 33Z" fill="${light}" stroke="${OUTLINE_COLOR}" stroke-width="3.5" stroke-linejoin="round"/>
  <path d="M3 0 L21.500 33 Q18 38.500 14 33 Q9 44 4 37 Q10 20 3 0Z" fill="${dark}"/>`;

/** Draws a house of 190 × 170 with its base at y = 0, and optionally with a cover on the roofs, such as snow. */
export function house(houseForm: HouseForm, roofCoverColors?: [light: string, dark: string]): string {
  const style = HOUSES[houseForm];
  return draw((defs) => {
    const horizontalGradient = (colors: string[]): string =>
      defs.horizontalGradient(colors.map((color, i): GradientStop => [i / 2, color]));
    const wallGradient = horizontalGradient(style.wallColors);
    const roofGradient = horizontalGradient(style.roofColors);
    const outline = (width = 4): string =>
      `stroke="${OUTLINE_COLOR}" stroke-width="${width}" stroke-linejoin="round"`;
    const drawTower = (x: number, width: number, top: number, bottom: number, height: number): string => `
      <path d="M${x - width / 2} ${bottom} V${top} H${x + width / 2} V${bottom} Q${x} ${bottom + 5} ${x - width / 2} ${bottom}Z" fill="${wallGradient}" ${outline()}/>
      <path d="M${x - width / 2 - 5} ${top + 4} Q${x} ${top + 13} ${x + width / 2 + 5} ${top + 4} L${x + 2.5} ${top - height} Q${x} ${top - height - 4} ${x - 2.5} ${top - height}Z" fill="${roofGradient}" ${outline()}/>
      <path d="M${x - width / 4 - 2} ${top - 2} L${x - 3} ${top - height + 14}" stroke="#fff" stroke-opacity=".55" stroke-width="4" stroke-linecap="round"/>
      ${roofCoverColors ? transform(roofCover(roofCoverColors), { x, y: top - height, scaleX: (width + 10) / 64, scaleY: (height + 4) / 56 }) : ''}
      <circle cx="${x}" cy="${top - height - 4}" r="4.6" fill="${style.finialColor}" ${outline(3)}/>`;
    const drawWindow = (x: number): string =>
      `<path d="M${x - 5} -30 V-41 Q${x} -49 ${x + 5} -41 V-30Z" fill="${style.windowColor}" stroke="${OUTLINE_COLOR}" stroke-width="3"/>`;
    const stoneRects = [
      [-46, -30],
      [-38, -14],
      [34, -32],
      [30, -12],
      [-30, -34],
      [-86, -18],
      [66, -12],
    ]
      .map(
        ([x, y]) =>
          `<rect x="${x}" y="${y}" width="11" height="6" rx="2.5" fill="${style.wallColors[2]}" opacity=".5"/>`,
      )
      .join('');
    // The wall is 148 px wide, with 8 merlons and 7 gaps.
    const merlonWidth = 148 / 15;
    const battlementPath = Array.from(
      { length: 8 },
      (_, i) => `v-9 h${merlonWidth} v9${i < 7 ? ` h${merlonWidth}` : ''}`,
    ).join(' ');
    const ledgePath = Array.from(
      { length: 8 },
      (_, i) => `M${(2 * i * merlonWidth - 72).toFixed(1)} -57h6`,
    ).join('');
    return `
      <ellipse cy="2" rx="98" ry="15" fill="#1d1030" opacity=".32"/>
      ${drawTower(0, 54, -92, -36, 52)}
      <path d="M0 -148 V-176" stroke="${OUTLINE_COLOR}" stroke-width="6" stroke-linecap="round"/>
      <path d="M0 -148 V-176" stroke="${style.flagpoleColor}" stroke-width="2.4"/>
      <path d="M2 -176 Q14 -182 22 -175 Q28 -170 36 -174 L34 -158 Q26 -154 19 -159 Q11 -165 2 -160Z" fill="${style.flagColor}" ${outline(3.4)}/>
      <path d="M-74 2 V-48 H74 V2 Q0 10 -74 2Z" fill="${wallGradient}" ${outline()}/>
      <path d="M-74 -48 ${battlementPath} v10 h-148Z" fill="${wallGradient}" ${outline()}/>
      ${roofCoverColors ? `<path d="${ledgePath}" stroke="${OUTLINE_COLOR}" stroke-width="10" stroke-linecap="round"/><path d="${ledgePath}" stroke="${roofCoverColors[0]}" stroke-width="5" stroke-linecap="round"/>` : ''}
      ${drawTower(-74, 40, -62, 3, 44)}${drawTower(74, 40, -62, 3, 44)}${drawWindow(-74)}${drawWindow(74)}${stoneRects}
      ${houseForm === 'enemy' ? fireGate(defs, outline()) : oakGate(outline())}`;
  });
}

/** Opening of the gate. */
const GATE_ARCH = 'M-17 5 V-18 Q-17 -33 0 -33 Q17 -33 17 -18 V5Z';

/** Gate of the player's house, with a paw on the coat of arms above it. */
const oakGate = (outline: string): string => `
  <path d="M-24 5 V-18 Q-24 -40 0 -40 Q24 -40 24 -18 V5 Q0 8 -24 5Z" fill="#6b3b2a" ${outline}/>
  <path d="${GATE_ARCH}" fill="#8a5128"/>
  <path d="M-8 5 V-30 M0 5 V-33 M8 5 V-30" stroke="#5b3318" stroke-width="2.4"/><circle cx="10" cy="-10" r="2.6" fill="#ffd04a"/>
  <g transform="translate(0 -73)">
    <path d="M-13 -12 Q0 -17 13 -12 Q14 5 0 13 Q-14 5 -13 -12Z" fill="#3d7df0" stroke="${OUTLINE_COLOR}" stroke-width="3"/>
    <g fill="#fff"><ellipse cy="2.6" rx="5" ry="4.2"/><ellipse cx="-6" cy="-3" rx="1.9" ry="2.6"/><ellipse cx="-2.1" cy="-6" rx="2" ry="2.7"/>
    <ellipse cx="2.3" cy="-6" rx="2" ry="2.7"/><ellipse cx="6" cy="-3" rx="1.9" ry="2.6"/></g>
  </g>`;

/** Gate of the enemy's house, with fire behind bars and a skull above it. */
function fireGate(defs: DefsBuilder, outline: string): string {
  const fireGradient = defs.radialGradient(
    [
      [0, '#ffd86a'],
      [0.5, '#ff7a2a'],
      [1, '#a31c38'],
    ],
    { center: [0.5, 0.7], radius: 0.75 },
  );
  return `
  <path d="M-24 5 V-18 Q-24 -40 0 -40 Q24 -40 24 -18 V5 Q0 8 -24 5Z" fill="#2b1238" ${outline}/>
  <path d="${GATE_ARCH}" fill="${fireGradient}"/>
  <path d="M-10 5 V-30 M0 5 V-33 M10 5 V-30" stroke="#2b1238" stroke-width="4"/>
  <g transform="translate(0 -70) scale(1.15)">
    <path d="M-11 -4 Q-11 -15 0 -15 Q11 -15 11 -4 Q11 2 6 4 V9 H-6 V4 Q-11 2 -11 -4Z" fill="#f3ecff" stroke="${OUTLINE_COLOR}" stroke-width="3"/>
    <circle cx="-4.4" cy="-3.6" r="3" fill="${OUTLINE_COLOR}"/><circle cx="4.4" cy="-3.6" r="3" fill="${OUTLINE_COLOR}"/>
  </g>`;
}
