import type { AppEvent } from '../../../base/events';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import type { BattleBuff } from '../../model/battleBuff';
import { BattlePluginModels } from '../battlePluginModels';

export interface DispelRequest {
  sceneRole: BattleSceneRole;
  /** This buff is removed regardless of its effect. -1 for none. */
  buffDefineId: number;
  /** True: only harmful buffs are removed, false: only helpful ones. Doesn't apply to `buffDefineId`. */
  isBad: boolean;
  /** Effects of the buffs to remove, or of the buffs to keep if `revertDispel` is true. */
  dispelEffectList: number[];
  revertDispel: boolean;
}

/** `dispelType` of buffs that can be removed early. */
const DISPELLABLE = 0;

/** Removes buffs in the tick after the request. */
export class BattleBuffDispelPlugin extends BattlePluginModels {
  private _requests: DispelRequest[] = [];

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BE_dispelRoleBuff', this.onRequest, this);
    this.dispatcher[method]('CE_tickEvent', this.onTick, this);
  }

  private onRequest({ data }: AppEvent<DispelRequest>): void {
    this._requests.push(data);
  }
  private onTick(): void {
    if (this._requests.length === 0) return;
    // Listeners of removed buffs may send requests for the next tick.
    const requests = this._requests;
    this._requests = [];
    for (const request of requests) this.dispel(request);
  }

  private dispel({ sceneRole, buffDefineId, isBad, dispelEffectList, revertDispel }: DispelRequest): void {
    if (sceneRole.hasDisposed()) return;
    const roleId = sceneRole.getInfo().id;
    if (buffDefineId > 0) this._buffModel.removeRoleBuff(roleId, buffDefineId);
    if (!revertDispel && dispelEffectList.length === 0) return;
    const matchingBuffs: BattleBuff[] = [];
    this._buffModel.traversalRoleBuff(roleId, (buff) => {
      const info = buff.getBuffInfo();
      if (info?.dispelType !== DISPELLABLE || info.isBad !== isBad) return;
      const isListed = dispelEffectList.includes(info.effectType);
      if (isListed !== revertDispel) matchingBuffs.push(buff);
    });
    for (const buff of matchingBuffs) this._buffModel.removeBuff(buff);
  }
}
