// Data of damage, heals and deaths. Scripts read the fields by name.

import type { SkillRecord } from '../info/roleRecord';
import type { SceneRoleSkillInfo } from '../info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../object/battleSceneRole';

/** Sources of damage and heals. */
export const DamageReason = {
  skill: 1,
  bullet: 3,
  buff: 4,
  snare: 5,
  /** Heals of a whole team by the game mode. */
  teamHeal: 6,
  buffKill: 7,
} as const;

/** Returns whether a change of hit points has a `DamageReason`. Others have no number and no sound. */
export const hasDamageReason = (reason = 0): boolean => reason > 0;
/** Whether damage of this reason interrupts a role. */
export const interruptsTarget = (reason: number): boolean =>
  reason === DamageReason.skill || reason === DamageReason.bullet;

/** Request for damage. The rules write the results (`ret…`) before `fire` returns. */
export interface DamageRequest {
  sourceRoleId: number;
  targetRoleId: number;
  /** Damage before armour and bonuses. For kills by a buff: lost hit points, or 0 for all. */
  damage: number;
  /** An `Element`. */
  realDamageType: number;
  skillInfo?: SceneRoleSkillInfo | null;
  mustHit?: boolean;
  mustCrit?: boolean;
  /** Percentage points. */
  addHit?: number;
  addCrit?: number;
  /** True if the skill repeats its attack in another form. */
  isSpecAtk?: boolean;
  /** Hides the number of the damage. */
  noShow?: boolean;

  // Only for damage by a buff or snare.
  buffDefineId?: number;
  /** The buff's `buffTagType`. */
  buffType?: number;
  /** ID of the buff's effect. */
  buffEffectType?: number;
  /** For kills by a buff: 0 by chance, 1 always. */
  buffDieEffectType?: number;
  snareId?: number;

  // Results.
  retMiss?: boolean;
  retCritical?: boolean;
  retLostHp: number;
}

export interface HealRequest {
  sourceRoleId: number;
  targetRoleId: number;
  heal: number;
  skillInfo?: SceneRoleSkillInfo | null;
  mustCrit?: boolean;
  realDamageType?: number;
  noShow?: boolean;
  /** Unused so far: for heals that are shown like a blocked hit. */
  isDefense?: boolean;
  buffDefineId?: number;
  snareId?: number;
  buffEffectType?: number;
  buffDieEffectType?: number;
  retHealHp: number;
}

/** A hit or heal while the rules process it. Listeners can change it, or cancel it with `isInvalid`. */
export interface DamageInfo {
  sourceRoleId: number;
  sourceRole: BattleSceneRole;
  targetRoleId: number;
  targetRole: BattleSceneRole;

  // Amounts, in the order in which they are computed.
  /** Requested damage, then the hit points that the target loses. */
  damage: number;
  /** Damage after armour, bonuses, critical hit and shield, but not yet limited to the target's hit points. */
  causeDamage: number;
  /** Change of the hit points, negative for damage. */
  deltHp: number;
  /** Actual change, because hit points are limited to the range from 0 to the maximum. */
  finalDeltHp: number;

  /** An `Element`. */
  realDamageType: number;
  isSpecAtk: boolean;
  /** True for basic attacks. */
  isAttack: boolean;
  isCritical: boolean;
  isDeathblow: boolean;
  /** True if a shield has absorbed the hit. */
  isDefense: boolean;
  noShow: boolean;
  skillInfo: SceneRoleSkillInfo | null;
  extraInfo: { buffDefineId?: number; buffType?: number; snareId?: number };
  mustHit: boolean;
  mustCrit: boolean;
  addHit: number;
  addCrit: number;
  reason: number;
  isInvalid: boolean;
  /** True if the attack has missed, like `retMiss` of the request. */
  retMis: boolean;
  buffEffectType: number | undefined;
  buffDieEffectType: number | undefined;
}

export interface RoleDeathNotice {
  sceneRole: BattleSceneRole;
  deadRoleId: number;
  killerRoleId: number;
  reason: number;
  extraInfo: DamageInfo['extraInfo'];
  skillInfo?: SkillRecord;
  skillLevel?: number;
}
