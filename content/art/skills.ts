// Pictures of skills: the weapon of a career, the element, and a cut or a magic ring behind them.

import { slash } from './effects';
import { emoji } from './icons';
import { INK, outlined, place } from './svg';
import { WEAPONS, type Weapon } from './weapons';

export interface SkillLook {
  weapon: Weapon;
  weaponColor?: string;
  /** Colour icon of the element: fire, snowflake, high-voltage, leafy-green … */
  element: string;
  /** Light and strong colour of what glows behind. */
  glow: [string, string];
  /** Sorcerers draw a ring instead of a cut. */
  ring?: boolean;
}

/** 170 × 170 around (0, 0). */
export function skillPicture({ weapon, weaponColor, element, glow, ring }: SkillLook): string {
  const behind = ring ? magicRing(glow) : place(slash(76, ...glow), { r: -24 });
  const held = outlined(WEAPONS[weapon](weaponColor), 1.5);
  return `
    <circle r="70" fill="#fff" opacity=".22"/><circle r="54" fill="#fff" opacity=".25"/>
    ${behind}
    ${place(held, { x: -24, y: 42, r: 34, s: 1.7 })}
    ${place(emoji(element, 66, { line: 2.4 }), { x: 38, y: 26 })}`;
}

function magicRing([light, strong]: [string, string]): string {
  const rays = Array.from({ length: 8 }, (_, i) => {
    const turn = `rotate(${i * 45 + 22}) translate(0 -62)`;
    return `<path transform="${turn}" d="M0 -15 L5 0 L0 15 L-5 0Z" fill="${light}" stroke="${INK}" stroke-opacity=".5" stroke-width="3" paint-order="stroke"/>`;
  });
  return `
    <circle r="62" fill="none" stroke="${strong}" stroke-width="7" opacity=".9"/>
    <circle r="62" fill="none" stroke="${light}" stroke-width="3"/>${rays.join('')}`;
}
