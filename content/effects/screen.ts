// Effects of the battle UI: dice, warnings, hero cards, skill buttons, and the progress bar of the next card offer.

import { burst } from '../art/effects';
import { lettering } from '../art/lettering';
import { flare } from '../art/light';
import { draw, INK } from '../art/svg';
import { clip } from '../figures/clips';
import type { EffectDesign, FrameDesign } from './types';

const drawText = (text: string, size: number, fill: string, rim: string): string =>
  lettering(text, { size, fill, rim, line: size / 6 });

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
    (paint) => `
    <rect x="-46" y="-42" width="92" height="96" rx="22" fill="#b98a4a" stroke="${INK}" stroke-width="5"/>
    <rect x="-44" y="-44" width="88" height="88" rx="20" fill="${paint('#fffaf0', '#fde3b4')}"/>
    ${DIE_DOTS[value].map(([x, y]) => `<circle cx="${x}" cy="${y}" r="${value === 1 ? 15 : 9}" fill="#d9304a"/>`).join('')}`,
  );
const DIE_VALUES = [1, 2, 3, 4, 5, 6];
const ROLL_VALUES = [3, 5, 2, 6, 1, 4];

/** The die shows random sides, and stops at the result. */
const dice: EffectDesign = {
  path: 'ani/spine/dice/dice',
  pieces: [
    { slot: 'glow', svg: flare('#ffd34d', 130), glow: true },
    { slot: 'die', svg: drawDie(1) },
    ...DIE_VALUES.slice(1).map((value) => ({
      slot: `side${value}`,
      svg: drawDie(value),
      hidden: true as const,
    })),
  ],
  clips: Object.fromEntries(
    DIE_VALUES.map((count) => [
      `dice${count}`,
      clip(
        1500,
        {
          die: '0: y -100 s 0.5 r -200 in, 0.3: y 20 s 1.1 r 60 out, 0.45: y -50 r 180 in, 0.62: y 8 r 340 out, 0.7: y -12 r 360, 0.78: y 0 r 360, 1: y 0 r 360 s 1',
          glow: '0: a 0, 0.7: a 0 s 0.4, 0.8: a 1 s 1.2, 1: a 0.5 s 1',
        },
        {
          shows: {
            die: [
              ...ROLL_VALUES.map((value, i): [number, string] => [
                i * 0.11,
                value === 1 ? 'die' : `side${value}`,
              ]),
              [0.66, count === 1 ? 'die' : `side${count}`],
            ],
          },
        },
      ),
    ]),
  ),
};

const banner = (from: string, to: string): string =>
  draw(
    (paint) => `
    <path d="M-330 -40 L330 -40 L300 0 L330 40 L-330 40 L-300 0Z" fill="${paint.linear(
      [
        [0, from, 0],
        [0.2, from, 0.95],
        [0.5, to],
        [0.8, from, 0.95],
        [1, from, 0],
      ],
      0,
      0,
      1,
      0,
    )}"/>
    <path d="M-300 -40 H300 M-300 40 H300" stroke="#ffd34d" stroke-width="3" stroke-opacity=".8"/>`,
  );
/** Warnings are visible for two seconds. The countdown next to them continues. */
const warningMotions = (text: string) => ({
  banner: '0: sx 0.1 a 0 out, 0.12: sx 1 a 1, 0.9: a 1, 1: sx 0.9 a 0',
  [text]: '0: s 2.4 a 0 in, 0.15: s 0.94 a 1 out, 0.22: s 1.06, 0.3: s 1, 0.9: s 1.04 a 1, 1: s 0.9 a 0',
});
const warnings: EffectDesign = {
  path: 'ani/spine/bosscome/bosscome',
  pieces: [
    { slot: 'banner', svg: banner('#7a0f2a', '#d9304a') },
    { slot: 'boss', svg: drawText('强敌来袭', 64, '#fff2a0', '#6f0f28') },
    { slot: 'wave', svg: drawText('怪物来袭', 58, '#ffffff', '#6f0f28'), hidden: true },
  ],
  clips: {
    qiangdilaixi: clip(2100, warningMotions('boss')),
    guaiwulaixi: clip(2100, warningMotions('wave'), {
      shows: { boss: [[0, '']], wave: [[0, 'wave']] },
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
const heroCard: EffectDesign = {
  path: 'ani/spine/yingxiongshengji/yingxiongshengji',
  pieces: [
    { slot: 'glow', svg: flare('#ffd34d', 92), glow: true },
    { slot: 'edge', svg: cardOutline(6), glow: true },
    ...sparks.map(({ slot, x, y }) => ({ slot, x, y, svg: SPARK, glow: true as const })),
    { slot: 'up', svg: drawText('升级', 36, '#fff2a0', '#8a3b06') },
  ],
  clips: {
    yingxiong_shangzhen_ui: clip(
      640,
      {
        glow: '0: s 0.2 a 1 out, 0.4: s 1.2 a 0.9, 1: s 1.4 a 0',
        edge: '0: s 0.8 a 0 out, 0.3: s 1.03 a 1, 1: s 1.1 a 0',
        ...Object.fromEntries(
          sparks.map(({ slot, angle }) => [
            slot,
            `0: s 0.2 a 0 out, 0.3: s 1 a 1, 1: x ${(Math.cos(angle) * 30).toFixed(0)} y ${(Math.sin(angle) * 30).toFixed(0)} s 0.3 a 0`,
          ]),
        ),
      },
      { shows: { up: [[0, '']] } },
    ),
    yingxiong_shengji_ui: clip(900, {
      glow: '0: s 0.4 a 0.9 out, 0.3: s 1.1 a 0.9, 1: s 1.2 a 0',
      edge: '0: s 0.9 a 0 out, 0.2: s 1.02 a 1, 0.7: a 1, 1: a 0',
      up: '0: y 34 s 0.4 a 0 out, 0.25: y 0 s 1.15 a 1, 0.4: s 1, 0.75: y -8 a 1, 1: y -34 a 0',
      ...Object.fromEntries(
        sparks.map(({ slot }, i) => [
          slot,
          `0: y 30 s 0.3 a 0, ${0.1 + i * 0.05}: s 1 a 1, 1: y -40 s 0.2 a 0`,
        ]),
      ),
    }),
    yingxiong_juexing_ui: clip(
      1600,
      {
        glow: '0: a 0.18 s 0.9, 0.5: a 0.4 s 1, 1: a 0.18 s 0.9',
        edge: '0: a 0.55, 0.5: a 1, 1: a 0.55',
        ...Object.fromEntries(
          sparks.map(({ slot }, i) => [
            slot,
            `0: s 0 a 0, ${(0.08 + (i % 4) * 0.2).toFixed(2)}: s 0.9 a 1, ${(0.24 + (i % 4) * 0.2).toFixed(2)}: s 0 a 0, 1: s 0 a 0`,
          ]),
        ),
      },
      { shows: { up: [[0, '']] } },
    ),
  },
};

const skillReady: FrameDesign = {
  path: 'ani/mc/zhanjijihuo/zhanjijihuo',
  size: [140, 140],
  frameRate: 24,
  blendMode: 'add',
  clips: {
    zhanjijihuo: {
      frames: 12,
      at: (t) =>
        `<g opacity="${(1 - t * t).toFixed(2)}">${flare('#ffd34d', 26 + 40 * t, 0.8)}
        <circle r="${(30 + 32 * t).toFixed(1)}" fill="none" stroke="#fff6c0" stroke-width="${(9 - 8 * t).toFixed(1)}"/></g>`,
    },
  },
};
const barHead: FrameDesign = {
  path: 'ani/mc/jindutoubu/jindutoubu',
  size: [64, 64],
  frameRate: 16,
  blendMode: 'add',
  clips: {
    jindutoubu: {
      frames: 8,
      at: (t) => `${flare('#7cd7ff', 22 + 5 * Math.sin(t * Math.PI * 2))}`,
    },
  },
};
const barGlow: FrameDesign = {
  path: 'ani/mc/rougejindu/rougejindu',
  size: [24, 463],
  frameRate: 16,
  blendMode: 'add',
  clips: {
    rougejindu: {
      frames: 12,
      at: (t) =>
        Array.from({ length: 7 }, (_, i) => {
          const y = 226 - ((i / 7 + t / 7) % 1) * 452;
          return `<circle cx="${i % 2 ? 4 : -4}" cy="${y.toFixed(1)}" r="${2 + (i % 3)}" fill="#dff6ff" fill-opacity=".75"/>`;
        }).join(''),
    },
  },
};

const skillName: EffectDesign = {
  path: 'ani/spine/skillname/skillname',
  pieces: [
    { slot: 'banner', svg: banner('#2f2a80', '#7b7ff2') },
    { slot: 'burst', svg: burst(40), x: -150 },
    ...['烈焰风暴', '寒冰禁锢', '雷霆万钧', '圣光护佑', '战吼冲锋', '万箭齐发'].map((text, i) => ({
      slot: `name${i}`,
      svg: drawText(text, 54, '#fff2a0', '#1f1a5e'),
      hidden: true as const,
    })),
  ],
  clips: Object.fromEntries(
    ['fire', 'ice', 'thunder', 'holy', 'charge', 'arrows'].map((name, i) => [
      name,
      clip(
        1100,
        {
          banner: '0: sx 0.1 a 0 out, 0.2: sx 1 a 1, 0.8: a 1, 1: sy 0.2 a 0',
          burst: '0: s 0 a 0, 0.2: s 1.2 a 1, 0.5: s 1 a 0, 1: a 0',
          [`name${i}`]: '0: x -160 a 0 out, 0.22: x 0 a 1, 0.8: x 10 a 1 in, 1: x 160 a 0',
        },
        { shows: { [`name${i}`]: [[0, `name${i}`]] } },
      ),
    ]),
  ),
};

export default { effects: [dice, warnings, heroCard, skillName], frames: [skillReady, barHead, barGlow] };
