// Bodies, relative to the centre of their bottom edge. The parameters are the colours of the clothes and their edges.

import { adjustHsl, darken, lighten } from './color';
import { draw } from './svg';

export const BODIES = {
  // Tunic, belt with a buckle, and collar.
  tunic: (color: string, accentColor: string) =>
    draw(
      (defs) => `
      <path d="M-13.5 -27 Q0 -32 13.5 -27 Q19 -14 18 1 Q0 6 -18 1 Q-19 -14 -13.5 -27Z" fill="${defs.gradient(lighten(color, 0.1), adjustHsl(color, 0, 1.05, -0.13))}"/>
      <path d="M-17.6 -9.6 Q0 -4.6 17.6 -9.6 L18 -4.6 Q0 .4 -18 -4.6Z" fill="#6b3b2a"/>
      <rect x="-4.4" y="-11" width="8.8" height="8" rx="2" fill="#ffd34d"/>
      <path d="M-13 -27 Q0 -31 13 -27 Q8 -19 0 -18.4 Q-8 -19 -13 -27Z" fill="${accentColor}"/>`,
    ),
  // Tunic, breastplate with a stripe, and belt.
  plate: (color: string, accentColor: string) =>
    draw(
      (defs) => `
      <path d="M-13.5 -27 Q0 -32 13.5 -27 Q19 -14 18 1 Q0 6 -18 1 Q-19 -14 -13.5 -27Z" fill="${defs.gradient(lighten(color, 0.08), adjustHsl(color, 0, 1.05, -0.13))}"/>
      <path d="M-14 -26 Q0 -31 14 -26 Q18 -15 15 -9 Q0 -3 -15 -9 Q-18 -15 -14 -26Z" fill="${defs.gradient('#ffffff', '#8da1d2')}"/>
      <path d="M-2.6 -28 h5.2 v21 q-2.6 1.4 -5.2 0z" fill="${accentColor}"/>
      <path d="M-17 -7.6 Q0 -2 17 -7.6 L17.6 -3 Q0 2.6 -17.6 -3Z" fill="#ffc93c"/>`,
    ),
  // Robe, hem, stripe in the middle, and belt.
  robe: (color: string, accentColor: string) =>
    draw(
      (defs) => `
      <path d="M-12.5 -27 Q0 -32 12.5 -27 Q20 -10 24 5 Q0 12 -24 5 Q-20 -10 -12.5 -27Z" fill="${defs.gradient(lighten(color, 0.1), adjustHsl(color, 0, 1.05, -0.13))}"/>
      <path d="M-23 1 Q0 8 23 1 L24 5 Q0 12 -24 5Z" fill="${accentColor}"/>
      <path d="M-4 -29 h8 l1.6 36.6 q-5.6 .8 -11.2 0z" fill="${accentColor}" opacity=".95"/>
      <path d="M-17.6 -10.4 Q0 -5.6 17.6 -10.4 L19 -6 Q0 -1 -19 -6Z" fill="#ffc93c"/>`,
    ),
  // Fur, and a lighter belly.
  fur: (color: string, accentColor: string) =>
    draw(
      (defs) => `
      <path d="M-15 -27 Q0 -33 15 -27 Q22 -14 19 1 Q0 7 -19 1 Q-22 -14 -15 -27Z" fill="${defs.gradient(lighten(color, 0.08), darken(color, 0.12))}"/>
      <path d="M-10 -14 Q0 -20 10 -14 Q12 -4 8 1.6 Q0 4 -8 1.6 Q-12 -4 -10 -14Z" fill="${accentColor}"/>`,
    ),
  none: () => '',
};
export type Body = keyof typeof BODIES;

/** Foot. Like hands and capes, it is relative to its pivot. */
export const foot = (color: string): string =>
  draw(
    (defs) => `
    <path d="M-7.6 3.6 Q-8.6 -6 0 -6.4 Q8.6 -6 7.6 3.6 Q0 5.6 -7.6 3.6Z" fill="${defs.gradient(lighten(color, 0.08), darken(color, 0.1))}"/>`,
  );

export const hand = (color: string): string =>
  draw(
    (defs) => `
    <circle r="6.6" fill="${defs.gradient(lighten(color, 0.08), darken(color, 0.1))}"/>`,
  );

export const cape = (color: string): string =>
  draw(
    (defs) => `
    <path d="M-13 0 Q0 -5 13 0 Q27 16 25 33 Q18 29 12 33 Q6 29 0 33 Q-6 29 -12 33 Q-18 29 -25 33 Q-27 16 -13 0Z" fill="${defs.gradient(lighten(color, 0.02), darken(color, 0.16))}"/>`,
  );

/** Shoulder pads with horns, for bosses. */
export const shoulderPads = (color = '#ffc93c'): string =>
  draw((defs) =>
    [-1, 1]
      .map(
        // The left pad is a mirror image.
        (side) => `
    <g transform="translate(${side * 17} -20) scale(${side} 1)"><path d="M4 -7 L13 -19 L13 -5Z M8 -3 L21 -9 L14 3Z" fill="#f3ead6"/>
    <path d="M-8 4 Q-9 -11 3 -11 Q14 -10 15 4 Q3 9 -8 4Z" fill="${defs.gradient('#a99ac4', '#4a3a6a')}"/>
    <path d="M-8 1 Q3 6 15 1 L15 4.500 Q3 9.500 -8 4.500Z" fill="${color}"/>
    </g>`,
      )
      .join(''),
  );
