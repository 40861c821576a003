// For modes without bars over the roles, which else hold what bosses say.

import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import { BattleRoleTalkComp } from '../../ui/BattleCore';
import { OverRolesPlugin } from './overRoles';
import { B_BattleRoleTalkComp } from './roleBars';

const free: BattleRoleTalkComp[] = [];

export class BattleRoleTalkViewPlugin extends OverRolesPlugin<BattleRoleTalkComp> {
  protected override hang(role: BattleSceneRole): BattleRoleTalkComp | null {
    const info = role.getInfo();
    const talk = info.isBoss ? (free.pop() ?? BattleRoleTalkComp.createInstance()) : null;
    if (!talk) return null;
    talk.awake();
    B_BattleRoleTalkComp.of(talk).setTalkInfos(info.getDefineInfo()?.refreshCfg?.dialogue?.split('#') ?? []);
    role.getAvatarProxy()!.addChildToLayer('layer_roleTopUI', talk.displayObject);
    return talk;
  }
  protected override takeOff(talk: BattleRoleTalkComp): void {
    // In the background its figure has taken it along.
    if (talk.displayObject.destroyed) {
      talk.dispose();
      return;
    }
    talk.displayObject.removeFromParent();
    talk.sleep();
    free.push(talk);
  }
  protected override onViewTick(): void {
    for (const talk of this._held.values())
      B_BattleRoleTalkComp.of(talk).onTick(this._recordModel.battleRecordTime);
  }
}
