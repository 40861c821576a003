import type { Node } from '../../engine/display/node';
import { ImagePathUtils } from '../utils/imagePathUtils';
import { AnimAvatarWrapper } from './animAvatarWrapper';

/** Light of the recruiting house behind something new. */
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
