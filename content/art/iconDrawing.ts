// Draws icons by name, including tools that the icon library doesn't have. They are centred on (0, 0).

import { EQUIPMENT } from './equipment';
import { gem, isGem } from './gems';
import { emoji } from './icons';
import { draw, OUTLINE_COLOR, transform } from './svg';

const DRILL = draw(
  (defs) => `
  <rect x="-24" y="-66" width="48" height="42" rx="12" fill="${defs.gradient('#ffb340', '#d9700f')}" stroke="${OUTLINE_COLOR}" stroke-width="5"/>
  <rect x="-34" y="-32" width="68" height="18" rx="8" fill="${defs.gradient('#8d84b8', '#5a5190')}" stroke="${OUTLINE_COLOR}" stroke-width="5"/>
  <path d="M-28 -14 H28 L0 62Z" fill="${defs.gradient('#f4f6ff', '#93a0cc')}" stroke="${OUTLINE_COLOR}" stroke-width="5" stroke-linejoin="round"/>`,
);

/** Drill that points down, 128 px high. `rotation` turns its grooves, from 0 to 1. */
export function drill(rotation = 0): string {
  const grooves = [0, 1, 2].map((i) => {
    const y = -10 + ((i + rotation) % 3) * 22;
    const halfWidth = 26 * (1 - (y + 14) / 76);
    return `<path d="M${(-halfWidth).toFixed(2)} ${y.toFixed(2)} L${halfWidth.toFixed(2)} ${(y + 9).toFixed(2)}" stroke="#5d6a9c" stroke-width="5" stroke-linecap="round"/>`;
  });
  return DRILL + grooves.join('');
}

/** Draws an icon from the icon library, or one of our own drawings. */
export function iconDrawing(name: string, size: number): string {
  if (name in EQUIPMENT) return transform(EQUIPMENT[name], { scale: size / 104 });
  if (name === 'drill') return transform(drill(), { rotation: -35, scale: size / 120 });
  return isGem(name) ? gem(name, size * 0.84) : emoji(name, size);
}
