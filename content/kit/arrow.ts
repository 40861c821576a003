import type { Picture } from '#screen/elements';
import { draw, INK, picture } from '../art/svg';
import { cachePicture } from './shapes';

/** Arrow between a current value and the next one. */
export function nextArrow(direction: 'right' | 'down' = 'right'): Picture {
  return cachePicture(`next ${direction}`, () => {
    const body = draw(
      (defs) =>
        `<path d="M4 12 H16 V4 L32 17 L16 30 V22 H4Z" transform="rotate(${direction === 'down' ? 90 : 0} 17 17)" fill="${defs.gradient('#b4ee63', '#46b43c')}" stroke="${INK}" stroke-width="3" stroke-linejoin="round"/>`,
    );
    return picture(34, 34, body);
  });
}
