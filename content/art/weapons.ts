// Weapons and off-hand items. The grip is at (0, 0), and weapons point up. Blades consist of a light shape and a shaded
// half over it.

import { darken, lighten } from './color';
import { draw } from './svg';

export const WEAPONS = {
  sword: (color = '#ffc93c') =>
    draw(
      (defs) => `
      <path d="M-4.6 -7 L-4.2 -44 L0 -52 L4.2 -44 L4.6 -7Z" fill="${defs.gradient('#ffffff', '#b9c8e6')}"/>
      <path d="M0 -50 L4.2 -44 L4.6 -7 L0 -7Z" fill="#8ea3cf" opacity=".75"/>
      <rect x="-11" y="-9" width="22" height="5.6" rx="2.8" fill="${defs.gradient('#ffe27a', '#e8920f')}"/>
      <rect x="-2.6" y="-4" width="5.2" height="10" rx="2" fill="#7b4a2c"/>
      <circle cy="8" r="3.6" fill="${color}"/>`,
    ),
  greatsword: () =>
    draw(
      (defs) => `
      <path d="M-6.5 -8 L-7.5 -50 L0 -62 L7.5 -50 L6.5 -8Z" fill="${defs.gradient('#fff', '#a9bce4')}"/>
      <path d="M0 -60 L7.5 -50 L6.5 -8 L0 -8Z" fill="#7f93c8" opacity=".7"/>
      <path d="M-15 -12 Q0 -4 15 -12 L13 -4 Q0 2 -13 -4Z" fill="${defs.gradient('#ffd55a', '#d9790b')}"/>
      <rect x="-2.8" y="-3" width="5.6" height="13" rx="2" fill="#6b3b2a"/>
      <circle cy="12" r="4" fill="#ff5c5c"/>`,
    ),
  spear: (color = '#ff5c5c') =>
    draw(
      (defs) => `
      <rect x="-2.1" y="-52" width="4.2" height="80" rx="2" fill="${defs.gradient('#d99a5b', '#8a5128')}"/>
      <path d="M0 -78 Q9 -64 6 -54 L3 -50 L-3 -50 L-6 -54 Q-9 -64 0 -78Z" fill="${defs.gradient('#ffffff', '#a9bce4')}"/>
      <path d="M0 -78 Q9 -64 6 -54 L3 -50 L0 -50Z" fill="#7f93c8" opacity=".7"/>
      <path d="M2 -50 L22 -45 L14 -39 L20 -32 L2 -36Z" fill="${color}"/>
      <rect x="-3.6" y="-52" width="7.2" height="4.4" rx="2" fill="#ffc93c"/>`,
    ),
  halberd: () =>
    draw(
      (defs) => `
      <rect x="-2.1" y="-50" width="4.2" height="78" rx="2" fill="${defs.gradient('#b77b46', '#6f3e20')}"/>
      <path d="M0 -76 L4 -56 L-4 -56Z" fill="#e9f0ff"/>
      <path d="M2 -58 Q20 -62 22 -46 Q20 -34 2 -38Z" fill="${defs.gradient('#ffffff', '#9fb4e0')}"/>
      <path d="M-2 -54 L-14 -48 L-2 -42Z" fill="#b5c5ea"/>`,
    ),
  lance: (color = '#ff9f1c') =>
    draw(
      (defs) => `
      <path d="M0 -74 L6 -12 L-6 -12Z" fill="${defs.gradient('#fff6d6', '#ffb23e')}"/>
      <path d="M-2.2 -50 L2.2 -50 L3.6 -36 L-3.6 -36Z M-4.4 -27 L4.4 -27 L5.6 -14 L-5.6 -14Z" fill="${color}"/>
      <path d="M-10 -13 Q0 -18 10 -13 L7 -6 L-7 -6Z" fill="${defs.gradient('#dfe8ff', '#8ea3cf')}"/>
      <rect x="-2.6" y="-7" width="5.2" height="20" rx="2.4" fill="#7b4a2c"/>`,
    ),
  bow: () =>
    draw(
      (defs) => `
      <g transform="translate(-1 -3) scale(.84)"><path d="M4 -36 Q-20 -20 -4 0 Q-20 20 4 36" fill="none" stroke="#fdf3d8" stroke-width="1.7"/>
      <path d="M4 -37 Q24 -17 10 0 Q24 17 4 37" fill="none" stroke="${defs.gradient('#e9a55a', '#8f4f22')}" stroke-width="6" stroke-linecap="round"/>
      <rect x="6" y="-7" width="8.6" height="14" rx="3.4" fill="#ffc93c"/>
      </g>`,
    ),
  staff: (color = '#7ce8ff') =>
    draw(
      (defs) => `
      <path d="M-2.6 -38 Q0 -44 2.6 -38 L2.6 24 Q0 28 -2.6 24Z" fill="${defs.gradient('#c98a55', '#6a3c22')}"/>
      <path d="M-10 -58 Q-14 -40 0 -38 Q14 -40 10 -58 Q8 -45 0 -45 Q-8 -45 -10 -58Z" fill="${defs.gradient('#ffe27a', '#e8920f')}"/>
      <circle cy="-55" r="8.6" fill="${color}"/>
      <circle cy="-55" r="8.6" fill="${defs.gradient('#ffffff', '#ffffff00')}" opacity=".55"/>
      <circle cx="-2.8" cy="-58" r="2.4" fill="#fff"/>`,
    ),
  axe: () =>
    draw(
      (defs) => `
      <rect x="-2.4" y="-42" width="4.8" height="58" rx="2.2" fill="${defs.gradient('#c98a55', '#6a3c22')}"/>
      <path d="M1 -42 Q20 -50 24 -34 Q24 -20 16 -14 Q12 -24 1 -24Z" fill="${defs.gradient('#f4f8ff', '#93a8d6')}"/>
      <path d="M20 -44 Q27 -30 16 -14 Q22 -28 20 -44Z" fill="#fff"/>`,
    ),
  club: () =>
    draw(
      (defs) => `
      <path d="M-3 8 Q-4 -10 -9 -34 Q-9 -50 0 -50 Q9 -50 9 -34 Q4 -10 3 8 Q0 11 -3 8Z" fill="${defs.gradient('#c48a58', '#6d4026')}"/>
      <path d="M-9 -38 l-6 -4 6 -3z M9 -38 l6 -4 -6 -3z M-7 -26 l-6 -1 5 -5z M7 -26 l6 -1 -5 -5z" fill="#f3ead6"/>`,
    ),
  hammer: () =>
    draw(
      (defs) => `
      <rect x="-2.6" y="-36" width="5.2" height="50" rx="2.4" fill="${defs.gradient('#c98a55', '#6a3c22')}"/>
      <rect x="-17" y="-52" width="34" height="19" rx="5" fill="${defs.gradient('#eef3ff', '#8597c6')}"/>
      <rect x="-4" y="-53" width="8" height="21" fill="#ffc93c"/>`,
    ),
  scythe: () =>
    draw(
      (defs) => `
      <rect x="-2.2" y="-48" width="4.4" height="74" rx="2" fill="${defs.gradient('#7d6a9a', '#3e2f5c')}"/>
      <path d="M3 -50 Q-20 -60 -32 -36 Q-18 -46 2 -38Z" fill="${defs.gradient('#ffffff', '#9fb4e0')}"/>`,
    ),
  dagger: () =>
    draw(
      (defs) => `
      <path d="M-3.4 -5 L-3 -22 L0 -30 L3 -22 L3.4 -5Z" fill="${defs.gradient('#fff', '#a9bce4')}"/>
      <rect x="-7" y="-6.5" width="14" height="4" rx="2" fill="#ffc93c"/>
      <rect x="-2" y="-3" width="4" height="8" rx="1.6" fill="#6b3b2a"/>`,
    ),
  none: () => '',
};
export type Weapon = keyof typeof WEAPONS;

/** Arrow that points to the right. The fingers hold its fletching. */
export const ARROW = `
  <rect x="-2" y="-1.3" width="36" height="2.6" fill="#b77b46"/>
  <path d="M42 0 L32 -5 L34 0 L32 5Z" fill="#f4f8ff"/>
  <path d="M-8 -4.4 H1 L5 0 L1 4.4 H-8 L-4 0Z" fill="#ff6b5c"/>`;

export const OFFHANDS = {
  roundShield: (color = '#3f7bff') =>
    draw(
      (defs) => `
      <circle r="14" fill="${defs.gradient('#ffe27a', '#d9790b')}"/>
      <circle r="10.6" fill="${defs.gradient(lighten(color, 0.12), darken(color, 0.12))}"/>
      <path d="M0 -6.4 L1.9 -2 6.4 -1.7 2.9 1.3 4 6 0 3.4 -4 6 -2.9 1.3 -6.4 -1.7 -1.9 -2Z" fill="#fff4cf"/>`,
    ),
  kiteShield: (color = '#3f7bff') =>
    draw(
      (defs) => `
      <path d="M-14 -15 Q0 -21 14 -15 Q15 8 0 20 Q-15 8 -14 -15Z" fill="${defs.gradient('#f2f6ff', '#8ea3cf')}"/>
      <path d="M-10.6 -12 Q0 -16.4 10.6 -12 Q11 6 0 15 Q-11 6 -10.6 -12Z" fill="${defs.gradient(lighten(color, 0.1), darken(color, 0.14))}"/>
      <path d="M-2 -14 h4 v28 l-2 1.4 -2 -1.4z M-10.6 -5 h21.2 v4.4 h-21.2z" fill="#fff4cf"/>`,
    ),
  book: (color = '#7d4bea') =>
    draw(
      (defs) => `
      <rect x="-10" y="-12" width="20" height="24" rx="3" fill="${defs.gradient(lighten(color, 0.1), darken(color, 0.12))}"/>
      <rect x="7" y="-10" width="3.4" height="20" fill="#fff1cf"/>
      <circle cx="-1" r="4.6" fill="#ffd34d"/>`,
    ),
  none: () => '',
};
export type Offhand = keyof typeof OFFHANDS;
