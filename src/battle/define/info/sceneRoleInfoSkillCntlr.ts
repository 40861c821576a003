import { BattleLog } from '../battleLog';
import { type SkillRecord, type SkillSection, SkillType } from './roleRecord';

/** The role or hero whose skill list is managed. */
interface SkillOwner {
  readonly id: number;
  /** 1 role on the field, 0 hero. */
  readonly dataType: number;
  skillInfo: SkillSection | undefined;
}

/** [place in the skill's parameters, amount, skill id (0 the normal attack), hero id, card id] */
type SkillParamChange = readonly (number | string)[];

const isAttack = (skill: SkillRecord): boolean => skill.skillType === SkillType.normal && !skill.isPassive;

/** The skills that a role or hero owns, and what cards change about them. */
export class SceneRoleInfoSkillCntlr {
  private readonly _changes: SkillParamChange[] = [];
  private readonly _rogueIds: number[] = [];
  private readonly _bigSkills: SkillRecord[] = [];

  constructor(private readonly _owner: SkillOwner) {
    for (const skill of this.getSkillInfoList()) skill.skillAwaken ??= 1;
  }

  get roleId(): number {
    return this._owner.id;
  }
  get dataType(): number {
    return this._owner.dataType;
  }

  getSkillInfoList(): SkillRecord[] {
    this._owner.skillInfo ??= { skillInfoList: [] };
    this._owner.skillInfo.skillInfoList ??= [];
    return this._owner.skillInfo.skillInfoList;
  }
  hasSkillId(id: number): boolean {
    return this.getSkill(id) !== undefined;
  }
  getSkill(id: number): SkillRecord | undefined {
    return this.getSkillInfoList().find((skill) => skill.skillId === id);
  }
  getAtkSkill(): SkillRecord | undefined {
    return this.getSkillInfoList().find(isAttack);
  }
  getAtkSkillId(): number {
    return this.getAtkSkill()?.skillId ?? 0;
  }
  /** Valid until the next call. */
  getBigSkills(): SkillRecord[] {
    this._bigSkills.length = 0;
    for (const skill of this.getSkillInfoList()) {
      if (skill.skillType === SkillType.big) this._bigSkills.push(skill);
    }
    return this._bigSkills;
  }

  addSkill(skill: SkillRecord): void {
    skill.skillAwaken ??= 1;
    this.getSkillInfoList().push(skill);
  }
  addRogueSkill(skill: SkillRecord): void {
    this._rogueIds.push(skill.skillId);
    this.addSkill(skill);
  }

  /** Puts another normal attack in place; it takes over what cards have changed. Returns the old one's id. */
  changeAtkSkill(skill: SkillRecord): number {
    skill.skillAwaken ??= 1;
    const list = this.getSkillInfoList();
    const at = list.findIndex(isAttack);
    const oldId = at < 0 ? 0 : list[at].skillId;
    if (at < 0) list.unshift(skill);
    else list[at] = skill;
    for (const change of this._changes) if (Number(change[2]) === 0) this.applyChange(change, skill);
    return oldId;
  }

  addSkillParm(change: SkillParamChange): void {
    this._changes.push(change);
    const skillId = Number(change[2]);
    const skill = skillId === 0 ? this.getAtkSkill() : this.getSkill(skillId);
    if (skill) this.applyChange(change, skill);
  }

  dispose(): void {}

  private applyChange(change: SkillParamChange, skill: SkillRecord): void {
    const index = Number(change[0]);
    const old = skill.skillParams ?? '';
    const params = old === '' ? [] : old.split('#').map(Number);
    const about = `<rogueId:${change[4]}> skillID:${skill.skillId}, skillParam:${old}`;
    if (index >= 0 && index < params.length) {
      params[index] += Number(change[1]);
      skill.skillParams = params.join('#');
      BattleLog.d(`肉鸽改变技能参数成功${about}=>${skill.skillParams}, changeIndex:${index}`);
    } else {
      BattleLog.d(`肉鸽改变技能参数失败${about}, changeIndex:${index}`);
    }
  }

  // Unused so far: for rules that take skills away, or ask which of them cards have brought.
  isRogueSkill(id: number): boolean {
    return this._rogueIds.includes(id);
  }
  getRogueSkillInfoList(): SkillRecord[] {
    return this.getSkillInfoList().filter((skill) => this.isRogueSkill(skill.skillId));
  }
  removeSkill(id: number): void {
    const rogueAt = this._rogueIds.indexOf(id);
    if (rogueAt >= 0) this._rogueIds.splice(rogueAt, 1);
    const list = this.getSkillInfoList();
    const at = list.findIndex((skill) => skill.skillId === id);
    if (at >= 0) list.splice(at, 1);
  }
}
