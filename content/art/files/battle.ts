// Images that the battle UI loads by path: cards, the panel below them, other panels, and damage numbers.

import type { SvgImage } from '#screen/elements';
import { HeroMaxQuality, heroGrade } from '../../../src/data/qualities';
import { heroBackground } from '../../uiKit/frames';
import { CAREERS, color } from '../../uiKit/palette';
import { DEEP_SHADOW, svgRect } from '../../uiKit/shapes';
import { battleNumbers } from '../numbers';
import { outlinedText } from '../outlinedText';
import { draw, OUTLINE_COLOR, svgImage } from '../svg';

/** Backgrounds of the hero cards at the bottom edge. */
const heroCards = Array.from(
  { length: HeroMaxQuality },
  (_, i): SvgImage => ({
    ...heroBackground(heroGrade(i + 1).quality, 121, 144),
    file: `battle/card/role_card_bg${i + 1}.png`,
  }),
);

/** Background of an offered card. An image in the career's colour covers its top half. */
const offeredCard = svgImage(
  198,
  380,
  draw(
    (defs) => `
    ${svgRect(0, 8, 198, 372, 26, DEEP_SHADOW, 'opacity=".5"')}
    ${svgRect(0, 0, 198, 372, 26, OUTLINE_COLOR)}
    ${svgRect(4, 4, 190, 364, 22, defs.gradient('#ffe98a', '#e0820e', { end: [0.5, 1] }))}
    ${svgRect(11, 11, 176, 350, 17, defs.gradient('#fffaf0', '#fbe7c4'))}`,
  ),
  { file: 'battle/card/rogue_card_bg1.png' },
);

/** The names are Chinese in Latin letters, because code and layouts load the images by them. */
const imagePath = (name: string): string => `fguibg/battle/${name}.png`;

/** Panel at the bottom edge, on which the hero cards lie. */
const heroCardPanel = svgImage(
  640,
  176,
  draw(
    (defs) => `
    ${svgRect(-6, 0, 652, 220, 26, OUTLINE_COLOR)}
    ${svgRect(-2, 4, 644, 212, 22, '#2a2480')}
    ${svgRect(-2, 4, 644, 60, 22, '#b9b8f7')}
    ${svgRect(
      -2,
      7,
      644,
      212,
      21,
      defs.verticalGradient([
        [0, '#6b69dd'],
        [0.3, '#37329a'],
        [0.8, '#1f1a5e'],
      ]),
    )}
    <path d="M6 240 V32 Q6 13 25 13 H615 Q634 13 634 32 V240" fill="none" stroke="#ffc94a" stroke-opacity=".45" stroke-width="2.5"/>`,
  ),
  { file: imagePath('DiBian') },
);

/** Target circle of a tactic. It is white, because the battle UI tints it: valid or invalid position. */
const aimCircle = svgImage(
  300,
  300,
  draw((defs) => {
    const gradient = defs.radialGradient([
      [0, '#ffffff', 0.12],
      [0.75, '#ffffff', 0.3],
      [1, '#ffffff', 0.55],
    ]);
    const arrowheads = [0, 90, 180, 270].map(
      (rotation) => `<path d="M0 -142 L13 -117 H-13Z" transform="rotate(${rotation})"/>`,
    );
    // Tinting only changes the white parts. The dark outline keeps the circle visible on snow and sand.
    return `<circle r="140" fill="${gradient}"/>
      <g fill="${OUTLINE_COLOR}" stroke="${OUTLINE_COLOR}" stroke-linejoin="round" opacity=".8"><circle r="140" fill="none" stroke-width="17"/><g stroke-width="9">${arrowheads.join('')}</g></g>
      <circle r="108" fill="none" stroke="${OUTLINE_COLOR}" stroke-opacity=".5" stroke-width="9" stroke-dasharray="26 14"/>
      <circle r="140" fill="none" stroke="#fff" stroke-width="8"/>
      <circle r="108" fill="none" stroke="#fff" stroke-width="4" stroke-dasharray="26 14"/><g fill="#fff">${arrowheads.join('')}</g>`;
  }),
  { topLeft: [-150, -150], file: imagePath('JiNengShiFangFanWei') },
);

/** Band behind a title. */
const titleBand = (
  width: number,
  height: number,
  topColor: string,
  bottomColor: string,
  name: string,
): SvgImage =>
  svgImage(
    width,
    height,
    draw(
      (defs) => `
      ${svgRect(0, 0, width, height, 16, OUTLINE_COLOR)}
      ${svgRect(3, 3, width - 6, height - 6, 13, '#ffffff', 'opacity=".6"')}
      ${svgRect(3, 5.5, width - 6, height - 8.5, 12, defs.gradient(topColor, bottomColor))}`,
    ),
    { file: imagePath(name) },
  );
/** Darker background of a text inside a panel. */
const insetTextBackground = (width: number, height: number, name: string): SvgImage =>
  svgImage(
    width,
    height,
    `${svgRect(0, 0, width, height, 16, '#d9b27c')}${svgRect(1.5, 3, width - 3, height - 4.5, 14, '#f1d7ae')}`,
    { file: imagePath(name) },
  );

/** Backgrounds of titles and texts. */
const panels = [
  titleBand(520, 56, '#6b69dd', '#37329a', 'JiNengDi'), // Skill title.
  titleBand(400, 64, '#6b69dd', '#37329a', 'GuanQiaDi'), // Level title.
  insetTextBackground(508, 44, 'XiaoBiaoTiDi'), // Subtitle.
  insetTextBackground(508, 56, 'WenZiDi01'), // Text.
  insetTextBackground(508, 150, 'WenZiDi02'), // Long text.
];

/** Titles of card groups by job number. -1 and 0 are general cards, 1 to 5 are careers. */
const cardGroupTitles = [-1, 0, 1, 2, 3, 4, 5].map((job) =>
  svgImage(
    140,
    40,
    outlinedText(job > 0 ? `${CAREERS[job].name}技能` : '通用技能', {
      size: 26,
      fill: color.gold,
      outlineWidth: 6,
    }),
    { topLeft: [-70, -20], file: `img/castle/title_s_${job}.png` },
  ),
);

export default [
  ...heroCards,
  offeredCard,
  heroCardPanel,
  aimCircle,
  ...panels,
  ...cardGroupTitles,
  battleNumbers('battle/font/battlefont.png'),
];
