// Coins, goblets and chests, centred on (0, 0).

import { emoji } from './icons';
import { PAW } from './paw';
import { draw, OUTLINE_COLOR, transform } from './svg';

/** Goblet full of diamonds. Its height is about 1.2 × `size`. */
export const goblet = (size: number): string =>
  [
    [-0.22, -0.44, 0.36],
    [0.2, -0.47, 0.4],
    [0, -0.53, 0.43],
  ]
    .map(([x, y, scale]) => transform(emoji('gem-stone', size * scale), { x: x * size, y: y * size }))
    .join('') + transform(emoji('trophy', size), { y: size * 0.1 });

/** Gold coin, 36 px wide including the outline. */
export const coin = (): string =>
  draw(
    (defs) => `
    <circle r="18" fill="${OUTLINE_COLOR}"/>
    <circle r="16" fill="${defs.gradient('#fff0a0', '#f3920f')}"/>
    <circle r="12" fill="${defs.gradient('#ffc93c', '#ffb12a')}" stroke="#d9790b" stroke-width="1.6"/>
    <g fill="#b85d06">${PAW}</g>
    <path d="M-12.5 -6 Q-9 -12.5 -2 -13.6" fill="none" stroke="#fff" stroke-width="2.2" stroke-linecap="round"/>`,
  );

const CHESTS = {
  wood: ['#d99a5b', '#8a4f26'],
  blue: ['#7fb8ff', '#2a58c9'],
  royal: ['#c58bff', '#6a2fd0'],
} as const;
type ChestKind = keyof typeof CHESTS;

interface ChestOptions {
  isOpen?: boolean;
  /** Factor of the outline width. Values below 1 keep the outlines thin if the chest is scaled up. */
  outlineScale?: number;
}
/** Draws a chest of 64 × 64. */
export function chest(kind: ChestKind, { isOpen = false, outlineScale = 1 }: ChestOptions = {}): string {
  const outlineOf = (width: number): string =>
    `stroke="${OUTLINE_COLOR}" stroke-width="${width * outlineScale}" stroke-linejoin="round"`;
  const [light, dark] = CHESTS[kind];
  return draw((defs) => {
    const woodGradient = defs.gradient(light, dark);
    const goldGradient = defs.gradient('#fff0a0', '#f0930f');
    const lidSvg = isOpen
      ? `<path d="M-27 -4 L-30 -26 Q-29 -33 -20 -33 H20 Q29 -33 30 -26 L27 -4Z" fill="${dark}" ${outlineOf(4)}/>
         <path d="M-24 -6 L-26 -24 H26 L24 -6Z" fill="${OUTLINE_COLOR}" opacity=".45"/>
         <ellipse cy="-5" rx="24" ry="8" fill="${defs.radialGradient([
           [0, '#fffbe0'],
           [1, '#ffc93c'],
         ])}" ${outlineOf(4)}/>
         <g fill="${goldGradient}" stroke="#b3560a" stroke-width="1.6"><circle cx="-9" cy="-8" r="6"/><circle cx="5" cy="-10" r="6.5"/></g>
         <path d="M14 -12 l6 5 -6 7 -6 -7z" fill="#7ce0ff" stroke="#1c57c4" stroke-width="1.6"/>`
      : `<path d="M-28 0 V-8 Q-28 -28 -10 -28 H10 Q28 -28 28 -8 V0Z" fill="${woodGradient}" ${outlineOf(4)}/>
         <path d="M-21 -12 Q-19 -22 -9 -22.5" stroke="#fff" stroke-opacity=".6" stroke-width="4" fill="none" stroke-linecap="round"/>`;
    // The metal bands end at the rim of an open chest, and also cover a closed lid.
    const bandsTop = isOpen ? 5 : -27;
    return `${lidSvg}
      <path d="M-28 -3 H28 V20 Q28 26 22 26 H-22 Q-28 26 -28 20Z" fill="${woodGradient}" ${outlineOf(4)}/>
      <path d="M-28 -3 H28 V4 H-28Z M-21 ${bandsTop} h8 V26 h-8z M13 ${bandsTop} h8 V26 h-8z" fill="${goldGradient}" ${outlineOf(2.6)}/>
      <path d="M-7 -6 H7 V8 Q7 13 0 14 Q-7 13 -7 8Z" fill="${goldGradient}" ${outlineOf(3)}/>
      <circle cy="2" r="2.6" fill="${OUTLINE_COLOR}"/><rect x="-1.3" y="3" width="2.6" height="6" fill="${OUTLINE_COLOR}"/>`;
  });
}
