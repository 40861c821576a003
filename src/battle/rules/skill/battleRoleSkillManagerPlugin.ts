import type { AppEvent } from '../../../base/events';
import { reportError } from '../../../base/report';
import type { BattleModel } from '../../core/scene/battleModel';
import { SkillType } from '../../define/info/roleRecord';
import type { SceneRoleBuffState } from '../../define/info/sceneRoleBuffState';
import type { SceneRoleInfo } from '../../define/info/sceneRoleInfo';
import type { SceneRoleSkillInfo } from '../../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import type { SkillEvent } from '../../model/skillModel';
import { BattlePluginModels } from '../battlePluginModels';
import { RoleSkillCntrl, type SkillReplacement } from './roleSkillCntrl';

/** Effects on a role don't break off its attacks on houses. */
const BREAKABLE_SKILL_TYPES: readonly number[] = [
  SkillType.basicAttack,
  SkillType.ability,
  SkillType.ultimate,
];
const canUseSkillType = (state: SceneRoleBuffState, skillType: number): boolean =>
  skillType === SkillType.basicAttack ? state.canUseNormalSkill() : state.canUseSmallSkill();

/** Ticks the skills of all roles, starts ready ones, and ends running ones or breaks them off. */
export class BattleRoleSkillManagerPlugin extends BattlePluginModels {
  private readonly _controller: RoleSkillCntrl;
  /** Roles whose running skills are broken off in the next tick. */
  private readonly _skillBreakRoleIds = new Set<number>();
  /** Skill that will be ready next, of the role whose skills are being checked. */
  private _nextSkill: SceneRoleSkillInfo | null = null;
  private _nextCooldown = Number.POSITIVE_INFINITY;

  constructor(model: BattleModel) {
    super(model);
    this._controller = new RoleSkillCntrl(model);
  }

  override onActive(): void {
    for (const role of this._roleModel.aliveRoles()) this._controller.initRoleSkills(role);
    super.onActive();
  }

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    const { dispatcher } = this;
    dispatcher[method]('CE_tickEvent', this.onTick, this);
    dispatcher[method]('RE_roleAdded', this.onRoleAdded, this);
    dispatcher[method]('RE_roleRemoved', this.onRoleRemoved, this);
    dispatcher[method]('RE_roleBuffStateChange', this.onBuffStateChange, this);
    dispatcher[method]('SE_roleSkillBreak', this.onSkillBreak, this);
    dispatcher[method]('SE_addRoleExtraSkill', this.onExtraSkill, this);
    dispatcher[method]('SE_changeRoleAtkSkill', this.onChangeSkill, this);
    dispatcher[method]('SE_resetRoleSkillTriggerEnv', this.onResetEnv, this);
    dispatcher[method]('SE_roleSkillFinish', this.onSkillOver, this);
    dispatcher[method]('SE_roleSkillBroken', this.onSkillOver, this);
  }

  private onRoleAdded({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this._controller.initRoleSkills(data.sceneRole);
  }
  private onRoleRemoved({ data }: AppEvent<{ sceneRole: BattleSceneRole }>): void {
    this._controller.removeRoleSkill(data.sceneRole.getInfo().id);
  }
  private onExtraSkill({ data }: AppEvent<{ sourceRoleId: number; skillIds: number[] }>): void {
    this._controller.addRoleSkillIds(data.sourceRoleId, data.skillIds);
  }
  private onChangeSkill({ data }: AppEvent<SkillReplacement>): void {
    this._controller.replaceSkill(data);
  }
  private onResetEnv({ data }: AppEvent<{ sourceRoleId: number; skillId: number }>): void {
    const { sourceRoleId, skillId } = data;
    this._skillModel.getRoleSkillInfo(sourceRoleId, skillId)?.trigger.resetTimelineEnv();
  }
  private onSkillOver({ data }: AppEvent<SkillEvent>): void {
    this._controller.finishSkill(data.sourceRoleId, data.skillInfo.skillId);
  }
  private onSkillBreak({ data }: AppEvent<{ roleId: number }>): void {
    this._skillBreakRoleIds.add(data.roleId);
  }
  /** If a state forbids a running skill, all running skills of the role are broken off in the next tick. */
  private onBuffStateChange({
    data,
  }: AppEvent<{ sceneRoleId: number; buffState: SceneRoleBuffState }>): void {
    const { sceneRoleId, buffState } = data;
    // Shortcut for states that allow all skills.
    if (buffState.canUseSmallSkill() || !this._roleModel.getAliveRoleById(sceneRoleId)) return;
    for (const skill of this._skillModel.getRoleAllSkillInfo(sceneRoleId)) {
      const { skillType } = skill;
      const hasBreakableType = BREAKABLE_SKILL_TYPES.includes(skillType);
      if (hasBreakableType && this.canBreak(skill) && !canUseSkillType(buffState, skillType))
        this._skillBreakRoleIds.add(sceneRoleId);
    }
  }
  private canBreak(skill: SceneRoleSkillInfo): boolean {
    return !skill.hasDisposed() && !skill.isPassive && skill.isRunning;
  }

  private onTick(): void {
    if (this._recordModel.hasBattleEnd) return;
    if (this._skillBreakRoleIds.size > 0) this.breakSkills();
    this._controller.tick();
    const dt = this._clockModel.getDeltTime();
    for (const roleId of this._skillModel.getAllSkillRoleIds()) {
      const role = this._roleModel.getAliveRoleById(roleId);
      // The player triggers the skills of the leader, see `PveLeaderUseSkillPlugin`.
      if (!role || role.getInfo().isLeader) continue;
      try {
        this.checkRoleSkillsState(role, dt);
      } catch (error) {
        reportError(`skills of role ${roleId}`, error);
      }
    }
  }

  private breakSkills(): void {
    const roleIds = [...this._skillBreakRoleIds];
    this._skillBreakRoleIds.clear();
    for (const roleId of roleIds) {
      for (const skill of this._skillModel.getRoleAllSkillInfo(roleId)) {
        if (!this.canBreak(skill)) continue;
        skill.effect.breakSkill();
        this._skillModel.notifySkillEnded(roleId, skill, 'SE_roleSkillBroken');
      }
    }
  }

  private checkRoleSkillsState(role: BattleSceneRole, dt: number): void {
    const info = role.getInfo();
    this._nextSkill = null;
    this._nextCooldown = Number.POSITIVE_INFINITY;
    for (const skill of this._skillModel.getRoleAllSkillInfo(info.id)) {
      if (skill.hasDisposed()) continue;
      skill.tick(dt);
      if (!skill.hasDisposed() && info.isAlive()) this.checkRoleSkill(role, skill);
    }
    if (info.isAlive()) this._skillModel.updateNextCanUseSkillInfo(info.id, this._nextSkill);
  }

  /** Uses a skill if it is ready. Otherwise, notes it if it will be ready before the others. */
  private checkRoleSkill(role: BattleSceneRole, skill: SceneRoleSkillInfo): void {
    if (skill.isPassive) return;
    const info = role.getInfo();
    if (skill.isRunning && skill.testEffectEnd()) this.endSkill(info.id, skill);
    if (skill.disabled || skill.hasDisposed()) return;
    const cd = skill.skillCD;
    const isReadySooner = this._nextCooldown > 0 && cd < this._nextCooldown;
    // A cooling skill only matters if it will be ready next.
    if (cd > 0 && !isReadySooner) return;
    const { skillType } = skill.skillInfo;
    if (!canUseSkillType(info.getBuffState(), skillType) || !this.skillCanAtkTarget(info, skill)) return;
    if (this.tryRoleUseSkill(role, skill)) return;
    if (isReadySooner) {
      this._nextSkill = skill;
      this._nextCooldown = cd;
    }
  }
  private endSkill(roleId: number, skill: SceneRoleSkillInfo): void {
    skill.endEffect();
    this._skillModel.notifySkillEnded(roleId, skill);
  }

  private skillCanAtkTarget(info: SceneRoleInfo, skill: SceneRoleSkillInfo): boolean {
    const target = this._roleModel.getAliveRoleById(info.lockTargetId);
    return !target || skill.canAtkJob(target.getInfo().roleJob);
  }

  /** Tries to start a skill. Its script decides whether it can run at the same time as others. */
  private tryRoleUseSkill(role: BattleSceneRole, skill: SceneRoleSkillInfo): boolean {
    const info = role.getInfo();
    if (!info.canUseSkill || info.manualCtrl || !skill.useSkill()) return false;
    info.lockCntlr.setAtkingTarget(info.lockTargetId);
    const target = this._roleModel.getAliveRoleById(info.lockTargetId)?.getInfo();
    // Roles don't attack allies that heal them, or bewitched allies that hit them.
    if (target && target.campId !== info.campId) target.lockCntlr.onEventHit(info.id);
    this._skillModel.notifySkillStarted(info.id, skill);
    if (skill.isRunning && skill.testEffectEnd()) this.endSkill(info.id, skill);
    return true;
  }

  override dispose(): void {
    super.dispose();
    this._controller.dispose();
  }
}
