// Light around what is drawn by luck: it tells how good something is before it is seen.

import { flare, rayFan } from '../art/light';
import { draw, type Stop } from '../art/svg';
import { QUALITIES } from '../kit/palette';
import { soloClip } from './parts';
import type { EffectDesign } from './types';

const HUES = ['#ff5a6a', '#ff9a3a', '#ffe04a', '#6ee05a', '#4ad0ff', '#8a7aff', '#ff6ad0'];
/** The clip of each quality; the rarest shine in all colours. */
const BURSTS = { '1hui': 1, '2lv': 2, '3lan': 3, '4zi': 4, '5jin': 5, '7cai': 7 };
const RAREST = '7cai';
const FAR = 170;

const fan = (colors: string[]): string =>
  draw((paint) =>
    colors
      .map((color, i) => {
        const light = paint.radial([
          [0, '#ffffff', 0.9],
          [0.3, color, 0.85],
          [1, color, 0],
        ]);
        const turn = (i * 360) / (colors.length * 2);
        return `<g fill="${light}" transform="rotate(${turn.toFixed(1)})">${rayFan(FAR, 2)}</g>`;
      })
      .join(''),
  );
/** A soft bow of all colours around the light. */
const rainbow = (): string =>
  draw((paint) => {
    const bow = paint.radial([
      [0.5, HUES[6], 0],
      ...[...HUES].reverse().map((color, i): Stop => [0.58 + i * 0.055, color, 0.75]),
      [1, HUES[0], 0],
    ]);
    return `<circle r="${FAR}" fill="${bow}"/>`;
  });

const SPARK = '<path d="M0 -14 L3 -3 L14 0 L3 3 L0 14 L-3 3 L-14 0 L-3 -3Z" fill="#ffffff"/>';
const sparks = Array.from({ length: 8 }, (_, i) => {
  const angle = (i / 8 + 0.06) * 2 * Math.PI;
  return { slot: `spark${i}`, x: Math.round(Math.cos(angle) * 130), y: Math.round(Math.sin(angle) * 130) };
});
const gathered = Object.fromEntries(
  sparks.map(({ slot, x, y }, i) => {
    const start = (i % 4) * 0.12;
    return [
      slot,
      `0: x ${x} y ${y} s 0 a 0, ${start.toFixed(2)}: x ${x} y ${y} s 0 a 0, ${(start + 0.15).toFixed(2)}: s 1.3 a 1 in, ${(start + 0.6).toFixed(2)}: x 0 y 0 s 0.5 a 0, 1: a 0`,
    ];
  }),
);

/** Light gathers until it is brightest at the end; then whoever plays it shows what it hid. */
const burst: EffectDesign = {
  path: 'ui/recruit/FanKa/fanka',
  density: 1,
  pieces: [
    ...Object.entries(BURSTS).flatMap(([name, quality]): EffectDesign['pieces'] => {
      const { frame, fill } = QUALITIES[quality]!;
      const colors = name === RAREST ? HUES : Array(6).fill(fill[0]);
      return [
        { slot: `rays${name}`, svg: fan(colors), glow: true, hidden: true },
        { slot: `light${name}`, svg: flare(frame[1], 130, 0.7), glow: true, hidden: true },
      ];
    }),
    { slot: 'bow', svg: rainbow(), glow: true, hidden: true },
    { slot: 'core', svg: flare('#ffffff', 90, 1), glow: true, hidden: true },
    ...sparks.map(({ slot }) => ({ slot, svg: SPARK, glow: true as const, hidden: true as const })),
  ],
  clips: Object.fromEntries(
    Object.keys(BURSTS).map((name) => [
      name,
      soloClip(name === RAREST ? 900 : 440, {
        [`rays${name}`]: `0: s 0.2 r 0 a 0 out, 0.3: a 0.9, 1: s ${name === RAREST ? 1.5 : 1} r 50 a 1`,
        [`light${name}`]: '0: s 0.2 a 0 out, 0.25: s 0.6 a 1 in, 1: s 1 a 1',
        ...(name === RAREST && { bow: '0: s 0 a 0, 0.35: s 0.1 a 0 out, 0.8: s 1.3 a 1, 1: s 1.4 a 1' }),
        core: '0: s 0 a 0, 0.35: s 0.3 a 0.6 in, 1: s 0.9 a 1',
        ...gathered,
      }),
    ]),
  ),
};

/** Gems from this quality on keep a frame of light. */
const GREAT = 4;
const CELL = 100;
const frame = (color: string): string =>
  [18, 12, 7, 3]
    .map(
      (width, i) =>
        `<rect x="${-CELL / 2}" y="${-CELL / 2}" width="${CELL}" height="${CELL}" rx="18" fill="none" stroke="${i === 3 ? '#ffffff' : color}" stroke-width="${width}" stroke-opacity="${[0.2, 0.35, 0.6, 0.9][i]}"/>`,
    )
    .join('');
const framed = QUALITIES.flatMap((quality, i) =>
  quality && i >= GREAT ? { name: String(i), color: quality.fill[0] } : [],
);
const glowingFrame: EffectDesign = {
  path: 'ui/recruit/baoshipinzhikuang/baoshipinzhikuang',
  pieces: [
    ...framed.map(({ name, color }) => ({
      slot: `frame${name}`,
      svg: frame(color),
      glow: true as const,
      hidden: true as const,
    })),
    { slot: 'one', svg: SPARK, glow: true, hidden: true },
    { slot: 'two', svg: SPARK, glow: true, hidden: true },
  ],
  clips: Object.fromEntries(
    framed.map(({ name }) => [
      name,
      {
        ...soloClip(2400, {
          [`frame${name}`]: '0: a 0.7, 0.5: a 1, 1: a 0.7',
          one: '0: x -50 y -50 r 0, 0.25: x 50 y -50, 0.5: x 50 y 50, 0.75: x -50 y 50, 1: x -50 y -50 r 360',
          two: '0: x 50 y 50 r 0, 0.25: x -50 y 50, 0.5: x -50 y -50, 0.75: x 50 y -50, 1: x 50 y 50 r 360',
        }),
        loop: true as const,
      },
    ]),
  ),
};

export const drawEffects = [burst, glowingFrame];
