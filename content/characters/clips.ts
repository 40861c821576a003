// Animations of characters. "0.3: rotate -12 scaleY 0.95, 0.42: rotate 15 easeIn" means: at 30 % of the clip, the part
// is rotated by -12° and its height is scaled by 0.95. At 42 % it is rotated by 15°, and the next movement starts
// slowly. Parts are in their rest pose at 0 and 1, unless a keyframe says otherwise. R and L are the right and left
// hand or foot of the character. Parts whose names start with "mount" belong to the mount: head, tail, and legs 1 to 4.

import type { Clip, Ease, Keyframe, Pose } from './types';

/** Property names in the texts below, with the short names of the animation format. */
const PROPERTIES = new Map<string, keyof Pose>([
  ['x', 'x'],
  ['y', 'y'],
  ['rotate', 'r'],
  ['scale', 's'],
  ['scaleX', 'sx'],
  ['scaleY', 'sy'],
  ['alpha', 'a'],
]);
const EASES = new Map<string, Ease>([
  ['linear', 'linear'],
  ['easeIn', 'in'],
  ['easeOut', 'out'],
  ['step', 'step'],
]);

function parseKeyframes(text: string): Keyframe[] {
  const keyframes = text.split(',').map((keyText): Keyframe => {
    const [time, ...words] = keyText.split(/[:\s]+/).filter(Boolean);
    // The last word may be the easing. All others are pairs of a property and its value.
    const ease = EASES.get(words.at(-1)!);
    if (ease) words.pop();
    const pose: Pose = {};
    for (let i = 0; i < words.length; i += 2) {
      const property = PROPERTIES.get(words[i]);
      const value = Number(words[i + 1]);
      if (!property || Number.isNaN(value)) throw new Error(`invalid keyframe "${keyText}"`);
      pose[property] = value;
    }
    return ease ? [Number(time), pose, ease] : [Number(time), pose];
  });
  // Clips start and end in the rest pose, unless they have their own keyframes there.
  if (keyframes[0][0] > 0) keyframes.unshift([0, {}]);
  if (keyframes.at(-1)![0] < 1) keyframes.push([1, {}]);
  return keyframes;
}

/** Creates a clip from a text with keyframes for each part. */
export function clip(
  ms: number,
  keyframeTexts: Record<string, string>,
  options: Omit<Clip, 'ms' | 'channels'> = {},
): Clip {
  const channels = Object.entries(keyframeTexts).map(([part, text]) => [part, parseKeyframes(text)]);
  return { ms, channels: Object.fromEntries(channels), ...options };
}

/**
 * Clips that all characters have. "torso" moves everything but feet and horse, relative to the hips. "root" moves the
 * whole character, relative to its feet.
 */
export const CLIPS: Record<string, Clip> = {
  idle: clip(
    1200,
    {
      torso: '0.5: scaleX 1.03 scaleY 0.96',
      head: '0.5: y 1.2 rotate 1.5',
      ears: '0.6: rotate 2 y 0.6',
      handR: '0.55: y 1.4 rotate -4',
      handL: '0.45: y 1.4 rotate 3',
      cape: '0.5: scaleX 1.06',
      mountHead: '0.5: rotate 2 y 0.8',
      mountTail: '0.5: rotate 5',
    },
    { loop: true },
  ),
  talk: clip(1600, {
    torso: '0.15: scaleY 0.97, 0.3: scaleY 1.02, 0.5: scaleY 0.97, 0.7: scaleY 1.02',
    head: '0.12: rotate -6 y 1, 0.3: rotate 5, 0.5: rotate -4 y 1, 0.7: rotate 6, 0.88: rotate -2',
    ears: '0.2: rotate 5, 0.4: rotate -5, 0.6: rotate 5, 0.8: rotate -3',
    handR: `
      0.2: y -12 rotate -24,
      0.35: y -7 rotate -8,
      0.55: y -13 rotate -28,
      0.8: y -3 rotate -6`,
    handL: '0.4: y -4 rotate 8, 0.7: y -6 rotate 12',
  }),
  walk: clip(
    760,
    {
      root: '0.25: y -3, 0.5: y 0, 0.75: y -3',
      torso: `
        0: rotate 2 scaleY 0.98,
        0.25: rotate 4,
        0.5: rotate 0 scaleY 0.98,
        0.75: rotate -2,
        1: rotate 2 scaleY 0.98`,
      head: '0.25: y 1, 0.5: y 0, 0.75: y 1',
      footL: '0: x 4, 0.25: y -4 rotate 12, 0.5: x -4, 0.75: x 0, 1: x 4',
      footR: '0: x -4, 0.25: x 0, 0.5: x 4, 0.75: y -4 rotate 12, 1: x -4',
      handR: '0: rotate -4, 0.5: rotate 4 y -1, 1: rotate -4',
      handL: '0: y -1 x -1, 0.5: y 1 x 1, 1: y -1 x -1',
      cape: '0: rotate -2, 0.5: rotate -6, 1: rotate -2',
      // Diagonally opposite legs move together.
      mountLeg1: '0: rotate 14, 0.5: rotate -14, 1: rotate 14',
      mountLeg2: '0: rotate -14, 0.5: rotate 14, 1: rotate -14',
      mountLeg3: '0: rotate -14, 0.5: rotate 14, 1: rotate -14',
      mountLeg4: '0: rotate 14, 0.5: rotate -14, 1: rotate 14',
      mountHead: '0.25: rotate 3, 0.5: rotate 0, 0.75: rotate 3',
      mountTail: '0: rotate 6, 0.5: rotate 12, 1: rotate 6',
    },
    { loop: true },
  ),
  run: clip(
    480,
    {
      root: '0.25: y -6, 0.5: y 0, 0.75: y -6',
      torso: `
        0: rotate 5 scaleY 0.96,
        0.25: rotate 7 scaleY 1.03,
        0.5: rotate 5 scaleY 0.96,
        0.75: rotate 3 scaleY 1.03,
        1: rotate 5 scaleY 0.96`,
      ears: '0: y 1 rotate -2, 0.25: y -1.4, 0.5: y 1 rotate -2, 0.75: y -1.4, 1: y 1 rotate -2',
      footL: '0: x 5, 0.25: y -5 rotate 20, 0.5: x -5, 0.75: x 0, 1: x 5',
      footR: '0: x -5, 0.25: x 0, 0.5: x 5, 0.75: y -5 rotate 20, 1: x -5',
      handR: '0: rotate -8 y 1, 0.5: rotate 8 y -2, 1: rotate -8 y 1',
      handL: '0: y -2 x -1, 0.5: y 1 x 2, 1: y -2 x -1',
      cape: '0: rotate -6, 0.5: rotate -12, 1: rotate -6',
      mountLeg1: '0: rotate 24, 0.5: rotate -24, 1: rotate 24',
      mountLeg2: '0: rotate -24, 0.5: rotate 24, 1: rotate -24',
      mountLeg3: '0: rotate -24, 0.5: rotate 24, 1: rotate -24',
      mountLeg4: '0: rotate 24, 0.5: rotate -24, 1: rotate 24',
      mountHead: `
        0: rotate -2,
        0.25: rotate 4 y 1,
        0.5: rotate -2,
        0.75: rotate 4 y 1,
        1: rotate -2`,
      mountTail: '0: rotate 14, 0.5: rotate 22, 1: rotate 14',
      shadow: '0.25: scale 0.86, 0.5: scale 1, 0.75: scale 0.86',
    },
    { loop: true },
  ),
  slash: clip(
    560,
    {
      torso: `
        0.3: rotate -12 scaleY 0.95 easeIn,
        0.42: rotate 16 scaleX 1.05 y -1 easeOut,
        0.62: rotate 11`,
      head: '0.3: rotate -4 easeIn, 0.42: rotate 6 y 1, 0.62: rotate 3',
      handR: `
        0.3: rotate -40 x 4 y -20 easeIn,
        0.42: rotate 92 x 6 y -3 easeOut,
        0.62: rotate 82 x 6 y -1`,
      handL: '0.3: x 5 y -2, 0.42: x -6 y 1',
      footR: '0.3: x 0 easeIn, 0.42: x 4, 0.7: x 4',
      cape: '0.3: rotate 8, 0.42: rotate -14, 0.7: rotate 4',
    },
    { hit: 0.42 },
  ),
  thrust: clip(
    560,
    {
      torso: `
        0.3: scaleY 0.9 scaleX 1.05 rotate -5 easeIn,
        0.42: scaleY 1.08 scaleX 0.95 y -3 rotate 5 easeOut,
        0.62: scaleY 1.03`,
      handR: `
        0.3: y 12 x 1 rotate 2 easeIn,
        0.42: y -24 x -2 rotate -6 easeOut,
        0.62: y -18 rotate -4`,
      handL: '0.3: x 4, 0.42: x -4 y 3',
      hat: '0.3: y 1, 0.46: y -3 rotate 2, 0.62: y 0',
    },
    { hit: 0.42 },
  ),
  shoot: clip(
    620,
    {
      torso: '0.42: rotate -8 scaleX 1.03, 0.5: rotate 4 easeOut, 0.66: rotate 1',
      head: '0.42: rotate 3, 0.5: rotate -2',
      ears: '0.46: rotate 0, 0.54: rotate -5 y 1, 0.7: rotate 2',
      handL: '0.15: x 28 y -4, 0.42: x 9 y -4 easeIn, 0.5: x 2 y -8 easeOut, 0.7: x 2 y -6',
      handR: '0.42: x 4 y -5 rotate -6 easeIn, 0.5: x 8 y -5 rotate 5 easeOut, 0.62: x 4 y -4',
    },
    {
      hit: 0.5,
      attachments: {
        arrow: [
          [0, ''],
          [0.13, 'arrow'],
          [0.49, ''],
        ],
      },
    },
  ),
  /** Attack of riders. */
  charge: clip(
    560,
    {
      root: '0.3: rotate -8 y -2 easeIn, 0.42: rotate 5 y -4 x 6 easeOut, 0.62: rotate 1 y 0 x 2',
      handR: `
        0.3: rotate -6 y 12 easeIn,
        0.42: rotate 7 y -24 x 2 easeOut,
        0.6: rotate 6 y -20 x 2`,
      mountLeg2: '0.3: rotate -36 y -4 easeIn, 0.5: rotate 0',
      mountLeg4: '0.3: rotate -28 y -3 easeIn, 0.5: rotate 0',
      mountHead: '0.3: rotate -9, 0.42: rotate 6, 0.6: rotate 0',
      mountTail: '0.3: rotate -10, 0.42: rotate 26, 0.7: rotate 8',
    },
    { hit: 0.42 },
  ),
  cast: clip(
    720,
    {
      torso: `
        0.4: scaleY 1.07 scaleX 0.96 y -2 easeIn,
        0.55: scaleY 0.92 scaleX 1.06 rotate 6 easeOut,
        0.72: scaleY 0.98 rotate 3`,
      handR: `
        0.4: y -16 rotate -10 easeIn,
        0.55: y -4 x 5 rotate 28 easeOut,
        0.72: y -4 x 5 rotate 22`,
      handL: '0.4: y -14 x -3 easeIn, 0.55: y -5 x -7, 0.72: y -4 x -6',
      hat: '0.4: y -2 rotate -4 easeIn, 0.58: y 1 rotate 6, 0.75: rotate -2',
    },
    { hit: 0.55 },
  ),
  hit: clip(225, {
    root: '0.3: x -5 rotate -9 easeOut',
    torso: '0.3: scaleX 1.1 scaleY 0.86, 0.65: scaleX 0.97 scaleY 1.05',
    head: '0.3: rotate -9 y 2',
    handR: '0.3: rotate -24 y -4',
    handL: '0.3: y -5 x -3',
  }),
  die: clip(620, {
    root: `
      0.25: x -5 y -17 rotate -24 easeIn,
      0.55: x -13 y -4 rotate -78 easeOut,
      0.7: x -14 y -6 rotate -74 alpha 1,
      1: x -15 y -4 rotate -82 scaleX 0.7 scaleY 0.7 alpha 0`,
    handR: '0.25: x 9 y -15 rotate 50, 0.6: x 20 y 2 rotate 96, 1: x 22 y 2 rotate 100',
    hat: '0.25: x 5 y -14 rotate 18, 0.6: x 11 y -18 rotate 36, 1: x 13 y -12 rotate 44',
    shadow: '0.55: scale 1.1 alpha 1, 1: scale 0.5 alpha 0',
  }),
  /** Plays when the character appears on the battlefield. */
  in: clip(360, {
    root: `
      0: y -46 scaleX 0.7 scaleY 1.3 alpha 0 easeIn,
      0.45: scaleX 0.8 scaleY 1.2 easeOut,
      0.6: scaleX 1.22 scaleY 0.76,
      0.8: scaleX 0.94 scaleY 1.07`,
  }),
  win: clip(
    700,
    {
      root: '0.08: y 0 easeOut, 0.35: y -16 easeIn, 0.62: y 0',
      torso: `
        0: scaleY 0.92 scaleX 1.05,
        0.35: scaleY 1.06,
        0.7: scaleY 0.9 scaleX 1.07,
        1: scaleY 0.92 scaleX 1.05`,
      ears: '0.35: y 2, 0.66: y -2 rotate 3',
      handR: '0: x 6 y -9 rotate 2, 0.35: x 9 y -15 rotate 12, 1: x 6 y -9 rotate 2',
      handL: '0: y -2 x -3, 0.35: y -8 x -7, 1: y -2 x -3',
      shadow: '0.08: scale 1, 0.35: scale 0.75, 0.62: scale 1',
    },
    { loop: true },
  ),
};
