// Night market during the lantern festival: a dragon laid into red bricks, food stalls and strings of lanterns.

import { transform } from '../svg';
import type { Biome } from './biome';
import type { Point } from './ground';
import { starrySky } from './sky';

const SHADOW = 'fill="#3a1c40" opacity=".3"';

interface LanternColors {
  base: string;
  dark: string;
  light: string;
}
const RED: LanternColors = { base: '#f5523f', dark: '#bd2c3c', light: '#ff9a6a' };
const GOLD: LanternColors = { base: '#ffc247', dark: '#e08a30', light: '#fff0a8' };

/** Glowing lantern with a tassel. It hangs from (0, 0) and is 38 px high. */
const lantern = ({ base, dark, light }: LanternColors): string => `
  <circle cy="15" r="25" fill="#ffc25a" opacity=".2"/><path d="M0 0 V6 M0 25 V37" stroke="#ffd04a" stroke-width="3" stroke-linecap="round"/>
  <ellipse cy="15" rx="14" ry="11" fill="${base}"/><path d="M4 4.500 Q14 6 14 15 Q14 24 4 25.500 Q10 15 4 4.500Z" fill="${dark}"/>
  <path d="M-4 6 Q-9 15 -4 24" stroke="${light}" stroke-width="3" stroke-linecap="round" fill="none"/><path d="M-5 4.500 H5 M-5 25.500 H5" stroke="#ffd972" stroke-width="4" stroke-linecap="round"/>`;
const redLantern = lantern(RED);
const goldLantern = lantern(GOLD);

/** Pole with three lanterns, one below the other. */
const lanternPole = ([top, middle, bottom]: string[], direction: 1 | -1): string => {
  const x = 17 * direction;
  return `<ellipse cx="5" cy="1" rx="18" ry="5" ${SHADOW}/>
    <path d="M-4 2 V-116 H4 V2 Q0 4 -4 2Z" fill="#a83a3e"/><path d="M1 3 V-116 H4 V2Z" fill="#74263a"/><path d="M-9 3 V-7 H9 V3 Q0 7 -9 3Z" fill="#6a4a5c"/><circle cy="-119" r="5" fill="#ffd04a"/>
    <path d="M0 -110 H${x}" stroke="#74263a" stroke-width="4" stroke-linecap="round"/>
    ${transform(bottom, { x, y: -47, scale: 0.9 })}${transform(middle, { x, y: -78, scale: 0.9 })}${transform(top, { x, y: -109, scale: 0.9 })}`;
};
const RED_STRING = [redLantern, goldLantern, redLantern];
const GOLD_STRING = [goldLantern, redLantern, goldLantern];

const AWNING_STRIPE_WIDTH = 14;
/** Scalloped awning with seven stripes. The right end is in the shade. */
const awning = (color: string): string => {
  const stripes = Array.from({ length: 7 }, (_, i) => {
    const [top, bottom] = [(i - 3.5) * 11, (i - 3.5) * AWNING_STRIPE_WIDTH];
    return `<path d="M${top} -80 h11 L${bottom + AWNING_STRIPE_WIDTH} -56 v5 a7 6 0 0 1 ${-AWNING_STRIPE_WIDTH} 0 v-5Z" fill="${i % 2 ? '#fff4dc' : color}"/>`;
  });
  return `${stripes.join('')}<path d="M16.500 -80 H38.500 L49 -56 V-51 a7 6 0 0 1 -14 0 a7 6 0 0 1 -14 0Z" fill="#4a1c48" opacity=".24"/><path d="M-39 -81 H39" stroke="#7a4038" stroke-width="5" stroke-linecap="round"/>`;
};

const steamers = `
  <path d="M-12 0 V-20 H12 V0 Q0 4 -12 0Z" fill="#e5b46c"/><path d="M4 2 V-20 H12 V0 Q8 2 4 2Z" fill="#b57c48"/><path d="M-12 -10 H12" stroke="#8f5c3c" stroke-width="2.500"/>
  <ellipse cy="-20" rx="12" ry="4" fill="#8f5c3c"/><circle cx="-5" cy="-22" r="5" fill="#fffaf0"/><circle cx="5" cy="-22" r="5" fill="#eadccf"/><circle cy="-20" r="5" fill="#fffaf0"/>
  <path d="M-4 -31 q-5 -5 0 -9 t0 -9 M6 -31 q-4 -4 0 -7" stroke="#ffffff" stroke-width="3" stroke-linecap="round" fill="none" opacity=".6"/>`;
const steamersOnGround = `<ellipse cx="4" cy="1" rx="18" ry="5" ${SHADOW}/>${steamers}`;
/** Bowls with noodles, and fruit. */
const bowls = `
  <path d="M-15 -9 H1 Q0 0 -4 1 H-10 Q-14 0 -15 -9Z" fill="#4fb6c2"/><ellipse cx="-7" cy="-9" rx="8" ry="3" fill="#ffe39a"/><path d="M-9 -10 L-1 -22 M-6 -10 L3 -20" stroke="#8f5c3c" stroke-width="2"/>
  <circle cx="8" cy="-4" r="5" fill="#ff9a3c"/><circle cx="17" cy="-4" r="5" fill="#e5762e"/><circle cx="12" cy="-11" r="5" fill="#ffb04a"/>`;

const foodStall = (awningColor: string, clothColor: string, [left, right]: string[]): string => `
  <ellipse cx="8" cy="3" rx="52" ry="9" ${SHADOW}/>
  <path d="M-36 -20 V-66 H36 V-20Z" fill="#ffcf7a"/><path d="M10 -20 V-66 H36 V-20Z" fill="#e59a58"/><path d="M-30 -42 H-6 M6 -42 H30" stroke="#a8623f" stroke-width="4"/>
  <path d="M-28 -44 v-6 M-20 -44 v-8 M-12 -44 v-6 M12 -44 v-8 M20 -44 v-6 M28 -44 v-8" stroke="#f2553f" stroke-width="5" stroke-linecap="round"/>
  ${transform(left, { x: -18, y: -26, scale: 0.9 })}${transform(right, { x: 16, y: -26, scale: 0.9 })}
  <path d="M-38 2 V-62 M38 2 V-62" stroke="#7a4038" stroke-width="5"/>
  <path d="M-42 3 V-22 H42 V3 Q0 9 -42 3Z" fill="#b8704a"/><path d="M14 6 V-22 H42 V3 Q28 5.500 14 6Z" fill="#84483c"/><path d="M-46 -28 H46 V-20 H-46Z" fill="#e5a868"/>
  <path d="M-26 -20 H12 V-4 L2.500 -9 L-7 -3 L-16.500 -9 L-26 -4Z" fill="${clothColor}"/><circle cx="-7" cy="-13" r="4.500" fill="#ffd972"/>
  ${awning(awningColor)}${transform(redLantern, { x: -43, y: -50, scale: 0.6 })}${transform(redLantern, { x: 43, y: -50, scale: 0.6 })}`;
const dumplingStall = foodStall('#f2503f', '#3d6fb8', [steamers, bowls]);
const noodleStall = foodStall('#2f9fa8', '#d8404a', [bowls, steamers]);
const fruitStall = foodStall('#f7a838', '#8a4fa8', [steamers, steamers]);

const festivalDrum = `
  <ellipse cx="6" cy="2" rx="28" ry="7" ${SHADOW}/>
  <path d="M-18 2 L-10 -14 M18 2 L10 -14" stroke="#7a4038" stroke-width="6" stroke-linecap="round"/>
  <path d="M-22 -38 Q-28 -20 -18 -8 Q0 0 18 -8 Q28 -20 22 -38Z" fill="#ef4a3e"/><path d="M8 -4.500 Q16 -20 12 -38 H22 Q28 -20 18 -8 Q13 -5 8 -4.500Z" fill="#ad2a3c"/>
  <path d="M-21 -13 Q0 -3 21 -13" stroke="#ffd04a" stroke-width="3.500" fill="none"/><ellipse cy="-38" rx="22" ry="8" fill="#ffd04a"/><ellipse cy="-39" rx="18" ry="6" fill="#fff2d4"/>
  <path d="M-4 -40 L14 -54 M6 -38 L26 -46" stroke="#c98a50" stroke-width="3.500" stroke-linecap="round"/><circle cx="-4" cy="-40" r="3.500" fill="#ef4a3e"/><circle cx="6" cy="-38" r="3.500" fill="#ef4a3e"/>`;

/** Sticks of candied hawthorn, as [x, y, rotation]. */
const CANDY_STICKS = [
  [-8, -56, -58],
  [8, -56, 58],
  [-7, -64, -34],
  [7, -64, 34],
  [0, -70, 0],
];
const candyStick = `<path d="M0 0 V-32" stroke="#ffe2b0" stroke-width="2.500"/><g fill="#ee3f3c"><circle cy="-13" r="4.500"/><circle cy="-20.500" r="4.500"/><circle cy="-28" r="4.500"/></g><path d="M-2 -14 v-1 M-2 -21.500 v-1 M-2 -29 v-1" stroke="#ffc0a8" stroke-width="2.500" stroke-linecap="round"/>`;
/** Bundle of straw on a pole, full of candied hawthorn. */
const candyStand = `
  <ellipse cx="5" cy="1" rx="18" ry="5" ${SHADOW}/><path d="M0 0 V-44 M-12 2 L0 -12 L12 2" stroke="#8a5240" stroke-width="5" stroke-linecap="round" stroke-linejoin="round" fill="none"/>
  ${CANDY_STICKS.map(([x, y, rotation]) => transform(candyStick, { x, y, rotation })).join('')}
  <path d="M-10 -40 Q-13 -56 -9 -72 Q0 -78 9 -72 Q13 -56 10 -40 Q0 -36 -10 -40Z" fill="#f0c46e"/><path d="M3 -37.500 Q7 -56 3 -75 L9 -72 Q13 -56 10 -40Z" fill="#c08a4a"/><path d="M-11 -48 Q0 -44 11 -48 M-11 -64 Q0 -60 11 -64" stroke="#d8404a" stroke-width="3" fill="none"/>
  ${transform(candyStick, { x: -4, y: -42, rotation: -12, scale: 0.9 })}`;

/** Festival gate with two roofs and a golden sign. */
const festivalGate = `
  <ellipse cx="8" cy="3" rx="66" ry="9" ${SHADOW}/>
  <path d="M-48 2 V-66 H-37 V2Z M37 2 V-66 H48 V2Z" fill="#ea4a3e"/><path d="M-41 3 V-66 H-37 V2Z M44 3 V-66 H48 V2Z" fill="#a82a3c"/>
  <path d="M-53 4 V-11 H-32 V4 Q-42 7 -53 4Z M32 4 V-11 H53 V4 Q42 7 32 4Z" fill="#e8d8cc"/><path d="M-40 5.500 V-11 H-32 V4Z M45 5.500 V-11 H53 V4Z" fill="#a893a0"/>
  <path d="M-50 -62 H50 V-50 H-50Z" fill="#2f8f98"/><path d="M-50 -54 H50 V-50 H-50Z" fill="#1f6678"/><path d="M-34 -56.500 h10 M-14 -56.500 h28 M24 -56.500 h10" stroke="#ffd972" stroke-width="3.500" stroke-linecap="round"/>
  <path d="M-24 -72 H24 V-94 H-24Z" fill="#ea4a3e"/><path d="M-17 -68 H17 V-90 H-17Z" fill="#ffd04a"/><path d="M-13 -72 H13 V-86 H-13Z" fill="#9a2a3c"/><path d="M-7 -79 h.1 M0 -79 h.1 M7 -79 h.1" stroke="#ffd972" stroke-width="5.500" stroke-linecap="round"/>
  <path d="M-70 -74 Q-54 -66 -46 -82 H-22 V-64 H-58 Q-66 -64 -70 -74Z M22 -82 H46 Q54 -66 70 -74 Q66 -64 58 -64 H22Z" fill="#ffc247"/><path d="M34 -64 Q42 -72 38 -82 H46 Q54 -66 70 -74 Q66 -64 58 -64Z M-30 -82 H-22 V-64 H-32Z" fill="#cf7f34"/>
  <path d="M-44 -100 Q-30 -92 -20 -112 H20 Q30 -92 44 -100 Q40 -89 30 -89 H-30 Q-40 -89 -44 -100Z" fill="#ffc247"/><path d="M8 -112 H20 Q30 -92 44 -100 Q40 -89 30 -89 H10 Q14 -100 8 -112Z" fill="#cf7f34"/><path d="M-18 -107 Q-22 -97 -30 -94 M-4 -108 Q-6 -98 -10 -94 M-44 -78 Q-48 -70 -54 -68" stroke="#fff0a8" stroke-width="3" stroke-linecap="round" fill="none"/>
  <path d="M-23 -113 H23" stroke="#9a4a3a" stroke-width="5" stroke-linecap="round"/><circle cy="-118" r="5" fill="#ff6a4a"/>
  ${transform(redLantern, { x: -22, y: -50, scale: 0.85 })}${transform(redLantern, { x: 22, y: -50, scale: 0.85 })}`;

const DRAGON_BODY = 'M-42 -62 Q-30 -30 -10 -44 Q8 -62 26 -46 Q44 -28 60 -48 Q66 -58 76 -62';
/** Glowing dragon of paper and silk on poles, as dancers carry it. */
const dragonLantern = `
  <ellipse cx="8" cy="3" rx="76" ry="9" ${SHADOW}/><ellipse cx="4" cy="-52" rx="92" ry="40" fill="#ffb84a" opacity=".16"/>
  <path d="M-42 0 V-50 M-12 2 V-40 M24 2 V-44 M56 0 V-44" stroke="#8a5240" stroke-width="4" stroke-linecap="round"/>
  <g fill="none" stroke-linejoin="round">
    <path d="${DRAGON_BODY}" stroke="#ffc83e" stroke-width="29" stroke-dasharray="5 5"/><path d="${DRAGON_BODY}" stroke="#b92c3c" stroke-width="21"/>
    <path d="${DRAGON_BODY}" stroke="#f5523f" stroke-width="16" transform="translate(-1 -2.500)"/><path d="${DRAGON_BODY}" stroke="#ffb04a" stroke-width="16" stroke-dasharray="2.500 9" transform="translate(-1 -2.500)"/>
  </g>
  <path d="M72 -70 Q86 -84 92 -72 Q100 -70 94 -62 Q96 -52 84 -54 Q76 -50 72 -54Z" fill="#ffc83e"/>
  <g transform="translate(-50 -72)">
    <path d="M8 -14 Q22 -26 28 -18 Q24 -14 22 -8 Q34 -10 34 0 Q26 0 24 6 Q32 10 26 18 Q16 14 8 16Z" fill="#ffc83e"/>
    <path d="M2 -14 Q4 -32 18 -34 M-6 -15 Q-8 -30 2 -38" stroke="#fff0b8" stroke-width="5" stroke-linecap="round" fill="none"/>
    <path d="M-34 2 Q-36 -8 -24 -8 Q-18 -20 0 -19 Q18 -18 18 0 Q18 16 2 17 L-26 16 Q-34 14 -30 9 L-10 7Z" fill="#f5523f"/><path d="M4 -18.500 Q18 -16 18 0 Q18 16 2 17 L-10 16.500 Q10 8 4 -18.500Z" fill="#bd2c3c"/>
    <path d="M-33 3 L-8 8 L-28 10" fill="#7a1c38"/><path d="M-28 4 l3 5 l3 -4 M-18 6 l3 4 l3 -3" fill="#ffffff"/>
    <circle cx="-6" cy="-8" r="6.500" fill="#fffbe0"/><circle cx="-8" cy="-8" r="3" fill="#3a1c40"/><path d="M-15 -15 Q-7 -21 2 -14" stroke="#ffd04a" stroke-width="4" stroke-linecap="round" fill="none"/>
    <path d="M-30 -3 Q-44 -12 -42 -24 M-27 15 Q-34 24 -28 32" stroke="#ffd04a" stroke-width="3" stroke-linecap="round" fill="none"/><circle cx="-28" cy="-4" r="2" fill="#7a1c38"/>
  </g>`;

/** Paper lantern that floats in the sky. */
const skyLantern = `<circle r="24" fill="#ffb04a" opacity=".22"/><path d="M-9 -10 Q0 -16 9 -10 L7 10 Q0 13 -7 10Z" fill="#ffb452"/><path d="M3 -13 Q7 -12 9 -10 L7 10 Q5 11.500 3 11.500Z" fill="#e8743e"/><ellipse cy="7" rx="5" ry="4" fill="#fff3b8"/>`;

/** Tower of the old town, with lit windows. */
const pagoda = `${[0, 1, 2]
  .map((storey) =>
    transform(
      '<path d="M-22 0 V-26 H22 V0Z" fill="#5a3a70"/><path d="M6 0 V-26 H22 V0Z" fill="#42295c"/><path d="M-14 -4 v-12 h8 v12Z M-3 -4 v-12 h7 v12Z M9 -4 v-12 h7 v12Z" fill="#ffc95e"/><path d="M-38 -27 Q-24 -26 -18 -40 H18 Q24 -26 38 -27 Q34 -20 26 -20 H-26 Q-34 -20 -38 -27Z" fill="#7a4a86"/><path d="M8 -40 H18 Q24 -26 38 -27 Q34 -20 26 -20 H12Z" fill="#523266"/>',
      { y: -storey * 31, scale: 1 - storey * 0.2 },
    ),
  )
  .join('')}<path d="M0 -84 V-102" stroke="#ffc95e" stroke-width="4" stroke-linecap="round"/>`;

/** Width of a brick in px. Its length is twice as much. */
const BRICK_WIDTH = 26;
const JOINT_WIDTH = 2.5;
/** Bricks in a herringbone pattern, which is rotated by 45° around the top centre of the ground. */
const herringbone = (random: () => number): string => {
  const paths = { light: '', dark: '' };
  const [short, long] = [BRICK_WIDTH - JOINT_WIDTH, 2 * BRICK_WIDTH - JOINT_WIDTH];
  for (let row = -12; row < 46; row++)
    for (let column = -12; column < 46; column++) {
      const isOutside = Math.abs(column - row) > 20 || column + row < -3 || column + row > 62;
      // Along each row, a horizontal brick is followed by the lower and the upper half of two vertical ones.
      const phase = (((column - row) % 4) + 4) % 4;
      if (isOutside || phase === 1 || phase === 2) continue;
      const size = phase === 0 ? `h${long}v${short}h${-long}Z` : `h${short}v${long}h${-short}Z`;
      paths[random() < 0.3 ? 'light' : 'dark'] += `M${column * BRICK_WIDTH} ${row * BRICK_WIDTH}${size}`;
    }
  return transform(`<path d="${paths.dark}" fill="#df9a82"/><path d="${paths.light}" fill="#e9ab92"/>`, {
    x: 320,
    y: 200,
    rotation: 45,
  });
};

/** Sine wave from the neck to the tail of the dragon. The phases are in radians, and the sizes in px. */
const SPINE = { startPhase: 0.1, phaseRange: 8.6, top: 400, height: 450, amplitude: 165 };
/** Returns a point of the dragon's spine, and its direction in radians. `t` is 0 at the neck, and 1 at the tail. */
function spineAt(t: number): { x: number; y: number; angle: number } {
  const { startPhase, phaseRange, top, height, amplitude } = SPINE;
  const phase = startPhase + t * phaseRange;
  return {
    x: 320 + amplitude * Math.sin(phase),
    y: top + height * t,
    angle: Math.atan2(height, amplitude * phaseRange * Math.cos(phase)),
  };
}
/** Returns the coordinates of a point beside the spine, at a distance in px. */
function besideSpine(t: number, distance: number): string {
  const { x, y, angle } = spineAt(t);
  return `${(x - Math.sin(angle) * distance).toFixed(1)} ${(y + Math.cos(angle) * distance).toFixed(1)}`;
}
const SPINE_STEPS = Array.from({ length: 91 }, (_, i) => i / 90);
const bodyRadius = (t: number): number => 31 * (1 - t ** 3) + 3;
const dragonOutline = `M${[
  ...SPINE_STEPS.map((t) => besideSpine(t, bodyRadius(t))),
  ...SPINE_STEPS.map((t) => besideSpine(1 - t, -bodyRadius(1 - t))),
].join('L')}Z`;
const dragonFins = SPINE_STEPS.slice(2, -3)
  .filter((_, i) => i % 2 === 0)
  .map(
    (t) =>
      `M${besideSpine(t, -bodyRadius(t))}L${besideSpine(t + 0.014, -bodyRadius(t) - 13)}L${besideSpine(t + 0.02, -bodyRadius(t))}Z`,
  )
  .join('');
const dragonScales = SPINE_STEPS.slice(2, -6)
  .flatMap((t, i) =>
    (i % 2 ? [-0.66, 0, 0.66] : [-0.33, 0.33]).map((offset) => {
      const [side, width] = [offset * bodyRadius(t), bodyRadius(t) * 0.33];
      return `M${besideSpine(t, side - width)}Q${besideSpine(t + 0.022, side)} ${besideSpine(t, side + width)}`;
    }),
  )
  .join('');

const INLAY_COLOR = '#f4c8a6';
const INLAY_SHADE = '#c98670';
/** Head of the dragon, seen from above. It looks up, and the neck ends at (0, 0). */
const dragonHead = `
  <path d="M-22 12 L-40 22 L-36 4 L-56 2 L-40 -14 L-54 -30 L-32 -34 H32 L54 -30 L40 -14 L56 2 L36 4 L40 22 L22 12 L0 24Z" fill="${INLAY_COLOR}" stroke="${INLAY_SHADE}" stroke-width="4" stroke-linejoin="round"/>
  <path d="M-18 -72 Q-46 -76 -44 -104 M18 -72 Q46 -76 44 -104" stroke="${INLAY_COLOR}" stroke-width="5" stroke-linecap="round" fill="none"/>
  <path d="M-27 -30 Q-30 -52 -17 -60 Q-22 -82 0 -84 Q22 -82 17 -60 Q30 -52 27 -30 Q16 -12 0 -12 Q-16 -12 -27 -30Z" fill="#fbd8b8" stroke="${INLAY_SHADE}" stroke-width="4"/>
  <path d="M-14 -28 Q-24 -8 -16 16 M14 -28 Q24 -8 16 16" stroke="#fde4c8" stroke-width="8" stroke-linecap="round" fill="none"/>
  <path d="M-20 -46 Q-12 -52 -8 -42 M20 -46 Q12 -52 8 -42 M-7 -73 v-2 M7 -73 v-2 M0 -58 V-34" stroke="${INLAY_SHADE}" stroke-width="5" stroke-linecap="round" fill="none"/>`;
/** Cloud with a scroll, as on old silk. */
const scrollCloud = `<path d="M-52 8 H54 M-34 -6 Q-30 -24 -12 -20 Q-2 -34 14 -24 Q26 -14 14 -6 Q4 -4 4 -12 M-34 -6 Q-46 -8 -46 -1 M14 -6 H40 Q50 -8 44 -16 Q36 -20 33 -13" stroke="${INLAY_COLOR}" stroke-width="6" stroke-linecap="round" fill="none"/>`;
const SCROLL_CLOUDS: Point[] = [
  [130, 330],
  [540, 590],
  [96, 770],
  [230, 850],
  [180, 1070],
  [470, 1150],
];
const { x: neckX, y: neckY, angle: neckAngle } = spineAt(0);
/** Dragon laid into the bricks. */
const dragonInlay = `
  <path d="${dragonFins}" fill="${INLAY_SHADE}"/><path d="${dragonOutline}" fill="${INLAY_COLOR}" stroke="${INLAY_SHADE}" stroke-width="4"/>
  <path d="${dragonScales}" stroke="${INLAY_SHADE}" stroke-width="3" fill="none"/>
  ${transform(dragonHead, { x: neckX, y: neckY, rotation: Math.round((neckAngle * 180) / Math.PI) - 90, scale: 1.2 })}`;

/** Overlapping circles, which look like old coins. */
const coinLattice = (): string => {
  let path = '';
  for (let y = -180; y < 270; y += 34)
    for (let x = 0; x <= 640; x += 40) path += `M${x - 28} ${y}a28 24 0 1 0 56 0a28 24 0 1 0 -56 0`;
  return path;
};

/** Red carpet that leads to the gate in the popup's landscape. */
const carpet = `<path d="M112 140 Q128 176 196 212 H296 Q186 176 166 140Z" fill="#ffd26a"/><path d="M117 140 Q134 174 206 212 H284 Q180 176 161 140Z" fill="#c8383f"/>`;

export const lanternMarket: Biome = {
  seed: 15,
  groundColors: ['#ce8871', '#d28d76', '#c6826c'],
  shadowColor: '#4a1f4c',
  surface: (random) => `${herringbone(random)}
    <g opacity=".62">${dragonInlay}${SCROLL_CLOUDS.map(([x, y]) => transform(scrollCloud, { x, y })).join('')}</g>`,
  enemyArea: {
    groundColors: ['#3d4a8a', '#4f5f9e', '#6576b0'],
    surface: () =>
      `<path d="${coinLattice()}" fill="none" stroke="#a9b4e6" stroke-width="2.500" opacity=".22"/>`,
    borderHeights: [6, 6, -6, -6, 6, 6, 6, 6, -6, -6, 6, 6],
    isBorderSharp: true,
    ledgeColors: ['#ffd26a', '#a5323f'],
    houseGroundColors: ['#8a2c40', '#c9564e', '#ffd26a'],
    house: {
      roofCoverColors: ['#ffd868', '#e8923a'],
      objects: [
        [festivalDrum, -98, 8, 0.9],
        [steamersOnGround, 92, 10, 1.2],
      ],
    },
  },
  houseGroundColors: ['#8f4444', '#ffe6bc', '#eabf8c'],
  sideObjects: {
    drawings: [
      { drawing: lanternPole(RED_STRING, 1), rightDrawing: lanternPole(RED_STRING, -1), inset: 8 },
      { drawing: dumplingStall, inset: -8 },
      { drawing: lanternPole(GOLD_STRING, 1), rightDrawing: lanternPole(GOLD_STRING, -1), inset: 8 },
      { drawing: festivalDrum, inset: 4 },
      { drawing: lanternPole(RED_STRING, 1), rightDrawing: lanternPole(RED_STRING, -1), inset: 8 },
      { drawing: noodleStall, inset: -8 },
    ],
    spacing: 90,
  },
  largeObjects: [
    [dumplingStall, 80, -60, 1],
    [festivalGate, 210, -50, 1],
    [dragonLantern, 350, -40, 1],
    [noodleStall, 480, -60, 1],
    [fruitStall, 590, -50, 1],
    [dragonLantern, 130, 116, 0.9],
    [festivalGate, 482, 108, 0.88],
    [festivalDrum, 546, 136, 0.95],
    [festivalDrum, 86, 934, 1],
    [candyStand, 566, 934, 1],
  ],
  landscape: {
    skyColors: ['#17265f', '#b2557a'],
    sunColor: '#ffe2a0',
    hillColors: ['#3f3a80', '#4a3270'],
    objects: [
      [starrySky(72), 0, 0],
      [pagoda, 296, 116, 0.9],
      [pagoda, 440, 118, 1],
      [skyLantern, 36, 30, 0.9],
      [skyLantern, 76, 64, 0.55],
      [skyLantern, 324, 22, 0.75],
      [skyLantern, 372, 46, 0.6],
      [skyLantern, 408, 18, 1],
      [skyLantern, 500, 34, 0.8],
      [dumplingStall, 246, 132, 0.75],
      [noodleStall, 356, 134, 0.8],
      [carpet, 0, 0],
      [festivalGate, 138, 146, 1.1],
      [fruitStall, 492, 156, 1.15],
      [noodleStall, 34, 172, 1.15],
      [dragonLantern, 372, 190, 1.15],
      [festivalDrum, 92, 200, 1],
      [lanternPole(RED_STRING, -1), 526, 206, 1],
    ],
  },
};
