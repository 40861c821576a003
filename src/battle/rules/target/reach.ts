import type { BattleModel } from '../../core/scene/battleModel';
import { MathUtil, type XY } from '../../define/geometry/mathUtil';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';

/** A selection node of a script, as far as the range test needs it. */
interface Selection {
  doSelectTarget(out: BattleSceneRole[]): BattleSceneRole[];
}
const isSelection = (action: object): action is Selection => 'doSelectTarget' in action;
const found: BattleSceneRole[] = [];

export const BattleAttackUtils = {
  /** A place exactly at the range is within it. */
  checkCanAttack: (a: XY, b: XY, range: number): boolean => MathUtil.disPointSquare(a, b) <= range * range,

  /** Whether a skill reaches the role's target. A script may test that in its own way. */
  checkSkillCanAttack(role: BattleSceneRole, skillId: number, model: BattleModel): boolean {
    const info = role.getInfo();
    const skills = model.getModel('skillModel');
    const skill = skills.getRoleSkillInfo(info.id, skillId);
    const selection = skill?.player?.getActionByTag('_skillAttackRange_');
    if (selection) {
      if (!isSelection(selection)) return false;
      found.length = 0;
      return selection.doSelectTarget(found).length > 0;
    }
    const roles = model.getModel('roleModel');
    const target = roles.getAliveRoleById(info.lockTargetId);
    if (!target) return false;
    const own = skill?.skillInfo.attackRange ?? 0;
    const range = own > 0 ? own : info.attackRange;
    return BattleAttackUtils.checkCanAttack(info.getPosition(), target.getInfo().getPosition(), range);
  },
};
