import { PointUtils } from '../../../base/pointUtils';
import type { XY } from '../../../battle/define/geometry/mathUtil';
import { GROUND_LEFT, GROUND_RIGHT, getGroundBottom, getGroundTop } from './ground';

/** Role at its ground position, where its character would be drawn without a crowd. */
export interface CrowdMember extends XY {
  isLarge: boolean;
  /** True for the camp whose house is at the bottom edge. */
  isBottomCamp: boolean;
}

/** Space that a character needs. The depth is smaller, because the field is seen at an angle. */
const CHARACTER_WIDTH = 50;
const CHARACTER_DEPTH = 38;
const LARGE_SPACING_FACTOR = 2;
/** Factor for the vertical distance between enemies, so that they don't hide each other. */
const ENEMY_SPACING_FACTOR = 1.5;
/** Maximum distance between the ground position of a role and its character. */
const MAX_OFFSET = { x: 74, y: 150 };
/** Fraction of the overlap that a step removes. */
const SEPARATION_RATE = 0.35;
/** Fraction of the offset that a step removes. It is smaller while characters overlap. */
const RETURN_RATE = { free: 0.02, crowded: 0.005 };
/** Average radius of the areas that skills hit. */
const AREA_RADIUS = 75;

/** Height of a character. With this depth offset, it covers all characters whose heads would hide it. */
const CHARACTER_HEIGHT = 70;
/** Ratio of the camp sizes from which the smaller camp has the full depth offset. */
const MAX_CAMP_RATIO = 3;

const clamp = (value: number, low: number, high: number): number => Math.max(low, Math.min(high, value));

/** Returns the depth offsets of the roles that are drawn in front in uneven battles: large ones and the smaller camp. */
export function getDepthOffsets<T>(members: ReadonlyMap<T, CrowdMember>): Map<T, number> {
  const bottomCampSize = [...members.values()].filter(({ isBottomCamp }) => isBottomCamp).length;
  const topCampSize = members.size - bottomCampSize;
  const ratio = Math.max(bottomCampSize, topCampSize) / Math.max(1, Math.min(bottomCampSize, topCampSize));
  const depthOffset = CHARACTER_HEIGHT * clamp((ratio - 1) / (MAX_CAMP_RATIO - 1), 0, 1);
  const isBottomCampSmaller = bottomCampSize < topCampSize;
  const offsets = new Map<T, number>();
  for (const [role, { isLarge, isBottomCamp }] of members) {
    const isInSmallerCamp = isBottomCamp === isBottomCampSmaller;
    if (isLarge || isInSmallerCamp) offsets.set(role, depthOffset);
  }
  return offsets;
}

/** A role while its character is being placed. */
interface Character extends CrowdMember {
  readonly offset: XY;
  returnRate: number;
}

/** Moves two characters apart if they overlap. */
function separate(a: Character, b: Character): void {
  const areEnemies = a.isBottomCamp !== b.isBottomCamp;
  const sizeFactor = a.isLarge || b.isLarge ? LARGE_SPACING_FACTOR : 1;
  const width = CHARACTER_WIDTH * sizeFactor;
  const depth = CHARACTER_DEPTH * sizeFactor * (areEnemies ? ENEMY_SPACING_FACTOR : 1);
  // In units of the space that both characters need: they overlap at distances below 1.
  const dx = (b.x + b.offset.x - a.x - a.offset.x) / width;
  const dy = (b.y + b.offset.y - a.y - a.offset.y) / depth;
  const distance = Math.hypot(dx, dy);
  if (distance >= 1) return;
  a.returnRate = b.returnRate = RETURN_RATE.crowded;
  // Direction in which `b` moves away from `a`, of any length.
  let directionX = dx;
  let directionY = dy;
  if (areEnemies) {
    // Push enemies apart vertically, so that two front lines form.
    directionX = dx / 2;
    directionY = b.isBottomCamp ? 1 : -1;
  } else if (distance < 0.05) {
    // Characters at the same position have no direction, so use a fixed one.
    directionX = 1;
    directionY = 0.3;
  }
  const push = (SEPARATION_RATE * (1 - distance)) / Math.hypot(directionX, directionY);
  const x = directionX * push * width;
  const y = directionY * push * depth;
  // Large characters only make way for each other.
  if (!a.isLarge || b.isLarge) {
    a.offset.x -= x / 2;
    a.offset.y -= y / 2;
  }
  if (!b.isLarge || a.isLarge) {
    b.offset.x += x / 2;
    b.offset.y += y / 2;
  }
}

/** Moves a character back to its ground position. Staying on the ground takes precedence over `MAX_OFFSET`. */
function moveBack({ x, y, isLarge, offset, returnRate }: Character): void {
  offset.x = clamp(offset.x * (1 - returnRate), -MAX_OFFSET.x, MAX_OFFSET.x);
  offset.x = clamp(offset.x, GROUND_LEFT - x, GROUND_RIGHT - x);
  const drawnX = x + offset.x;
  offset.y = clamp(offset.y * (1 - returnRate), -MAX_OFFSET.y, MAX_OFFSET.y);
  offset.y = clamp(offset.y, getGroundTop(drawnX, isLarge) - y, getGroundBottom(drawnX) - y);
}

/**
 * Spreads characters at the same position, and separates the camps into two front lines. Only affects the display, not
 * the battle rules.
 */
export class CrowdLayout<T extends object> {
  private readonly _offsets = new WeakMap<T, XY>();
  private _characters: readonly Character[] = [];

  offsetOf(role: T): Readonly<XY> {
    return this._offsets.get(role) ?? { x: 0, y: 0 };
  }
  /** Returns the average offset of a camp's characters near a ground position, for areas that hit them. */
  getOffsetAt(groundPosition: XY, isBottomCamp: boolean): XY {
    const sum = { x: 0, y: 0, count: 0 };
    for (const character of this._characters) {
      if (character.isBottomCamp !== isBottomCamp) continue;
      if (PointUtils.distance(character, groundPosition) > AREA_RADIUS) continue;
      sum.x += character.offset.x;
      sum.y += character.offset.y;
      sum.count++;
    }
    const count = Math.max(1, sum.count);
    return { x: sum.x / count, y: sum.y / count };
  }
  /** Moves overlapping characters apart, and the others back to their ground positions. */
  step(members: ReadonlyMap<T, CrowdMember>): void {
    const characters = [...members].map(([role, member]): Character => {
      const offset = this._offsets.get(role) ?? { x: 0, y: 0 };
      this._offsets.set(role, offset);
      return { ...member, offset, returnRate: RETURN_RATE.free };
    });
    for (let i = 0; i < characters.length; i++)
      for (let j = i + 1; j < characters.length; j++) separate(characters[i], characters[j]);
    for (const character of characters) moveBack(character);
    this._characters = characters;
  }
}

/** Enemy with his character, which is drawn beside his position in a crowd. */
export interface DrawnEnemy {
  /** Position in the battle rules, which decide who is hit. */
  position: XY;
  /** Centre of the character on the stage. */
  center: XY;
  /** Size of the character on the stage. */
  size: { width: number; height: number };
}
/**
 * Returns the distance from a point to the outline of a character, measured towards its centre. The outline is roughly an
 * ellipse. Returns 0 inside it.
 */
function getDistanceToCharacter(point: XY, { center, size }: DrawnEnemy): number {
  const { x, y } = PointUtils.substract(point, center);
  // Distance from the centre, in units of the ellipse's radius in this direction.
  const relativeDistance = 2 * Math.hypot(x / size.width, y / size.height);
  return relativeDistance <= 1 ? 0 : Math.hypot(x, y) * (1 - 1 / relativeDistance);
}

/**
 * Returns the position that a skill must hit if the player releases it at `pointer`. Returns null if no character is in
 * the area. `enemies` are sorted from back to front.
 */
export function aimAtEnemy(pointer: XY, areaRadius: number, enemies: readonly DrawnEnemy[]): XY | null {
  let minDistance = areaRadius;
  let nearest: DrawnEnemy | null = null;
  for (const enemy of enemies) {
    const distance = getDistanceToCharacter(pointer, enemy);
    // If the pointer is on several characters, the one in front counts.
    if (distance > minDistance) continue;
    minDistance = distance;
    nearest = enemy;
  }
  if (!nearest) return null;
  const { position, center } = nearest;
  // Exactly his position, because some skills only hit the nearest enemies.
  if (minDistance === 0) return position;
  // As far from his position as the pointer is from his body, because the rules ignore the size of bodies.
  const fraction = minDistance / PointUtils.distance(pointer, center);
  return PointUtils.add(position, PointUtils.scale(PointUtils.substract(pointer, center), fraction));
}
