// Skill icons: a large emoji or weapon, in front of a slash or a magic ring in the colours of the career.

import { arrow, slash } from './effects';
import { emoji } from './icons';
import { addOutline, draw, OUTLINE_COLOR, transform } from './svg';
import { WEAPONS, type Weapon } from './weapons';

export interface SkillImageStyle {
  /** Emoji such as 'fire' or 'snowflake'. Without it, the icon shows weapons. */
  icon?: string;
  /** Draws the weapon behind a smaller emoji. For cards, which are large enough for both. */
  showsWeapon?: boolean;
  weapon: IconWeapon;
  /** Number of weapons, 1 by default. */
  weaponCount?: number;
  /** Light and dark colour of the background glow. */
  glow: [string, string];
  /** Draws a magic ring instead of a slash, for sorcerers. */
  hasMagicRing?: boolean;
  /** Symbol in the corner: a plus for upgrades, a crown for the last card of a tree. */
  badge?: keyof typeof BADGES;
}

/** Extent of each weapon above and below its grip. */
const WEAPON_EXTENTS = {
  sword: { above: 52, below: 12 },
  spear: { above: 78, below: 28 },
  bow: { above: 37, below: 31 },
  lance: { above: 74, below: 13 },
  staff: { above: 66, below: 28 },
} satisfies Partial<Record<Weapon, object>>;
type IconWeapon = keyof typeof WEAPON_EXTENTS;
/** Length of the arrows that replace several bows. */
const ARROW_LENGTH = 34;
/** Extent of an arrow. The tip and the feathers are beyond its shaft. */
const ARROW_EXTENT = { above: 2, below: ARROW_LENGTH + 5 };

/** Draws a skill icon of 170 × 170, centred on (0, 0). */
export function skillImage({
  icon,
  showsWeapon = !icon,
  weapon,
  weaponCount = 1,
  glow,
  hasMagicRing,
  badge,
}: SkillImageStyle): string {
  const background = hasMagicRing ? magicRing(glow) : transform(slash(80, ...glow), { rotation: -24 });
  return `
    <circle r="70" fill="#fff" opacity=".22"/><circle r="54" fill="#fff" opacity=".25"/>
    ${background}
    ${showsWeapon ? drawWeapons(weapon, weaponCount) : ''}
    ${icon ? drawEmoji(icon, showsWeapon) : ''}
    ${badge ? transform(BADGES[badge](), icon && showsWeapon ? { x: 60, y: 60, scale: 0.8 } : { x: 48, y: 46 }) : ''}`;
}

const drawEmoji = (icon: string, isBesideWeapon: boolean): string =>
  isBesideWeapon
    ? transform(emoji(icon, 84, { outlineWidth: 4 }), { x: 34, y: 32 })
    : transform(emoji(icon, 112, { outlineWidth: 4 }), { y: 6 });

/** A single weapon is diagonal, several are fanned out. Several bows are drawn as arrows. */
function drawWeapons(weapon: IconWeapon, count: number): string {
  const showsArrows = weapon === 'bow' && count > 1;
  const extent = showsArrows ? ARROW_EXTENT : WEAPON_EXTENTS[weapon];
  const drawing = showsArrows
    ? transform(arrow({ length: ARROW_LENGTH, trailLength: 0 }), { rotation: -90 })
    : addOutline(WEAPONS[weapon](), 1.8);
  const length = count > 1 ? 140 : 165;
  const scale = length / (extent.above + extent.below);
  const placeWeapon = (baseY: number): string =>
    transform(drawing, { y: baseY - extent.below * scale, scale });
  if (count === 1) return transform(placeWeapon(length / 2), { rotation: 42 });
  // The lower ends of several weapons are at the same point.
  return Array.from({ length: count }, (_, i) =>
    transform(placeWeapon(0), { y: 70, rotation: (i - (count - 1) / 2) * 34 }),
  ).join('');
}

const BADGES = {
  plus: () =>
    draw(
      (defs) =>
        `<circle r="30" fill="${OUTLINE_COLOR}"/><circle r="25" fill="${defs.gradient('#b4ee63', '#46b43c')}"/>
      <rect x="-16" y="-5" width="32" height="10" rx="4" fill="#fff" /><rect x="-5" y="-16" width="10" height="32" rx="4" fill="#fff" />`,
    ),
  crown: () => emoji('crown', 62, { outlineWidth: 3.5 }),
};

function magicRing([light, dark]: [string, string]): string {
  const rays = Array.from({ length: 8 }, (_, i) => {
    const placement = `rotate(${i * 45 + 22}) translate(0 -62)`;
    return `<path transform="${placement}" d="M0 -15 L5 0 L0 15 L-5 0Z" fill="${light}" stroke="${OUTLINE_COLOR}" stroke-opacity=".5" stroke-width="3" paint-order="stroke"/>`;
  });
  return `
    <circle r="62" fill="none" stroke="${dark}" stroke-width="7" opacity=".9"/>
    <circle r="62" fill="none" stroke="${light}" stroke-width="3"/>${rays.join('')}`;
}
