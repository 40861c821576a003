import type { BattleModel } from '../../core/scene/battleModel';
import type { SkillRecord } from '../../define/info/roleRecord';
import { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import type { RoleModel } from '../../model/roleModel';
import type { SkillModel } from '../../model/skillModel';
import { SCRIPT_TYPE, SkillEffectFactory } from './skillEffectFactory';

export interface SkillReplacement {
  sourceRoleId: number;
  oldSkillId: number;
}

/** Creates and removes the skills of roles. */
export class RoleSkillCntrl {
  private readonly _roleModel: RoleModel;
  private readonly _skillModel: SkillModel;
  /** Skills that have ended and can be replaced. */
  private _pendingReplacements: SkillReplacement[] = [];

  constructor(private readonly _battleModel: BattleModel) {
    this._roleModel = _battleModel.getModel('roleModel');
    this._skillModel = _battleModel.getModel('skillModel');
  }

  initRoleSkills(role: BattleSceneRole): void {
    for (const record of [...role.getInfo().skillInfoCntlr.getSkillInfoList()])
      this.addRoleSkill(role, record);
  }
  addRoleSkill(role: BattleSceneRole, record: SkillRecord): void {
    const roleId = role.getInfo().id;
    if (this._skillModel.getRoleSkillInfo(roleId, record.skillId)) return;
    const skill = new SceneRoleSkillInfo();
    skill.trigger = SkillEffectFactory.buildSkillTrigger(
      record.triggerType || SCRIPT_TYPE,
      this._battleModel,
    );
    skill.effect = SkillEffectFactory.buildSkillEffect(record.effectType || SCRIPT_TYPE);
    skill.skillInfo = record;
    skill.bindRole(this._battleModel, role);
    skill.trigger.bind(role, skill);
    skill.effect.bind(role, skill);
    skill.resetSkillStatus(/* initial */ true);
    this._skillModel.registerRoleSkillInfo(roleId, skill);
  }
  addRoleSkillIds(roleId: number, skillIds: readonly number[]): void {
    const role = this._roleModel.getRoleByIdIgnoreAlive(roleId);
    if (!role) return;
    for (const id of skillIds) {
      const record = role.getInfo().skillInfoCntlr.getSkill(id);
      if (record) this.addRoleSkill(role, record);
    }
  }
  /** Removes all skills of a role. */
  removeRoleSkill(roleId: number): void {
    for (const skill of this._skillModel.removeRoleSkillInfoAll(roleId)?.values() ?? []) skill.dispose();
  }
  isSkillRunning(roleId: number, skillId: number): boolean {
    return skillId > 0 && Boolean(this._skillModel.getRoleSkillInfo(roleId, skillId)?.isRunning);
  }

  /**
   * Reloads a skill from the role's list, or replaces it by the basic attack if it was removed from there. A running
   * skill is disabled, and replaced when it has ended.
   */
  replaceSkill(replacement: SkillReplacement): void {
    if (this.tryReplace(replacement)) return;
    this._skillModel.getRoleSkillInfo(replacement.sourceRoleId, replacement.oldSkillId)?.setDisabled(true);
  }
  /** Called when a skill has ended or was broken off. If it is disabled, it is replaced in the next tick. */
  finishSkill(sourceRoleId: number, skillId: number): void {
    if (this._skillModel.getRoleSkillInfo(sourceRoleId, skillId)?.disabled)
      this._pendingReplacements.push({ sourceRoleId, oldSkillId: skillId });
  }
  tick(): void {
    if (this._pendingReplacements.length === 0) return;
    const replacements = this._pendingReplacements;
    this._pendingReplacements = [];
    // Replaced from the last to the first, because the order of a role's skills affects the battle.
    for (const replacement of replacements.reverse()) {
      // Skills that still run keep their order.
      if (!this.tryReplace(replacement)) this._pendingReplacements.unshift(replacement);
    }
  }

  private tryReplace({ sourceRoleId, oldSkillId }: SkillReplacement): boolean {
    const role = this._roleModel.getRoleByIdIgnoreAlive(sourceRoleId);
    if (!role) return true;
    if (this.isSkillRunning(sourceRoleId, oldSkillId)) return false;
    this._skillModel.removeRoleSkillInfo(sourceRoleId, oldSkillId);
    const skillList = role.getInfo().skillInfoCntlr;
    const record = skillList.getSkill(oldSkillId) ?? skillList.getAtkSkill();
    if (record) this.addRoleSkill(role, record);
    return true;
  }

  dispose(): void {
    for (const roleId of this._skillModel.getAllSkillRoleIds()) this.removeRoleSkill(roleId);
  }
}
