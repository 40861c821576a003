// Effects outside of battles: result titles, shines on buttons, and frames around completed tasks.

import { radialGlow, rayFan } from '../art/light';
import { draw } from '../art/svg';
import { clip } from '../characters/clips';
import { castleEffects } from './castle';
import { animatedEmojis } from './emotions';
import { lotteryEffects } from './lottery';
import { offerEffects } from './offers';
import { type EffectDefinition, type EffectPart, type FrameAnimation, HIDDEN_KEYFRAMES } from './types';

const SPARK = '<path d="M0 -12 L3 -3 L12 0 L3 3 L0 12 L-3 3 L-12 0 L-3 -3Z" fill="#fff6c0"/>';
/** Rays that fade out towards their ends. */
const drawRays = (): string =>
  draw((defs) => {
    const gradient = defs.radialGradient([
      [0, '#fff6c0', 0.8],
      [0.5, '#ffd04a', 0.35],
      [1, '#ffd04a', 0],
    ]);
    return `<g fill="${gradient}">${rayFan(176, 12)}</g>`;
  });
const CONFETTI_COLORS = ['#ff6f61', '#ffd34d', '#5ac96a', '#5aa8ff', '#b98aff', '#ffffff'];

/** Soft ray of light that moves over a button. */
const drawLightRay = (width: number, height: number): string =>
  draw((defs) => {
    const gradient = defs.horizontalGradient([
      [0, '#ffffff', 0],
      [0.5, '#ffffff', 0.85],
      [1, '#ffffff', 0],
    ]);
    return `<path d="M${-width / 2 + 12} ${-height / 2} h${width} l-24 ${height} h${-width}Z" fill="${gradient}"/>`;
  });

/** Creates sparks for `twinkleKeyframes`, which lights them up one after the other. */
const twinklingSparks = (positions: [number, number][]): EffectPart[] =>
  positions.map(([x, y], i) => ({ slot: `t${i}`, x, y, svg: SPARK, additive: true }));
const twinkleKeyframes = (count: number): Record<string, string> =>
  Object.fromEntries(
    Array.from({ length: count }, (_, i) => {
      const start = 0.04 + (i / count) * 0.7;
      return [
        `t${i}`,
        `
          0: scale 0 alpha 0,
          ${start.toFixed(2)}: scale 0 alpha 0,
          ${(start + 0.1).toFixed(2)}: scale 1 rotate 40 alpha 1,
          ${(start + 0.22).toFixed(2)}: scale 0 rotate 90 alpha 0,
          1: scale 0 alpha 0`,
      ];
    }),
  );

/** Sparks on the button of the monthly card. */
const monthCardButton: EffectDefinition = {
  path: 'ani/spine/yuekaanniu/yuekaanniu',
  parts: twinklingSparks([
    [-20, -24],
    [24, -14],
    [-26, 8],
    [14, 16],
  ]),
  clips: { saoguang_yuekaanniu: clip(2600, twinkleKeyframes(4), { loop: true }) },
};
const CARD_STARS: [number, number][] = [
  [-84, -48],
  [80, -40],
  [-70, 40],
  [86, 36],
  [34, -56],
];
/** Movement of light across `width` pixels, followed by a pause. */
const movingLightKeyframes = (width: number): string => `
  0: x ${-width / 2} alpha 0,
  0.08: alpha 0.7,
  0.3: alpha 0.7,
  0.38: x ${width / 2} alpha 0,
  1: x ${width / 2} alpha 0`;
const createMovingLightClip = (slot: string, width: number) =>
  clip(2800, { [slot]: movingLightKeyframes(width) }, { attachments: { [slot]: [[0, slot]] }, loop: true });
const createTwinkleClip = (ms: number) =>
  clip(ms, twinkleKeyframes(CARD_STARS.length), {
    attachments: Object.fromEntries(CARD_STARS.map((_, i) => [`t${i}`, [[0, `t${i}`]]])),
    loop: true,
  });
/** Light on monthly cards and their purchase buttons. */
const monthlyCards: EffectDefinition = {
  path: 'ani/spine/yueka/yueka',
  parts: [
    { slot: 'card', svg: drawLightRay(44, 112), additive: true, hidden: true },
    { slot: 'button', svg: drawLightRay(30, 56), additive: true, hidden: true },
    ...twinklingSparks(CARD_STARS).map((part) => ({ ...part, hidden: true as const })),
  ],
  clips: {
    // Light on the card and on its purchase button, then sparks on the two kinds of cards.
    saoguang_ka: createMovingLightClip('card', 136),
    saoguang_goumaianniu: createMovingLightClip('button', 160),
    chaozhiyueka: createTwinkleClip(2600),
    tequanyueka: createTwinkleClip(2200),
  },
};
const recruitButton: EffectDefinition = {
  path: 'ani/spine/zhaomu/zhaomu',
  parts: twinklingSparks([
    [-26, -8],
    [0, -26],
    [26, -6],
    [18, 26],
    [-18, 24],
  ]),
  clips: { zhaomuICON: clip(1800, twinkleKeyframes(5), { loop: true }) },
};

/** Confetti that flies up from the centre of a title, and falls down. */
const confetti = Array.from({ length: 22 }, (_, i) => {
  // The remainders distribute the pieces irregularly, but in the same way in every build.
  const angle = -Math.PI / 2 + ((i % 11) - 5) * 0.27;
  const distance = 150 + ((i * 53) % 120);
  return {
    slot: `p${i}`,
    dx: Math.cos(angle) * distance * 1.4,
    dy: Math.sin(angle) * distance,
    rotation: (i * 97) % 360,
  };
});
const drawConfetti = (i: number): string =>
  `<rect x="-7" y="-4" width="14" height="8" rx="2" fill="${CONFETTI_COLORS[i % CONFETTI_COLORS.length]}"/>`;
/** The confetti bursts out of the title once. */
const confettiBurstKeyframes = Object.fromEntries(
  confetti.map(({ slot, dx, dy, rotation }) => [
    slot,
    `
      0: scale 0.3 alpha 1 easeOut,
      0.4: x ${dx.toFixed(0)} y ${dy.toFixed(0)} rotate ${rotation} scale 1.1 easeIn,
      0.9: x ${(dx * 1.15).toFixed(0)} y ${(dy + 330).toFixed(0)} rotate ${rotation * 3} alpha 1,
      1: x ${(dx * 1.15).toFixed(0)} y ${(dy + 390).toFixed(0)} alpha 0`,
  ]),
);
/** Afterwards, it keeps falling from above. */
const fallingConfettiKeyframes = Object.fromEntries(
  confetti.map(({ slot, dx, rotation }, i) => {
    const x = (dx * 1.3).toFixed(0);
    const start = ((i * 7) % 22) / 32;
    return [
      slot,
      `
        0: x ${x} y -150 alpha 0,
        ${start.toFixed(2)}: x ${x} y -150 rotate ${rotation} alpha 0,
        ${(start + 0.04).toFixed(2)}: alpha 0.9,
        ${(start + 0.28).toFixed(2)}: x ${x} y 170 rotate ${rotation + 300} alpha 0,
        1: x ${x} y 170 alpha 0`,
    ];
  }),
);
const DROP_COUNT = 24;
const raindrops = Array.from({ length: DROP_COUNT }, (_, i) => ({
  slot: `d${i}`,
  x: (i - DROP_COUNT / 2) * 25,
}));
/** Rain for defeats. */
const rainKeyframes = Object.fromEntries(
  raindrops.map(({ slot }, i) => {
    const start = (((i * 7) % DROP_COUNT) / DROP_COUNT) * 0.68;
    return [
      slot,
      `
        0: y -130 alpha 0,
        ${start.toFixed(2)}: y -130 alpha 0,
        ${(start + 0.05).toFixed(2)}: alpha 0.6,
        ${(start + 0.3).toFixed(2)}: y 130 alpha 0,
        1: y 130 alpha 0`,
    ];
  }),
);

/** Burst of light behind a new hero, which then rotates. */
const arrivalBurst: EffectDefinition = {
  path: 'ui/recruit/Xinyingxiong_baoguang/xinyingxiong_bao',
  parts: [
    { slot: 'flash', svg: radialGlow('#fff6c0', 150), additive: true },
    { slot: 'ring', svg: '<circle r="120" fill="none" stroke="#ffe27a" stroke-width="14"/>', additive: true },
    ...twinklingSparks(Array.from({ length: 8 }, (): [number, number] => [0, 0])),
  ],
  clips: {
    baoguang: clip(900, {
      flash: '0: scale 0.2 alpha 1 easeOut, 0.3: scale 1.6 alpha 0.95, 1: scale 2 alpha 0',
      ring: '0: scale 0.1 alpha 1 easeOut, 0.8: scale 2.6 alpha 0, 1: alpha 0',
      ...Object.fromEntries(
        Array.from({ length: 8 }, (_, i) => {
          const [x, y] = [Math.cos((i * Math.PI) / 4) * 150, Math.sin((i * Math.PI) / 4) * 150];
          return [
            `t${i}`,
            `
              0: scale 0 alpha 1 easeOut,
              0.7: x ${x.toFixed(0)} y ${y.toFixed(0)} scale 2 alpha 1,
              1: scale 0 alpha 0`,
          ];
        }),
      ),
    }),
  },
};
/** Rotating rays behind a new hero. */
const arrivalLight: EffectDefinition = {
  path: 'ui/recruit/xinyingxiong_xuanzhuanguang/xinyingxiong_loop',
  parts: [{ slot: 'rays', svg: drawRays(), additive: true }],
  clips: { xuanzhuanguang: clip(24000, { rays: '0: rotate 0 linear, 1: rotate 360' }, { loop: true }) },
};

/** Returns `attachments` that hide the slots during the whole clip. */
const hideSlots = (parts: { slot: string }[]) =>
  Object.fromEntries(parts.map(({ slot }) => [slot, HIDDEN_KEYFRAMES]));
/** Confetti after a victory, and rain after a defeat. The title is part of the screen. */
const resultEffects: EffectDefinition = {
  path: 'ani/spine/jiesuan/jiesuan',
  parts: [
    ...confetti.map(({ slot }, i) => ({ slot, svg: drawConfetti(i) })),
    ...raindrops.map(({ slot, x }) => ({
      slot,
      x,
      svg: '<path d="M0 -8 V8" stroke="#a9c4ff" stroke-width="4" stroke-linecap="round"/>',
    })),
  ],
  clips: {
    // Victory.
    shengli: clip(1700, confettiBurstKeyframes, {
      attachments: hideSlots(raindrops),
    }),
    shengli_loop: clip(5200, fallingConfettiKeyframes, {
      loop: true,
      attachments: hideSlots(raindrops),
    }),
    // Defeat.
    shibai: clip(1400, rainKeyframes, {
      attachments: hideSlots(confetti),
    }),
    shibai_loop: clip(1800, rainKeyframes, {
      loop: true,
      attachments: hideSlots(confetti),
    }),
  },
};

/** Confetti for rewards and upgrades. The titles are part of the screens. */
const successConfetti: EffectDefinition = {
  path: 'ani/spine/jiesuan/duanzao',
  parts: confetti.map(({ slot }, i) => ({ slot, svg: drawConfetti(i) })),
  clips: Object.fromEntries(
    // "You received", "activated", "star raised" and "upgraded".
    ['gongxihuode', 'jihuochenggong', 'shengxingchenggong', 'duanzaochenggong'].flatMap((name) => [
      [name, clip(1700, confettiBurstKeyframes)],
      [`${name}_loop`, clip(5200, fallingConfettiKeyframes, { loop: true })],
    ]),
  ),
};

const TASK_ROW_SIZE = { width: 416, height: 60 };
/** Light that runs around a task that is completed. */
const completedTask: FrameAnimation = {
  path: 'ani/mc/xunzhangwancheng/xunzhangwancheng',
  size: [TASK_ROW_SIZE.width + 24, TASK_ROW_SIZE.height + 24],
  frameRate: 14,
  blendMode: 'add',
  clips: {
    xunzhangwancheng: {
      frames: 14,
      drawFrame: (progress) => {
        const { width, height } = TASK_ROW_SIZE;
        const glow = (0.45 + 0.3 * Math.sin(progress * Math.PI * 2)).toFixed(2);
        const perimeter = 2 * (width + height);
        return `<rect x="${-width / 2}" y="${-height / 2}" width="${width}" height="${height}" rx="16" fill="none" stroke="#ffd34d" stroke-width="5" stroke-opacity="${glow}"/>
        <rect x="${-width / 2}" y="${-height / 2}" width="${width}" height="${height}" rx="16" fill="none" stroke="#ffffff" stroke-width="4" stroke-linecap="round"
         stroke-dasharray="90 ${perimeter / 2 - 90}" stroke-dashoffset="${(-progress * (perimeter / 2)).toFixed(1)}"/>`;
      },
    },
  },
};
/** Light that moves over the button for sweeps, which grant a level's rewards without a battle. */
const levelSweepButtonShine: FrameAnimation = {
  path: 'ani/mc/saodang/saodang',
  size: [100, 92],
  frameRate: 16,
  blendMode: 'add',
  clips: {
    saodang: {
      frames: 20,
      drawFrame: (progress) =>
        progress < 0.5
          ? `<g transform="translate(${(-20 + progress * 80).toFixed(1)} -8)" opacity="${Math.sin(progress * 2 * Math.PI).toFixed(2)}">${drawLightRay(22, 62)}</g>`
          : '',
    },
  },
};

export default {
  effects: [
    monthCardButton,
    monthlyCards,
    recruitButton,
    arrivalBurst,
    arrivalLight,
    resultEffects,
    successConfetti,
    ...castleEffects,
    ...lotteryEffects,
    ...offerEffects,
  ],
  frames: [completedTask, levelSweepButtonShine, ...animatedEmojis],
};
