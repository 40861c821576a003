// Parts of an active skill: the trigger decides whether it can start, the effect runs it.

import type { BattleModel } from '../../core/scene/battleModel';
import type { BattleSceneRole } from '../object/battleSceneRole';
import type { SceneRoleSkillInfo } from './sceneRoleSkillInfo';

/** Base class for the trigger and the effect of a skill. */
class SkillPart {
  protected _sceneRole: BattleSceneRole | null = null;
  protected _skill: SceneRoleSkillInfo | null = null;
  private _isDisposed = false;

  bind(sceneRole: BattleSceneRole, skill: SceneRoleSkillInfo): void {
    this._sceneRole = sceneRole;
    this._skill = skill;
  }
  hasDisposed(): boolean {
    return this._isDisposed;
  }
  dispose(): void {
    this._isDisposed = true;
    this._sceneRole = null;
    this._skill = null;
  }
}

/** Base class for the trigger of a skill, which decides whether the skill can start. */
export class RoleSkillTriggerBase extends SkillPart {
  constructor(protected _battleModel: BattleModel | null) {
    super();
  }
  /** Updates the script's variables after the skill has changed. */
  resetTimelineEnv(): void {}
  /** Returns whether the skill can start now. */
  tryTrigger(): boolean {
    return false;
  }
  override dispose(): void {
    super.dispose();
    this._battleModel = null;
  }
}

/** Base class for the effect of a skill. Active from the start of the skill until its end. */
export class RoleSkillEffectBase extends SkillPart {
  private _isActive = false;

  isEffectActive(): boolean {
    return this._isActive;
  }
  startEffect(): void {
    this._isActive = true;
  }
  /** Called when the skill is interrupted. */
  breakSkill(): void {
    this._isActive = false;
  }
  /** Returns whether the skill has ended. */
  testEffectEnd(): boolean {
    return false;
  }
  endEffect(): void {
    this._isActive = false;
  }
  override dispose(): void {
    super.dispose();
    this._isActive = false;
  }

  // All below is unused so far, meant for scripts that repeat an attack in another form (`util.triggerRoleSpecSkill`).
  tryUseSpecSkillEffect(_loopTimes = 0): boolean {
    return false;
  }
}
