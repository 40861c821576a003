// Battlefield effects for attacks, magic, spawning and dying. They are drawn relative to a role's position, 24 px
// above its feet.

import {
  arrow,
  burst,
  DEATH_CLOUDS,
  healCross,
  healRing,
  lightning,
  MAGIC_COLORS,
  magicProjectile,
  shieldBubble,
  slash,
  smokeCloud,
  spawnLight,
  spearTrail,
} from '../art/effects';
import { emoji } from '../art/icons';
import { draw, OUTLINE_COLOR, transform } from '../art/svg';
import { clip } from '../characters/clips';
import {
  createPartsClip,
  drawAirTrail,
  FEET_Y,
  hideParts,
  keyframesOf,
  radialGlow,
  ring,
  shard,
} from './shared';
import { tactics } from './tactics';
import type { AnimatedPart, FieldEffect, FrameAnimation } from './types';

interface ParticleBurst {
  count: number;
  /**
   * Base value for the flight, not a strict limit: the factors in `createParticleBurst` let some
   * copies end short of it and others beyond it.
   */
  maxDistance: number;
  /** As a fraction of the clip. */
  startTime?: number;
}
/** Creates copies of a drawing that fly apart from the centre. */
function createParticleBurst(
  slot: string,
  svg: string,
  { count, maxDistance, startTime = 0 }: ParticleBurst,
): AnimatedPart[] {
  // Even copies sit in the middle of their share of the circle, and odd ones are turned 0.3 rad
  // (about 17°) further. With a count of 6, the first copy flies at 30° and the second at about
  // 107° instead of 90°.
  return Array.from({ length: count }, (_, i) => {
    // Angles, distances and rotations vary, so that the parts don't form a circle.
    const angle = ((i + 0.5) / count) * Math.PI * 2 + (i % 2) * 0.3;
    // The factor cycles through 0.75, 0.93 and 1.11. With a `maxDistance` of 120, copies end about
    // 90, 112 and 133 px from the centre, before the 14 px that the last keyframe adds downwards.
    const distance = maxDistance * (0.75 + (i % 3) * 0.18);
    const x = Math.cos(angle) * distance;
    const y = Math.sin(angle) * distance;
    // Neighbours spin in opposite directions. The last keyframe multiplies this by 1.3, so a copy
    // ends at 208° or -208°.
    const rotation = i % 2 ? 160 : -160;
    // The parts start apart from each other, because their outlines would overlap to a dark spot.
    const startPosition = `x ${(x * 0.35).toFixed(0)} y ${(y * 0.35).toFixed(0)}`;
    // The second keyframe is at `startTime + 0.08` and has to stay before the fixed one at 0.7, so
    // `startTime` must be below 0.62. Up to 0.7 the copies cover 85% of their way. In the rest of
    // the clip they shrink, fade and sink by 14 px, because y points down.
    const keyframes = `
      ${startTime}: ${startPosition} scale 0.5 alpha 0 easeOut,
      ${startTime + 0.08}: ${startPosition} alpha 1,
      0.7: x ${(x * 0.85).toFixed(0)} y ${(y * 0.85).toFixed(0)} rotate ${rotation} scale 1 alpha 1,
      1: x ${x.toFixed(0)} y ${(y + 14).toFixed(0)} rotate ${rotation * 1.3} scale 0.5 alpha 0`;
    // The index makes the slot name unique within the burst, as in "stone0" and "stone1". Drawing
    // and keyframes travel together in one tuple, so that the parts list and the clip of an effect
    // are built from the same array and their names can't drift apart.
    return [`${slot}${i}`, svg, keyframes];
  });
}
/**
 * Takes the slot and drawing of each tuple and leaves out the keyframes, which go into a clip
 * through `keyframesOf`. The parts share one pivot at x 0, since their spread comes from the
 * keyframes. `y` moves the whole group, for example up to the middle of a house with -40.
 */
const partsOf = (parts: AnimatedPart[], { y = 0 } = {}) =>
  parts.map(([slot, svg]) => ({ slot, svg, x: 0, y }));

/** Column of light where a role appears. */
const spawn: FieldEffect = {
  path: 'battle/role/effect/tongyong/tongyong',
  parts: [{ slot: 'light', svg: spawnLight(), y: FEET_Y }],
  clips: {
    // The pinyin name means "role enters the field".
    qizi_shangzhen: clip(420, {
      light: `
        0: scaleX 0.3 scaleY 1.2 alpha 0 easeOut,
        0.25: scaleX 1.1 scaleY 1 alpha 1,
        0.6: alpha 0.8,
        1: scaleX 0.7 scaleY 0.5 alpha 0`,
    }),
  },
};

/**
 * In the 1100 ms of the house explosion, the stones start at 176 ms, just after the flash is
 * largest at 0.14 (154 ms). The sparks start earlier, at 110 ms, and fly further.
 */
const stones = createParticleBurst('stone', shard('#c9c1d8'), {
  count: 9,
  maxDistance: 120,
  startTime: 0.16,
});
const sparks = createParticleBurst('spark', shard('#ffb02e'), { count: 8, maxDistance: 150, startTime: 0.1 });
/**
 * Each pair is the offset that a cloud reaches at 0.3 of the clip. From there it drifts outwards
 * by another 30% and rises by 50 px while it fades: the first cloud goes from (-60, -10) to (-78,
 * -60).
 */
const smoke: AnimatedPart[] = [
  [-60, -10],
  [0, -44],
  [58, -14],
  [-28, -70],
  [34, -74],
].map(([x, y], i) => [
  `smoke${i}`,
  smokeCloud(30, 'light'),
  `
    0.12: scale 0.2 alpha 0 easeOut,
    0.3: x ${x} y ${y} scale 1.2 alpha 1,
    1: x ${x * 1.3} y ${y - 50} scale 1.7 alpha 0`,
]);
/** Explosion of a destroyed house. */
const houseExplosion: FieldEffect = {
  path: 'battle/role/effect/jidi/jidi',
  parts: [
    ...partsOf(smoke, { y: -30 }),
    { slot: 'glow', svg: radialGlow('#ffb02e', 130), y: -40 },
    { slot: 'burst', svg: burst(92), y: -40 },
    { slot: 'ring', svg: ring('#fff2c0', 80, 8), y: -30 },
    ...partsOf(stones, { y: -40 }),
    ...partsOf(sparks, { y: -40 }),
  ],
  clips: {
    // The pinyin name means "house explosion".
    JD_baozha: clip(1100, {
      burst: '0: scale 0.2 alpha 1 easeOut, 0.14: scale 1.25, 0.3: scale 0.9 alpha 0, 1: alpha 0',
      glow: `
        0: scale 0.3 alpha 0 easeOut,
        0.1: scale 1.4 alpha 1,
        0.5: scale 1 alpha 0,
        1: alpha 0`,
      ring: '0: scale 0.2 alpha 1 easeOut, 0.45: scale 2.4 alpha 0, 1: alpha 0',
      ...keyframesOf(smoke),
      ...keyframesOf(stones),
      ...keyframesOf(sparks),
    }),
  },
};

/** Flames over a burning role. */
const burningRole: FieldEffect = {
  path: 'battle/common/buff/buff',
  parts: [
    { slot: 'a', svg: emoji('fire', 20), x: -9, y: -30 },
    { slot: 'b', svg: emoji('fire', 16), x: 9, y: -34 },
  ],
  clips: {
    // The pinyin name means "losing blood".
    diaoxue: clip(700, {
      a: '0: y 6 scale 0.5 alpha 0, 0.3: alpha 1, 0.6: y -8 scale 1, 1: y -18 scale 0.6 alpha 0',
      b: `
        0: y -8 scale 1 alpha 0.9,
        0.3: y -18 scale 0.6 alpha 0,
        0.45: y 6 scale 0.5 alpha 0,
        0.7: alpha 1,
        1: y -8 scale 1 alpha 0.9`,
    }),
  },
};

/** Fragments that fly off at the point of impact. */
const splinters = createParticleBurst('chip', shard('#fff2a0'), { count: 5, maxDistance: 34 });
/** Snowflake without an outline, which would fill the gaps between its arms. */
const drawSnowflake = (radius: number): string => {
  // A line from the centre to the tip, and a V across it that opens outwards. For a radius of 7,
  // the V starts 5.95 from the centre, 2.1 to either side, and meets the line at 3.85.
  const arm = `M0 0 V${-radius} M${-radius * 0.3} ${-radius * 0.85} L0 ${-radius * 0.55} L${radius * 0.3} ${-radius * 0.85}`;
  // The arm starts at (0, 0), so rotating it in steps of 60° joins the six copies at the centre.
  const arms = [0, 60, 120, 180, 240, 300].map((rotation) => transform(`<path d="${arm}"/>`, { rotation }));
  // The line width follows the radius, which keeps the proportions at different sizes: 1.4 for the
  // flakes of a hit with radius 7, and 1.2 for the crystals in the ice zone with radius 6.
  return `<g fill="none" stroke="#fff" stroke-width="${radius / 5}" stroke-linecap="round" stroke-linejoin="round">${arms.join('')}</g>`;
};
const snowflakes = createParticleBurst('flake', drawSnowflake(7), { count: 6, maxDistance: 40 });
/**
 * The bursts for hits leave out `startTime` and so begin with the clip. Their prefixes "chip",
 * "flake", "ember" and "leaf" must stay different, because `hitEffects` puts them all into one
 * list of slots and clips address parts by slot name.
 */
const embers = createParticleBurst(
  'ember',
  '<circle r="4.5" fill="#ffb02e" stroke="#8a1f1a" stroke-width="1.4"/>',
  { count: 6, maxDistance: 44 },
);
const leaves = createParticleBurst('leaf', emoji('leaf-fluttering-in-wind', 14), {
  count: 6,
  maxDistance: 42,
});
/**
 * Each cross follows the previous one by 0.12 of the clip, about 91 ms in `heal`. The first two
 * keyframes are equal and keep a cross invisible until its turn. The last cross begins to fade at
 * 0.86. A fourth would still fit at 0.98, but a fifth would pass the end of the clip.
 * `healOverTime` uses the slots "cross0" and "cross2" with keyframes of its own.
 */
const healCrosses: AnimatedPart[] = [0, 1, 2].map((i) => [
  `cross${i}`,
  healCross(),
  `
    0: alpha 0 y 10 scale 0.4,
    ${0.1 + i * 0.12}: alpha 0 y 10 scale 0.4,
    ${0.25 + i * 0.12}: alpha 1 y -4 scale 0.9,
    ${0.62 + i * 0.12}: y -30 scale 1 alpha 1,
    1: y -44 scale 0.6 alpha 0`,
]);
/**
 * Read by the index of the cross, so it needs one entry for each item of `healCrosses`. The
 * crosses keep these columns while their keyframes move them up.
 */
const HEAL_CROSS_X = [-16, 2, 18];

/** Ice block around a frozen role. */
const iceBlock = (): string =>
  draw((defs) => {
    // The return value is used as the fill below, so the gradient has to be created before the
    // path. The middle stop is the most transparent one, which leaves the role visible in the ice.
    const iceGradient = defs.verticalGradient([
      [0, '#f2fdff', 0.72],
      [0.5, '#9fe4ff', 0.5],
      [1, '#4fb4ef', 0.66],
    ]);
    // The curve at the bottom reaches y 29.5, a little below the feet at 24, so the block encloses
    // the whole role. The second path adds the white reflections on its surface.
    return `
    <path d="M-25 26 L-30 -18 L-18 -40 L6 -46 L26 -34 L31 -8 L26 26 Q0 33 -25 26Z" fill="${iceGradient}" stroke="#1c5cbf" stroke-width="2.6" stroke-linejoin="round"/>
    <path d="M-20 -16 L-12 -32 M-16 2 L-18 -6 M18 -26 L22 -8" stroke="#fff" stroke-width="4" stroke-linecap="round" opacity=".9"/>`;
  });
/** Arrows for buffs (up) and debuffs (down). */
const chevrons = (color: string, rotation = 0): string => {
  // Two open angles that point up, 7.5 px apart. They are roughly centred on the origin, so a
  // rotation by 180° turns them into the arrows of `slow` without moving them noticeably.
  const path = 'M-6.5 0 L0 -6.5 L6.5 0 M-6.5 7.5 L0 1 L6.5 7.5';
  // The parameter `color` hides the one of `chevrons`, because the same path is drawn once in the
  // outline colour and once in the actual colour.
  const drawLines = (width: number, color: string): string =>
    `<path d="${path}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
  // An open line has no fill that a stroke could surround, so the outline is a wider line
  // underneath. Widths of 6.6 and 3 leave a border of 1.8 px on both sides. In the opposite order,
  // the dark line would cover the coloured one.
  return transform(drawLines(6.6, OUTLINE_COLOR) + drawLines(3, color), { rotation });
};
const silenceIcon = (): string =>
  `<path d="M-12 -9 H12 Q15 -9 15 -6 V5 Q15 8 12 8 H2 L-5 14 L-4 8 H-12 Q-15 8 -15 5 V-6 Q-15 -9 -12 -9Z" fill="#fffaf0" stroke="${OUTLINE_COLOR}" stroke-width="2.6" stroke-linejoin="round"/><path d="M-5.5 -5 L5.5 4 M5.5 -5 L-5.5 4" stroke="#d9304a" stroke-width="3.6" stroke-linecap="round"/>`;
/** Slots of the stars that circle around the head of a stunned role. */
const STARS = ['star0', 'star1', 'star2'];
/**
 * Moves a star around the head. `start` is its first position on the circle, from 0 to 1. Stars behind the head are
 * smaller.
 */
const circleKeyframes = (start: number): string =>
  Array.from({ length: 9 }, (_, i) => {
    // The nine keyframes include both ends of the circle: i = 0 and i = 8 differ by a full turn
    // and give the same position, so the loop closes without a jump. The clip `stun` passes 0, 1/3
    // and 2/3 as `start`, which keeps the three stars evenly apart.
    const angle = (start + i / 8) * 2 * Math.PI;
    const x = 19 * Math.cos(angle);
    const y = 6 * Math.sin(angle);
    // The sine is also used for y, so size and height change together: a star at the lowest point
    // (y 6, in front) has scale 1.10, and one at the highest point (y -6, behind) has 0.60.
    const scale = 0.85 + 0.25 * Math.sin(angle);
    // Linear easing keeps the star moving evenly. An easing that slows down at keyframes would
    // make it stutter eight times per turn.
    return `${i / 8}: x ${x.toFixed(1)} y ${y.toFixed(1)} scale ${scale.toFixed(2)} linear`;
  }).join(', ');
/**
 * The highlight is placed up and to the left by 0.3 of the radius and has the same share as its
 * own radius, so both sizes of drops look alike.
 */
const poisonDrop = (radius: number): string =>
  `<circle r="${radius}" fill="#9ff06a" stroke="#1f6f2a" stroke-width="1.8"/><circle cx="${-radius * 0.3}" cy="${-radius * 0.3}" r="${radius * 0.3}" fill="#fff"/>`;

/** Hit on a wall, from the right. */
const wallHit = (): string =>
  draw((defs) => {
    const fillGradient = defs.horizontalGradient([
      [0, '#fff6b0'],
      [0.45, '#ff7a2a'],
      [1, '#d9203a'],
    ]);
    // The crescent bulges to the right, where the hit comes from, and the triangle points left,
    // the way the clip `wallHit` moves the drawing from x 40 to 0. Drawing and keyframes must keep
    // the same direction, because the battle rotates them together.
    return `
    <path d="M-12 -46 Q16 -22 16 0 Q16 22 -12 46 Q3 22 3 0 Q3 -22 -12 -46Z" fill="${fillGradient}" stroke="${OUTLINE_COLOR}" stroke-width="3" stroke-linejoin="round"/>
    <path d="M-19 0 L-3 -11 V11Z" fill="#fff6b0" stroke="${OUTLINE_COLOR}" stroke-width="3" stroke-linejoin="round"/>`;
  });

/** Effects at the point of impact. */
const hitEffects: FieldEffect = {
  path: 'battle/role/effect/hit/hit',
  parts: hideParts([
    { slot: 'slash', svg: slash(40), y: 4 },
    { slot: 'lance', svg: spearTrail() },
    { slot: 'burst', svg: burst(24) },
    { slot: 'fireGlow', svg: radialGlow('#ff7a2a', 46) },
    { slot: 'iceGlow', svg: radialGlow('#8fefff', 42) },
    { slot: 'shadowGlow', svg: radialGlow('#b06bff', 46) },
    { slot: 'boltGlow', svg: radialGlow('#c79bff', 40), y: FEET_Y - 2 },
    { slot: 'bolt', svg: lightning(110), y: FEET_Y },
    ...STARS.map((slot) => ({ slot, svg: emoji('star', 15), y: -42 })),
    { slot: 'wallHit', svg: wallHit() },
    { slot: 'taunt', svg: emoji('anger-symbol', 26), x: 17, y: -36 },
    { slot: 'silence', svg: silenceIcon(), x: -19, y: -34 },
    { slot: 'guard', svg: emoji('shield', 20), x: -22, y: -24 },
    { slot: 'buffArrows', svg: chevrons('#ffe27a'), x: 20, y: -20 },
    { slot: 'iceBlock', svg: iceBlock() },
    { slot: 'slow', svg: chevrons('#8fd8ff', 180), x: -22, y: -14 },
    { slot: 'blood', svg: emoji('drop-of-blood', 17), x: 16, y: -26 },
    { slot: 'venom0', svg: poisonDrop(7), x: -9, y: -26 },
    { slot: 'venom1', svg: poisonDrop(5), x: 9, y: -30 },
    ...partsOf(splinters),
    ...partsOf(embers),
    ...partsOf(snowflakes),
    ...partsOf(leaves),
    ...healCrosses.map(([slot, svg], i) => ({ slot, svg, x: HEAL_CROSS_X[i] })),
    { slot: 'healRing', svg: healRing(), y: FEET_Y },
    { slot: 'bubble', svg: shieldBubble(), y: FEET_Y },
    { slot: 'goldBubble', svg: shieldBubble(34, '#ffe27a', '#e0820e'), y: FEET_Y },
  ]),
  clips: {
    // Duration in ms, then the keyframes of each part: time from 0 to 1, and values at that time.
    slash: createPartsClip(260, {
      slash: `
        0: rotate -130 scale 0.7 alpha 0.3 easeOut,
        0.3: rotate -38 scale 1 alpha 1,
        0.6: rotate -18 scale 1.06 alpha 0.9,
        1: rotate -8 scale 1.1 alpha 0`,
      burst: '0.15: scale 0.6 alpha 0 easeOut, 0.4: scale 1 alpha 1, 1: scale 1.2 alpha 0',
      ...keyframesOf(splinters),
    }),
    // Points to the right. The battle rotates it.
    thrust: createPartsClip(220, {
      lance: `
        0: scaleX 0.35 scaleY 0.6 alpha 0.9 easeOut,
        0.35: scaleX 1 scaleY 1 alpha 1,
        1: x 14 scaleX 0.9 scaleY 0.3 alpha 0`,
    }),
    // Comes from the right. The battle rotates it.
    wallHit: createPartsClip(520, {
      wallHit: `
        0: x 40 scale 0.6 alpha 0 easeIn,
        0.2: x 0 scaleX 0.8 scaleY 1.15 alpha 1 easeOut,
        0.4: x 8 scale 1 alpha 1,
        0.7: x 6 alpha 0.9,
        1: x 10 alpha 0`,
    }),
    hit: createPartsClip(220, {
      burst: '0: scale 0.6 alpha 1 easeOut, 0.4: scale 1.05, 1: scale 1.2 alpha 0',
      ...keyframesOf(splinters),
    }),
    fire: createPartsClip(420, {
      fireGlow: '0: scale 0.5 alpha 0.4 easeOut, 0.25: scale 1.1 alpha 0.8, 1: scale 0.9 alpha 0',
      burst: '0: scale 0.6 alpha 1 easeOut, 0.2: scale 1.1, 0.5: scale 1.2 alpha 0, 1: alpha 0',
      ...keyframesOf(embers),
    }),
    ice: createPartsClip(420, {
      iceGlow: '0: scale 0.5 alpha 0.4 easeOut, 0.25: scale 1 alpha 0.8, 1: scale 0.9 alpha 0',
      ...keyframesOf(snowflakes),
    }),
    nature: createPartsClip(420, {
      burst: '0: scale 0.6 alpha 1 easeOut, 0.25: scale 0.9, 0.5: alpha 0, 1: alpha 0',
      ...keyframesOf(leaves),
    }),
    shadow: createPartsClip(420, {
      shadowGlow: '0: scale 0.3 alpha 0.4 easeOut, 0.3: scale 1.2 alpha 1, 1: scale 0.6 alpha 0',
      ...keyframesOf(splinters),
    }),
    lightning: createPartsClip(380, {
      bolt: `
        0: scaleY 0.1 alpha 1 easeOut,
        0.12: scaleY 1,
        0.3: alpha 0.3,
        0.4: alpha 1,
        0.7: alpha 0,
        1: alpha 0`,
      boltGlow: `
        0: scaleX 0.4 scaleY 0.2 alpha 0,
        0.12: scaleX 1.1 scaleY 0.55 alpha 0.9,
        0.6: scaleX 1 scaleY 0.5 alpha 0,
        1: alpha 0`,
    }),
    heal: createPartsClip(760, {
      healRing: '0: scale 0.5 alpha 0, 0.2: scale 1 alpha 1, 0.7: alpha 0.8, 1: alpha 0',
      ...keyframesOf(healCrosses),
    }),
    // The following effects loop while a buff lasts.
    shield: createPartsClip(900, {
      bubble: '0: scale 0.96 alpha 0.85, 0.5: scale 1.03 alpha 1, 1: scale 0.96 alpha 0.85',
    }),
    invincible: createPartsClip(900, {
      goldBubble: '0: scale 0.96 alpha 0.85, 0.5: scale 1.03 alpha 1, 1: scale 0.96 alpha 0.85',
    }),
    healOverTime: createPartsClip(1000, {
      cross0: `
        0: alpha 0 y 16 scale 0.4,
        0.2: alpha 1 y 8 scale 0.7,
        0.7: y -12 scale 0.8 alpha 1,
        1: y -22 scale 0.5 alpha 0`,
      cross2: `
        0: y -4 scale 0.8 alpha 0.9,
        0.3: y -22 scale 0.5 alpha 0,
        0.5: alpha 0 y 16 scale 0.4,
        0.7: alpha 1 y 8 scale 0.7,
        1: y -4 scale 0.8 alpha 0.9`,
    }),
    guard: createPartsClip(900, { guard: '0: scale 0.9, 0.5: scale 1.08, 1: scale 0.9' }),
    stun: createPartsClip(
      900,
      Object.fromEntries(STARS.map((slot, i) => [slot, circleKeyframes(i / STARS.length)])),
    ),
    taunt: createPartsClip(700, { taunt: '0: scale 0.8, 0.3: scale 1.15, 0.6: scale 0.9, 1: scale 0.8' }),
    silence: createPartsClip(900, { silence: '0: scale 0.95, 0.5: scale 1.05, 1: scale 0.95' }),
    frozen: createPartsClip(1000, { iceBlock: '0: alpha 0.92, 0.5: alpha 1 scaleX 1.02, 1: alpha 0.92' }),
    slow: createPartsClip(1100, { slow: '0: y -2, 0.5: y 4, 1: y -2' }),
    bleed: createPartsClip(800, {
      blood: `
        0: y -4 scale 0.5 alpha 0,
        0.25: y 0 scale 1 alpha 1,
        0.7: y 10 scale 1 alpha 1,
        1: y 22 scale 0.6 alpha 0`,
    }),
    poison: createPartsClip(900, {
      venom0: `
        0: y 8 scale 0.4 alpha 0,
        0.3: alpha 1,
        0.7: y -10 scale 1 alpha 1,
        1: y -16 scale 1.3 alpha 0`,
      venom1: `
        0: y -8 scale 1 alpha 0.9,
        0.25: y -16 scale 1.3 alpha 0,
        0.4: y 8 scale 0.4 alpha 0,
        0.7: alpha 1,
        1: y -8 scale 1 alpha 0.9`,
    }),
    // Increased attribute.
    boost: createPartsClip(900, {
      buffArrows: `
        0: y 14 scale 0.6 alpha 0 easeOut,
        0.25: y 4 scale 1.1 alpha 1,
        0.7: y -6 alpha 1,
        1: y -14 alpha 0`,
    }),
  },
};

/** Trail behind a projectile. */
const drawTrail = (): string =>
  drawAirTrail('<path d="M-46 0 Q-14 -9 6 -7 V7 Q-14 9 -46 0Z"/>', [0.72, 0.6, 0]);
/**
 * Shared by clips of 240 and 400 ms, since times are fractions. The trail reaches from x -46 to 6,
 * so a scale of 0.85 pulls its end in to about -39 while the front hardly moves. Equal values at 0
 * and 1 let the flicker repeat without a jump.
 */
const TRAIL_KEYFRAMES = '0: scaleX 1, 0.5: scaleX 0.85, 1: scaleX 1';
/**
 * The keys become both slot names and clip names in `bullets`, so a new entry gets its part and
 * its clip without further changes. `zones` also reuses `arrow` and `fireArrow` for the arrows
 * that fall.
 */
const ARROWS = {
  arrow: arrow(),
  fireArrow: arrow({ magic: { trailColor: '#ff9a3a', headColor: '#ffe27a' } }),
  iceArrow: arrow({ magic: { trailColor: '#8fefff', headColor: '#dffaff' } }),
  poisonArrow: arrow({ magic: { trailColor: '#9ff06a', headColor: '#b4ee63' } }),
};
/**
 * `Object.keys` returns plain strings, so the cast is needed to pass the kinds to
 * `magicProjectile`. The kinds become slot and clip names as well. They must differ from the other
 * names in `bullets`: a kind called "lance" would replace the clip written before the spread, and
 * one called "stone" would be replaced by the clip after it.
 */
const MAGIC_KINDS = Object.keys(MAGIC_COLORS) as (keyof typeof MAGIC_COLORS)[];
/** Projectiles that fly to the right. The battle rotates them. */
const bullets: FieldEffect = {
  path: 'battle/role/effect/bullet/bullet',
  parts: hideParts([
    { slot: 'trail', svg: drawTrail() },
    ...Object.entries(ARROWS).map(([slot, svg]) => ({ slot, svg })),
    { slot: 'lance', svg: spearTrail(56), x: -40 },
    { slot: 'bolt', svg: spearTrail(56, '#fff6b0', '#a06bff'), x: -40 },
    ...MAGIC_KINDS.map((kind) => ({ slot: kind, svg: magicProjectile(kind) })),
    { slot: 'blade', svg: slash(26) },
    {
      slot: 'stone',
      svg: `<circle r="10" fill="#a89fb8" stroke="${OUTLINE_COLOR}" stroke-width="2.6"/><path d="M-5 -4 q4 -4 9 -1" stroke="#e9e4f2" stroke-width="3" fill="none" stroke-linecap="round"/>`,
    },
    { slot: 'nut', svg: emoji('chestnut', 20) },
    { slot: 'star', svg: emoji('star', 24) },
  ]),
  clips: {
    ...Object.fromEntries(
      // Arrows have no animation, but clips only show parts with keyframes.
      Object.keys(ARROWS).map((kind) => [kind, createPartsClip(300, { [kind]: '0.5: y 0' })]),
    ),
    lance: createPartsClip(240, {
      trail: TRAIL_KEYFRAMES,
      lance: '0: scaleX 1, 0.5: scaleX 1.1, 1: scaleX 1',
    }),
    bolt: createPartsClip(240, { trail: TRAIL_KEYFRAMES, bolt: '0: scaleX 1, 0.5: scaleX 1.1, 1: scaleX 1' }),
    ...Object.fromEntries(
      MAGIC_KINDS.map((kind) => [
        kind,
        createPartsClip(300, { [kind]: '0: scale 0.95, 0.5: scale 1.08, 1: scale 0.95' }),
      ]),
    ),
    blade: createPartsClip(240, {
      trail: TRAIL_KEYFRAMES,
      blade: '0: rotate 90, 0.5: rotate 90 scale 1.08, 1: rotate 90',
    }),
    stone: createPartsClip(400, { trail: TRAIL_KEYFRAMES, stone: '0: rotate 0 linear, 1: rotate 360' }),
    nut: createPartsClip(400, { trail: TRAIL_KEYFRAMES, nut: '0: rotate 0 linear, 1: rotate 360' }),
    star: createPartsClip(400, { trail: TRAIL_KEYFRAMES, star: '0: rotate 0 linear, 1: rotate 360' }),
  },
};

/** Circle on the ground that causes damage. `ZONE_KEYFRAMES` flattens it. */
const drawZone = (light: string, dark: string): string =>
  draw((defs) => {
    const fillGradient = defs.radialGradient([
      [0, light, 0.8],
      [0.7, dark, 0.62],
      [1, dark, 0.4],
    ]);
    // The outer ring has radius 54 and width 4, so it ends exactly at the edge of the filled
    // circle, at 56. With a vertical scale of 0.5, the zone becomes an ellipse 112 px wide and 56
    // px high. The dashed ring inside is flattened with it.
    return `<circle r="56" fill="${fillGradient}"/><circle r="54" fill="none" stroke="${light}" stroke-width="4" stroke-opacity=".8"/><circle r="40" fill="none" stroke="${light}" stroke-width="2.4" stroke-opacity=".5" stroke-dasharray="14 12"/>`;
  });

/**
 * Positions of small drawings in a zone. They are for a radius of 50 px, and the battle usually scales them to twice
 * the size.
 */
const ZONE_POSITIONS: [number, number][] = [
  [-38, -5],
  [-17, -15],
  [12, -14],
  [36, -4],
  [-22, 9],
  [4, 2],
  [22, 12],
];
/**
 * Builds the same names as `keyframesInZone`, such as "flame0" to "flame6". Both must get the same
 * `slot`, because keyframes under another name wouldn't reach these parts.
 */
const partsInZone = (slot: string, svg: string) =>
  ZONE_POSITIONS.map(([x, y], i) => ({ slot: `${slot}${i}`, svg, x, y }));
/**
 * The callback gets the index of the position, so that neighbours can move differently: flames
 * stretch in turns, and crystals rotate in opposite directions.
 */
const keyframesInZone = (slot: string, createKeyframes: (i: number) => string): Record<string, string> =>
  Object.fromEntries(ZONE_POSITIONS.map((_, i) => [`${slot}${i}`, createKeyframes(i)]));
/**
 * The flattening is part of the animation, so a clip that shows a zone's circle needs these
 * keyframes. Without them it would look like an upright disc. Equal values at 0 and 1 make the
 * pulse seamless.
 */
const ZONE_KEYFRAMES = '0: alpha 0.7 scaleY 0.5, 0.5: alpha 1 scaleY 0.55, 1: alpha 0.7 scaleY 0.5';

/** Loop of an arrow that falls, sticks in the ground for a moment, and disappears. */
const fallKeyframes = (i: number): string => {
  // Since 3 and 7 have no common divisor, `(i * 3) % 7` gives 0, 3, 6, 2, 5, 1, 4: a different
  // time for each arrow, in an order that doesn't run across the zone. Impacts lie between 0.34
  // and 0.73. The first arrow's earliest offset is then at 0.04 and the last one's latest at 0.99,
  // so a larger step or longer offsets would leave the range from 0 to 1.
  const impactTime = 0.34 + ((i * 3) % ZONE_POSITIONS.length) * 0.065;
  // The arrow falls 27 px in the first tenth of the clip, while it fades in, and the other 53 px
  // in the next two tenths. With linear easing, its speed stays nearly constant. In the 620 ms of
  // the clip, it then sticks for 124 ms and fades within 37 ms.
  return `
    0: alpha 0 x 14 y -80,
    ${(impactTime - 0.3).toFixed(2)}: alpha 0 x 14 y -80 linear,
    ${(impactTime - 0.2).toFixed(2)}: alpha 1 x 9 y -53 linear,
    ${impactTime.toFixed(2)}: alpha 1,
    ${(impactTime + 0.2).toFixed(2)}: alpha 1,
    ${(impactTime + 0.26).toFixed(2)}: alpha 0,
    1: alpha 0`;
};

/** Zones on the ground that cause damage, and arrows that fall on them. */
const zones: FieldEffect = {
  path: 'battle/role/effect/snare/snare',
  parts: hideParts([
    { slot: 'fireField', svg: drawZone('#ffc24a', '#e0421c') },
    { slot: 'iceField', svg: drawZone('#dffaff', '#4fb4ef') },
    { slot: 'poisonField', svg: drawZone('#b9ef7a', '#4e9a2c') },
    ...partsInZone('flame', emoji('fire', 15)),
    ...partsInZone('crystal', drawSnowflake(6)),
    ...partsInZone(
      'bubble',
      `<circle r="4" fill="#b4ee63" fill-opacity=".7" stroke="#2f8f36" stroke-width="1.4"/>`,
    ),
    ...partsInZone('arrow', transform(ARROWS.arrow, { rotation: 100, scale: 0.6 })),
    ...partsInZone('fireArrow', transform(ARROWS.fireArrow, { rotation: 100, scale: 0.6 })),
  ]),
  clips: {
    fire: createPartsClip(640, {
      fireField: ZONE_KEYFRAMES,
      ...keyframesInZone('flame', (i) =>
        i % 2
          ? '0: scaleY 0.8, 0.5: scaleY 1.2, 1: scaleY 0.8'
          : '0: scaleY 1.2, 0.5: scaleY 0.8, 1: scaleY 1.2',
      ),
    }),
    ice: createPartsClip(1200, {
      iceField: ZONE_KEYFRAMES,
      ...keyframesInZone('crystal', (i) => `0: rotate 0, 1: rotate ${i % 2 ? -60 : 60}`),
    }),
    poison: createPartsClip(900, {
      poisonField: ZONE_KEYFRAMES,
      ...keyframesInZone('bubble', (i) => {
        // Uses the same shuffled order as `fallKeyframes`, with a step of 0.1: the bubbles burst
        // at 0.3, 0.6, 0.9, 0.5, 0.8, 0.4 and 0.7. The offsets below reach from 0.02 for the first
        // to 0.96 for the last, which is inside the clip.
        const burstTime = 0.3 + ((i * 3) % ZONE_POSITIONS.length) * 0.1;
        // A bubble appears small, swells for a fifth of the clip (180 ms of 900) while it rises by
        // 9 px, and bursts by growing and fading within 54 ms.
        return `
          0: scale 0.2 alpha 0,
          ${(burstTime - 0.28).toFixed(2)}: scale 0.2 alpha 0,
          ${(burstTime - 0.2).toFixed(2)}: scale 0.4 alpha 1,
          ${burstTime.toFixed(2)}: y -9 scale 1.1 alpha 1,
          ${(burstTime + 0.06).toFixed(2)}: y -10 scale 1.4 alpha 0,
          1: alpha 0`;
      }),
    }),
    arrows: createPartsClip(620, keyframesInZone('arrow', fallKeyframes)),
    fireArrows: createPartsClip(620, keyframesInZone('fireArrow', fallKeyframes)),
  },
};

/**
 * Selects the colours of a death: a light blue flash and light clouds for "own", a yellow flash
 * and violet clouds for "enemy".
 */
type Camp = 'own' | 'enemy';
/** Flash of the last hit. It grows quickly, and then shrinks. */
function drawDeathFlash(camp: Camp, progress: number): string {
  const size = progress < 0.35 ? 0.5 + 2 * progress : 1.2 * (1.1 - progress);
  return transform(burst(64, '#ffffff', camp === 'own' ? '#9fdcff' : '#ffd04a'), {
    scale: Math.max(0.08, size),
    rotation: 40 * progress,
  });
}
/** Five small clouds that rise where the role dies. */
function drawDeathClouds(camp: Camp, progress: number): string {
  // The square root makes the clouds move apart quickly and then slow down: the factor is 0.5 at
  // the start, 1.05 after a quarter, and 1.6 at the end.
  const spread = 0.5 + 1.1 * Math.sqrt(progress);
  // Fully opaque for the first 40%, then fading evenly: 0.5 at progress 0.7, and 0 at the end.
  const opacity = progress < 0.4 ? 1 : 1 - (progress - 0.4) / 0.6;
  // Positions and `FEET_Y` are doubled to match the large frames. `FEET_Y * 2` is added after the
  // multiplication with `spread`, so the clouds spread from a fixed point at the feet. The rise is
  // inside it and grows to 20 * 1.6 = 32 px.
  const clouds = DEATH_CLOUDS.map(([x, y, size]) =>
    transform(smokeCloud(26, camp === 'own' ? 'light' : 'violet'), {
      x: x * 2 * spread,
      y: (y * 2 - 20 * progress) * spread + FEET_Y * 2,
      scale: size * (1.1 - 0.5 * progress),
    }),
  );
  // The opacity is set on the group, so the clouds fade as one picture. With an opacity on each
  // cloud, their overlaps would show through.
  return `<g opacity="${opacity.toFixed(2)}">${clouds.join('')}</g>`;
}
/** End of the flash, as a fraction of the clip. The clouds appear after it. */
const FLASH_END = 0.36;
const deathClip = (camp: Camp) => ({
  frames: 18,
  // Both phases are rescaled to their own progress from 0 to 1: time 0.18 is the middle of the
  // flash, and 0.68 the middle of the clouds. At exactly `FLASH_END`, the clouds start with
  // progress 0.
  drawFrame: (time: number): string =>
    time < FLASH_END
      ? drawDeathFlash(camp, time / FLASH_END)
      : drawDeathClouds(camp, (time - FLASH_END) / (1 - FLASH_END)),
});
/**
 * Has the same path as `spawn`, but is drawn frame by frame and therefore exported under `frames`.
 * At 24 frames per second, the 18 frames of a clip last 750 ms.
 */
const deaths: FrameAnimation = {
  path: 'battle/role/effect/tongyong/tongyong',
  size: [240, 240],
  frameRate: 24,
  // Battle rules play the clips by these names. Green is the player's camp, which is drawn in blue.
  clips: { die_green: deathClip('own'), die_red: deathClip('enemy') },
};

/**
 * Effects with parts and keyframes go into `effects`, and those that draw whole pictures for a
 * given time into `frames`. A new effect has to be added to the matching list to leave this
 * module.
 */
export default {
  effects: [spawn, houseExplosion, burningRole, hitEffects, bullets, zones, tactics],
  frames: [deaths],
};
