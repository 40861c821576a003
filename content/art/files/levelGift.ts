// Background of the packs after a chapter.

import type { SvgImage } from '#screen/elements';
import { draw, svgImage, transform } from '../svg';
import { chest } from '../treasure';

const rays = Array.from(
  { length: 12 },
  (_, i) => `<path d="M0 0 L-26 -420 H26Z" transform="rotate(${i * 30})"/>`,
);
export default [
  svgImage(
    552,
    210,
    draw((defs) => {
      const clipPath = defs.clipPath('<path d="M20 0 H532 Q552 0 552 20 V210 H0 V20 Q0 0 20 0Z"/>');
      return `<g clip-path="${clipPath}"><rect width="552" height="210" fill="${defs.gradient('#b98bff', '#5b37c0')}"/>
        <g fill="#fff" opacity=".14" transform="translate(430 120)">${rays.join('')}</g>
        ${transform(chest('royal', { isOpen: true }), { x: 430, y: 118, scale: 2.1 })}${transform(chest('blue'), { x: 330, y: 164, scale: 0.9 })}${transform(chest('wood'), { x: 510, y: 172, scale: 0.8 })}</g>`;
    }),
    { file: 'fguibg/gift/levelfgiftBg.png' },
  ),
] satisfies SvgImage[];
