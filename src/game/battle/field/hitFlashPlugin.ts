import type { AppEvent } from '../../../base/events';
import { type DamageInfo, DamageReason } from '../../../battle/define/damage/damageRecords';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { BattleViewPlugin } from '../viewPlugin';

const FLASH_OPACITY = 0.9;
/** Houses, giants and bosses flash less, and with a cooldown, because they are hit all the time. */
const LARGE_FLASH_OPACITY = 0.3;
const LARGE_COOLDOWN_MS = 300;
/** A new hit restarts the flash only at or below this opacity, because rapid hits would keep roles white. */
const MAX_RESTART_OPACITY = 0.25;
const FADE_PER_MS = 0.004;
const WHITE = 0xffffff;

/** Makes roles flash white when they are hit. */
export class PveModeEnemyAttackedLightEffectPlugin extends BattleViewPlugin {
  /** Opacity of each role's flash. For large roles, it continues to fall below 0 until their cooldown ends. */
  private readonly _opacities = new Map<BattleSceneRole, number>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RE_roleDamage', this.onDamage, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
  }
  private onDamage({ data }: AppEvent<DamageInfo>): void {
    const { reason, targetRole } = data;
    const animator = targetRole.getAvatarProxy()?.getAnimator();
    if (!animator || (reason !== DamageReason.skill && reason !== DamageReason.bullet)) return;
    // Roles without a skeleton have an `ImageAnimator`, which only needs a colour to play a flash.
    if (!targetRole.getInfo().isAvatarSpn) {
      animator.setMixedColor(WHITE);
      return;
    }
    const opacity = this._opacities.get(targetRole);
    const isLargeTarget = targetRole.getInfo().isLarge;
    // Large roles have an opacity until their cooldown ends.
    const canFlash = opacity === undefined || (!isLargeTarget && opacity <= MAX_RESTART_OPACITY);
    if (canFlash) this.setFlash(targetRole, isLargeTarget ? LARGE_FLASH_OPACITY : FLASH_OPACITY);
  }
  private setFlash(role: BattleSceneRole, opacity: number): void {
    this._opacities.set(role, opacity);
    const alpha = Math.trunc(255 * Math.max(opacity, 0));
    const color = alpha * 0x1000000 + WHITE; // ARGB
    role.getAvatarProxy()?.getAnimator()?.setMixedColor(color);
  }
  private onViewTick(): void {
    const fadeStep = FADE_PER_MS * this._clockModel.getViewDeltTime();
    for (const [role, previousOpacity] of this._opacities) {
      if (role.hasDisposed() || !role.getAvatarProxy()) {
        this._opacities.delete(role);
        continue;
      }
      const opacity = previousOpacity - fadeStep;
      this.setFlash(role, opacity);
      const endOpacity = role.getInfo().isLarge ? -LARGE_COOLDOWN_MS * FADE_PER_MS : 0;
      if (opacity <= endOpacity) this._opacities.delete(role);
    }
  }
  override dispose(): void {
    this._opacities.clear();
    super.dispose();
  }
}
