// Small marks that lie over other things: careers, stars, money, chests.

import type { Picture } from '#screen/elements';
import { emoji, flatSymbol } from '../art/icons';
import { draw, INK, picture, place } from '../art/svg';
import { CAREERS } from './palette';

const made = new Map<string, Picture>();
function once(key: string, make: () => Picture): Picture {
  let known = made.get(key);
  if (!known) made.set(key, (known = make()));
  return known;
}

export function careerBadge(career: number): Picture {
  return once(`career ${career}`, () => {
    const { symbol, top, bottom } = CAREERS[career];
    const body = draw(
      (paint) => `
      <path d="M8 5 Q24 -.5 40 5 Q44 6.5 44 11 Q44.5 32 24 45 Q3.5 32 4 11 Q4 6.5 8 5Z" fill="${paint(top, bottom)}" stroke="${INK}" stroke-width="3.4"/>
      <path d="M9.5 8.5 Q24 3.8 38.5 8.5" stroke="#fff" stroke-opacity=".7" stroke-width="2.2" fill="none" stroke-linecap="round"/>
      ${place(flatSymbol(symbol, 29, bottom), { x: 24, y: 23.6 })}
      ${place(flatSymbol(symbol, 29, '#ffffff'), { x: 24, y: 22.4 })}`,
    );
    return picture(48, 48, body);
  });
}

export function star(on = true): Picture {
  return once(`star ${on}`, () => {
    const [top, bottom] = on ? ['#fff2a0', '#ffa51f'] : ['#8d84b8', '#5a5190'];
    const body = draw(
      (paint) => `
      <path d="M0 -12.5 L3.9 -4.4 L12.6 -3.3 L6.2 2.8 L7.9 11.5 L0 7.2 L-7.9 11.5 L-6.2 2.8 L-12.6 -3.3 L-3.9 -4.4Z"
        fill="${INK}" stroke="${INK}" stroke-width="5" stroke-linejoin="round"/>
      <path d="M0 -12.5 L3.9 -4.4 L12.6 -3.3 L6.2 2.8 L7.9 11.5 L0 7.2 L-7.9 11.5 L-6.2 2.8 L-12.6 -3.3 L-3.9 -4.4Z"
        fill="${paint(top, bottom)}"/>
      <path d="M-6.5 -2.4 L-2.4 -3 L0 -8.4" fill="none" stroke="#fff" stroke-opacity="${on ? 0.9 : 0.25}" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"/>`,
    );
    return picture(34, 34, body, { from: [-17, -17] });
  });
}

const PAW = `
  <ellipse cy="3.6" rx="5.2" ry="4.3"/>
  <ellipse cx="-6.2" cy="-1.8" rx="2" ry="2.7" transform="rotate(-22 -6.2 -1.8)"/>
  <ellipse cx="-2.2" cy="-5" rx="2.1" ry="2.9"/>
  <ellipse cx="2.5" cy="-5" rx="2.1" ry="2.9"/>
  <ellipse cx="6.3" cy="-1.8" rx="2" ry="2.7" transform="rotate(22 6.3 -1.8)"/>`;

/** The kingdom's own coin. */
export const coin = (): string =>
  draw(
    (paint) => `
    <circle r="18" fill="${INK}"/>
    <circle r="16" fill="${paint('#fff0a0', '#f3920f')}"/>
    <circle r="12" fill="${paint('#ffc93c', '#ffb12a')}" stroke="#d9790b" stroke-width="1.6"/>
    <g fill="#b85d06">${PAW}</g>
    <path d="M-12.5 -6 Q-9 -12.5 -2 -13.6" fill="none" stroke="#fff" stroke-width="2.2" stroke-linecap="round"/>`,
  );

/** An icon of the kit as a picture of its own; "coin" is drawn by the game itself. */
export function icon(name: string, size: number): Picture {
  return once(`icon ${name} ${size}`, () => {
    const markup = name === 'coin' ? place(coin(), { s: size / 37 }) : emoji(name, size - 4);
    return picture(size, size, markup, { from: [-size / 2, -size / 2] });
  });
}
