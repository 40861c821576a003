// Demonstrations of the goods in offers.

import { burst, magicProjectile } from '../art/effects';
import { radialGlow } from '../art/light';
import { transform } from '../art/svg';
import { getDesign } from '../characters/designs';
import { drawPose } from '../characters/drawPose';
import { createPartsClip, hideParts } from './shared';
import type { EffectDefinition, EffectPart } from './types';

/** Positions of the demonstration's enemies. `hitTime` is a fraction of the clip. */
const ENEMIES = [
  { slot: 'imp', x: -48, y: 66, hitTime: 0.34 },
  { slot: 'skeleton', x: 30, y: 92, hitTime: 0.48 },
  { slot: 'pumpkin', x: 108, y: 66, hitTime: 0.62 },
];
/** The enemy appears, is hit, and is thrown into the air. */
const hitKeyframes = ({ x, y, hitTime }: (typeof ENEMIES)[number]): string => `
  0: x ${x} y ${y} scaleY 0.3 alpha 0 easeOut,
  0.08: x ${x} y ${y} alpha 1,
  ${hitTime}: x ${x} y ${y},
  ${hitTime + 0.03}: x ${x} y ${y} scaleX 1.25 scaleY 0.6 easeOut,
  ${hitTime + 0.12}: x ${x + 12} y ${y - 54} rotate 50 easeIn,
  ${hitTime + 0.24}: x ${x + 20} y ${y} rotate 95 alpha 0,
  1: x ${x + 20} y ${y} alpha 0`;

/** One meteor for each enemy, and two that miss. Enemies are hit 24 px above their feet. */
const METEORS = [...ENEMIES, { x: -8, y: 96, hitTime: 0.7 }, { x: 70, y: 92, hitTime: 0.77 }].map(
  ({ x, y, hitTime }, i) => ({ i, x, y: y - 24, hitTime }),
);
const meteorSvg = transform(magicProjectile('fire', 22), { rotation: 58 });
/** Light and burst at the point of impact. */
const impactKeyframes = ({ x, y, hitTime }: (typeof METEORS)[number]): string => `
  0: x ${x} y ${y} scale 0 alpha 0,
  ${hitTime}: x ${x} y ${y} scale 0.2 alpha 0 easeOut,
  ${hitTime + 0.03}: x ${x} y ${y} scale 1.1 alpha 1,
  ${hitTime + 0.12}: x ${x} y ${y} scale 1.2 alpha 0,
  1: x ${x} y ${y} scale 0 alpha 0`;
/** The meteor falls from the top left. */
const fallKeyframes = ({ x, y, hitTime }: (typeof METEORS)[number]): string => `
  0: x ${x - 56} y ${y - 150} alpha 0,
  ${(hitTime - 0.14).toFixed(2)}: x ${x - 56} y ${y - 150} alpha 0 easeIn,
  ${(hitTime - 0.09).toFixed(2)}: x ${x - 40} y ${y - 106} alpha 1,
  ${hitTime}: x ${x} y ${y} alpha 1,
  ${hitTime + 0.01}: x ${x} y ${y} alpha 0,
  1: x ${x} y ${y} alpha 0`;

/** Stars around the hero of a pack: position, and start as a fraction of the clip. */
const STARS = [
  [-104, -78],
  [96, -92],
  [-112, 22],
  [112, 8],
  [-66, -122],
  [60, -134],
].map(([x, y], i) => ({ slot: `star${i}`, x, y, start: i * 0.13 }));
const starSvg = '<path d="M0 -15 L4 -4 L15 0 L4 4 L0 15 L-4 4 L-15 0 L-4 -4Z" fill="#ffb02e"/>';
/** The star appears and disappears while it rotates. */
const starKeyframes = ({ x, y, start }: (typeof STARS)[number]): string => `
  0: x ${x} y ${y} scale 0 alpha 0,
  ${start.toFixed(2)}: x ${x} y ${y} scale 0 alpha 0,
  ${(start + 0.12).toFixed(2)}: x ${x} y ${y} scale 1 rotate 45 alpha 1,
  ${(start + 0.26).toFixed(2)}: x ${x} y ${y} scale 0 rotate 90 alpha 0,
  1: x ${x} y ${y} scale 0 alpha 0`;

const loopClip = (ms: number, keyframeTexts: [slot: string, keyframes: string][]) => ({
  ...createPartsClip(ms, Object.fromEntries(keyframeTexts)),
  loop: true as const,
});
/** Stars around the hero of a pack. For packs with a tactic, meteors hit a few monsters in a loop. */
const packDemo: EffectDefinition = {
  path: 'ani/spine/shouchong/shouchong',
  parts: hideParts([
    ...STARS.map(({ slot }) => ({ slot, svg: starSvg })),
    ...ENEMIES.map(({ slot }) => ({ slot, svg: transform(drawPose(getDesign(slot)), { scale: 1.2 }) })),
    ...METEORS.flatMap(({ i }): EffectPart[] => [
      { slot: `light${i}`, svg: radialGlow('#ff7a2a', 56), additive: true },
      { slot: `burst${i}`, svg: burst(30, '#fff6b0', '#ff7a2a') },
      { slot: `stone${i}`, svg: meteorSvg },
    ]),
  ]),
  clips: {
    shouchong: loopClip(
      2400,
      STARS.map((star) => [star.slot, starKeyframes(star)]),
    ),
    shouchong1: loopClip(2600, [
      ...ENEMIES.map((enemy): [string, string] => [enemy.slot, hitKeyframes(enemy)]),
      ...METEORS.flatMap((meteor): [string, string][] => [
        [`light${meteor.i}`, impactKeyframes(meteor)],
        [`burst${meteor.i}`, impactKeyframes(meteor)],
        [`stone${meteor.i}`, fallKeyframes(meteor)],
      ]),
    ]),
  },
};

export const offerEffects = [packDemo];
