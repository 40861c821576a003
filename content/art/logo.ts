// Logo: the name of the game over a shield with crossed swords.

import { glyphPath } from './outlinedText';
import { addOutline, draw, OUTLINE_COLOR, transform } from './svg';
import { WEAPONS } from './weapons';

/** Positions of the characters along an arc: x, y, rotation, scale. */
const LETTER_POSITIONS: [number, number, number, number][] = [
  [-186, 16, -7, 1.02],
  [-64, -8, -2.5, 1.08],
  [64, -8, 2.5, 1.08],
  [186, 16, 7, 1.02],
];

/** Draws four characters, centred on (0, 0). The whole logo is 640 × 290. */
export function logo(name: string): string {
  return draw((defs) => {
    const goldGradient = defs.verticalGradient([
      [0, '#fffbd0'],
      [0.48, '#ffd84f'],
      [0.52, '#ffb422'],
      [1, '#f7861a'],
    ]);
    const letterPaths = [...name].map((char, i) => {
      const [x, y, rotation, scale] = LETTER_POSITIONS[i];
      return `<path transform="translate(${x} ${y}) rotate(${rotation}) scale(${scale})" d="${glyphPath(char, 128)}"/>`;
    });
    // The letters are drawn several times with different outlines. The widest one is at the back.
    const letterLayers = [
      { fill: OUTLINE_COLOR, outlineColor: OUTLINE_COLOR, outlineWidth: 42, offsetY: 9 },
      { fill: '#c9263f', outlineColor: '#c9263f', outlineWidth: 28, offsetY: 8 },
      { fill: '#fff4d0', outlineColor: '#fff4d0', outlineWidth: 28, offsetY: 0 },
      { fill: '#7a2a0a', outlineColor: '#7a2a0a', outlineWidth: 13, offsetY: 3 },
      { fill: goldGradient, outlineColor: '#7a2a0a', outlineWidth: 4, offsetY: 0 },
      { fill: goldGradient, outlineColor: 'none', outlineWidth: 0, offsetY: 0 },
    ].map(
      ({ fill, outlineColor, outlineWidth, offsetY }) =>
        `<g transform="translate(0 ${offsetY})" fill="${fill}" stroke="${outlineColor}" stroke-width="${outlineWidth}" stroke-linejoin="round">${letterPaths.join('')}</g>`,
    );
    /** -1 mirrors the sword. */
    const drawSword = (direction: 1 | -1): string =>
      `<g transform="translate(${direction * 150} 112) scale(${direction} 1) rotate(-52) scale(3.1)">${addOutline(WEAPONS.greatsword())}</g>`;
    const sparks = [
      [-226, -52, 9],
      [218, -58, 7],
      [-130, 62, 6],
      [146, 58, 8],
    ].map(([x, y, size]) =>
      transform(
        '<path d="M0 -12 L2.6 -2.6 L12 0 L2.6 2.6 L0 12 L-2.6 2.6 L-12 0 L-2.6 -2.6Z" fill="#fff"/>',
        {
          x,
          y,
          scale: size / 6,
        },
      ),
    );
    const crown = `
      <path d="M-30 4 L-36 -24 L-17 -10 L0 -32 L17 -10 L36 -24 L30 4 Q0 -5 -30 4Z" fill="${goldGradient}"/>
      <circle cy="-13" r="5" fill="#ff5c5c"/><circle cx="-19" cy="-8" r="3.4" fill="#6fd6ff"/><circle cx="19" cy="-8" r="3.4" fill="#6fd6ff"/>`;
    // From back to front: swords, coat of arms, letters, crown and sparks.
    return `
      ${drawSword(-1)}${drawSword(1)}
      <path d="M-118 -92 Q0 -122 118 -92 Q126 60 0 128 Q-126 60 -118 -92Z" fill="${defs.gradient('#8a88ff', '#3a35b0')}" stroke="${OUTLINE_COLOR}" stroke-width="8"/>
      <path d="M-104 -80 Q0 -106 104 -80 Q110 52 0 112 Q-110 52 -104 -80Z" fill="none" stroke="#ffd04a" stroke-width="6"/>
      ${letterLayers.join('\n      ')}
      ${transform(addOutline(crown, 3.4), { y: -112, scale: 1.5 })}
      ${sparks.join('')}`;
  });
}
