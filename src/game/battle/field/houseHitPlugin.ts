import type { AppEvent } from '../../../base/events';
import { PLAYER_CAMP } from '../../../battle/define/camps';
import { type DamageInfo, interruptsTarget } from '../../../battle/define/damage/damageRecords';
import type { Node } from '../../../engine/display/node';
import { BattleViewPlugin } from '../viewPlugin';

const EFFECTS_PATH = 'res/battle/role/effect/hit/hit.json';
/** Ellipse around the player's house on which hit markers appear. */
const HOUSE_ELLIPSE = { offsetY: -6, radiusX: 92, radiusY: 62 };
/** Number of directions. Each has one marker at a time. */
const DIRECTION_COUNT = 8;
const MARKER_COOLDOWN_MS = 460;

/** Returns the number of the direction in which an angle lies. Attackers from the same side share it. */
function getDirectionIndex(angle: number): number {
  const index = Math.round((angle / (2 * Math.PI)) * DIRECTION_COUNT);
  // The angles -180° and 180° are the same direction.
  return (index + DIRECTION_COUNT) % DIRECTION_COUNT;
}

/** Marks the directions from which the player's house is hit, because roles may hide the attackers. */
export class BattleHouseHitPlugin extends BattleViewPlugin {
  /** Remaining cooldown in ms, by direction. */
  private readonly _cooldowns = new Map<number, number>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RE_roleDamage', this.onDamage, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
  }
  private onDamage({ data }: AppEvent<DamageInfo>): void {
    const { reason, targetRole, sourceRoleId } = data;
    const { isHouse, campId } = targetRole.getInfo();
    if (this.isInBackground || !isHouse || campId !== PLAYER_CAMP) return;
    // Only hits by skills and bullets have a direction, unlike buffs and snares.
    if (!interruptsTarget(reason)) return;
    const house = targetRole.getAvatarProxy();
    const attacker = this._roleModel.getRoleByIdIgnoreAlive(sourceRoleId)?.getAvatarProxy();
    const houseNode = house?.getContainer() as Node | null | undefined;
    const attackerNode = attacker?.getContainer() as Node | null | undefined;
    if (!house || !houseNode || !attackerNode) return;
    // Angle from the centre of the ellipse to the attacker, as displayed.
    const angle = Math.atan2(
      attackerNode.y - houseNode.y - HOUSE_ELLIPSE.offsetY,
      attackerNode.x - houseNode.x,
    );
    const direction = getDirectionIndex(angle);
    if (this._cooldowns.has(direction)) return;
    this._cooldowns.set(direction, MARKER_COOLDOWN_MS);
    this.playOnce(EFFECTS_PATH, 'wallHit', (marker) => {
      marker.x = Math.cos(angle) * HOUSE_ELLIPSE.radiusX;
      marker.y = HOUSE_ELLIPSE.offsetY + Math.sin(angle) * HOUSE_ELLIPSE.radiusY;
      marker.rotation = (angle * 180) / Math.PI;
      house.addChildToLayer('layer_aboveRole', marker);
    });
  }
  private onViewTick(): void {
    const dt = this._clockModel.getViewDeltTime();
    for (const [direction, remainingMs] of this._cooldowns) {
      if (remainingMs > dt) this._cooldowns.set(direction, remainingMs - dt);
      else this._cooldowns.delete(direction);
    }
  }
}
