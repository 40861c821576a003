// Hats, relative to the centre of the head.

import { darken, lighten } from './color';
import { draw } from './svg';

/**
 * Each hat is a function of one colour, which has a default. Negative y is up. Shapes are painted
 * from back to front, so their order within a hat matters.
 */
export const HATS = {
  // The colour is only for the plume, which comes first so that the helmet covers its root. Steel
  // and golden rim stay the same.
  knight: (color = '#ff5c5c') =>
    draw(
      (defs) => `
      <path d="M-4 -33 Q4 -52 22 -44 Q14 -42 12 -34 Q8 -28 0 -29Z" fill="${defs.gradient(lighten(color, 0.08), darken(color, 0.1))}"/>
      <path d="M-22 -13 Q-22 -36 0 -36 Q22 -36 22 -13 Q12 -19 0 -19 Q-12 -19 -22 -13Z" fill="${defs.gradient('#ffffff', '#8fa4d4')}"/>
      <path d="M-23 -12 Q-12 -20 0 -20 Q12 -20 23 -12 L22 -7.5 Q12 -15 0 -15 Q-12 -15 -22 -7.5Z" fill="${defs.gradient('#ffe27a', '#e8920f')}"/>
      <path d="M-14 -24 Q-10 -32 -2 -33" stroke="#fff" stroke-width="2.6" stroke-linecap="round" fill="none"/>`,
    ),
  // Here the colour is only for the band, which is painted last, over the seam between dome and
  // brim.
  kettle: (color = '#3f7bff') =>
    draw(
      (defs) => `
      <path d="M-16 -17 Q-16 -33 0 -39 Q16 -33 16 -17Z" fill="${defs.gradient('#f7faff', '#8798c8')}"/>
      <path d="M0 -46 l3.4 8 h-6.8z" fill="#ffc93c"/>
      <path d="M-28 -10 Q-20 -21 0 -21 Q20 -21 28 -10 Q14 -15 0 -15 Q-14 -15 -28 -10Z" fill="${defs.gradient('#dbe5ff', '#6f82b8')}"/>
      <path d="M-16 -21 Q0 -26 16 -21 L16 -17.4 Q0 -22 -16 -17.4Z" fill="${color}"/>`,
    ),
  // The colour fills the hood, and a darker shade of it the brim. The feather keeps its own
  // colours.
  hood: (color = '#3fae4a') =>
    draw(
      (defs) => `
      <path d="M-25 -9 Q-30 -22 -14 -31 Q6 -42 30 -22 Q20 -22 18 -14 Q0 -22 -25 -9Z" fill="${defs.gradient(lighten(color, 0.1), darken(color, 0.12))}"/>
      <path d="M-25 -9 Q0 -23 18 -14 L17 -9 Q0 -16 -23 -4Z" fill="${darken(color, 0.18)}"/>
      <path d="M-10 -22 Q-16 -46 2 -52 Q4 -36 -5 -21Z" fill="${defs.gradient('#ffffff', '#ff7a6b')}"/>`,
    ),
  // Cone and brim use the colour, with a stronger contrast on the brim. The yellow band hides the
  // line where they meet.
  witch: (color = '#7d4bea') =>
    draw(
      (defs) => `
      <path d="M-17 -19 Q-9 -40 4 -58 Q16 -60 20 -50 Q13 -51 12 -46 Q15 -32 17 -19Z" fill="${defs.gradient(lighten(color, 0.1), darken(color, 0.1))}"/>
      <path d="M-35 -11 Q-20 -25 0 -25 Q20 -25 35 -11 Q16 -12.5 0 -12.5 Q-16 -12.5 -35 -11Z" fill="${defs.gradient(lighten(color, 0.06), darken(color, 0.16))}"/>
      <path d="M-16 -24 Q0 -29 16 -24 L16.6 -18.6 Q0 -23 -17 -18.6Z" fill="#ffc93c"/>
      <path d="M4 -44 l1.6 3.4 3.6 .4 -2.7 2.5 .8 3.6 -3.3 -1.8 -3.3 1.8 .8 -3.6 -2.7 -2.5 3.6 -.4z" fill="#ffe27a"/>`,
    ),
  // Only the jewel in the middle takes the colour. The gold and the two blue jewels at the sides
  // are fixed.
  crown: (color = '#ff5c5c') =>
    draw(
      (defs) => `
      <path d="M-18 -15 L-21 -36 L-10 -27 L0 -42 L10 -27 L21 -36 L18 -15 Q0 -21 -18 -15Z" fill="${defs.gradient('#ffe98a', '#f09a12')}"/>
      <path d="M-18 -19.4 Q0 -25.6 18 -19.4 L18 -15 Q0 -21 -18 -15Z" fill="#d9790b"/>
      <circle cy="-28" r="3.4" fill="${color}"/>
      <circle cx="-11.6" cy="-24.6" r="2.2" fill="#6fd6ff"/>
      <circle cx="11.6" cy="-24.6" r="2.2" fill="#6fd6ff"/>`,
    ),
  // The colour is for the rim alone. Both horns are in one path and share a gradient, and the cap
  // covers their roots.
  horn: (color = '#a33') =>
    draw(
      (defs) => `
      <path d="M-18 -16 Q-36 -22 -30 -44 Q-24 -32 -12 -28Z M18 -16 Q36 -22 30 -44 Q24 -32 12 -28Z" fill="${defs.gradient('#fff6df', '#d3a56a')}"/>
      <path d="M-21 -13 Q-20 -33 0 -33 Q20 -33 21 -13 Q10 -19 0 -19 Q-10 -19 -21 -13Z" fill="${defs.gradient('#8d7aa8', '#463560')}"/>
      <path d="M-22 -12 Q-10 -20 0 -20 Q10 -20 22 -12 L21 -7.6 Q10 -15 0 -15 Q-10 -15 -21 -7.6Z" fill="${color}"/>
      <path d="M0 -36 l4 8 -4 12 -4 -12z" fill="#ffc93c"/>`,
    ),
  // The knot at the right starts at x = 24, inside the band that ends at 26, so no gap shows
  // between them. Its darker shade sets it apart.
  band: (color = '#ff5c5c') =>
    draw(
      (defs) => `
      <path d="M-26 -12 Q0 -22 26 -12 L26 -5 Q0 -15 -26 -5Z" fill="${defs.gradient(lighten(color, 0.08), darken(color, 0.1))}"/>
      <path d="M24 -12 L38 -18 L34 -10 L40 -4 L25 -5Z" fill="${darken(color, 0.08)}"/>`,
    ),
  // An empty drawing, so that callers can treat a bare head like any hat.
  none: () => '',
};
/**
 * Derived from the drawings. A new hat therefore doesn't compile until it also has an entry in
 * HAT_HEIGHTS.
 */
export type Hat = keyof typeof HATS;

/** Height above the centre of the head. Without a hat, it is the height of ears or horns. */
export const HAT_HEIGHTS: Record<Hat, number> = {
  knight: 50,
  kettle: 51,
  hood: 52,
  witch: 59,
  crown: 45,
  horn: 44,
  band: 34,
  none: 34,
};
