// Effects of the battle UI: dice, warnings, hero cards, skill buttons, and the progress bar of the next card offer.

import { burst } from '../art/effects';
import { radialGlow } from '../art/light';
import { outlinedText } from '../art/outlinedText';
import { draw, OUTLINE_COLOR } from '../art/svg';
import { tactics } from '../battle/leader';
import { clip } from '../characters/clips';
import { type EffectDefinition, type FrameAnimation, HIDDEN_KEYFRAMES } from './types';

const drawText = (text: string, size: number, fill: string, outlineColor: string): string =>
  outlinedText(text, { size, fill, outlineColor, outlineWidth: size / 6 });

const DIE_DOTS: Record<number, [number, number][]> = {
  1: [[0, 0]],
  2: [
    [-17, -17],
    [17, 17],
  ],
  3: [
    [-18, -18],
    [0, 0],
    [18, 18],
  ],
  4: [
    [-17, -17],
    [17, -17],
    [-17, 17],
    [17, 17],
  ],
  5: [
    [-18, -18],
    [18, -18],
    [0, 0],
    [-18, 18],
    [18, 18],
  ],
  6: [
    [-17, -20],
    [17, -20],
    [-17, 0],
    [17, 0],
    [-17, 20],
    [17, 20],
  ],
};
const drawDie = (value: number): string =>
  draw(
    (defs) => `
    <rect x="-46" y="-42" width="92" height="96" rx="22" fill="#b98a4a" stroke="${OUTLINE_COLOR}" stroke-width="5"/>
    <rect x="-44" y="-44" width="88" height="88" rx="20" fill="${defs.gradient('#fffaf0', '#fde3b4')}"/>
    ${DIE_DOTS[value].map(([x, y]) => `<circle cx="${x}" cy="${y}" r="${value === 1 ? 15 : 9}" fill="#d9304a"/>`).join('')}`,
  );
const DIE_VALUES = [1, 2, 3, 4, 5, 6];
/** Returns the name of a side's drawing. Side 1 has the slot's name, because slots initially show the drawing of that name. */
const sideName = (value: number): string => (value === 1 ? 'die' : `side${value}`);
/** Sides that are shown while the die rolls. */
const ROLL_VALUES = [3, 5, 2, 6, 1, 4];
/** Duration for which each side is shown, as a fraction of the clip. */
const ROLL_INTERVAL = 0.11;
/** The die falls, bounces twice, and stops at 0.78. */
const dieKeyframes = `
  0: y -100 scale 0.5 rotate -200 easeIn,
  0.3: y 20 scale 1.1 rotate 60 easeOut,
  0.45: y -50 rotate 180 easeIn,
  0.62: y 8 rotate 340 easeOut,
  0.7: y -12 rotate 360,
  0.78: y 0 rotate 360,
  1: y 0 rotate 360 scale 1`;

/** The die shows random sides, and stops at the result. */
const dice: EffectDefinition = {
  path: 'ani/spine/dice/dice',
  parts: [
    { slot: 'glow', svg: radialGlow('#ffd34d', 130), additive: true },
    { slot: 'die', svg: drawDie(1) },
    ...DIE_VALUES.slice(1).map((value) => ({
      slot: sideName(value),
      svg: drawDie(value),
      hidden: true as const,
    })),
  ],
  clips: Object.fromEntries(
    DIE_VALUES.map((result) => [
      `dice${result}`,
      clip(
        1500,
        {
          die: dieKeyframes,
          glow: '0: alpha 0, 0.7: alpha 0 scale 0.4, 0.8: alpha 1 scale 1.2, 1: alpha 0.5 scale 1',
        },
        {
          attachments: {
            die: [
              ...ROLL_VALUES.map((value, i): [number, string] => [i * ROLL_INTERVAL, sideName(value)]),
              [ROLL_VALUES.length * ROLL_INTERVAL, sideName(result)],
            ],
          },
        },
      ),
    ]),
  ),
};

const drawBanner = (edgeColor: string, centerColor: string): string =>
  draw(
    (defs) => `
    <path d="M-330 -40 L330 -40 L300 0 L330 40 L-330 40 L-300 0Z" fill="${defs.horizontalGradient([
      [0, edgeColor, 0],
      [0.2, edgeColor, 0.95],
      [0.5, centerColor],
      [0.8, edgeColor, 0.95],
      [1, edgeColor, 0],
    ])}"/>
    <path d="M-300 -40 H300 M-300 40 H300" stroke="#ffd34d" stroke-width="3" stroke-opacity=".8"/>`,
  );
/** Animation of a warning. The text drops onto a banner, and both disappear after two seconds. */
const warningKeyframes = (textSlot: 'boss' | 'wave') => ({
  banner: `
    0: scaleX 0.1 alpha 0 easeOut,
    0.12: scaleX 1 alpha 1,
    0.9: alpha 1,
    1: scaleX 0.9 alpha 0`,
  [textSlot]: `
    0: scale 2.4 alpha 0 easeIn,
    0.15: scale 0.94 alpha 1 easeOut,
    0.22: scale 1.06,
    0.3: scale 1,
    0.9: scale 1.04 alpha 1,
    1: scale 0.9 alpha 0`,
});
const warnings: EffectDefinition = {
  path: 'ani/spine/bosscome/bosscome',
  parts: [
    { slot: 'banner', svg: drawBanner('#7a0f2a', '#d9304a') },
    { slot: 'boss', svg: drawText('强敌来袭', 64, '#fff2a0', '#6f0f28') },
    { slot: 'wave', svg: drawText('怪物来袭', 58, '#ffffff', '#6f0f28'), hidden: true },
  ],
  clips: {
    // "A strong enemy is coming."
    qiangdilaixi: clip(2100, warningKeyframes('boss')),
    // "Monsters are coming."
    guaiwulaixi: clip(2100, warningKeyframes('wave'), {
      attachments: { boss: HIDDEN_KEYFRAMES, wave: [[0, 'wave']] },
    }),
  },
};

const SPARK = '<path d="M0 -11 L3 -3 L11 0 L3 3 L0 11 L-3 3 L-11 0 L-3 -3Z" fill="#fff6c0"/>';
const sparks = Array.from({ length: 8 }, (_, i) => {
  const angle = (i / 8) * Math.PI * 2;
  return { slot: `s${i}`, x: Math.cos(angle) * 46, y: Math.sin(angle) * 58, angle };
});
const cardOutline = (width: number): string =>
  `<rect x="-60" y="-72" width="120" height="144" rx="18" fill="none" stroke="#fff2a0" stroke-width="${width}"/>`;
/** Effects over a hero card, relative to its centre. */
const heroCard: EffectDefinition = {
  path: 'ani/spine/yingxiongshengji/yingxiongshengji',
  parts: [
    { slot: 'glow', svg: radialGlow('#ffd34d', 92), additive: true },
    { slot: 'edge', svg: cardOutline(6), additive: true },
    ...sparks.map(({ slot, x, y }) => ({ slot, x, y, svg: SPARK, additive: true as const })),
    { slot: 'up', svg: drawText('升级', 36, '#fff2a0', '#8a3b06') },
  ],
  clips: {
    // A hero joins the team.
    yingxiong_shangzhen_ui: clip(
      640,
      // Keyframes of each part: time from 0 to 1, and the values at that time.
      {
        glow: '0: scale 0.2 alpha 1 easeOut, 0.4: scale 1.2 alpha 0.9, 1: scale 1.4 alpha 0',
        edge: '0: scale 0.8 alpha 0 easeOut, 0.3: scale 1.03 alpha 1, 1: scale 1.1 alpha 0',
        ...Object.fromEntries(
          sparks.map(({ slot, angle }) => [
            slot,
            `
              0: scale 0.2 alpha 0 easeOut,
              0.3: scale 1 alpha 1,
              1: x ${(Math.cos(angle) * 30).toFixed(0)} y ${(Math.sin(angle) * 30).toFixed(0)} scale 0.3 alpha 0`,
          ]),
        ),
      },
      { attachments: { up: HIDDEN_KEYFRAMES } },
    ),
    // A hero levels up.
    yingxiong_shengji_ui: clip(900, {
      glow: '0: scale 0.4 alpha 0.9 easeOut, 0.3: scale 1.1 alpha 0.9, 1: scale 1.2 alpha 0',
      edge: '0: scale 0.9 alpha 0 easeOut, 0.2: scale 1.02 alpha 1, 0.7: alpha 1, 1: alpha 0',
      up: `
        0: y 34 scale 0.4 alpha 0 easeOut,
        0.25: y 0 scale 1.15 alpha 1,
        0.4: scale 1,
        0.75: y -8 alpha 1,
        1: y -34 alpha 0`,
      ...Object.fromEntries(
        sparks.map(({ slot }, i) => [
          slot,
          `
            0: y 30 scale 0.3 alpha 0,
            ${0.1 + i * 0.05}: scale 1 alpha 1,
            1: y -40 scale 0.2 alpha 0`,
        ]),
      ),
    }),
    // A hero awakens, that is, gains a star.
    yingxiong_juexing_ui: clip(
      1600,
      {
        glow: '0: alpha 0.18 scale 0.9, 0.5: alpha 0.4 scale 1, 1: alpha 0.18 scale 0.9',
        edge: '0: alpha 0.55, 0.5: alpha 1, 1: alpha 0.55',
        ...Object.fromEntries(
          sparks.map(({ slot }, i) => [
            slot,
            `
              0: scale 0 alpha 0,
              ${(0.08 + (i % 4) * 0.2).toFixed(2)}: scale 0.9 alpha 1,
              ${(0.24 + (i % 4) * 0.2).toFixed(2)}: scale 0 alpha 0,
              1: scale 0 alpha 0`,
          ]),
        ),
      },
      { attachments: { up: HIDDEN_KEYFRAMES } },
    ),
  },
};

/** Flash of a skill button when its cooldown ends. */
const skillReady: FrameAnimation = {
  path: 'ani/mc/zhanjijihuo/zhanjijihuo',
  size: [140, 140],
  frameRate: 24,
  blendMode: 'add',
  clips: {
    zhanjijihuo: {
      frames: 12,
      drawFrame: (progress) =>
        `<g opacity="${(1 - progress * progress).toFixed(2)}">${radialGlow('#ffd34d', 26 + 40 * progress, 0.8)}
        <circle r="${(30 + 32 * progress).toFixed(1)}" fill="none" stroke="#fff6c0" stroke-width="${(9 - 8 * progress).toFixed(1)}"/></g>`,
    },
  },
};
/** Light at the end of the progress bar. */
const progressBarGlow: FrameAnimation = {
  path: 'ani/mc/jindutoubu/jindutoubu',
  size: [64, 64],
  frameRate: 16,
  blendMode: 'add',
  clips: {
    jindutoubu: {
      frames: 8,
      drawFrame: (progress) => `${radialGlow('#7cd7ff', 22 + 5 * Math.sin(progress * Math.PI * 2))}`,
    },
  },
};
/** Bubbles that rise in the progress bar. */
const progressBarBubbles: FrameAnimation = {
  path: 'ani/mc/rougejindu/rougejindu',
  size: [24, 463],
  frameRate: 16,
  blendMode: 'add',
  clips: {
    rougejindu: {
      frames: 12,
      drawFrame: (progress) =>
        Array.from({ length: 7 }, (_, i) => {
          const y = 226 - ((i / 7 + progress / 7) % 1) * 452;
          return `<circle cx="${i % 2 ? 4 : -4}" cy="${y.toFixed(1)}" r="${2 + (i % 3)}" fill="#dff6ff" fill-opacity=".75"/>`;
        }).join(''),
    },
  },
};

/** Names of the tactics on a banner that crosses the screen. */
const skillNameBanner: EffectDefinition = {
  path: 'ani/spine/skillname/skillname',
  parts: [
    { slot: 'banner', svg: drawBanner('#2f2a80', '#7b7ff2') },
    { slot: 'burst', svg: burst(40), x: -150 },
    ...tactics.map(({ row: { id, name } }) => ({
      slot: `name${id}`,
      svg: drawText(name, 54, '#fff2a0', '#1f1a5e'),
      hidden: true as const,
    })),
  ],
  clips: Object.fromEntries(
    tactics.map(({ row: { id } }) => [
      id,
      clip(
        1100,
        {
          banner: `
            0: scaleX 0.1 alpha 0 easeOut,
            0.2: scaleX 1 alpha 1,
            0.8: alpha 1,
            1: scaleY 0.2 alpha 0`,
          burst: '0: scale 0 alpha 0, 0.2: scale 1.2 alpha 1, 0.5: scale 1 alpha 0, 1: alpha 0',
          [`name${id}`]: `
            0: x -160 alpha 0 easeOut,
            0.22: x 0 alpha 1,
            0.8: x 10 alpha 1 easeIn,
            1: x 160 alpha 0`,
        },
        { attachments: { [`name${id}`]: [[0, `name${id}`]] } },
      ),
    ]),
  ),
};

export default {
  effects: [dice, warnings, heroCard, skillNameBanner],
  frames: [skillReady, progressBarGlow, progressBarBubbles],
};
