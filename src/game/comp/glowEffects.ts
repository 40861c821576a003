import type { Node } from '../../engine/display/node';
import { Tween } from '../../framework/utils/tween';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { AnimAvatarWrapper } from './animAvatarWrapper';
import { playRewardSound } from './successEffects';

interface Glow {
  /** Folder and name of the animation file. */
  folder: string;
  file: string;
  clip: string;
  loop?: boolean;
}
/** Adds one of the glow effects of the recruiting screen behind a new item. */
export function addGlow(
  parent: { displayObject: Node },
  { folder, file, clip, loop = false }: Glow,
): AnimAvatarWrapper {
  const path = ImagePathUtils.getUiSpinePath2(`recruit/${folder}`, file);
  const glow = new AnimAvatarWrapper().setAnimAvatar('spn', path, clip);
  glow.playAnim(clip, loop);
  parent.displayObject.addChild(glow);
  return glow;
}
export const addRotatingGlow = (parent: { displayObject: Node }): AnimAvatarWrapper =>
  addGlow(parent, {
    folder: 'xinyingxiong_xuanzhuanguang',
    file: 'xinyingxiong_loop',
    clip: 'xuanzhuanguang',
    loop: true,
  });

/** Clips by quality. Those of the highest ones are multicoloured and longer. */
const BURST_CLIPS = ['1hui', '2lv', '3lan', '4zi', '5jin', '7cai', '7cai'];
const MIN_MULTICOLORED_QUALITY = 6;
/** Time from the start of a burst to its brightest moment. */
const BURST_PEAK_MS = { short: 440, long: 900 };
const FADE_MS = 320;
/**
 * Plays a burst of light in the colour of the quality, and calls `showItem` at its brightest moment. This is timed,
 * because the effect's images may still be loading.
 */
export function playBurst(parent: { displayObject: Node }, quality: number, showItem: () => void): void {
  const reveal = (): void => {
    playRewardSound(quality);
    showItem();
  };
  const burst = addGlow(parent, { folder: 'FanKa', file: 'fanka', clip: BURST_CLIPS[quality - 1] });
  Tween.get(burst)
    .wait(quality < MIN_MULTICOLORED_QUALITY ? BURST_PEAK_MS.short : BURST_PEAK_MS.long)
    .call(reveal)
    .to({ alpha: 0 }, FADE_MS)
    .call(() => burst.destroy());
}
