// Animated emojis for the chat. Only emojis with a frame rate in the table are animated.

import { EMOJI_NAMES } from '../art/files/emotions';
import { emoji } from '../art/icons';
import { transform } from '../art/svg';
import { chatEmotionsSetting } from '../tables/texts';
import type { FrameAnimation } from './types';

type Motion = (swing: number) => Parameters<typeof transform>[1];

/** `swing` goes from 0 to 1, back over 0 to -1, and to 0 again. */
const MOTIONS: Partial<Record<(typeof EMOJI_NAMES)[number], Motion>> = {
  'face-with-tears-of-joy': (swing) => ({ rotation: 11 * swing, y: -4 * Math.abs(swing) }),
  'loudly-crying-face': (swing) => ({ scaleX: 1 - 0.05 * swing, scaleY: 1 + 0.05 * swing }),
  'angry-face': (swing) => ({ x: 5 * swing, rotation: 4 * swing }),
  'thumbs-up': (swing) => ({ rotation: -12 * swing, y: -5 * swing }),
  'waving-hand': (swing) => ({ rotation: 20 * swing }),
  'red-heart': (swing) => ({ scale: 1 + 0.1 * swing }),
};

const animated = chatEmotionsSetting.filter(({ frameRate }) => frameRate > 0);
export const animatedEmojis = animated.map(({ id, emotionsRes, frameRate }): FrameAnimation => {
  const face = EMOJI_NAMES[id - 1];
  const motionAt = MOTIONS[face];
  if (!motionAt) throw new Error(`emoji "${face}" has a frame rate, but no animation in MOTIONS`);
  return {
    path: `ani/mc/emoji/${emotionsRes}`,
    size: [124, 124],
    frameRate,
    clips: {
      emoji: {
        frames: 9,
        drawFrame: (progress) => transform(emoji(face, 88), motionAt(Math.sin(progress * 2 * Math.PI))),
      },
    },
  };
});
