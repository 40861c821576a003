import type { Node } from '../../engine/display/node';
import { Tween } from '../../framework/utils/tween';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { AnimAvatarWrapper } from './animAvatarWrapper';
import { playRewardSound } from './fanfare';

/** Lays one of the lights that are known from recruiting behind something new. */
export function addGlow(
  place: { displayObject: Node },
  folder: string,
  name: string,
  clip: string,
  loop: boolean,
): AnimAvatarWrapper {
  const path = ImagePathUtils.getUiSpinePath2(`recruit/${folder}`, name);
  const light = new AnimAvatarWrapper().setAnimAvatar('spn', path, clip);
  light.playAnim(clip, loop);
  place.displayObject.addChild(light);
  return light;
}
export const addRotatingGlow = (place: { displayObject: Node }): AnimAvatarWrapper =>
  addGlow(place, 'xinyingxiong_xuanzhuanguang', 'xinyingxiong_loop', 'xuanzhuanguang', true);

/** Names of the clips by quality. The rarest things shine in all colours, and longer. */
const BURST_CLIPS = ['1hui', '2lv', '3lan', '4zi', '5jin', '7cai', '7cai'];
const MAX_QUALITY = 6;
const FADE_MS = 320;
/**
 * A burst of light in the colour of the quality. When it is brightest, `show` shows the thing itself: by the clock,
 * since the picture of the light may still be on its way.
 */
export function playBurst(place: { displayObject: Node }, quality: number, show: () => void): void {
  const seen = (): void => {
    playRewardSound(quality);
    show();
  };
  const light = addGlow(place, 'FanKa', 'fanka', BURST_CLIPS[quality - 1], false);
  Tween.get(light)
    .wait(quality < MAX_QUALITY ? 440 : 900)
    .call(seen)
    .to({ alpha: 0 }, FADE_MS)
    .call(() => light.destroy());
}
