// Head and shoulders of a figure, for cells and lists.

import type { Picture } from '#screen/elements';
import { picture, place } from '../art/svg';
import { drawPose } from './drawPose';
import { heightOf } from './figurePieces';
import type { FigureDesign } from './types';

const SHOWN = ['cape', 'body', 'pads', 'head', 'hat', 'ears'];

/** Square and without ground: the hat has room above, and the frame ends at the belt. */
export function portrait(figure: FigureDesign, size = 88, file?: string): Picture {
  const mounted = figure.kind === 'cavalry' ? 20 : 0;
  const scale = (size / 88) * Math.min(1.06, 96 / heightOf(figure));
  const bust = place(drawPose(figure, { shadow: false, only: SHOWN, time: 0 }), {
    x: size / 2 + (mounted ? 5 * scale : 0),
    y: (size * 98) / 88 + mounted * scale,
    s: scale,
  });
  return picture(size, size, bust, { file });
}
