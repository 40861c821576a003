import type { AppEvent } from '../../../base/events';
import { PLAYER } from '../../../battle/define/camps';
import { causesFlinch, type DamageInfo } from '../../../battle/define/damage/damageRecords';
import type { Node } from '../../../engine/display/node';
import { BattleViewPlugin } from '../viewPlugin';

const EFFECTS = 'res/battle/role/effect/hit/hit.json';
/** The oval around the player's house on which signs of blows appear. */
const HOUSE_OVAL = { y: -6, width: 92, height: 62 };
/** The oval has so many sides, each with one sign at a time. */
const SIGN_COUNT = 8;
const SIGN_COOLDOWN_MS = 460;

/** Signs around the player's house show from where it is struck, however many stand before it. */
export class BattleHouseHitPlugin extends BattleViewPlugin {
  /** ms until the next sign, by side. */
  private readonly _pauses = new Map<number, number>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off' = 'on'): void {
    this.dispatcher[method]('RE_roleDamage', this.onDamage, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
  }
  private onDamage({ data }: AppEvent<DamageInfo>): void {
    const { reason, targetRole, sourceRoleId } = data;
    const { isHouse, campId } = targetRole.getInfo();
    if (!this.ui.isHelperEnabled || !isHouse || campId !== PLAYER || !causesFlinch(reason)) return;
    const house = targetRole.getAvatarProxy();
    const from = this._roleModel.getRoleByIdIgnoreAlive(sourceRoleId)?.getAvatarProxy()?.getContainer();
    const to = house?.getContainer();
    if (!house || !from || !to) return;
    const angle = Math.atan2(
      (from as Node).y - (to as Node).y - HOUSE_OVAL.y,
      (from as Node).x - (to as Node).x,
    );
    const side = Math.round((angle / (2 * Math.PI)) * SIGN_COUNT);
    if (this._pauses.has(side)) return;
    this._pauses.set(side, SIGN_COOLDOWN_MS);
    this.playOnce(EFFECTS, 'siege', (sign) => {
      sign.x = Math.cos(angle) * HOUSE_OVAL.width;
      sign.y = HOUSE_OVAL.y + Math.sin(angle) * HOUSE_OVAL.height;
      sign.rotation = (angle * 180) / Math.PI;
      house.addChildToLayer('layer_aboveRole', sign);
    });
  }
  private onViewTick(): void {
    const dt = this._clockModel.getViewDeltTime();
    for (const [side, left] of this._pauses) {
      if (left > dt) this._pauses.set(side, left - dt);
      else this._pauses.delete(side);
    }
  }
}
