// Head and shoulders of a figure, for cells and lists.

import type { Picture } from '#screen/elements';
import { picture, place } from '../art/svg';
import { drawPose } from './drawPose';
import { heightOf } from './figurePieces';
import type { FigureDesign } from './types';

const VISIBLE_PIECES = ['cape', 'body', 'pads', 'head', 'hat', 'ears'];

/** Square and without a background. There is space for the hat at the top, and the belt is at the bottom edge. */
export function portrait(figure: FigureDesign, size = 88, file?: string): Picture {
  const riderOffset = figure.kind === 'cavalry' ? 20 : 0;
  const scale = (size / 88) * Math.min(1.06, 96 / heightOf(figure));
  const bust = place(drawPose(figure, { hasShadow: false, visiblePieces: VISIBLE_PIECES, time: 0 }), {
    x: size / 2 + (riderOffset ? 5 * scale : 0),
    y: (size * 98) / 88 + riderOffset * scale,
    scale,
  });
  return picture(size, size, bust, { file });
}
