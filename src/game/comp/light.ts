import type { Node } from '../../engine/display/node';
import { Tween } from '../../framework/utils/tween';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { AnimAvatarWrapper } from './animAvatarWrapper';
import { cheer } from './fanfare';

/** Lays one of the lights that are known from recruiting behind something new. */
export function addLight(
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
export const addTurningLight = (place: { displayObject: Node }): AnimAvatarWrapper =>
  addLight(place, 'xinyingxiong_xuanzhuanguang', 'xinyingxiong_loop', 'xuanzhuanguang', true);

/** Names of the clips by quality. The rarest things shine in all colours, and longer. */
const BURSTS = ['1hui', '2lv', '3lan', '4zi', '5jin', '7cai', '7cai'];
const RAREST = 6;
const FADE_MS = 320;
/**
 * A burst of light in the colour of the quality. When it is brightest, `show` shows the thing itself: by the clock,
 * since the picture of the light may still be on its way.
 */
export function burst(place: { displayObject: Node }, quality: number, show: () => void): void {
  const seen = (): void => {
    cheer(quality);
    show();
  };
  const light = addLight(place, 'FanKa', 'fanka', BURSTS[quality - 1], false);
  Tween.get(light)
    .wait(quality < RAREST ? 440 : 900)
    .call(seen)
    .to({ alpha: 0 }, FADE_MS)
    .call(() => light.destroy());
}
