// Camps for the soldiers of each career, 200 × 170, relative to the centre of their bottom edge.

import { CAREERS } from '../uiKit/palette';
import { mix } from './color';
import { flatSymbol } from './icons';
import { draw, OUTLINE_COLOR } from './svg';

const line = (width = 4): string =>
  `stroke="${OUTLINE_COLOR}" stroke-width="${width}" stroke-linejoin="round"`;

/** Hall with a roof in the colour of the career, and its symbol over the door. */
export function camp(career: number): string {
  const { topColor, bottomColor, symbol } = CAREERS[career];
  return draw((defs) => {
    const roofGradient = defs.gradient(topColor, bottomColor);
    const wallGradient = defs.horizontalGradient([
      [0, '#fffaf0'],
      [0.5, '#ecdcc4'],
      [1, '#c9ad90'],
    ]);
    const post = (x: number): string =>
      `<rect x="${x - 6}" y="-66" width="12" height="70" rx="4" fill="#9a6238" ${line(3.4)}/>`;
    const tiles = [-58, -20, 20, 58]
      .map(
        (x) =>
          `<path d="M${x * 0.55} -134 L${x} -70" stroke="${mix(bottomColor, OUTLINE_COLOR, 0.25)}" stroke-width="4" stroke-linecap="round" opacity=".55"/>`,
      )
      .join('');
    return `
      <ellipse cy="3" rx="102" ry="15" fill="#1d1030" opacity=".3"/>
      <path d="M0 -134 V-168" stroke="${OUTLINE_COLOR}" stroke-width="7" stroke-linecap="round"/><path d="M0 -134 V-168" stroke="#ffd04a" stroke-width="3"/>
      <path d="M3 -168 Q18 -174 28 -166 Q36 -160 46 -165 L43 -146 Q34 -142 25 -148 Q15 -155 3 -149Z" fill="${roofGradient}" ${line(3.4)}/>
      <path d="M-76 2 V-68 H76 V2 Q0 11 -76 2Z" fill="${wallGradient}" ${line()}/>
      ${post(-70)}${post(70)}
      <path d="M-96 -60 Q0 -48 96 -60 L52 -132 Q0 -142 -52 -132Z" fill="${roofGradient}" ${line(4.4)}/>${tiles}
      <path d="M-84 -68 L-48 -126 Q-20 -132 0 -133" fill="none" stroke="#fff" stroke-opacity=".55" stroke-width="5" stroke-linecap="round"/>
      <path d="M-24 6 V-26 Q-24 -46 0 -46 Q24 -46 24 -26 V6Z" fill="#6b3b2a" ${line()}/>
      <path d="M-17 6 V-24 Q-17 -39 0 -39 Q17 -39 17 -24 V6Z" fill="#8a5128"/><path d="M0 6 V-39" stroke="#5b3318" stroke-width="2.6"/>
      <path d="M-58 -18 V-34 Q-50 -42 -42 -34 V-18Z M42 -18 V-34 Q50 -42 58 -34 V-18Z" fill="#ffe27a" ${line(3)}/>
      <g transform="translate(0 -84)"><circle r="25" fill="${OUTLINE_COLOR}"/><circle r="21.5" fill="#fffaf0"/><circle r="21.5" fill="none" stroke="#ffc94a" stroke-width="3"/>${flatSymbol(symbol, 30, bottomColor)}</g>`;
  });
}
