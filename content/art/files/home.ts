// Images of the lobby's first page and of rewards, loaded by path.

import type { SvgImage } from '#screen/elements';
import { emoji } from '../icons';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../svg';

/** Table of the tavern guest. */
const tavernTable = svgImage(
  100,
  52,
  draw(
    (defs) => `
    <ellipse cx="50" cy="47" rx="40" ry="5" fill="#1d1030" opacity=".3"/>
    <path d="M20 26 L16 47 H25 L29 28Z M80 26 L84 47 H75 L71 28Z" fill="#8a5128" stroke="${OUTLINE_COLOR}" stroke-width="3" stroke-linejoin="round"/>
    <ellipse cx="50" cy="27" rx="46" ry="11" fill="#6b3b2a" stroke="${OUTLINE_COLOR}" stroke-width="3"/>
    <ellipse cx="50" cy="24" rx="46" ry="11" fill="${defs.gradient('#e0a868', '#b97a3e')}" stroke="${OUTLINE_COLOR}" stroke-width="3"/>
    ${transform(emoji('beer-mug', 25), { x: 33, y: 15 })}${transform(emoji('cupcake', 20), { x: 66, y: 17 })}`,
  ),
  { file: 'fguibg/challenge/ZhuoZi.png' },
);

/** Band behind rewards, which fades out at both sides. */
const rewardBand = svgImage(
  640,
  360,
  draw((defs) => {
    const bandGradient = defs.horizontalGradient([
      [0, '#2f2872', 0],
      [0.2, '#2f2872', 0.9],
      [0.8, '#2f2872', 0.9],
      [1, '#2f2872', 0],
    ]);
    const edgeGradient = defs.horizontalGradient([
      [0, '#ffd04a', 0],
      [0.5, '#fff2a0'],
      [1, '#ffd04a', 0],
    ]);
    return `<rect width="640" height="360" fill="${bandGradient}"/><rect width="640" height="5" fill="${edgeGradient}"/><rect y="355" width="640" height="5" fill="${edgeGradient}"/>`;
  }),
  { pixelRatio: 1, file: 'fguibg/award/GongXiHuoDe-Di.png' },
);

/** Dark band with golden edges, behind a newly unlocked feature. */
const unlockBand = svgImage(
  640,
  356,
  draw((defs) => {
    const bandGradient = defs.horizontalGradient([
      [0, '#1f1747', 0.3],
      [0.25, '#1f1747', 0.94],
      [0.75, '#1f1747', 0.94],
      [1, '#1f1747', 0.3],
    ]);
    return `<rect width="640" height="356" fill="${bandGradient}"/><path d="M40 3 H600 M40 353 H600" stroke="#ffd34d" stroke-width="4" stroke-linecap="round"/>`;
  }),
  { pixelRatio: 1, file: 'fguibg/moduleunlock/xgnkqBg.png' },
);
/** Light behind the icon of a newly unlocked feature. */
const unlockGlow = svgImage(
  400,
  400,
  draw((defs) => {
    const gradient = defs.radialGradient([
      [0, '#fff6c0', 0.95],
      [0.45, '#ffd04a', 0.5],
      [1, '#ffd04a', 0],
    ]);
    return `<circle cx="200" cy="200" r="200" fill="${gradient}"/>`;
  }),
  { pixelRatio: 1, file: 'fguibg/moduleunlock/effect.png' },
);

export default [tavernTable, rewardBand, unlockBand, unlockGlow] satisfies SvgImage[];
