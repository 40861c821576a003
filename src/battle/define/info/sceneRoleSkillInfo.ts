import { Attr } from '../../../data/props';
import { exposeToScripts } from '../../core/expression/scriptAccess';
import { PropertyComplexInfo } from '../../core/prop/propertyComplexInfo';
import type { BattleModel } from '../../core/scene/battleModel';
import { ProcedureAction } from '../../core/timeline/procedureAction';
import type { TimelinePlayer } from '../../core/timeline/timelinePlayer';
import type { BattleSceneRole } from '../object/battleSceneRole';
import { type SkillRecord, SkillType, SpecialJob } from './roleRecord';
import type { RoleSkillEffectBase, RoleSkillTriggerBase } from './skillParts';

/** Position or target that the player has chosen for a skill. */
export interface SkillUseParam {
  pos?: { x: number; y: number };
  targetId?: number;
}

/** A skill of a role on the field: its cooldown and the script that runs it. */
export class SceneRoleSkillInfo {
  /** Definition and level of the skill. */
  skillInfo!: SkillRecord;
  effect!: RoleSkillEffectBase;
  trigger!: RoleSkillTriggerBase;
  /** Remaining cooldown in ms. The skill is ready at 0. */
  skillCD = 0;
  /** Cooldown in ms from which `skillCD` counts down. */
  skillTotalCD = 0;
  /** Modifiers of this skill's cooldown only. */
  readonly skillCDProp = new PropertyComplexInfo('');
  private _sceneRole: BattleSceneRole | null = null;
  private _battleModel: BattleModel | null = null;
  private _player: TimelinePlayer | null = null;
  private _useCount = 0;
  private _isDisabled = false;
  private _isDisposed = false;
  /** True while the script's variable `_skillTriggerUseParam_` is set. */
  private _hasTriggerParam = false;

  bindRole(battleModel: BattleModel, sceneRole: BattleSceneRole): void {
    this._battleModel = battleModel;
    this._sceneRole = sceneRole;
    this._useCount = 0;
  }

  get battleModel(): BattleModel | null {
    return this._battleModel;
  }
  get sceneRole(): BattleSceneRole | null {
    return this._sceneRole;
  }
  get skillId(): number {
    return this.skillInfo.skillId;
  }
  get skillType(): number {
    return this.skillInfo.skillType;
  }
  get isPassive(): boolean {
    return Boolean(this.skillInfo.isPassive);
  }
  /** True for the basic attack. */
  get isNormal(): boolean {
    return this.skillInfo.skillType === SkillType.basicAttack;
  }
  /** Number of times that the skill was used. Only scripts can read it. */
  get sign(): number {
    return this._useCount;
  }
  get player(): TimelinePlayer | null {
    return this._player;
  }
  setPlayer(player: TimelinePlayer | null): void {
    this._player = player;
  }
  /** True if the skill still runs, but will be replaced. It can't be used again. */
  get disabled(): boolean {
    return this._isDisabled;
  }
  setDisabled(isDisabled: boolean): void {
    this._isDisabled = isDisabled;
  }

  get isRunning(): boolean {
    return this.effect.isEffectActive();
  }
  /** Returns true if the effect is complete, so that `endEffect` can be called. */
  testEffectEnd(): boolean {
    return this.effect.testEffectEnd();
  }
  endEffect(): void {
    this.effect.endEffect();
  }

  /** Basic attacks can't hit houses. Attacks on houses hit nothing else. */
  canAtkJob(job: number): boolean {
    const isHouse = job === SpecialJob.house;
    if (this.skillType === SkillType.basicAttack) return !isHouse;
    if (this.skillType === SkillType.houseAttack) return isHouse;
    return true;
  }
  /** Returns whether the cooldown is over. Always false for passive skills. */
  checkSkillCdFinish(): boolean {
    return !this.isPassive && this.skillCD <= 0;
  }

  /** Runs the trigger script whenever the cooldown is over, even while the skill still runs. */
  canUseSkill(): boolean {
    if (!this.checkSkillCdFinish()) return false;
    const isActive = this.effect.isEffectActive();
    const hasTriggered = this.trigger.tryTrigger();
    return !isActive && hasTriggered;
  }

  /** Starts the skill if it is ready. Returns whether it has started. */
  useSkill(param: SkillUseParam | null = null): boolean {
    if (!this._player) return false;
    // The script reads `_skillTriggerUseParam_` to decide whether the skill can start, and `_skillUseParam_` to run it.
    this.setTriggerParam(param);
    if (!this.canUseSkill()) {
      this.setTriggerParam(null);
      return false;
    }
    this._useCount++;
    this.skillTotalCD = this.getSkillCD();
    this.skillCD = this.skillTotalCD;
    this._player.setEnv('_skillUseParam_', param);
    this.effect.startEffect();
    return true;
  }
  private setTriggerParam(param: SkillUseParam | null): void {
    // Most skills never have a parameter, and needn't write the variable in every tick.
    if (param || this._hasTriggerParam) this._player?.setEnv('_skillTriggerUseParam_', param);
    this._hasTriggerParam = param !== null;
  }

  tick(dt: number): void {
    this._player?.tick(dt);
    if (this._isDisposed || this.skillInfo.isPassive || this.skillCD <= 0) return;
    // Only basic attacks depend on the attack speed, which is in percent.
    const speed = this.isNormal ? this._sceneRole!.getInfo().atkSpeed : 100;
    this.skillCD -= speed === 100 ? dt : Math.floor(0.01 * speed * dt);
    if (this.skillCD <= 0) this.skillCD = 0;
  }

  /** Resets the cooldown. With `initial`, it starts with the delay before the first use. */
  resetSkillStatus(initial = false): void {
    this.skillCD = 0;
    if (!initial) return;
    this.skillCD = this.skillInfo.initSkillCD ?? 0;
    this.skillTotalCD = this.skillInfo.skillCD;
  }

  /** Returns the cooldown of the next use. Applies the skill's modifiers first, then those of the role. */
  getSkillCD(): number {
    this.skillCDProp.setBaseValue(this.skillInfo.skillCD);
    const prop = this._sceneRole!.getInfo().getPropInfo(Attr.cdDesc);
    prop.setBaseValue(this.skillCDProp.value);
    return prop.value;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  dispose(): void {
    if (this._isDisposed) return;
    this._isDisposed = true;
    if (this.effect.isEffectActive()) this.effect.breakSkill();
    this.effect.dispose();
    this.trigger.dispose();
    this._player?.dispose();
    this._player = null;
    this._sceneRole = null;
    this._battleModel = null;
  }

  // All below is unused so far, meant for scripts of skills that attack in waves.
  private _waveCount = 0;
  private _waveCooldownMs = 0;

  getBulletExtraCostCount(): number {
    const player = this._player;
    const procedure = player?.getActionByTag('_skillExtraCostWaveCount_');
    if (!player || !(procedure instanceof ProcedureAction)) return 0;
    // The procedure of the script writes its result into this variable.
    player.setEnv('_skill_extra_cost_wave_count_', 0);
    procedure.startProcedure();
    return player.getEnv('_skill_extra_cost_wave_count_') || 0;
  }
  addWaveCount(count: number): void {
    this._waveCount += count;
  }
  addWaveCCD(time: number): void {
    this._waveCooldownMs += time;
  }
}

exposeToScripts(
  SceneRoleSkillInfo,
  [
    'skillInfo',
    'skillId',
    'skillType',
    'isPassive',
    'isNormal',
    'skillTotalCD',
    'sign',
    'isRunning',
    'sceneRole',
    'getSkillCD',
    'addWaveCount',
    'addWaveCCD',
    'getBulletExtraCostCount',
    'hasDisposed',
    'checkSkillCdFinish',
  ],
  ['skillCD'],
);
