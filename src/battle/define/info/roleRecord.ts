// A role as the enter parameter and the waves describe it.

import type { SceneObjectBase } from './sceneObjectInfo';

/** Row of a monster's unit, as far as a battle reads it. */
interface RefreshCfg {
  /** 2 boss. */
  kind?: number;
  /** Talk lines, joined by "#". */
  dialogue?: string;
}

interface Repression {
  job: number;
  /** By the other role's job, in ten-thousandths: how much more this one's blows hurt it. */
  damageAdd: Record<number, number>;
  /** How much less the other one's blows hurt this role. */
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
  bornTime?: number;
  hitLastTime?: number;
  monsterId?: number;
  refreshCfg?: RefreshCfg;
  repression?: Repression;
  lockRange?: number;
  /** "1#2:3#4" */
  qualityParams?: string;
  cardParams?: string;
}

export interface SkillRecord {
  skillId: number;
  skillType: number;
  isPassive?: boolean;
  skillCD: number;
  initSkillCD?: number;
  timelinePath: string;
  skillLevel?: number;
  skillAwaken?: number;
  /** "10#2.5" */
  skillParams?: string;
  effectType?: number;
  triggerType?: number;
  attackRange?: number;
  priority?: number;
  releaseType?: number;
  releaseRange?: string;
  skillWaveCount?: number;
  skillWaveCD?: number;
  isShared?: number;
  job?: string;
}

export interface HeroRecord {
  id: number;
  defineId: number;
  quality: number;
  level: number;
  star: number;
  /** ms between two dispatches. */
  dispatchTime: number;
  dispatchNum: number;
}

export interface SkillSection {
  skillInfoList: SkillRecord[];
}

export interface RoleInfoRecord {
  baseInfo: RoleBaseInfo;
  defineData: RoleDefineData;
  propInfo: { propValues: Record<number, number> };
  skillInfo?: SkillSection;
  heroInfo?: HeroRecord;
}

/** How a role acts by itself. Blows stop neither who stands firm nor bosses. */
export const AIType = { stands: 1, walks: 2, standsFirm: 3, boss: 4 } as const;
export const RoleJob = { house: 6, leader: 7 } as const;
/** `house` skills strike only houses, `normal` ones anything but houses. */
export const SkillType = { house: 0, normal: 1, small: 2, big: 3 } as const;
