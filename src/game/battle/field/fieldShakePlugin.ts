import type { AppEvent } from '../../../base/events';
import { PLAYER_CAMP } from '../../../battle/define/camps';
import {
  type DamageInfo,
  interruptsTarget,
  type RoleDeathNotice,
} from '../../../battle/define/damage/damageRecords';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { FIELD_SHAKE_TYPE } from '../../../battle/define/viewRequests';
import { LayerManager } from '../../../framework/panels/layerManager';
import { BattleViewPlugin } from '../viewPlugin';

interface Shake {
  pixels: number;
  ms: number;
}
const BOSS_SHAKE: Shake = { pixels: 9, ms: 520 };
const HOUSE_FALL_SHAKE: Shake = { pixels: 12, ms: 800 };
const HOUSE_HIT_SHAKE: Shake = { pixels: 3, ms: 180 };
const SKILL_SHAKE: Shake = { pixels: 6, ms: 350 };
const SHAKEN_LAYERS = ['belowScene', 'scene'];

/**
 * Shakes the battlefield for bosses, heavy skills, destroyed houses and hits on the player's house. Buttons and
 * cards don't move.
 */
export class BattlefieldShakePlugin extends BattleViewPlugin {
  /** Running shake, or null. */
  private _shake: Shake | null = null;
  private _remainingMs = 0;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('RE_roleAdded', this.onRoleAdded, this);
    this.dispatcher[method]('RE_roleDead', this.onDead, this);
    this.dispatcher[method]('RE_roleDamage', this.onDamage, this);
    this.dispatcher[method]('UE_shakeSceneEffect', this.onShakeEffect, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
  }
  /** Starts a shake, unless one of the same or a higher strength is still running. */
  private startShake(shake: Shake): void {
    if (this._shake && shake.pixels <= this._shake.pixels) return;
    this._shake = shake;
    this._remainingMs = shake.ms;
  }
  private onRoleAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    if (data.sceneRole.isBoss) this.startShake(BOSS_SHAKE);
  }
  private onDead({ data }: AppEvent<RoleDeathNotice>): void {
    const info = data.sceneRole.getInfo();
    if (info.isHouse) this.startShake(HOUSE_FALL_SHAKE);
    else if (info.isBoss) this.startShake(BOSS_SHAKE);
  }
  private onDamage({ data }: AppEvent<DamageInfo>): void {
    const info = data.targetRole.getInfo();
    if (info.isHouse && info.campId === PLAYER_CAMP && interruptsTarget(data.reason))
      this.startShake(HOUSE_HIT_SHAKE);
  }
  private onShakeEffect({ data }: AppEvent<{ shakeType?: number }>): void {
    if (data.shakeType === FIELD_SHAKE_TYPE) this.startShake(SKILL_SHAKE);
  }
  private onViewTick(): void {
    if (!this._shake) return;
    const { pixels, ms } = this._shake;
    this._remainingMs = Math.max(0, this._remainingMs - this._clockModel.getViewDeltTime());
    if (this._remainingMs === 0) this._shake = null;
    // At the end, the offset is 0, which moves the layers back.
    const offsetPx = pixels * (this._remainingMs / ms);
    const { logicWidth, logicHeight } = LayerManager.instance;
    // Enlarge the layers by the distance that they move, so that no gaps appear at the edges.
    const extraScale = (2 * offsetPx) / logicWidth;
    // Both axes have different frequencies (in radians per ms), so that the movement looks irregular.
    for (const name of SHAKEN_LAYERS) {
      const layer = this.ui.getLayer(name)!;
      layer.scaleX = layer.scaleY = 1 + extraScale;
      layer.x = Math.sin(this._remainingMs * 0.11) * offsetPx - (extraScale * logicWidth) / 2;
      layer.y = Math.sin(this._remainingMs * 0.17 + 1) * offsetPx - (extraScale * logicHeight) / 2;
    }
  }
}
