// Light effects of the lottery, which show the quality before the reward appears.

import { radialGlow, rayFan } from '../art/light';
import { draw, type GradientStop } from '../art/svg';
import { QUALITIES } from '../uiKit/palette';
import { createPartsClip, hideParts } from './shared';
import type { EffectDefinition, EffectPart } from './types';

const RAINBOW_COLORS = ['#ff5a6a', '#ff9a3a', '#ffe04a', '#6ee05a', '#4ad0ff', '#8a7aff', '#ff6ad0'];
/** Quality by clip name. The names are a number and the pinyin of the colour. */
const QUALITY_BY_CLIP = { '1hui': 1, '2lv': 2, '3lan': 3, '4zi': 4, '5jin': 5 };
/** The highest quality has a longer and larger clip in all colours. */
const BEST_QUALITY_CLIP = '7cai';
const BEST_QUALITY = 7;
const GLOW_RADIUS = 170;

const rayCircle = (colors: string[]): string =>
  draw((defs) =>
    colors
      .map((color, i) => {
        const gradient = defs.radialGradient([
          [0, '#ffffff', 0.9],
          [0.3, color, 0.85],
          [1, color, 0],
        ]);
        const rotation = (i * 360) / (colors.length * 2);
        return `<g fill="${gradient}" transform="rotate(${rotation.toFixed(1)})">${rayFan(GLOW_RADIUS, 2)}</g>`;
      })
      .join(''),
  );
/** Blurred rainbow around the light. Both edges fade out. */
const rainbow = (): string =>
  draw((defs) => {
    const colors = RAINBOW_COLORS.toReversed();
    const stops = colors.map((color, i): GradientStop => [0.58 + i * 0.055, color, 0.75]);
    const innerEdge: GradientStop = [0.5, colors[0], 0];
    const outerEdge: GradientStop = [1, colors.at(-1)!, 0];
    const gradient = defs.radialGradient([innerEdge, ...stops, outerEdge]);
    return `<circle r="${GLOW_RADIUS}" fill="${gradient}"/>`;
  });

const SPARK = '<path d="M0 -14 L3 -3 L14 0 L3 3 L0 14 L-3 3 L-14 0 L-3 -3Z" fill="#ffffff"/>';
const sparks = Array.from({ length: 8 }, (_, i) => {
  const angle = (i / 8 + 0.06) * 2 * Math.PI;
  return { slot: `spark${i}`, x: Math.round(Math.cos(angle) * 130), y: Math.round(Math.sin(angle) * 130) };
});
/** The sparks appear on a circle, and move to its centre. */
const sparkKeyframes = Object.fromEntries(
  sparks.map(({ slot, x, y }, i) => {
    const start = (i % 4) * 0.12;
    return [
      slot,
      `
        0: x ${x} y ${y} scale 0 alpha 0,
        ${start.toFixed(2)}: x ${x} y ${y} scale 0 alpha 0,
        ${(start + 0.15).toFixed(2)}: scale 1.3 alpha 1 easeIn,
        ${(start + 0.6).toFixed(2)}: x 0 y 0 scale 0.5 alpha 0,
        1: alpha 0`,
    ];
  }),
);

/** Returns the parts that only the clip of one quality shows: rays, and a light in the colour of the quality. */
const qualityParts = (clip: string, quality: number, rayColors: string[]): EffectPart[] => [
  { slot: `rays${clip}`, svg: rayCircle(rayColors), additive: true },
  { slot: `light${clip}`, svg: radialGlow(QUALITIES[quality]!.frame.dark, 130, 0.7), additive: true },
];
const burstParts: EffectPart[] = [
  ...Object.entries(QUALITY_BY_CLIP).flatMap(([clip, quality]) =>
    qualityParts(clip, quality, Array(6).fill(QUALITIES[quality]!.fill.light)),
  ),
  ...qualityParts(BEST_QUALITY_CLIP, BEST_QUALITY, RAINBOW_COLORS),
  { slot: 'rainbow', svg: rainbow(), additive: true },
  { slot: 'core', svg: radialGlow('#ffffff', 90, 1), additive: true },
  ...sparks.map(({ slot }): EffectPart => ({ slot, svg: SPARK, additive: true })),
];

/** The light grows until the end of the clip. Then the caller reveals the reward. */
const burstClip = (
  clip: string,
  { ms, raysScale, rainbowKeyframes }: { ms: number; raysScale: number; rainbowKeyframes?: string },
) =>
  createPartsClip(ms, {
    [`rays${clip}`]: `
      0: scale 0.2 rotate 0 alpha 0 easeOut,
      0.3: alpha 0.9,
      1: scale ${raysScale} rotate 50 alpha 1`,
    [`light${clip}`]: `
      0: scale 0.2 alpha 0 easeOut,
      0.25: scale 0.6 alpha 1 easeIn,
      1: scale 1 alpha 1`,
    ...(rainbowKeyframes && { rainbow: rainbowKeyframes }),
    core: '0: scale 0 alpha 0, 0.35: scale 0.3 alpha 0.6 easeIn, 1: scale 0.9 alpha 1',
    ...sparkKeyframes,
  });

const qualityBurst: EffectDefinition = {
  path: 'ui/recruit/FanKa/fanka',
  pixelRatio: 1,
  parts: hideParts(burstParts),
  clips: {
    ...Object.fromEntries(
      Object.keys(QUALITY_BY_CLIP).map((clip) => [clip, burstClip(clip, { ms: 440, raysScale: 1 })]),
    ),
    [BEST_QUALITY_CLIP]: burstClip(BEST_QUALITY_CLIP, {
      ms: 900,
      raysScale: 1.5,
      rainbowKeyframes: `
        0: scale 0 alpha 0,
        0.35: scale 0.1 alpha 0 easeOut,
        0.8: scale 1.3 alpha 1,
        1: scale 1.4 alpha 1`,
    }),
  },
};

/** Gems of these qualities keep a glowing frame. The clips are named after them. */
const FRAMED_QUALITIES = [4, 5, 6, 7];
const FRAME_SIZE = 100;
/** Blurred frame: wide, transparent lines under narrow, opaque ones. */
const glowFrame = (color: string): string =>
  [
    { width: 18, opacity: 0.2, stroke: color },
    { width: 12, opacity: 0.35, stroke: color },
    { width: 7, opacity: 0.6, stroke: color },
    { width: 3, opacity: 0.9, stroke: '#ffffff' },
  ]
    .map(
      ({ width, opacity, stroke }) =>
        `<rect x="${-FRAME_SIZE / 2}" y="${-FRAME_SIZE / 2}" width="${FRAME_SIZE}" height="${FRAME_SIZE}" rx="18" fill="none" stroke="${stroke}" stroke-width="${width}" stroke-opacity="${opacity}"/>`,
    )
    .join('');
const frameParts: EffectPart[] = [
  ...FRAMED_QUALITIES.map(
    (quality): EffectPart => ({
      slot: `frame${quality}`,
      svg: glowFrame(QUALITIES[quality]!.fill.light),
      additive: true,
    }),
  ),
  { slot: 'frameSpark1', svg: SPARK, additive: true },
  { slot: 'frameSpark2', svg: SPARK, additive: true },
];

/** The frame pulses, while two sparks run along it from opposite corners. */
const frameClip = (quality: number) => ({
  ...createPartsClip(2400, {
    [`frame${quality}`]: '0: alpha 0.7, 0.5: alpha 1, 1: alpha 0.7',
    frameSpark1: `
      0: x -50 y -50 rotate 0,
      0.25: x 50 y -50,
      0.5: x 50 y 50,
      0.75: x -50 y 50,
      1: x -50 y -50 rotate 360`,
    frameSpark2: `
      0: x 50 y 50 rotate 0,
      0.25: x -50 y 50,
      0.5: x -50 y -50,
      0.75: x 50 y -50,
      1: x 50 y 50 rotate 360`,
  }),
  loop: true as const,
});

const glowingFrame: EffectDefinition = {
  path: 'ui/recruit/baoshipinzhikuang/baoshipinzhikuang',
  parts: hideParts(frameParts),
  clips: Object.fromEntries(FRAMED_QUALITIES.map((quality) => [quality, frameClip(quality)])),
};

export const lotteryEffects = [qualityBurst, glowingFrame];
