// Effects of the castle and the tavern: running research, and happy guests.

import { emoji } from '../art/icons';
import { clip } from '../characters/clips';
import type { EffectDefinition } from './types';

/** Hourglass that turns over. */
const hourglass: EffectDefinition = {
  path: 'ani/spine/shalou/shalou',
  parts: [{ slot: 'glass', svg: emoji('hourglass-not-done', 40) }],
  clips: {
    shalou: clip(
      2400,
      { glass: '0: rotate 0, 0.7: rotate 0, 0.95: rotate 180, 1: rotate 180' },
      { loop: true },
    ),
  },
};

/** Two sparks that run around a research node. */
const SPARK_SLOTS = ['a', 'b'];
const runningResearch: EffectDefinition = {
  path: 'ani/spine/tianfushengji/tianfushengji',
  parts: SPARK_SLOTS.map((slot) => ({
    slot,
    additive: true,
    svg: '<circle r="13" fill="#ffb02e" opacity=".4"/><circle r="6" fill="#fff6c0"/>',
  })),
  clips: {
    // Duration in ms, then the keyframes of each part: time from 0 to 1, and the values at that time.
    tianfushengji: clip(
      2000,
      {
        a: '0: x -42 y -42, 0.25: x 42 y -42, 0.5: x 42 y 42, 0.75: x -42 y 42, 1: x -42 y -42',
        b: '0: x 42 y 42, 0.25: x -42 y 42, 0.5: x -42 y -42, 0.75: x 42 y -42, 1: x 42 y 42',
      },
      { loop: true },
    ),
  },
};

const HEART_COUNT = 9;
/** Makes the hearts rise to `height` and fade out. At first they are in a row, up to `radius` from the centre. */
const risingKeyframes = ({ radius, height }: { radius: number; height: number }): Record<string, string> =>
  Object.fromEntries(
    Array.from({ length: HEART_COUNT }, (_, i) => {
      const x = Math.round(((i / (HEART_COUNT - 1)) * 2 - 1) * radius);
      // Times are fractions of the clip. Neighbours start one after the other: at 0, 0.13 and 0.27.
      const start = (i % 3) * (0.4 / 3);
      return [
        `h${i}`,
        `
          0: x ${x} y 20 scale 0 alpha 0,
          ${start.toFixed(2)}: x ${x} y 20 scale 0 alpha 0,
          ${(start + 0.2).toFixed(2)}: y ${-height * 0.4} scale 1 alpha 1,
          ${(start + 0.55).toFixed(2)}: x ${Math.round(x * 1.2)} y ${-height} scale 0.8 alpha 0,
          1: alpha 0`,
      ];
    }),
  );
/** Hearts over a guest who received a gift, or whose friendship level increased. */
const happyGuest: EffectDefinition = {
  // The name means "change clothes", but the game plays this effect for guests.
  path: 'ani/spine/huanzhuang/huanzhuang',
  parts: Array.from({ length: HEART_COUNT }, (_, i) => ({
    slot: `h${i}`,
    svg: emoji(i % 2 ? 'sparkling-heart' : 'red-heart', 34),
  })),
  clips: {
    // Gift, and next friendship level.
    HAOGANDU_zengsong: clip(1000, risingKeyframes({ radius: 70, height: 150 })),
    HAOGANDU_shengji: clip(1600, risingKeyframes({ radius: 150, height: 300 })),
  },
};

export const castleEffects = [hourglass, runningResearch, happyGuest];
