// Parts of the horse, relative to the ground below its belly.

import { adjustHsl, darken, lighten } from './color';
import { draw } from './svg';

export function horse(color: string, mane: string) {
  return {
    tail: draw(
      (defs) => `
      <path d="M-25 -27 Q-42 -26 -40 -6 Q-33 -12 -30 -18Z" fill="${defs.gradient(mane, darken(mane, 0.12))}"/>`,
    ),
    farLeg: draw(
      (_defs) => `
      <path d="M-5 0 L-4 -17 L5 -17 L5 0 Q0 2 -5 0Z" fill="${darken(color, 0.14)}"/>
      <path d="M-5.4 1 L-5 -4.4 L5 -4.4 L5.4 1 Q0 3 -5.4 1Z" fill="#3a2a45"/>`,
    ),
    nearLeg: draw(
      (defs) => `
      <path d="M-5 0 L-4.6 -18 L5 -18 L5 0 Q0 2 -5 0Z" fill="${defs.gradient(color, darken(color, 0.1))}"/>
      <path d="M-5.4 1 L-5 -4.4 L5 -4.4 L5.4 1 Q0 3 -5.4 1Z" fill="#4b3757"/>`,
    ),
    body: draw(
      (defs) => `
      <path d="M-29 -24 Q-30 -38 -12 -37 Q4 -34 18 -39 Q29 -38 27 -24 Q26 -11 2 -11 Q-27 -10 -29 -24Z" fill="${defs.gradient(lighten(color, 0.09), darken(color, 0.1))}"/>`,
    ),
    head: draw(
      (defs) => `
      <path d="M12 -30 Q14 -52 27 -60 L28 -67 L34 -60 Q41 -56 47 -45 Q49 -38 42 -37 Q36 -37 33 -41 Q30 -34 29 -24Z" fill="${defs.gradient(lighten(color, 0.1), darken(color, 0.08))}"/>
      <path d="M39 -46 Q49 -46 48 -40 Q46 -36.4 41 -37 Q36 -38 36 -42Z" fill="${adjustHsl(color, 0, 0.7, 0.2)}"/>
      <circle cx="34.6" cy="-51.4" r="2.5" fill="#2b1a3c"/>
      <circle cx="35.3" cy="-52.3" r=".9" fill="#fff"/>
      <path d="M10 -33 Q10 -56 26 -64 Q30 -62 29 -56 Q21 -48 21 -28Z" fill="${defs.gradient(mane, darken(mane, 0.12))}"/>
      <path d="M29 -44 L37 -40 M33 -58 L30 -41" stroke="#ff5c5c" stroke-width="2.2" fill="none"/>`,
    ),
    saddle: draw(
      (defs) => `
      <path d="M-15 -38 Q0 -33 13 -38 L14 -20 Q0 -15 -14 -20Z" fill="${defs.gradient('#ff8a5c', '#d13a3a')}"/>
      <path d="M-14 -23 Q0 -18 14 -23 L14 -20 Q0 -15 -14 -20Z" fill="#ffd34d"/>`,
    ),
  };
}
