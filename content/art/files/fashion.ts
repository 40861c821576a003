// Costume screen: costumes on hangers, their names, and their sale banners.

import type { SvgImage } from '#screen/elements';
import { drawPose } from '../../characters/drawPose';
import { fashionBasicSetting, fashionSetting } from '../../tables/items';
import { heroBackground } from '../../uiKit/frames';
import { QUALITIES } from '../../uiKit/palette';
import { characterOf } from '../../world/characters';
import { mix } from '../color';
import { rayFan } from '../light';
import { outlinedText } from '../outlinedText';
import { draw, OUTLINE_COLOR, svgImage, transform } from '../svg';

const FOLDER = 'img/fashion';

/** Stage between curtains, with a mirror in the background. */
const dressingRoom = svgImage(
  640,
  1472,
  draw((defs) => {
    const curtain = (side: 1 | -1): string =>
      `<g transform="translate(${side > 0 ? 0 : 640} 0) scale(${side} 1)">
        <path d="M0 0 H170 Q150 420 60 700 L0 760Z" fill="${defs.gradient('#c04fd6', '#5b1f86')}" stroke="${OUTLINE_COLOR}" stroke-width="4"/>
        <path d="M50 0 Q52 380 18 690 M110 0 Q104 380 44 690" fill="none" stroke="#2b1a3c" stroke-opacity=".22" stroke-width="12"/></g>`;
    const lampCircles = Array.from({ length: 9 }, (_, i) => {
      const angle = Math.PI * (1 + i / 8);
      return `<circle cx="${(320 + Math.cos(angle) * 196).toFixed(0)}" cy="${(470 + Math.sin(angle) * 220).toFixed(0)}" r="11" fill="#fff6c0" stroke="${OUTLINE_COLOR}" stroke-width="3"/>`;
    });
    const mirrorGlass = '<path d="M146 760 V474 A174 196 0 0 1 494 474 V760Z"/>';
    return `
      <rect width="640" height="1472" fill="${defs.gradient('#6a4fd0', '#2a2261')}"/>
      <path d="M124 760 V470 A196 220 0 0 1 516 470 V760Z" fill="${defs.gradient('#ffe98a', '#e58a12')}" stroke="${OUTLINE_COLOR}" stroke-width="5"/>
      <g fill="${defs.gradient('#dff4ff', '#8fb4ff')}">${mirrorGlass}</g>
      <path d="M190 640 L300 330 H350 L226 680Z M270 700 L400 350 H420 L300 700Z" fill="#fff" opacity=".35"/>
      <g clip-path="${defs.clipPath(mirrorGlass)}"><g transform="translate(320 560)" fill="#fff" opacity=".2">${rayFan(300, 12)}</g></g>
      ${lampCircles.join('')}${curtain(1)}${curtain(-1)}
      <rect y="742" width="640" height="730" fill="${defs.gradient('#7a4a2c', '#4f2a1c')}"/>
      <path d="M0 742 H640" stroke="${OUTLINE_COLOR}" stroke-width="5"/>
      <ellipse cx="320" cy="768" rx="216" ry="52" fill="${OUTLINE_COLOR}" opacity=".35"/>
      <ellipse cx="320" cy="756" rx="210" ry="48" fill="${defs.gradient('#ff8ac0', '#a3247c')}" stroke="${OUTLINE_COLOR}" stroke-width="4"/>
      <ellipse cx="320" cy="748" rx="186" ry="38" fill="#ffd9ea"/>`;
  }),
  { pixelRatio: 1.25, file: 'fguibg/fashion/bg.jpg' },
);

const CARD_SIZE = { width: 124, height: 148 };
const backgrounds = QUALITIES.flatMap((quality, i) =>
  quality
    ? { ...heroBackground(i, CARD_SIZE.width, CARD_SIZE.height), file: `fguibg/fashion/card_bg_${i}.png` }
    : [],
);

const createNameImage = (name: string, size: number, file: string): SvgImage =>
  svgImage(
    size * 7,
    size * 1.5,
    outlinedText(name, { size, fill: '#fff2a0', outlineColor: '#8a3b06', outlineWidth: size / 5 }),
    {
      // Top left corner, because the text is centred on (0, 0).
      topLeft: [-size * 3.5, -size * 0.75],
      file: `${FOLDER}/fashionname/${file}.png`,
    },
  );

type QualityColors = NonNullable<(typeof QUALITIES)[number]>;

/** Background of the purchase dialog: a stage with rays of light. */
const createSaleBanner = ({ frame, fill }: QualityColors, id: number): SvgImage =>
  svgImage(
    552,
    400,
    draw((defs) => {
      const clipPath = defs.clipPath('<path d="M20 0 H532 Q552 0 552 20 V400 H0 V20 Q0 0 20 0Z"/>');
      return `<g clip-path="${clipPath}"><rect width="552" height="400" fill="${defs.gradient(fill.light, fill.dark)}"/>
      <g transform="translate(276 230)" fill="#fff" opacity=".18">${rayFan(520, 16)}</g>
      <ellipse cx="276" cy="342" rx="200" ry="42" fill="${OUTLINE_COLOR}" opacity=".25"/>
      <ellipse cx="276" cy="336" rx="190" ry="36" fill="${frame.light}" stroke="${OUTLINE_COLOR}" stroke-width="4"/>
      <ellipse cx="276" cy="332" rx="156" ry="25" fill="#fff" opacity=".5"/></g>`;
    }),
    { pixelRatio: 1.5, file: `fguibg/fashionbuy/bg_${id}.png` },
  );

/** Panel behind the costume's description. */
const createDescriptionPanel = ({ fill }: QualityColors, id: number): SvgImage =>
  svgImage(
    520,
    104,
    draw(
      (defs) =>
        `<rect x="0" y="0" width="520" height="104" rx="18" fill="${OUTLINE_COLOR}" />` +
        `<rect x="4" y="4" width="512" height="96" rx="15" fill="${defs.gradient(fill.dark, mix(fill.dark, OUTLINE_COLOR, 0.45))}" />`,
    ),
    { file: `fguibg/fashionbuy/desc_${id}.png` },
  );

const fashionImages = fashionBasicSetting.flatMap(
  ({ id, avatar, quality, nameArt, showIcon }): SvgImage[] => {
    // The other properties of a fashion are in a second table with the same IDs.
    const { name } = fashionSetting.find((row) => row.id === id)!;
    const colors = QUALITIES[quality]!;
    const characterSvg = drawPose(characterOf(avatar), { hasShadow: false });
    return [
      svgImage(CARD_SIZE.width, CARD_SIZE.height, transform(characterSvg, { x: 55, y: 126, scale: 1.25 }), {
        file: `${FOLDER}/fashionshow/${showIcon}.png`,
      }),
      createNameImage(name, 40, nameArt),
      createNameImage(name, 30, `s_${nameArt}`),
      createSaleBanner(colors, id),
      createDescriptionPanel(colors, id),
    ];
  },
);

export default [dressingRoom, ...backgrounds, ...fashionImages] satisfies SvgImage[];
