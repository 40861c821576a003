// Headers of the gift pages: a merchant, and the duration of the packs.

import type { SvgImage } from '#screen/elements';
import { getDesign } from '../../characters/designs';
import { drawPose } from '../../characters/drawPose';
import { rayFan } from '../light';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../svg';
import { featureLabel } from './featureIcons';

const [WIDTH, HEIGHT] = [612, 113];
/** The text is on the right. All plates are dark there. */
const DARK_COLOR = '#2a2261';

const GIFT_PAGES: [id: number, who: string, color: string][] = [
  [701, 'hamster', '#3f9c46'],
  [702, 'bear', '#2f8ff2'],
  [703, 'raccoon', '#8a5cf0'],
  [704, 'lion', '#e0507a'],
];

export default GIFT_PAGES.map(([id, merchant, color]) =>
  svgImage(
    WIDTH,
    HEIGHT,
    draw((defs) => {
      const clipPath = defs.clipPath(
        `<rect x="3" y="3" width="${WIDTH - 6}" height="${HEIGHT - 9}" rx="13" fill="${OUTLINE_COLOR}" />`,
      );
      const backgroundGradient = defs.horizontalGradient([
        [0, color, 1],
        [0.24, color, 1],
        [0.5, DARK_COLOR, 1],
      ]);
      const rayGradient = defs.radialGradient([
        [0, '#ffffff', 0.26],
        [1, '#ffffff', 0],
      ]);
      return `<rect x="0" y="0" width="${WIDTH}" height="${HEIGHT - 3}" rx="16" fill="${OUTLINE_COLOR}" />
        <g clip-path="${clipPath}"><rect x="0" y="0" width="${WIDTH}" height="${HEIGHT}" rx="0" fill="${backgroundGradient}" />
          <g fill="${rayGradient}" transform="translate(104 62)">${rayFan(240, 12)}</g>
          ${transform(drawPose(getDesign(merchant), { clip: 'win', time: 0.2, hasShadow: false }), { x: 50, y: 104, scale: 0.74 })}
        </g>${transform(featureLabel(id, 74).icon, { x: 128, y: 58 })}`;
    }),
    { file: `img/gift/banner${id}.png` },
  ),
) satisfies SvgImage[];
