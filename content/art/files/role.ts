// Hall behind the player's own role.

import type { SvgImage } from '#screen/elements';
import { careerBadge } from '../../uiKit/badges';
import { rayFan } from '../light';
import { draw, svgImage } from '../svg';

/** Y coordinate at which the wall ends and the floor begins. */
const FLOOR_Y = 554;
/** Extra height above and below the 1472 px of the tallest screens. */
const OVERSCAN = 72;
/**
 * The height is 1472 + 2 * 72 = 1616.
 */
const [HALL_WIDTH, HALL_HEIGHT] = [640, 1472 + 2 * OVERSCAN];
/**
 * Draws in screen coordinates, from y = -72 to 1544. Both callers have to move the result to fit
 * their image.
 */
const drawHall = (): string =>
  draw((defs) => {
    // The floor covers the wall from FLOOR_Y down, so the lower part of this fill is never seen.
    const wallGradient = defs.verticalGradient([
      [0, '#3b3aa6'],
      [0.34, '#6b62dd'],
      [0.42, '#8f86ee'],
    ]);
    // Curtain at the side of the stage, down to the floor.
    const curtain = (side: 1 | -1): string =>
      `<g transform="translate(${side > 0 ? 0 : 640} 0) scale(${side} 1)">
        <ellipse cx="40" cy="590" rx="96" ry="16" fill="#1d1030" opacity=".34"/>
        <path d="M0 -72 H150 Q146 330 104 572 Q84 592 66 580 Q44 602 26 588 Q12 602 0 596Z" fill="${defs.gradient('#d9304a', '#8a1f4c')}"/>
        <path d="M60 -72 Q60 330 26 586 M108 -72 Q106 330 66 578" fill="none" stroke="#000" stroke-opacity=".16" stroke-width="12"/>
        <path d="M107 558 Q86 578 68 566 Q46 588 28 574 Q12 588 0 582" fill="none" stroke="#ffc23d" stroke-width="7"/></g>`;
    const floorBoards = Array.from(
      { length: 13 },
      (_, i) => `M${320 + (i - 6) * 62} ${FLOOR_Y} L${320 + (i - 6) * 250} 1544`,
    );
    // Light on the floor around the stage. Its ellipse is centred only 36 px below FLOOR_Y, so it
    // is clipped there to keep it off the wall.
    const floorGlowGradient = defs.radialGradient([
      [0, '#a79bff'],
      [1, '#5a50b4'],
    ]);
    // The order matters: the floor hides the lower half of the rays, the dark strip hides the seam
    // between wall and floor, and the stage comes last, in front of the curtains. The floor's
    // height of 990 takes it from 554 to 1544, the end of the overscan.
    return `<rect y="${-OVERSCAN}" width="640" height="${HALL_HEIGHT}" fill="${wallGradient}"/>
      <g transform="translate(320 374)" fill="#fff" opacity=".13">${rayFan(620, 16)}</g>
      <rect y="${FLOOR_Y}" width="640" height="990" fill="${defs.gradient('#5a50b4', '#2a2261')}"/>
      <ellipse cx="320" cy="590" rx="330" ry="120" fill="${floorGlowGradient}" opacity=".5" clip-path="${defs.clipPath(`<rect y="${FLOOR_Y}" width="640" height="400"/>`)}"/>
      <path d="${floorBoards.join('')}" stroke="#2a2261" stroke-opacity=".3" stroke-width="4"/>
      <rect y="${FLOOR_Y - 8}" width="640" height="10" fill="#3a3190"/>
      ${curtain(1)}${curtain(-1)}
      <ellipse cx="320" cy="572" rx="190" ry="46" fill="#2b1a3c" opacity=".4"/><ellipse cx="320" cy="560" rx="186" ry="44" fill="${defs.gradient('#ffe98a', '#e58a12')}"/>
      <ellipse cx="320" cy="554" rx="166" ry="36" fill="#fff4d2"/><ellipse cx="320" cy="554" rx="120" ry="24" fill="#f5d78f"/>`;
  });
/**
 * The image starts at y = 0, but the hall at -72, so the hall is moved down by OVERSCAN. Without
 * this, the top would be cut off and the bottom left empty.
 */
const hallImage = svgImage(
  HALL_WIDTH,
  HALL_HEIGHT,
  `<g transform="translate(0 ${OVERSCAN})">${drawHall()}</g>`,
  {
    pixelRatio: 1.25,
    file: 'fguibg/role/rolebg.jpg',
  },
);
/** The same hall, for the top of a profile. */
const profileBackground = svgImage(
  552,
  440,
  draw((defs) => {
    // Rounds only the two upper corners. The lower ones stay square.
    const clipPath = defs.clipPath('<path d="M20 0 H532 Q552 0 552 20 V440 H0 V20 Q0 0 20 0Z"/>');
    // Shows a section of the hall: 44 is half of 640 - 552 and keeps the stage in the middle, and
    // 148 selects y from 148 to 588, which includes the floor line at 554. The clip is outside the
    // moved group, so it stays in the coordinates of the image.
    return `<g clip-path="${clipPath}"><g transform="translate(-44 -148)">${drawHall()}</g></g>`;
  }),
  { pixelRatio: 1.5, file: 'fguibg/playerinfo/grxxBg.png' },
);

/** Background of the popup that changes the effect of a gem. */
const gemBanner = svgImage(
  552,
  200,
  draw((defs) => {
    // Same rounded top as for the profile, but 200 px high.
    const clipPath = defs.clipPath('<path d="M20 0 H532 Q552 0 552 20 V200 H0 V20 Q0 0 20 0Z"/>');
    return `<g clip-path="${clipPath}"><rect width="552" height="200" fill="${defs.gradient('#b57bff', '#4a2aa8')}"/>
      <g transform="translate(276 104)" fill="#fff" opacity=".18">${rayFan(420, 14)}</g></g>`;
  }),
  { pixelRatio: 1.5, file: 'fguibg/gem/gemWashBanner.png' },
);

/** Symbols of the careers. */
const badges = [1, 2, 3, 4, 5].map((career) => ({
  ...careerBadge(career),
  file: `img/equip/icon${career}.png`,
}));

export default [hallImage, profileBackground, gemBanner, ...badges] satisfies SvgImage[];
