// How a soldier chooses whom to strike: for each reason of `LockType` one possible target is kept, and the first reason
// that has one decides. `rules/target/sceneRoleTargetChangePlugin.ts` looks for the nearest enemies and the house;
// taunts, skills and blows name the others.

import { BattleLog } from '../battleLog';
import type { SceneRoleInfo } from './sceneRoleInfo';

/** Why a role goes for somebody, the strongest reason first. */
export const LockType = {
  /** Who has taunted it. */
  taunt: 0,
  /** Whom one of its skills has chosen. */
  skillChoose: 1,
  /** Whom it strikes already. */
  atking: 2,
  /** Who has struck it first. */
  hit: 3,
  /** The enemy house, within reach. */
  houseSkill: 4,
  /** The nearest enemy whose job is weaker than its own. */
  restraint: 5,
  /** The nearest enemy. */
  look: 6,
  /** The enemy house, near but not within reach yet. */
  house: 7,
} as const;

const SLOTS = 8;

export class BaseSceneRoleLockCntlr {
  private readonly _slots: number[] = new Array(SLOTS).fill(0);
  private _dirty = false;
  private _type = -1;
  private _target = 0;

  constructor(readonly roleInfo: SceneRoleInfo) {}

  getLockId(type: number): number {
    return this._slots[type] ?? 0;
  }

  setLockId(type: number, roleId: number | null | undefined): void {
    const id = roleId || 0;
    if (id !== 0 && id === this.roleInfo.id) BattleLog.d(`锁定的目标是自己  roleId：${id}`);
    if (this.getLockId(type) === id) return;
    this._slots[type] = id;
    this._dirty = true;
  }

  getLockRole(recount = true): number {
    if (recount) this.countLockTarget();
    return this._target;
  }

  /** -1 without a target. */
  getLockType(recount = true): number {
    if (recount) this.countLockTarget();
    return this._type;
  }

  countLockTarget(): void {
    if (!this._dirty) return;
    this._dirty = false;
    this._type = this._slots.findIndex((id) => id !== 0);
    this._target = this._type < 0 ? 0 : this._slots[this._type];
  }

  clearLockType(type = this._type): void {
    if (type >= 0) this.setLockId(type, 0);
  }

  clearLockRole(roleId: number): void {
    for (let type = 0; type < SLOTS; type++) if (this._slots[type] === roleId) this.setLockId(type, 0);
  }

  clear(): void {
    for (let type = 0; type < SLOTS; type++) this.setLockId(type, 0);
  }

  dispose(): void {}
}

export class SceneRoleLockCntlr extends BaseSceneRoleLockCntlr {
  /** From this reason on targets are looked for again and again; those of the reasons before stay while they live. */
  readonly findAgainType = LockType.restraint;

  setTauntTarget(roleId: number): void {
    this.setLockId(LockType.taunt, roleId);
  }
  setSkillChooseTarget(roleId: number | undefined): void {
    this.setLockId(LockType.skillChoose, roleId);
  }
  setAtkingTarget(roleId = this.getLockRole(false)): void {
    this.setLockId(LockType.atking, roleId);
  }
  setHitTarget(roleId: number): void {
    this.setLockId(LockType.hit, roleId);
  }
  setHouseSkillTarget(roleId: number): void {
    this.setLockId(LockType.houseSkill, roleId);
  }
  setRestraintTarget(roleId: number): void {
    this.setLockId(LockType.restraint, roleId);
  }
  setLookTarget(roleId: number): void {
    this.setLockId(LockType.look, roleId);
  }
  setHouseTarget(roleId: number): void {
    this.setLockId(LockType.house, roleId);
  }
  /** Only the first attacker becomes the target. */
  onEventHit(attackerId: number): void {
    if (this.getLockId(LockType.hit) === 0) this.setHitTarget(attackerId);
  }

  // Unused so far: for rules that tell the role whom it has just struck.
  onEventSkillAtk(roleId: number): void {
    this.setAtkingTarget(roleId);
  }
}
