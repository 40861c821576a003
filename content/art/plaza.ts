// Background of the lobby: the castle on its hill, and the plaza with the team. 640 px wide, with extra height for
// tall screens.

import { BACKGROUND_OVERSCAN, DAY_PALETTE, landscape } from './landscape';
import { PAW } from './paw';
import { bush, house, meadow, pine, tree } from './scenery';
import { createSeededRandom, transform } from './svg';

/** Positions of the feet of a team's eight heroes. The back row comes first. */
export const TEAM_POSITIONS: [x: number, y: number, scale: number][] = [
  [162, 640, 1.08],
  [262, 628, 1.08],
  [374, 628, 1.08],
  [476, 640, 1.08],
  [122, 758, 1.34],
  [254, 772, 1.42],
  [388, 772, 1.36],
  [514, 758, 1.32],
];

const BUSH_COLORS = { base: '#6fbe50', dark: '#479a44', light: '#a6e66a' };

/** Round pavement with a paw, on which the heroes stand. */
const paving = `
  <ellipse cx="320" cy="696" rx="276" ry="108" fill="#b99c68"/>
  <ellipse cx="320" cy="686" rx="276" ry="106" fill="#f2e2b8"/>
  <ellipse cx="320" cy="686" rx="250" ry="92" fill="none" stroke="#dcc48e" stroke-width="7"/>
  <ellipse cx="320" cy="680" rx="150" ry="58" fill="#e6d09a"/>
  <g transform="translate(320 684) scale(6.2 2.7)" fill="#d3b877">${PAW}</g>`;

/** Grass below the pavement, and at both sides of it. */
const grass = (random: () => number): string =>
  meadow(random, 60, { left: 0, right: 640, top: 800, bottom: 1136 + BACKGROUND_OVERSCAN }) +
  meadow(random, 16, { left: 0, right: 70, top: 560, bottom: 780 }) +
  meadow(random, 16, { left: 570, right: 640, top: 560, bottom: 780 });

export function plazaView(): string {
  const random = createSeededRandom(31);
  return landscape({
    palette: DAY_PALETTE,
    horizon: 440,
    sun: [150, 300],
    clouds: [
      [86, 240, 0.7, 0.95],
      [560, 180, 0.75, 0.9],
      [560, 330, 0.5, 0.8],
      [40, 360, 0.45, 0.8],
    ],
    drawForeground: (_defs, drawHill) => `
      ${drawHill('M0 500 Q120 440 250 452 Q330 400 420 450 Q540 440 640 500 V1136 H0Z', '#a6e06a', '#7cc44e')}
      ${transform(house('own'), { x: 330, y: 498, scale: 1.03 })}
      ${tree(110, 498, 0.8)}${tree(166, 506, 0.62)}${tree(520, 498, 0.85)}${tree(470, 508, 0.6)}
      ${pine(60, 520, 0.7)}${pine(586, 522, 0.8)}${bush(240, 492, 0.6)}${bush(430, 494, 0.6)}
      ${drawHill(`M0 560 Q150 496 330 510 Q510 496 640 560 V${1136 + BACKGROUND_OVERSCAN} H0Z`, '#9bdc60', '#74bd49')}
      <path d="M314 488 Q300 504 330 522 Q372 552 320 590 L470 620 Q440 540 372 512 Q350 500 350 488Z" fill="#f0dfb0"/>
      <path d="M314 488 Q300 504 330 522 Q372 552 320 590" stroke="#d3bb84" stroke-width="4" fill="none"/>
      ${paving}
      ${grass(random)}
      ${bush(8, 800, 1.1)}${bush(636, 806, 1.1)}${bush(60, 830, 0.8, BUSH_COLORS)}${bush(590, 836, 0.8, BUSH_COLORS)}`,
  });
}
