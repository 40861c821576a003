import { exposeToScripts } from '../../core/expression/scriptAccess';
import type { BattleSceneRole } from '../object/battleSceneRole';
import type { BattleSceneBullet } from '../object/sceneObjects';
import { type SceneObjectRecord, SceneObjectType } from './sceneObjectInfo';
import { type SkillObjectBase, SkillObjectInfo } from './skillObjectInfo';

export interface BulletRecord extends SceneObjectRecord {
  baseInfo: SkillObjectBase & {
    damageRto?: number;
    /** Reflections so far. */
    reflectTimes?: number;
    /** -1 when aimed at a place. */
    atkTargetId?: number;
    targetX?: number;
    targetY?: number;
    scaleX?: number;
    scaleY?: number;
    /** 0 or "0": flies over houses. */
    filterHouse?: number | string;
    /** Fired by a bewitched role: hits its own camp. */
    differentCamp?: boolean;
    /** Radians. */
    initAngle?: number;
    irresistible?: boolean;
    triggeredMap?: Record<number, boolean>;
    /** Set by a callback that doesn't want the reflected bullet. */
    isInvalid?: boolean;
  };
  defineData: SceneObjectRecord['defineData'] & {
    defineType: number;
    avatarType?: string;
    avatarPath?: string;
    animName?: string;
    loop?: boolean;
    maxLifeTime?: number;
    maxSpeed: number;
    /** How many roles the bullet flies through before one stops it; below 0 only those do that have `unPierce`. */
    throughTimes?: number;
    /** Reflections that are left. */
    reflectTimes?: number;
    /** Bullets that each reflection makes. */
    reflectCount?: number;
    lifeTimeNotReset?: boolean;
    width?: number;
    isSpecAtk?: boolean;
  };
}

/** How a bullet's last hit went. */
export interface BulletHit {
  lastMiss: boolean;
  lastCrit: boolean;
  lastDeltHp: number;
}

export interface BulletCallback {
  onBulletAdded?(bullet: BattleSceneBullet): void;
  afterEffect?(bullet: BattleSceneBullet, target: BattleSceneRole, handler: BulletHit): void;
  beforeReflect?(bullet: BattleSceneBullet, record: BulletRecord): void;
  reflectOnWall?(bullet: BattleSceneBullet): void;
  onDispose?(bullet: BattleSceneBullet): void;
}

const DEFAULT_LIFETIME_MS = 12000;

export class SceneBulletInfo extends SkillObjectInfo<BulletRecord> {
  atkTargetId = -1;
  targetX = 0;
  targetY = 0;
  differentCamp = false;
  initAngle = 0;
  irresistible = false;
  /** Roles that were hit already. */
  triggeredMap: Record<number, boolean> = {};
  maxLifeTime = DEFAULT_LIFETIME_MS;
  maxSpeed = 0;
  throughTimes = 0;
  /** Logic time at which it was fired. */
  createTime = 0;
  bulletCb: BulletCallback | null = null;

  constructor() {
    super(SceneObjectType.bullet);
  }

  override parse(record: BulletRecord): void {
    super.parse(record);
    const base = record.baseInfo;
    this.atkTargetId = base.atkTargetId ?? -1;
    this.targetX = base.targetX ?? 0;
    this.targetY = base.targetY ?? 0;
    this.differentCamp = Boolean(base.differentCamp);
    this.initAngle = base.initAngle ?? 0;
    this.irresistible = Boolean(base.irresistible);
    this.triggeredMap = base.triggeredMap ?? {};
    this.maxLifeTime = record.defineData.maxLifeTime || DEFAULT_LIFETIME_MS;
    this.maxSpeed = record.defineData.maxSpeed;
    this.throughTimes = record.defineData.throughTimes ?? 0;
  }

  get reflectTimes(): number {
    return this._infoData?.defineData.reflectTimes ?? 0;
  }
  get reflectCount(): number {
    return this._infoData?.defineData.reflectCount ?? 0;
  }
}

exposeToScripts(
  SceneBulletInfo,
  ['ownerId', 'skillInfo', 'targetX', 'targetY', 'atkTargetId', 'maxSpeed', 'createTime'],
  ['throughTimes'],
);
