import type { BattleModel } from '../../core/scene/battleModel';
import { MathUtil, type XY } from '../../define/geometry/mathUtil';
import type { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';

/** Interface of `SelectTargetAction`, whose class can't be imported here, because `actions/` depends on `rules/`. */
interface Selection {
  doSelectTarget(): BattleSceneRole[];
}
const isSelection = (action: object): action is Selection => 'doSelectTarget' in action;

/** Checks whether roles and skills reach their targets. */
export const BattleAttackUtils = {
  /** Positions exactly at the range can be attacked. */
  checkCanAttack: (a: XY, b: XY, range: number): boolean => MathUtil.disPointSquare(a, b) <= range * range,

  /** Whether a skill reaches the role's target. */
  checkSkillCanAttack(role: BattleSceneRole, skillId: number, model: BattleModel): boolean {
    const skill = model.getModel('skillModel').getRoleSkillInfo(role.getInfo().id, skillId);
    return BattleAttackUtils.isTargetInRange(role, skill, model);
  },
  /** Whether the role's target is in range of a skill, by default in its own range. Scripts can define another one. */
  isTargetInRange(role: BattleSceneRole, skill: SceneRoleSkillInfo | undefined, model: BattleModel): boolean {
    const info = role.getInfo();
    const selection = skill?.player?.getActionByTag('_skillAttackRange_');
    if (selection) {
      if (!isSelection(selection)) return false;
      return selection.doSelectTarget().length > 0;
    }
    const roles = model.getModel('roleModel');
    const target = roles.getAliveRoleById(info.lockTargetId);
    if (!target) return false;
    const skillRange = skill?.skillInfo.attackRange ?? 0;
    const range = skillRange > 0 ? skillRange : info.attackRange;
    return BattleAttackUtils.checkCanAttack(info.getPosition(), target.getInfo().getPosition(), range);
  },
};
