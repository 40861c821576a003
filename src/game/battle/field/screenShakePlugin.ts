import type { AppEvent } from '../../../base/events';
import { PLAYER } from '../../../battle/define/camps';
import {
  causesFlinch,
  type DamageInfo,
  type RoleDeathNotice,
} from '../../../battle/define/damage/damageRecords';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { FIELD_SHAKE_TYPE } from '../../../battle/define/viewRequests';
import { LayerManager } from '../../../framework/panels/layerManager';
import { BattleViewPlugin } from '../viewPlugin';

interface ScreenShake {
  pixels: number;
  ms: number;
}
const BOSS_SHAKE: ScreenShake = { pixels: 9, ms: 520 };
const HOUSE_FALL_SHAKE: ScreenShake = { pixels: 12, ms: 800 };
const HOUSE_HIT_SHAKE: ScreenShake = { pixels: 3, ms: 180 };
const SKILL_SHAKE: ScreenShake = { pixels: 6, ms: 350 };
const LAYERS = ['belowScene', 'scene'];

/**
 * The ground trembles under bosses, heavy skills, falling houses and blows on the player's own. Buttons and cards stand
 * still.
 */
export class BattleScreenShakePlugin extends BattleViewPlugin {
  private _quake: ScreenShake = HOUSE_HIT_SHAKE;
  private _left = 0;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('RE_roleAdded', this.onRole, this);
    this.dispatcher[method]('RE_roleDead', this.onDead, this);
    this.dispatcher[method]('RE_roleDamage', this.onDamage, this);
    this.dispatcher[method]('UE_shakeSceneEffect', this.onSkill, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
  }
  private start(quake: ScreenShake): void {
    if (this._left > 0 && quake.pixels <= this._quake.pixels) return;
    this._quake = quake;
    this._left = quake.ms;
  }
  private onRole({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    if (data.sceneRole.isBoss) this.start(BOSS_SHAKE);
  }
  private onDead({ data }: AppEvent<RoleDeathNotice>): void {
    const info = data.sceneRole.getInfo();
    if (info.isHouse) this.start(HOUSE_FALL_SHAKE);
    else if (info.isBoss) this.start(BOSS_SHAKE);
  }
  private onDamage({ data }: AppEvent<DamageInfo>): void {
    const info = data.targetRole.getInfo();
    if (info.isHouse && info.campId === PLAYER && causesFlinch(data.reason)) this.start(HOUSE_HIT_SHAKE);
  }
  private onSkill({ data }: AppEvent<{ shakeType?: number }>): void {
    if (data.shakeType === FIELD_SHAKE_TYPE) this.start(SKILL_SHAKE);
  }
  private onViewTick(): void {
    if (this._left <= 0) return;
    this._left = Math.max(0, this._left - this._clockModel.getViewDeltTime());
    const { pixels, ms } = this._quake;
    const strength = pixels * (this._left / ms);
    const { logicWidth, logicHeight } = LayerManager.instance;
    // The layers grow by as much as they move: no edge of the ground comes into view.
    const more = (2 * strength) / logicWidth;
    for (const name of LAYERS) {
      const layer = this.ui.getLayer(name)!;
      layer.scaleX = layer.scaleY = 1 + more;
      layer.x = Math.sin(this._left * 0.11) * strength - (more * logicWidth) / 2;
      layer.y = Math.sin(this._left * 0.17 + 1) * strength - (more * logicHeight) / 2;
    }
  }
}
