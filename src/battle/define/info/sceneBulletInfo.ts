import { exposeToScripts } from '../../core/expression/scriptAccess';
import type { BattleSceneRole } from '../object/battleSceneRole';
import type { BattleSceneBullet } from '../object/sceneObjects';
import { type SceneObjectRecord, SceneObjectType } from './sceneObjectInfo';
import { type SkillItemBase, SkillItemInfo } from './skillItemInfo';

export interface BulletRecord extends SceneObjectRecord {
  baseInfo: SkillItemBase & {
    /** Damage ratio in percent. Unused so far. */
    damageRto?: number;
    /** Number of previous reflections. */
    reflectTimes?: number;
    /** -1 if the bullet is aimed at a position. */
    atkTargetId?: number;
    targetX?: number;
    targetY?: number;
    scaleX?: number;
    scaleY?: number;
    /** 0 or "0" doesn't hit houses. */
    filterHouse?: number | string;
    /** True if the owner was bewitched: the bullet hits its own camp. */
    differentCamp?: boolean;
    /** In radians. */
    initAngle?: number;
    /** Also passes through roles that stop other bullets. */
    irresistible?: boolean;
    /** Roles that the bullet can't hit again, by ID. */
    triggeredMap?: Record<number, boolean>;
    /** Callbacks set this to cancel a reflected bullet. */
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
    /** Number of roles that the bullet passes through. Negative values pass through all roles without `unPierce`. */
    throughTimes?: number;
    /** Number of remaining reflections. */
    reflectTimes?: number;
    /** Number of bullets that each reflection creates. */
    reflectCount?: number;
    lifeTimeNotReset?: boolean;
    width?: number;
    isSpecAtk?: boolean;
  };
}

/** Result of a bullet's last hit. */
interface BulletHit {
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

/** State of a bullet on the field. */
export class SceneBulletInfo extends SkillItemInfo<BulletRecord> {
  /** ID of the role that the bullet is aimed at, or -1 for a position. */
  atkTargetId = -1;
  targetX = 0;
  targetY = 0;
  /** True if the bullet hits its own camp, because its owner was bewitched. */
  differentCamp = false;
  /** In radians. */
  initAngle = 0;
  /** True if the bullet also passes through roles that stop others. */
  irresistible = false;
  /** Roles that were already hit, by ID. */
  triggeredMap: Record<number, boolean> = {};
  maxLifeTime = DEFAULT_LIFETIME_MS;
  maxSpeed = 0;
  /** Number of roles that the bullet can still pass through. Negative: unlimited. */
  throughTimes = 0;
  /** Logic time of the shot in ms. */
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

  // These two are 0 after the bullet was disposed, so that it isn't reflected.
  /** Number of remaining reflections. */
  get reflectTimes(): number {
    return this._infoData?.defineData.reflectTimes ?? 0;
  }
  /** Number of bullets that each reflection creates. */
  get reflectCount(): number {
    return this._infoData?.defineData.reflectCount ?? 0;
  }
}

exposeToScripts(
  SceneBulletInfo,
  ['ownerId', 'skillInfo', 'targetX', 'targetY', 'atkTargetId', 'maxSpeed', 'createTime'],
  ['throughTimes'], // Scripts can also write this one.
);
