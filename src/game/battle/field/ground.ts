// Limits of the ground on which characters are drawn, in the compressed coordinates of `UIModel.toDisplayY`.

export const GROUND_LEFT = 12;
export const GROUND_RIGHT = 574;
/** Top edge, below the title and buttons. */
const GROUND_TOP = 122;
/** Large characters stay further down, because the title would hide their heads. */
const LARGE_TOP_OFFSET = 60;
const HOUSE_X = 293;
/** Part of the enemy's house that reaches below `GROUND_TOP`, as half an ellipse. */
const ENEMY_HOUSE = { halfWidth: 170, depth: 46 };
/** The player's house. Characters stay above its roofs. */
const OWN_HOUSE = { halfWidth: 100, roofY: 785 };

export function getGroundTop(x: number, isLarge = false): number {
  const distance = Math.abs(x - HOUSE_X) / ENEMY_HOUSE.halfWidth;
  const houseDepth = ENEMY_HOUSE.depth * Math.sqrt(Math.max(0, 1 - distance ** 2));
  return GROUND_TOP + houseDepth + (isLarge ? LARGE_TOP_OFFSET : 0);
}
export function getGroundBottom(x: number): number {
  const isAtHouse = Math.abs(x - HOUSE_X) < OWN_HOUSE.halfWidth;
  return isAtHouse ? OWN_HOUSE.roofY : Number.POSITIVE_INFINITY;
}
