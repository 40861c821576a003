// Head and shoulders of a character, for cells and lists.

import type { SvgImage } from '#screen/elements';
import { svgImage, transform } from '../art/svg';
import { heightOf } from './characterParts';
import { drawPose } from './drawPose';
import type { CharacterDesign } from './types';

const VISIBLE_PARTS = ['cape', 'body', 'pads', 'head', 'hat', 'ears'];

/** Square and without a background. There is space for the hat at the top, and the belt is at the bottom edge. */
export function portrait(character: CharacterDesign, size = 88, file?: string): SvgImage {
  // Riders sit higher and further to the left.
  const [offsetX, offsetY] = character.kind === 'cavalry' ? [5, 20] : [0, 0];
  const scale = (size / 88) * Math.min(1.06, 96 / heightOf(character));
  const bust = transform(drawPose(character, { hasShadow: false, visibleParts: VISIBLE_PARTS, time: 0 }), {
    x: size / 2 + offsetX * scale,
    y: (size * 98) / 88 + offsetY * scale,
    scale,
  });
  return svgImage(size, size, bust, { file });
}
