// The hall where the player's own figure stands.

import type { Picture } from '#screen/elements';
import { careerBadge } from '../../kit/marks';
import { rayFan } from '../light';
import { draw, picture } from '../svg';

const hallDrawing = (): string =>
  draw((paint) => {
    const wall = paint.linear([
      [0, '#3b3aa6'],
      [0.34, '#6b62dd'],
      [0.42, '#8f86ee'],
    ]);
    const curtain = (side: 1 | -1): string =>
      `<path d="M0 0 H150 Q120 300 40 560 L0 620Z" transform="translate(${side > 0 ? 0 : 640} 168) scale(${side} 1)" fill="${paint('#d9304a', '#7a1f52')}"/>
       <path d="M60 0 Q50 280 12 560 M110 0 Q92 250 34 520" transform="translate(${side > 0 ? 0 : 640} 168) scale(${side} 1)" fill="none" stroke="#000" stroke-opacity=".16" stroke-width="12"/>`;
    return `<rect width="640" height="1472" fill="${wall}"/>
      <g transform="translate(320 374)" fill="#fff" opacity=".13">${rayFan(620, 16)}</g>${curtain(1)}${curtain(-1)}
      <rect y="554" width="640" height="918" fill="${paint('#4a4299', '#2a2261')}"/>
      <ellipse cx="320" cy="572" rx="190" ry="46" fill="#2b1a3c" opacity=".4"/><ellipse cx="320" cy="560" rx="186" ry="44" fill="${paint('#ffe98a', '#e58a12')}"/>
      <ellipse cx="320" cy="554" rx="166" ry="36" fill="#fff4d2"/><ellipse cx="320" cy="554" rx="120" ry="24" fill="#f5d78f"/>`;
  });
const hall = picture(640, 1472, hallDrawing(), { density: 1.25, file: 'fguibg/role/rolebg.jpg' });
/** The same in the head of a profile. */
const profile = picture(
  552,
  440,
  draw((paint) => {
    const shape = paint.clip('<path d="M20 0 H532 Q552 0 552 20 V440 H0 V20 Q0 0 20 0Z"/>');
    return `<g clip-path="${shape}"><g transform="translate(-44 -148)">${hallDrawing()}</g></g>`;
  }),
  { density: 1.5, file: 'fguibg/playerinfo/grxxBg.png' },
);

/** Behind a gem that gets another effect. */
const stars = picture(
  552,
  200,
  draw((paint) => {
    const shape = paint.clip('<path d="M20 0 H532 Q552 0 552 20 V200 H0 V20 Q0 0 20 0Z"/>');
    return `<g clip-path="${shape}"><rect width="552" height="200" fill="${paint('#b57bff', '#4a2aa8')}"/>
      <g transform="translate(276 104)" fill="#fff" opacity=".18">${rayFan(420, 14)}</g></g>`;
  }),
  { density: 1.5, file: 'fguibg/gem/gemWashBanner.png' },
);

const badges = [1, 2, 3, 4, 5].map((career) => ({
  ...careerBadge(career),
  file: `img/equip/icon${career}.png`,
}));

export default [hall, profile, stars, ...badges] satisfies Picture[];
