import { openToScripts } from '../../../../btcore/expression/scriptAccess';
import type { SceneBulletHandler } from '../../common/bullet/sceneBulletHandler';
import type { BattleSceneRole } from '../object/battleSceneRole';
import type { BattleSceneBullet } from '../object/sceneObjects';
import { SceneObjectInfo, type SceneObjectRecord, SceneObjectType } from './sceneObjectInfo';
import type { SceneRoleSkillInfo } from './sceneRoleSkillInfo';

export interface BulletRecord extends SceneObjectRecord {
  baseInfo: SceneObjectRecord['baseInfo'] & {
    damageRto?: number;
    /** Reflections so far. */
    reflectTimes?: number;
    ownerId: number;
    moveType: number;
    moveParam?: any[];
    /** -1 when aimed at a place. */
    atkTargetId?: number;
    effectType: number;
    effectParam: number[];
    realDamageType?: number;
    skillInfo?: SceneRoleSkillInfo | null;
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
    /** A callback drops the reflected bullet. */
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
    /** Further roles it passes; below 0 all. */
    throughTimes?: number;
    reflectTimes?: number;
    reflectCount?: number;
    lifeTimeNotReset?: boolean;
    width?: number;
    isSpecAtk?: boolean;
  };
}

export interface BulletCallback {
  onBulletAdded?(bullet: BattleSceneBullet): void;
  afterEffect?(bullet: BattleSceneBullet, target: BattleSceneRole, handler: SceneBulletHandler): void;
  beforeReflect?(bullet: BattleSceneBullet, record: BulletRecord): void;
  reflectOnWall?(bullet: BattleSceneBullet): void;
  onDispose?(bullet: BattleSceneBullet): void;
}

const DEFAULT_LIFE = 12000;

export class SceneBulletInfo extends SceneObjectInfo<BulletRecord> {
  ownerId = 0;
  skillInfo: SceneRoleSkillInfo | null = null;
  moveType = 0;
  moveParam: any[] = [];
  atkTargetId = -1;
  effectType = 0;
  effectParam: number[] = [];
  realDamageType = 0;
  targetX = 0;
  targetY = 0;
  differentCamp = false;
  initAngle = 0;
  irresistible = false;
  /** Roles that were hit already. */
  triggeredMap: Record<number, boolean> = {};
  maxLifeTime = DEFAULT_LIFE;
  maxSpeed = 0;
  throughTimes = 0;
  /** Logic time. */
  createTime = 0;
  bulletCb: BulletCallback | null = null;

  constructor() {
    super(SceneObjectType.bullet);
  }

  override parse(record: BulletRecord): void {
    super.parse(record);
    const base = record.baseInfo;
    this.ownerId = base.ownerId;
    this.skillInfo = base.skillInfo ?? null;
    this.moveType = base.moveType;
    this.moveParam = base.moveParam ?? [];
    this.atkTargetId = base.atkTargetId ?? -1;
    this.effectType = base.effectType;
    this.effectParam = base.effectParam;
    this.realDamageType = base.realDamageType ?? 0;
    this.targetX = base.targetX ?? 0;
    this.targetY = base.targetY ?? 0;
    this.differentCamp = Boolean(base.differentCamp);
    this.initAngle = base.initAngle ?? 0;
    this.irresistible = Boolean(base.irresistible);
    this.triggeredMap = base.triggeredMap ?? {};
    this.maxLifeTime = record.defineData.maxLifeTime || DEFAULT_LIFE;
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

openToScripts(
  SceneBulletInfo,
  ['ownerId', 'skillInfo', 'targetX', 'targetY', 'atkTargetId', 'maxSpeed', 'createTime'],
  ['throughTimes'],
);
