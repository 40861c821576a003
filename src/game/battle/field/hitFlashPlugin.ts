import type { AppEvent } from '../../../base/events';
import { type DamageInfo, DamageReason } from '../../../battle/define/damage/damageRecords';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { BattleViewPlugin } from '../viewPlugin';

const FLASH_LEVEL = 0.9;
/** Houses and bosses flash less, and with a cooldown, because they are hit all the time. */
const LARGE_FLASH_LEVEL = 0.3;
const LARGE_COOLDOWN_MS = 300;
/** A new hit restarts the flash only at or below this level, because rapid hits would keep roles white. */
const AGAIN = 0.25;
const FADE_PER_MS = 0.004;
const WHITE = 0xffffff;

function isLarge(role: BattleSceneRole): boolean {
  const { isHouse, isBoss } = role.getInfo();
  return isHouse || isBoss;
}

/** Makes roles flash white when they are hit. */
export class PveModeEnemyAttackedLightEffectPlugin extends BattleViewPlugin {
  /** Opacity of each role's flash, which fades with time. Below 0, the cooldown of a large role is still running. */
  private readonly _levels = new Map<BattleSceneRole, number>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('RE_roleDamage', this.onDamage, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
  }
  private onDamage({ data }: AppEvent<DamageInfo>): void {
    const { reason, targetRole } = data;
    const animator = targetRole.getAvatarProxy()?.getAnimator();
    if (!animator || (reason !== DamageReason.skill && reason !== DamageReason.bullet)) return;
    const info = targetRole.getInfo();
    if (info.isAvatarSpn) {
      const level = this._levels.get(targetRole);
      if (isLarge(targetRole)) {
        if (level === undefined) this.setFlash(targetRole, LARGE_FLASH_LEVEL);
      } else if (level === undefined || level <= AGAIN) this.setFlash(targetRole, FLASH_LEVEL);
    } else animator.setMixedColor(WHITE); // `ImageAnimator` fades the flash itself.
  }
  private setFlash(role: BattleSceneRole, level: number): void {
    this._levels.set(role, level);
    const alpha = Math.trunc(255 * Math.max(level, 0));
    role
      .getAvatarProxy()
      ?.getAnimator()
      ?.setMixedColor(alpha * 0x1000000 + WHITE);
  }
  private onViewTick(): void {
    const fadeStep = FADE_PER_MS * this._clockModel.getViewDeltTime();
    for (const [role, level] of this._levels) {
      if (!role.hasDisposed() && role.getAvatarProxy()) this.setFlash(role, level - fadeStep);
      const minLevel = isLarge(role) ? -LARGE_COOLDOWN_MS * FADE_PER_MS : 0;
      if (level - fadeStep <= minLevel || role.hasDisposed() || !role.getAvatarProxy())
        this._levels.delete(role);
    }
  }
  override dispose(): void {
    this._levels.clear();
    super.dispose();
  }
}
