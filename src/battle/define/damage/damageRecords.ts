// What travels with every blow, heal and death. Scripts read the members by name.

import type { SkillRecord } from '../info/roleRecord';
import type { SceneRoleSkillInfo } from '../info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../object/battleSceneRole';

export const DamageReason = {
  skill: 1,
  bullet: 3,
  buff: 4,
  snare: 5,
  /** A mode heals a whole team. */
  gene: 6,
  buffKill: 7,
} as const;

/** Whether damage of this reason makes a role flinch. */
export const causesFlinch = (reason: number): boolean =>
  reason === DamageReason.skill || reason === DamageReason.bullet;

/** Made by whoever strikes; the damage rules write the outcome into it before `fire` returns. */
export interface DamageRequest {
  sourceRoleId: number;
  targetRoleId: number;
  /** When a buff kills: how many hit points it takes, 0 for all. */
  damage: number;
  realDamageType: number;
  skillInfo?: SceneRoleSkillInfo | null;
  mustHit?: boolean;
  mustCrit?: boolean;
  /** Percent points. */
  addHit?: number;
  addCrit?: number;
  isSpecAtk?: boolean;
  noShow?: boolean;
  buffDefineId?: number;
  buffType?: number;
  buffEffectType?: number;
  buffDieEffectType?: number;
  snareId?: number;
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
  isDefense?: boolean;
  buffDefineId?: number;
  snareId?: number;
  buffEffectType?: number;
  buffDieEffectType?: number;
  retHealHp: number;
}

/** One blow or heal on its way through the rules. Listeners may change it, or cancel it by `isInvalid`. */
export interface DamageInfo {
  sourceRoleId: number;
  sourceRole: BattleSceneRole;
  targetRoleId: number;
  targetRole: BattleSceneRole;
  damage: number;
  /** After armour, bonuses, crit and shield, before the cap at the target's hp. */
  causeDamage: number;
  realDamageType: number;
  isSpecAtk: boolean;
  isAttack: boolean;
  isCritical: boolean;
  deltHp: number;
  finalDeltHp: number;
  isDeathblow: boolean;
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
