// Images that the battle UI loads by path: cards, the panel below them, other panels, and damage numbers.

import type { SvgImage } from '#screen/elements';
import { HeroMaxQuality, heroGrade } from '../../../src/data/qualities';
import { heroBackground } from '../../uiKit/frames';
import { CAREERS, color } from '../../uiKit/palette';
import { DEEP_SHADOW } from '../../uiKit/shapes';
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
    <rect x="0" y="8" width="198" height="372" rx="26" fill="${DEEP_SHADOW}" opacity=".5"/>
    <rect x="0" y="0" width="198" height="372" rx="26" fill="${OUTLINE_COLOR}" />
    <rect x="4" y="4" width="190" height="364" rx="22" fill="${defs.gradient('#ffe98a', '#e0820e', { end: [0.5, 1] })}" />
    <rect x="11" y="11" width="176" height="350" rx="17" fill="${defs.gradient('#fffaf0', '#fbe7c4')}" />`,
  ),
  { file: 'battle/card/rogue_card_bg1.png' },
);

/** The names are Chinese in Latin letters, because code and layouts load the images by them. */
const imagePath = (name: string): string => `fguibg/battle/${name}.png`;

/** Panel at the bottom edge, on which the hero cards lie. */
const heroCardPanel = svgImage(
  640,
  176,
  draw((defs) => {
    const surfaceGradient = defs.verticalGradient([
      [0, '#6b69dd'],
      [0.3, '#37329a'],
      [0.8, '#1f1a5e'],
    ]);
    return `
    <rect x="-6" y="0" width="652" height="220" rx="26" fill="${OUTLINE_COLOR}" />
    <rect x="-2" y="4" width="644" height="212" rx="22" fill="#2a2480" />
    <rect x="-2" y="4" width="644" height="60" rx="22" fill="#b9b8f7" />
    <rect x="-2" y="7" width="644" height="212" rx="21" fill="${surfaceGradient}" />
    <path d="M6 240 V32 Q6 13 25 13 H615 Q634 13 634 32 V240" fill="none" stroke="#ffc94a" stroke-opacity=".45" stroke-width="2.5"/>`;
  }),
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
const titleBand = (width: number, height: number, name: string): SvgImage =>
  svgImage(
    width,
    height,
    draw(
      (defs) => `
      <rect x="0" y="0" width="${width}" height="${height}" rx="16" fill="${OUTLINE_COLOR}" />
      <rect x="3" y="3" width="${width - 6}" height="${height - 6}" rx="13" fill="#ffffff" opacity=".6"/>
      <rect x="3" y="5.5" width="${width - 6}" height="${height - 8.5}" rx="12" fill="${defs.gradient('#6b69dd', '#37329a')}" />`,
    ),
    { file: imagePath(name) },
  );
/** Darker background of a text inside a panel. */
const insetTextBackground = (width: number, height: number, name: string): SvgImage => {
  const edge = `<rect x="0" y="0" width="${width}" height="${height}" rx="16" fill="#d9b27c" />`;
  const surface = `<rect x="1.5" y="3" width="${width - 3}" height="${height - 4.5}" rx="14" fill="#f1d7ae" />`;
  return svgImage(width, height, edge + surface, { file: imagePath(name) });
};

/** Backgrounds of titles and texts. */
const panels = [
  titleBand(520, 56, 'JiNengDi'), // Skill title.
  titleBand(400, 64, 'GuanQiaDi'), // Level title.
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
