// Target selection of a role. It stores one possible target per `TargetReason`, and uses the first. The nearest enemies
// and the house are updated by `rules/target/sceneRoleTargetChangePlugin.ts`, the others by taunts, skills and hits.

import { BattleLog } from '../battleLog';
import type { SceneRoleInfo } from './sceneRoleInfo';

/** Reasons why a role attacks a target, by descending priority. */
export const TargetReason = {
  /** Role that has taunted this one. */
  taunt: 0,
  /** Target chosen by a skill. */
  skillChoose: 1,
  /** Target of the current attack. */
  currentAttack: 2,
  /** First attacker. */
  hit: 3,
  /** Enemy house, if it is within `lockRange`. */
  houseInRange: 4,
  /** Nearest enemy with a weaker job. */
  weakerEnemy: 5,
  /** Nearest enemy. */
  nearestEnemy: 6,
  /** Enemy house, if it is near. */
  house: 7,
} as const;

const TARGET_REASON_COUNT = 8;

/**
 * Stores one possible target per `TargetReason`, and selects the first. In method names, "lock" means target, and
 * "lock type" a `TargetReason`.
 */
export class BaseSceneRoleLockCntlr {
  /** IDs of the possible targets by `TargetReason`. 0 means none. */
  private readonly _targetIds: number[] = new Array(TARGET_REASON_COUNT).fill(0);
  /** True if a possible target has changed since the last selection. */
  private _isDirty = false;
  private _currentReason = -1;
  private _currentTargetId = 0;

  constructor(readonly roleInfo: SceneRoleInfo) {}

  /** Returns the ID of the possible target for a reason, or 0. */
  getLockId(reason: number): number {
    return this._targetIds[reason] ?? 0;
  }

  setLockId(reason: number, roleId: number | null | undefined): void {
    const id = roleId || 0;
    if (id === this.roleInfo.id) BattleLog.d(`锁定的目标是自己  roleId：${id}`);
    if (this.getLockId(reason) === id) return;
    this._targetIds[reason] = id;
    this._isDirty = true;
  }

  /** Returns the ID of the current target, or 0. Without `shouldUpdate`, returns that of the last selection. */
  getLockRole(shouldUpdate = true): number {
    if (shouldUpdate) this.countLockTarget();
    return this._currentTargetId;
  }

  /** Returns the `TargetReason` of the current target, or -1. `shouldUpdate`: see `getLockRole`. */
  getLockType(shouldUpdate = true): number {
    if (shouldUpdate) this.countLockTarget();
    return this._currentReason;
  }

  /** Selects the target again if a possible one has changed. */
  countLockTarget(): void {
    if (!this._isDirty) return;
    this._isDirty = false;
    // Reasons are sorted by priority.
    this._currentReason = this._targetIds.findIndex((id) => id !== 0);
    this._currentTargetId = this._currentReason < 0 ? 0 : this._targetIds[this._currentReason];
  }

  /** Removes the possible target for a reason, by default the current target. */
  clearLockType(reason = this._currentReason): void {
    if (reason >= 0) this.setLockId(reason, 0);
  }

  /** Removes a role from all possible targets. */
  clearLockRole(roleId: number): void {
    for (let reason = 0; reason < TARGET_REASON_COUNT; reason++)
      if (this._targetIds[reason] === roleId) this.setLockId(reason, 0);
  }

  clear(): void {
    for (let reason = 0; reason < TARGET_REASON_COUNT; reason++) this.setLockId(reason, 0);
  }

  dispose(): void {}
}

/** Target selection of a role, with a setter for each reason to attack a target. The ID 0 removes the target. */
export class SceneRoleLockCntlr extends BaseSceneRoleLockCntlr {
  /** Targets for this and later reasons are searched regularly. Targets for earlier ones stay until they die. */
  readonly findAgainType = TargetReason.weakerEnemy;

  setTauntTarget(roleId: number): void {
    this.setLockId(TargetReason.taunt, roleId);
  }
  setSkillChooseTarget(roleId: number | undefined): void {
    this.setLockId(TargetReason.skillChoose, roleId);
  }
  setAtkingTarget(roleId = this.getLockRole(/* shouldUpdate */ false)): void {
    this.setLockId(TargetReason.currentAttack, roleId);
  }
  setHitTarget(roleId: number): void {
    this.setLockId(TargetReason.hit, roleId);
  }
  /** Sets the enemy house while it is within `lockRange`. */
  setHouseSkillTarget(roleId: number): void {
    this.setLockId(TargetReason.houseInRange, roleId);
  }
  /** Sets the nearest enemy with a weaker job. */
  setRestraintTarget(roleId: number): void {
    this.setLockId(TargetReason.weakerEnemy, roleId);
  }
  /** Sets the nearest enemy within `lookRange`. */
  setLookTarget(roleId: number): void {
    this.setLockId(TargetReason.nearestEnemy, roleId);
  }
  setHouseTarget(roleId: number): void {
    this.setLockId(TargetReason.house, roleId);
  }
  /** Makes only the first attacker a possible target. */
  onEventHit(attackerId: number): void {
    if (this.getLockId(TargetReason.hit) === 0) this.setHitTarget(attackerId);
  }

  // All below is unused so far, meant for rules that report the last attacked role.
  onEventSkillAtk(roleId: number): void {
    this.setAtkingTarget(roleId);
  }
}
