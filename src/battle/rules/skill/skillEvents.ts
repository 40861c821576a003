// Events for the start and end of skills, including those of the leader.

import type { BattleDispatcher } from '../../core/scene/battleDispatcher';
import type { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import type { SkillModel } from '../../model/skillModel';

export interface SkillEvent {
  sourceRoleId: number;
  skillInfo: SceneRoleSkillInfo;
}

export function fireSkillStart(
  dispatcher: BattleDispatcher,
  skills: SkillModel,
  sourceRoleId: number,
  skillInfo: SceneRoleSkillInfo,
): void {
  if (!skillInfo.isPassive) skills.updateRoleUsingSkillInfo(sourceRoleId, skillInfo);
  dispatcher.fire('SE_roleUseSkill', { sourceRoleId, skillInfo });
}

export function fireSkillEnd(
  dispatcher: BattleDispatcher,
  skills: SkillModel,
  sourceRoleId: number,
  skillInfo: SceneRoleSkillInfo,
  isBroken = false,
): void {
  if (skills.getRoleUsingSkillInfo(sourceRoleId) === skillInfo)
    skills.updateRoleUsingSkillInfo(sourceRoleId, null);
  dispatcher.fire(isBroken ? 'SE_roleSkillBroken' : 'SE_roleSkillFinish', {
    sourceRoleId,
    skillInfo,
  });
}
