import type { BattleModel } from '../../core/scene/battleModel';
import { MathUtil, type XY } from '../../define/geometry/mathUtil';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';

/** Interface of `SelectTargetAction`, whose class can't be imported here, because `actions/` depends on `rules/`. */
interface Selection {
  doSelectTarget(out: BattleSceneRole[]): BattleSceneRole[];
}
const isSelection = (action: object): action is Selection => 'doSelectTarget' in action;
const resultBuffer: BattleSceneRole[] = [];

/** Checks whether roles and skills reach their targets. */
export const BattleAttackUtils = {
  /** Positions exactly at the range can be attacked. */
  checkCanAttack: (a: XY, b: XY, range: number): boolean => MathUtil.disPointSquare(a, b) <= range * range,

  /** Whether a skill reaches the role's target. Scripts can define their own range. */
  checkSkillCanAttack(role: BattleSceneRole, skillId: number, model: BattleModel): boolean {
    const info = role.getInfo();
    const skills = model.getModel('skillModel');
    const skill = skills.getRoleSkillInfo(info.id, skillId);
    const selection = skill?.player?.getActionByTag('_skillAttackRange_');
    if (selection) {
      if (!isSelection(selection)) return false;
      resultBuffer.length = 0;
      return selection.doSelectTarget(resultBuffer).length > 0;
    }
    const roles = model.getModel('roleModel');
    const target = roles.getAliveRoleById(info.lockTargetId);
    if (!target) return false;
    const skillRange = skill?.skillInfo.attackRange ?? 0;
    const range = skillRange > 0 ? skillRange : info.attackRange;
    return BattleAttackUtils.checkCanAttack(info.getPosition(), target.getInfo().getPosition(), range);
  },
};
