// Title screen: the castle at dusk with heroes in front of it.

import type { SvgImage } from '#screen/elements';
import { getDesign } from '../characters/designs';
import { drawPose } from '../characters/drawPose';
import { BACKGROUND_OVERSCAN, DUSK_PALETTE, LANDSCAPE_HEIGHT, landscape } from './landscape';
import { bush, house, meadow, pine, tree } from './scenery';
import { createSeededRandom, draw, embedAsImage, svgImage, transform } from './svg';

/** Distant characters come first. `time` is the moment of the animation clip, from 0 to 1. */
const TITLE_CHARACTERS: [id: string, x: number, y: number, scale: number, clip: string, time: number][] = [
  ['koala', 60, 770, 1.2, 'idle', 0.2],
  ['polar', 178, 754, 1.3, 'idle', 0.2],
  ['monkey', 470, 752, 1.24, 'idle', 0.5],
  ['wolf', 582, 766, 1.3, 'idle', 0.2],
  ['bear', 96, 878, 1.66, 'idle', 0.4],
  ['cat', 544, 880, 1.5, 'idle', 0.1],
  ['rabbit', 208, 896, 1.6, 'idle', 0.7],
  ['raccoon', 428, 896, 1.62, 'idle', 0.3],
  ['fox', 318, 916, 2, 'win', 0.04],
];

/** Bounding box of a character with weapon and hat: left and top relative to its feet, width, height. */
const CHARACTER_BOUNDS: [number, number, number, number] = [-80, -110, 160, 130];

interface TitleBackground {
  image: SvgImage;
  /** Height of the image above the standard top edge, for tall screens. */
  overscan: number;
  /** Gradient at the bottom edge, behind the buttons. */
  bottomGradient: SvgImage;
}

/** Creates the background of the title screen. */
export function createTitleBackground(): TitleBackground {
  const scene = landscape({
    palette: DUSK_PALETTE,
    horizon: 560,
    sun: [470, 420],
    clouds: [
      [70, 330, 0.8, 0.9],
      [585, 300, 0.75, 0.85],
      [560, 480, 0.5, 0.75],
      [60, 470, 0.55, 0.75],
    ],
    drawForeground: (_defs, drawHill) => `
      ${drawHill('M0 600 Q120 540 250 552 Q330 500 420 550 Q540 540 640 600 V1136 H0Z', '#a8d86a', '#6fb350')}
      ${transform(house('own'), { x: 330, y: 566, scale: 0.94 })}
      ${tree(130, 592, 0.8)}${tree(186, 598, 0.6)}${tree(500, 592, 0.82)}
      ${pine(70, 612, 0.75)}${pine(566, 606, 0.8)}${pine(610, 620, 0.66)}
      ${bush(238, 588, 0.6)}${bush(424, 590, 0.62)}
      ${drawHill(`M0 660 Q150 590 330 606 Q510 590 640 660 V${1136 + BACKGROUND_OVERSCAN} H0Z`, '#9bd660', '#5fa545')}
      <path d="M318 570 Q292 598 330 622 Q420 680 190 860 Q120 980 90 ${1136 + BACKGROUND_OVERSCAN} H610 Q620 700 378 612 Q340 594 346 570Z" fill="#f4dfae"/>
      ${meadow(createSeededRandom(12), 40, { left: 0, right: 640, top: 690, bottom: 960 })}
      ${TITLE_CHARACTERS.map(([id, x, y, scale, clip, time]) => {
        const character = embedAsImage(drawPose(getDesign(id), { clip, time }), CHARACTER_BOUNDS, scale);
        return transform(character, { x, y, scale });
      }).join('')}`,
  });
  const bottomGradient = draw((defs) => {
    const gradient = defs.verticalGradient([
      [0, '#1c5c3a', 0],
      [0.4, '#185438', 0.72],
      [1, '#0e3432', 0.95],
    ]);
    return `<rect width="8" height="292" fill="${gradient}"/>`;
  });
  return {
    image: svgImage(640, LANDSCAPE_HEIGHT, scene, {
      topLeft: [0, -BACKGROUND_OVERSCAN],
      file: 'fguibg/login/BeiJing.jpg',
      pixelRatio: 1.75,
    }),
    overscan: BACKGROUND_OVERSCAN,
    bottomGradient: svgImage(8, 292, bottomGradient, { pixelRatio: 1 }),
  };
}
