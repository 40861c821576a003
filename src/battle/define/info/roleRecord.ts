// Records of roles, as used by the parameters of a battle and by monster waves.

import type { SceneObjectBase } from './sceneObjectInfo';

/** Row of a monster's unit, limited to the fields that battles read. */
interface MonsterUnitRow {
  /** 2: boss. */
  kind?: number;
  /** Lines of dialogue, separated by "#". */
  dialogue?: string;
}

/** Bonuses of a role against other jobs. */
interface Repression {
  job: number;
  /** Extra damage by job of the target, in basis points. */
  damageAdd: Record<number, number>;
  /** Damage reduction by job of the attacker, in basis points. */
  damageReduce: Record<number, number>;
}

export interface RoleBaseInfo extends SceneObjectBase {
  aiType: number;
  atkTargetId?: number;
  roleLevel?: number;
  battleLevel?: number;
}

export interface RoleDefineData {
  defineId: number;
  defineType: number;
  avatarType: string;
  avatarPath: string;
  /** Body height: the diameter that bullets hit. */
  height: number;
  quality: number;
  roleJob: number;
  attackRange?: number;
  maxSpeed: number;
  /** Duration of the appearance in ms. */
  bornTime?: number;
  /** How long a hit interrupts the role, in ms. */
  hitLastTime?: number;
  monsterId?: number;
  /** Table row of a unit. "Refresh" means spawn. */
  refreshCfg?: MonsterUnitRow;
  repression?: Repression;
  lockRange?: number;
  // Groups of numbers for the scripts of the role's skills: "1#2:3#4" contains [1, 2] and [3, 4].
  qualityParams?: string;
  cardParams?: string;
}

export interface SkillRecord {
  skillId: number;
  /** A value of `SkillType`. */
  skillType: number;
  isPassive?: boolean;
  /** Cooldown in ms. */
  skillCD: number;
  /** Cooldown at the start of the battle, in ms. */
  initSkillCD?: number;
  /** Path of the script. */
  timelinePath: string;
  skillLevel?: number;
  /** A value of `SkillTier`. */
  skillAwaken?: number;
  /** Numbers for the script, such as "10#2.5". */
  skillParams?: string;
  /** 1 or missing: a script runs the skill. There are no other types so far. */
  effectType?: number;
  /** 1 or missing: a script decides whether the skill can start. */
  triggerType?: number;
  /** Replaces the attack range of the role if it is above 0. */
  attackRange?: number;
  /** 1 if other heroes with one of the jobs in `job` also get the skill. */
  isShared?: number;
  /** Jobs for `isShared`, separated by "#". */
  job?: string;

  // Unused in battles: values of the skill's table row.
  priority?: number;
  releaseType?: number;
  releaseRange?: string;
  skillWaveCount?: number;
  skillWaveCD?: number;
}

export interface HeroRecord {
  id: number;
  defineId: number;
  quality: number;
  level: number;
  star: number;
  /** Interval between two dispatches in ms. */
  dispatchTime: number;
  /** Number of soldiers per dispatch. */
  dispatchNum: number;
}

export interface SkillList {
  skillInfoList: SkillRecord[];
}

export interface RoleInfoRecord {
  baseInfo: RoleBaseInfo;
  defineData: RoleDefineData;
  propInfo: { propValues: Record<number, number> };
  skillInfo?: SkillList;
  heroInfo?: HeroRecord;
}

/** Behaviour of a role. Hits don't interrupt `stationaryUninterruptible` and `boss` roles. */
export const AIType = { stationary: 1, walking: 2, stationaryUninterruptible: 3, boss: 4 } as const;
/** Values of `roleJob` that no hero has. All others are careers of heroes. */
export const SpecialJob = { house: 6, leader: 7 } as const;
/**
 * Tier of a hero's ultimate skill, which is stronger once awakened. Its script reads the tier as `_skillAwaken_`.
 */
export const SkillTier = { normal: 1, awakened: 2 } as const;
/** `houseAttack`: variant of the basic attack against houses, `ability`: all other active and passive skills. */
export const SkillType = { houseAttack: 0, basicAttack: 1, ability: 2, ultimate: 3 } as const;
