import type { SvgImage } from '#screen/elements';
import { draw, OUTLINE_COLOR, svgImage } from '../art/svg';
import { cacheImage } from './shapes';

/** Arrow between a current value and the next one. */
export function nextArrow(direction: 'right' | 'down' = 'right'): SvgImage {
  return cacheImage(`next ${direction}`, () => {
    const rotation = direction === 'down' ? 90 : 0;
    const body = draw((defs) => {
      const fill = defs.gradient('#b4ee63', '#46b43c');
      return `<path d="M4 12 H16 V4 L32 17 L16 30 V22 H4Z" transform="rotate(${rotation} 17 17)" fill="${fill}" stroke="${OUTLINE_COLOR}" stroke-width="3" stroke-linejoin="round"/>`;
    });
    return svgImage(34, 34, body);
  });
}
