// Equipment of the player's role in steel and gold, centred on (0, 0) and about 100 px high.

import { addOutline, draw, transform } from './svg';
import { WEAPONS } from './weapons';

const STEEL = ['#ffffff', '#8da1d2'] as const;
const GOLD = ['#ffe98a', '#f09a12'] as const;

const helmet = draw(
  (defs) => `
  <path d="M-6 -38 Q6 -60 34 -46 Q46 -34 42 -4 Q34 -28 8 -30Z" fill="${defs.gradient('#ff8474', '#c92a48')}"/>
  <path d="M-34 34 V-4 Q-34 -36 0 -38 Q34 -36 34 -4 V34 Q24 46 12 44 L8 12 H-8 L-12 44 Q-24 46 -34 34Z" fill="${defs.gradient(...STEEL)}"/>
  <path d="M-34 -2 Q0 -16 34 -2 V10 Q0 -4 -34 10Z" fill="${defs.gradient(...GOLD)}"/>
  <path d="M-26 14 Q-16 8 -10 10 V20 Q-18 18 -26 22Z M26 14 Q16 8 10 10 V20 Q18 18 26 22Z" fill="#2b1a3c"/>
  <path d="M-5 -36 H5 V14 L0 24 L-5 14Z" fill="${defs.gradient(...GOLD)}"/>
  <path d="M-24 -16 Q-18 -28 -10 -30" stroke="#fff" stroke-width="5" stroke-linecap="round" fill="none"/>`,
);
const breastplate = draw(
  (defs) => `
  <path d="M-46 -16 Q-50 -38 -26 -40 L-16 -8Z M46 -16 Q50 -38 26 -40 L16 -8Z" fill="${defs.gradient(...GOLD)}"/>
  <path d="M-28 -40 Q-16 -24 0 -24 Q16 -24 28 -40 Q32 -14 34 0 Q30 22 26 42 Q0 52 -26 42 Q-30 22 -34 0 Q-32 -14 -28 -40Z" fill="${defs.gradient(...STEEL)}"/>
  <path d="M0 -24 Q16 -24 28 -40 Q32 -14 34 0 Q30 22 26 42 Q14 47 0 47Z" fill="#6f84bd" opacity=".35"/>
  <path d="M-31 14 Q0 28 31 14 L29 25 Q0 39 -29 25Z" fill="${defs.gradient(...GOLD)}"/>
  <path d="M0 -16 L9 -4 L0 10 L-9 -4Z" fill="${defs.gradient('#8fe0ff', '#2f86f0')}"/>
  <path d="M-22 -22 Q-26 -8 -25 4" stroke="#fff" stroke-width="5" stroke-linecap="round" fill="none"/>`,
);
const gauntlet = draw(
  (defs) => `
  <path d="M-32 48 Q-26 26 -24 12 H18 Q22 28 30 48 Q0 40 -32 48Z" fill="${defs.gradient(...GOLD)}"/>
  <path d="M-24 14 Q-34 -2 -28 -24 Q-26 -42 -8 -42 H14 Q30 -42 30 -24 Q30 0 18 14Z" fill="${defs.gradient(...STEEL)}"/>
  <path d="M-26 -8 Q-42 -8 -42 -22 Q-38 -34 -26 -30Z" fill="${defs.gradient('#eef3ff', '#7f93c8')}"/>
  <path d="M-12 -40 V-18 M2 -41 V-18 M16 -40 V-18" stroke="#5d6fa8" stroke-width="4" stroke-linecap="round"/>
  <path d="M-25 4 Q0 12 22 4" stroke="#5d6fa8" stroke-width="4" fill="none"/>
  <circle cx="-1" cy="28" r="7" fill="${defs.gradient('#ff9d8a', '#d0284a')}"/>`,
);
const boot = draw(
  (defs) => `
  <path d="M-26 -44 H14 L12 2 Q16 16 34 18 Q46 22 44 40 H-28 Q-32 20 -24 2Z" fill="${defs.gradient('#b9713f', '#71391f')}"/>
  <path d="M-30 -48 H18 V-30 Q-6 -24 -30 -30Z" fill="${defs.gradient('#fff1d6', '#d9b27c')}"/>
  <path d="M-29 36 H45 V46 Q8 50 -29 46Z" fill="#4a2a3c"/>
  <path d="M-27 6 Q-6 14 13 4 L15 14 Q-4 24 -29 16Z" fill="${defs.gradient(...GOLD)}"/>
  <path d="M16 22 Q34 18 42 30 L44 37 H22Z" fill="${defs.gradient(...STEEL)}"/>`,
);
const amulet = draw(
  (defs) => `
  <path d="M-34 -44 Q-32 -8 0 2 Q32 -8 34 -44" fill="none" stroke="${defs.gradient(...GOLD)}" stroke-width="8" stroke-dasharray="9 2"/>
  <path d="M0 -8 L24 8 V30 L0 50 L-24 30 V8Z" fill="${defs.gradient(...GOLD)}"/>
  <path d="M0 2 L15 13 V27 L0 39 L-15 27 V13Z" fill="${defs.gradient('#9df7e6', '#1f9fb8')}"/>
  <path d="M0 2 L15 13 L0 20 L-15 13Z" fill="#fff" opacity=".55"/>`,
);
const flask = draw(
  (defs) => `
  <path d="M-12 -34 V-16 Q-36 -4 -34 22 Q-30 46 0 46 Q30 46 34 22 Q36 -4 12 -16 V-34Z" fill="${defs.gradient('#f4fbff', '#b7d3ee')}"/>
  <path d="M-29 12 Q-12 4 0 11 Q14 18 29 10 Q30 41 0 41 Q-30 41 -29 12Z" fill="${defs.gradient('#ffd04a', '#e0701a')}"/>
  <rect x="-17" y="-46" width="34" height="14" rx="5" fill="${defs.gradient('#c98a4b', '#8a5128')}"/>
  <path d="M-22 4 Q-18 -6 -11 -9" stroke="#fff" stroke-width="6" stroke-linecap="round" fill="none"/>
  <circle cx="8" cy="26" r="4" fill="#fff3b0"/><circle cx="-8" cy="31" r="3" fill="#fff3b0"/>`,
);

export const EQUIPMENT: Record<string, string> = {
  blade: transform(addOutline(WEAPONS.greatsword(), 1.6), { x: -21, y: 25, rotation: 42, scale: 1.45 }),
  helmet: addOutline(helmet, 2.6),
  breastplate: addOutline(breastplate, 2.6),
  gauntlet: addOutline(gauntlet, 2.6),
  boot: addOutline(boot, 2.6),
  amulet: addOutline(amulet, 2.6),
  flask: addOutline(flask, 2.6),
};
