import { BattleModelBase } from '../core/scene/battleModel';
import type { SceneRoleSkillInfo, SkillUseParam } from '../define/info/sceneRoleSkillInfo';

/** Data of the events for the start and end of skills, including those of the leader. */
export interface SkillEvent {
  sourceRoleId: number;
  skillInfo: SceneRoleSkillInfo;
}

/** Returns 0 for invalid numbers, because the text may come from outside. */
function parseNumber(text: string): number {
  const value = Number(text);
  return Number.isFinite(value) ? value : 0;
}

/** Skills of all roles on the field, in the order in which they are processed. */
export class SkillModel extends BattleModelBase {
  private readonly _skillsByRole = new Map<number, Map<number, SceneRoleSkillInfo>>();
  /** Cached lists. Recreated after changes, but never modified. */
  private readonly _skillListByRole = new Map<number, readonly SceneRoleSkillInfo[]>();
  private _roleIds: readonly number[] | null = null;
  private readonly _nextSkillByRole = new Map<number, SceneRoleSkillInfo>();
  private readonly _runningSkillByRole = new Map<number, SceneRoleSkillInfo>();

  constructor() {
    super('skillModel');
  }

  /**
   * Formats an input for the record: "3001#120_450" with a position, "3001#120_450#7" with a target, too, and "3001##7"
   * with only a target.
   */
  writeSkillUseParam(
    skillId: number,
    pos?: { x: number; y: number } | null,
    targetId?: number | null,
  ): string {
    const position = pos ? `${pos.x}_${pos.y}` : '';
    if (targetId !== undefined && targetId !== null) return `${skillId}#${position}#${targetId}`;
    return position ? `${skillId}#${position}` : String(skillId);
  }
  /** Parses the text of `writeSkillUseParam`. */
  readSkillUseParamData(text: string): { skillId: number; param: SkillUseParam } {
    const [skillId, pos, targetId] = text.split('#');
    const param: SkillUseParam = {};
    if (pos) {
      const [x, y] = pos.split('_').map(parseNumber);
      param.pos = { x, y: y ?? 0 };
    }
    if (targetId !== undefined) param.targetId = parseNumber(targetId);
    return { skillId: Number(skillId), param };
  }

  registerRoleSkillInfo(roleId: number, skill: SceneRoleSkillInfo): void {
    let skills = this._skillsByRole.get(roleId);
    if (!skills) {
      skills = new Map();
      this._skillsByRole.set(roleId, skills);
    }
    skills.set(skill.skillId, skill);
    this.invalidateLists(roleId);
  }
  /** Removes and returns all skills of a role. The caller must dispose them. */
  removeRoleSkillInfoAll(roleId: number): Map<number, SceneRoleSkillInfo> | undefined {
    const skills = this._skillsByRole.get(roleId);
    this._skillsByRole.delete(roleId);
    this._nextSkillByRole.delete(roleId);
    this._runningSkillByRole.delete(roleId);
    this.invalidateLists(roleId);
    return skills;
  }
  /** Removes and disposes one skill. Returns the remaining skills of the role. */
  removeRoleSkillInfo(roleId: number, skillId: number): Map<number, SceneRoleSkillInfo> | undefined {
    const skills = this._skillsByRole.get(roleId);
    skills?.get(skillId)?.dispose();
    skills?.delete(skillId);
    this.invalidateLists(roleId);
    return skills;
  }
  getAllSkillRoleIds(): readonly number[] {
    this._roleIds ??= [...this._skillsByRole.keys()];
    return this._roleIds;
  }
  getRoleSkillInfo(roleId: number, skillId: number): SceneRoleSkillInfo | undefined {
    return this._skillsByRole.get(roleId)?.get(skillId);
  }
  getRoleAllSkillInfo(roleId: number): readonly SceneRoleSkillInfo[] {
    let skills = this._skillListByRole.get(roleId);
    if (!skills) {
      skills = [...(this._skillsByRole.get(roleId)?.values() ?? [])];
      this._skillListByRole.set(roleId, skills);
    }
    return skills;
  }
  private invalidateLists(roleId: number): void {
    this._skillListByRole.delete(roleId);
    this._roleIds = null;
  }

  /** Sets the skill of a role that will be ready next. */
  updateNextCanUseSkillInfo(roleId: number, skill: SceneRoleSkillInfo | null): void {
    if (skill) this._nextSkillByRole.set(roleId, skill);
    else this._nextSkillByRole.delete(roleId);
  }
  /** Reports the start of a skill. */
  notifySkillStarted(sourceRoleId: number, skillInfo: SceneRoleSkillInfo): void {
    if (!skillInfo.isPassive) this.updateRoleUsingSkillInfo(sourceRoleId, skillInfo);
    this.dispatcher.fire('SE_roleUseSkill', { sourceRoleId, skillInfo });
  }
  /** Reports the end of a skill, with another event if it was broken off. */
  notifySkillEnded(
    sourceRoleId: number,
    skillInfo: SceneRoleSkillInfo,
    event: 'SE_roleSkillFinish' | 'SE_roleSkillBroken' = 'SE_roleSkillFinish',
  ): void {
    if (this.getRoleUsingSkillInfo(sourceRoleId) === skillInfo)
      this.updateRoleUsingSkillInfo(sourceRoleId, null);
    this.dispatcher.fire(event, { sourceRoleId, skillInfo });
  }
  /** Sets the skill that a role has started last, or null when it has ended. */
  updateRoleUsingSkillInfo(roleId: number, skill: SceneRoleSkillInfo | null): void {
    if (skill) this._runningSkillByRole.set(roleId, skill);
    else this._runningSkillByRole.delete(roleId);
  }
  getRoleUsingSkillInfo(roleId: number): SceneRoleSkillInfo | undefined {
    return this._runningSkillByRole.get(roleId);
  }

  override dispose(): void {
    this._skillsByRole.clear();
    this._skillListByRole.clear();
    this._nextSkillByRole.clear();
    this._runningSkillByRole.clear();
    super.dispose();
  }

  // All below is unused so far, meant for rules that need the next ready skill of a role, or variables of its script.
  getRoleNextSkillInfo(roleId: number): SceneRoleSkillInfo | undefined {
    return this._nextSkillByRole.get(roleId);
  }

  getRoleEnv(roleId: number, skillId: number, name: string): unknown {
    return this.getRoleSkillInfo(roleId, skillId)?.player?.getEnv(name);
  }
  setRoleEnv(roleId: number, skillId: number, name: string, value: unknown): void {
    this.getRoleSkillInfo(roleId, skillId)?.player?.setEnv(name, value);
  }
}
