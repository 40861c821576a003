import type { AppEvent } from '../../../base/events';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattlePluginModels } from '../battlePluginModels';

export interface BurstRequest {
  sourceRole: BattleSceneRole;
  targetRole: BattleSceneRole;
  buffTagType: number;
}

/** Ends all buffs with a tag, and applies their remaining effects immediately. */
export class BattleRoleBuffTagBurstPlugin extends BattlePluginModels {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('BE_burstRoleTagBuff', this.onBurst, this);
  }

  private onBurst({ data }: AppEvent<BurstRequest>): void {
    const { sourceRole, targetRole, buffTagType } = data;
    const buffs = this._buffModel.getRoleTagBuffList(targetRole.getInfo().id, buffTagType) ?? [];
    let totalTimes = 0;
    for (const buff of [...buffs]) {
      if (!buff.handler) continue;
      const times = buff.handler.getLeftCanTriggerTimes();
      if (times > 0) {
        totalTimes += times;
        buff.handler.forceTakeEffect(times);
      }
      this._buffModel.removeBuff(buff);
    }
    if (totalTimes > 0)
      this.dispatcher.fire('BE_onBurstRoleTagBuff', { sourceRole, targetRole, buffTagType });
  }
}
