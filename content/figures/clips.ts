// Animations of figures. "0.3: r -12 sy 0.95, 0.42: r 15 in" means: at 30 % of the clip, the piece is rotated by -12°
// and its height is scaled by 0.95. At 42 % it is rotated by 15°, and the next movement starts slowly. Pieces are in
// their rest pose at 0 and 1, unless a key says otherwise.

import type { Clip, Ease, Keyframe, Pose } from './types';

/**
 * Words that a keyframe text may use before a number. Any other word stops `parseKeys` with an
 * error, so a new property of `Pose` must be added here before a clip can use it. `poseAt` in
 * `puppet.ts` takes 1 as the rest value of `sx`, `sy`, `a` and `s`, and 0 for the others.
 */
const PROPERTIES = ['x', 'y', 'r', 'sx', 'sy', 'a', 's'];
/**
 * May stand as the last word of a key. No word is in both lists, so an easing can't be mistaken
 * for a property.
 */
const EASES = ['linear', 'in', 'out', 'step'];

/**
 * Turns one motion text into a list of keys from 0 to 1. Nothing is sorted here, so the text must
 * name its times in ascending order. "0.5: r 5" becomes three keys: an empty pose at 0, `r` 5 at
 * 0.5 and an empty pose at 1.
 */
function parseKeys(text: string): Keyframe[] {
  const keys = text.split(',').map((keyText): Keyframe => {
    // The colon and the spaces separate alike. After a comma the text starts with a space, which
    // gives an empty first word. Without the filter, that empty word would be taken as the time.
    const [time, ...words] = keyText.split(/[:\s]+/).filter(Boolean);
    // The easing has to leave the list before the loop, which expects pairs. "0.42: r 16 sx 1.05 y
    // -1 out" keeps six words after `out` is removed, so the loop reads three pairs.
    const ease = EASES.includes(words.at(-1)!) ? (words.pop() as Ease) : undefined;
    const pose: Pose = {};
    for (let i = 0; i < words.length; i += 2) {
      const value = Number(words[i + 1]);
      // A property without a number fails here too, because `Number(undefined)` is NaN. So does a
      // misspelt easing: it stays in the list and is then read as a property. `CLIPS` is built
      // while the module loads, so a mistake in one of its texts already shows on import.
      if (!PROPERTIES.includes(words[i]) || Number.isNaN(value))
        throw new Error(`invalid keyframe "${keyText}"`);
      // If a key names the same property twice, the later value wins.
      pose[words[i] as keyof Pose] = value;
    }
    // Without an easing word the key has two entries, and the third is absent, not undefined.
    return ease ? [Number(time), pose, ease] : [Number(time), pose];
  });
  // An empty pose means rest. A motion that has its own key at 0 keeps it and starts from there.
  if (keys[0][0] > 0) keys.unshift([0, {}]);
  // The same at the end. A looping motion that starts away from rest therefore has to repeat its
  // first key at 1, as `footL` of `walk` does with `x 4`. Otherwise it would drift back to rest
  // and jump when the loop starts again.
  if (keys.at(-1)![0] < 1) keys.push([1, {}]);
  return keys;
}

/**
 * Builds a clip from its length in milliseconds and one text per piece. `options` carries the
 * rest, such as `loop` or `hit`. In the attack clips below, `hit` equals the time of one of their
 * keys, for example 0.42 in `slash`, so whoever moves that key has to move `hit` as well.
 */
export function clip(
  ms: number,
  motions: Record<string, string>,
  options: Omit<Clip, 'ms' | 'channels'> = {},
): Clip {
  // The piece names are not checked, so one clip can serve figures with and without a horse:
  // `still` in `puppet.ts` looks up motions by the slots a figure has and ignores the others.
  const channels = Object.entries(motions).map(([piece, text]) => [piece, parseKeys(text)]);
  return { ms, channels: Object.fromEntries(channels), ...options };
}

/**
 * Clips that all figures have. "torso" moves everything but feet and horse, relative to the hips. "all" moves the
 * whole figure, relative to its feet.
 */
export const CLIPS: Record<string, Clip> = {
  idle: clip(
    1200,
    {
      torso: '0.5: sx 1.03 sy 0.96',
      head: '0.5: y 1.2 r 1.5',
      ears: '0.6: r 2 y 0.6',
      handR: '0.55: y 1.4 r -4',
      handL: '0.45: y 1.4 r 3',
      cape: '0.5: sx 1.06',
      mHead: '0.5: r 2 y 0.8',
      mTail: '0.5: r 5',
    },
    { loop: true },
  ),
  talk: clip(1600, {
    torso: '0.15: sy 0.97, 0.3: sy 1.02, 0.5: sy 0.97, 0.7: sy 1.02',
    head: '0.12: r -6 y 1, 0.3: r 5, 0.5: r -4 y 1, 0.7: r 6, 0.88: r -2',
    ears: '0.2: r 5, 0.4: r -5, 0.6: r 5, 0.8: r -3',
    handR: '0.2: y -12 r -24, 0.35: y -7 r -8, 0.55: y -13 r -28, 0.8: y -3 r -6',
    handL: '0.4: y -4 r 8, 0.7: y -6 r 12',
  }),
  walk: clip(
    760,
    {
      all: '0.25: y -3, 0.5: y 0, 0.75: y -3',
      torso: '0: r 2 sy 0.98, 0.25: r 4, 0.5: r 0 sy 0.98, 0.75: r -2, 1: r 2 sy 0.98',
      head: '0.25: y 1, 0.5: y 0, 0.75: y 1',
      footL: '0: x 4, 0.25: y -4 r 12, 0.5: x -4, 0.75: x 0, 1: x 4',
      footR: '0: x -4, 0.25: x 0, 0.5: x 4, 0.75: y -4 r 12, 1: x -4',
      handR: '0: r -4, 0.5: r 4 y -1, 1: r -4',
      handL: '0: y -1 x -1, 0.5: y 1 x 1, 1: y -1 x -1',
      cape: '0: r -2, 0.5: r -6, 1: r -2',
      mLeg1: '0: r 14, 0.5: r -14, 1: r 14',
      mLeg2: '0: r -14, 0.5: r 14, 1: r -14',
      mLeg3: '0: r -14, 0.5: r 14, 1: r -14',
      mLeg4: '0: r 14, 0.5: r -14, 1: r 14',
      mHead: '0.25: r 3, 0.5: r 0, 0.75: r 3',
      mTail: '0: r 6, 0.5: r 12, 1: r 6',
    },
    { loop: true },
  ),
  run: clip(
    480,
    {
      all: '0.25: y -6, 0.5: y 0, 0.75: y -6',
      torso: '0: r 5 sy 0.96, 0.25: r 7 sy 1.03, 0.5: r 5 sy 0.96, 0.75: r 3 sy 1.03, 1: r 5 sy 0.96',
      ears: '0: y 1 r -2, 0.25: y -1.4, 0.5: y 1 r -2, 0.75: y -1.4, 1: y 1 r -2',
      footL: '0: x 5, 0.25: y -5 r 20, 0.5: x -5, 0.75: x 0, 1: x 5',
      footR: '0: x -5, 0.25: x 0, 0.5: x 5, 0.75: y -5 r 20, 1: x -5',
      handR: '0: r -8 y 1, 0.5: r 8 y -2, 1: r -8 y 1',
      handL: '0: y -2 x -1, 0.5: y 1 x 2, 1: y -2 x -1',
      cape: '0: r -6, 0.5: r -12, 1: r -6',
      mLeg1: '0: r 24, 0.5: r -24, 1: r 24',
      mLeg2: '0: r -24, 0.5: r 24, 1: r -24',
      mLeg3: '0: r -24, 0.5: r 24, 1: r -24',
      mLeg4: '0: r 24, 0.5: r -24, 1: r 24',
      mHead: '0: r -2, 0.25: r 4 y 1, 0.5: r -2, 0.75: r 4 y 1, 1: r -2',
      mTail: '0: r 14, 0.5: r 22, 1: r 14',
      shadow: '0.25: s 0.86, 0.5: s 1, 0.75: s 0.86',
    },
    { loop: true },
  ),
  slash: clip(
    560,
    {
      torso: '0.3: r -12 sy 0.95 in, 0.42: r 16 sx 1.05 y -1 out, 0.62: r 11',
      head: '0.3: r -4 in, 0.42: r 6 y 1, 0.62: r 3',
      handR: '0.3: r -40 x 4 y -20 in, 0.42: r 92 x 6 y -3 out, 0.62: r 82 x 6 y -1',
      handL: '0.3: x 5 y -2, 0.42: x -6 y 1',
      footR: '0.3: x 0 in, 0.42: x 4, 0.7: x 4',
      cape: '0.3: r 8, 0.42: r -14, 0.7: r 4',
    },
    { hit: 0.42 },
  ),
  thrust: clip(
    560,
    {
      torso: '0.3: sy 0.9 sx 1.05 r -5 in, 0.42: sy 1.08 sx 0.95 y -3 r 5 out, 0.62: sy 1.03',
      handR: '0.3: y 12 x 1 r 2 in, 0.42: y -24 x -2 r -6 out, 0.62: y -18 r -4',
      handL: '0.3: x 4, 0.42: x -4 y 3',
      hat: '0.3: y 1, 0.46: y -3 r 2, 0.62: y 0',
    },
    { hit: 0.42 },
  ),
  shoot: clip(
    620,
    {
      torso: '0.42: r -8 sx 1.03, 0.5: r 4 out, 0.66: r 1',
      head: '0.42: r 3, 0.5: r -2',
      ears: '0.46: r 0, 0.54: r -5 y 1, 0.7: r 2',
      handL: '0.15: x 28 y -4, 0.42: x 9 y -4 in, 0.5: x 2 y -8 out, 0.7: x 2 y -6',
      handR: '0.42: x 4 y -5 r -6 in, 0.5: x 8 y -5 r 5 out, 0.62: x 4 y -4',
    },
    {
      hit: 0.5,
      shows: {
        arrow: [
          [0, ''],
          [0.13, 'arrow'],
          [0.49, ''],
        ],
      },
    },
  ),
  charge: clip(
    560,
    {
      all: '0.3: r -8 y -2 in, 0.42: r 5 y -4 x 6 out, 0.62: r 1 y 0 x 2',
      handR: '0.3: r -6 y 12 in, 0.42: r 7 y -24 x 2 out, 0.6: r 6 y -20 x 2',
      mLeg2: '0.3: r -36 y -4 in, 0.5: r 0',
      mLeg4: '0.3: r -28 y -3 in, 0.5: r 0',
      mHead: '0.3: r -9, 0.42: r 6, 0.6: r 0',
      mTail: '0.3: r -10, 0.42: r 26, 0.7: r 8',
    },
    { hit: 0.42 },
  ),
  cast: clip(
    720,
    {
      torso: '0.4: sy 1.07 sx 0.96 y -2 in, 0.55: sy 0.92 sx 1.06 r 6 out, 0.72: sy 0.98 r 3',
      handR: '0.4: y -16 r -10 in, 0.55: y -4 x 5 r 28 out, 0.72: y -4 x 5 r 22',
      handL: '0.4: y -14 x -3 in, 0.55: y -5 x -7, 0.72: y -4 x -6',
      hat: '0.4: y -2 r -4 in, 0.58: y 1 r 6, 0.75: r -2',
    },
    { hit: 0.55 },
  ),
  hit: clip(225, {
    all: '0.3: x -5 r -9 out',
    torso: '0.3: sx 1.1 sy 0.86, 0.65: sx 0.97 sy 1.05',
    head: '0.3: r -9 y 2',
    handR: '0.3: r -24 y -4',
    handL: '0.3: y -5 x -3',
  }),
  die: clip(620, {
    all: '0.25: x -5 y -17 r -24 in, 0.55: x -13 y -4 r -78 out, 0.7: x -14 y -6 r -74 a 1, 1: x -15 y -4 r -82 sx 0.7 sy 0.7 a 0',
    handR: '0.25: x 9 y -15 r 50, 0.6: x 20 y 2 r 96, 1: x 22 y 2 r 100',
    hat: '0.25: x 5 y -14 r 18, 0.6: x 11 y -18 r 36, 1: x 13 y -12 r 44',
    shadow: '0.55: s 1.1 a 1, 1: s 0.5 a 0',
  }),
  in: clip(360, {
    all: '0: y -46 sx 0.7 sy 1.3 a 0 in, 0.45: sx 0.8 sy 1.2 out, 0.6: sx 1.22 sy 0.76, 0.8: sx 0.94 sy 1.07',
  }),
  win: clip(
    700,
    {
      all: '0.08: y 0 out, 0.35: y -16 in, 0.62: y 0',
      torso: '0: sy 0.92 sx 1.05, 0.35: sy 1.06, 0.7: sy 0.9 sx 1.07, 1: sy 0.92 sx 1.05',
      ears: '0.35: y 2, 0.66: y -2 r 3',
      handR: '0: x 6 y -9 r 2, 0.35: x 9 y -15 r 12, 1: x 6 y -9 r 2',
      handL: '0: y -2 x -3, 0.35: y -8 x -7, 1: y -2 x -3',
      shadow: '0.08: s 1, 0.35: s 0.75, 0.62: s 1',
    },
    { loop: true },
  ),
};
