import { BattleLog } from '../battleLog';
import { type SkillList, type SkillRecord, SkillTier, SkillType } from './roleRecord';

/** Values of `dataType`. Heroes aren't on the field themselves: they send soldiers, which are roles. */
export const SkillOwnerType = { hero: 0, role: 1 } as const;
/** Role or hero that owns the skills. */
interface SkillOwner {
  readonly id: number;
  readonly dataType: number;
  skillInfo: SkillList | undefined;
}

/** Change of a skill's parameter by a card. */
interface SkillParamChange {
  paramIndex: number;
  amount: number;
  /** 0 for the basic attack, even if a card replaces it later. */
  skillId: number;
  /** For the log. */
  cardId: number;
}

export const isBasicAttack = (skill: SkillRecord): boolean =>
  skill.skillType === SkillType.basicAttack && !skill.isPassive;

/** Skills of a role or hero, and their changes by cards. */
export class SceneRoleInfoSkillCntlr {
  private readonly _paramChanges: SkillParamChange[] = [];
  /** IDs of the skills that cards have added. */
  private readonly _rogueSkillIds: number[] = [];

  constructor(private readonly _owner: SkillOwner) {
    // Scripts read the tier of each skill.
    for (const skill of this.getSkillInfoList()) skill.skillAwaken ??= SkillTier.normal;
  }

  get roleId(): number {
    return this._owner.id;
  }
  get dataType(): number {
    return this._owner.dataType;
  }

  /** Returns the owner's list of skills. Creates it if it doesn't exist. */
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
  /** Returns the basic attack. */
  getAtkSkill(): SkillRecord | undefined {
    return this.getSkillInfoList().find(isBasicAttack);
  }
  getAtkSkillId(): number {
    return this.getAtkSkill()?.skillId ?? 0;
  }
  /** Returns the ultimate ("big") skills. */
  getBigSkills(): SkillRecord[] {
    return this.getSkillInfoList().filter((skill) => skill.skillType === SkillType.ultimate);
  }

  addSkill(skill: SkillRecord): void {
    skill.skillAwaken ??= SkillTier.normal;
    this.getSkillInfoList().push(skill);
  }
  /** Adds a skill that comes from a card. */
  addRogueSkill(skill: SkillRecord): void {
    this._rogueSkillIds.push(skill.skillId);
    this.addSkill(skill);
  }

  /** Replaces the basic attack, and applies previous card changes to the new one. Returns the old ID, or 0. */
  changeAtkSkill(skill: SkillRecord): number {
    skill.skillAwaken ??= SkillTier.normal;
    const skills = this.getSkillInfoList();
    const index = skills.findIndex(isBasicAttack);
    let oldId = 0;
    if (index < 0) {
      skills.unshift(skill);
    } else {
      oldId = skills[index].skillId;
      skills[index] = skill;
    }
    for (const change of this._paramChanges) if (change.skillId === 0) this.applyChange(change, skill);
    return oldId;
  }

  /** Changes a parameter of a skill by a card. */
  addSkillParm(change: SkillParamChange): void {
    this._paramChanges.push(change);
    const skill = change.skillId === 0 ? this.getAtkSkill() : this.getSkill(change.skillId);
    if (skill) this.applyChange(change, skill);
  }

  dispose(): void {}

  /** Ignores parameters that the skill doesn't have. */
  private applyChange({ paramIndex, amount, cardId }: SkillParamChange, skill: SkillRecord): void {
    const { skillId, skillParams = '' } = skill;
    // Numbers separated by "#", such as "10#2.5".
    const params = skillParams ? skillParams.split('#').map(Number) : [];
    const description = `<rogueId:${cardId}> skillID:${skillId}, skillParam:${skillParams}`;
    if (params[paramIndex] === undefined)
      return BattleLog.d(`肉鸽改变技能参数失败${description}, changeIndex:${paramIndex}`);
    params[paramIndex] += amount;
    skill.skillParams = params.join('#');
    BattleLog.d(`肉鸽改变技能参数成功${description}=>${skill.skillParams}, changeIndex:${paramIndex}`);
  }

  // All below is unused so far, meant for rules that remove skills, or check which skills come from cards.
  isRogueSkill(id: number): boolean {
    return this._rogueSkillIds.includes(id);
  }
  getRogueSkillInfoList(): SkillRecord[] {
    return this.getSkillInfoList().filter((skill) => this.isRogueSkill(skill.skillId));
  }
  removeSkill(id: number): void {
    const rogueIndex = this._rogueSkillIds.indexOf(id);
    if (rogueIndex >= 0) this._rogueSkillIds.splice(rogueIndex, 1);
    const skills = this.getSkillInfoList();
    const index = skills.findIndex((skill) => skill.skillId === id);
    if (index >= 0) skills.splice(index, 1);
  }
}
