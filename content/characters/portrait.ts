// Head and shoulders of a character, for cells and lists.

import type { SvgImage } from '#screen/elements';
import { svgImage, transform } from '../art/svg';
import { heightOf } from './characterParts';
import { drawPose } from './drawPose';
import type { CharacterDesign } from './types';

const VISIBLE_PARTS = ['cape', 'body', 'pads', 'head', 'hat', 'ears'];

/** Square and without a background. There is space for the hat at the top, and the belt is at the bottom edge. */
export function portrait(character: CharacterDesign, size = 88, file?: string): SvgImage {
  const riderOffset = character.kind === 'cavalry' ? 20 : 0;
  const scale = (size / 88) * Math.min(1.06, 96 / heightOf(character));
  const bust = transform(drawPose(character, { hasShadow: false, visibleParts: VISIBLE_PARTS, time: 0 }), {
    x: size / 2 + (riderOffset ? 5 * scale : 0),
    y: (size * 98) / 88 + riderOffset * scale,
    scale,
  });
  return svgImage(size, size, bust, { file });
}
