import { exposeToScripts } from '../../core/expression/scriptAccess';
import type { XY } from '../geometry/mathUtil';
import type { BattleSceneRole } from '../object/battleSceneRole';
import type { BattleSceneSnare } from '../object/sceneObjects';
import { type SceneObjectRecord, SceneObjectType } from './sceneObjectInfo';
import { type SkillObjectBase, SkillObjectInfo } from './skillObjectInfo';

export interface AreaEffectRecord extends SceneObjectRecord {
  baseInfo: SkillObjectBase & {
    /** 1: stays, 2: follows `moveTarget`. */
    moveType: number;
    triggerType: number;
    /** First delay, interval and lifetime in ms. */
    triggerParam?: number[];
    /** Destination: a fixed point, or the mutable position of an object, which the area effect follows. */
    moveTarget?: XY | null;
  };
  defineData: SceneObjectRecord['defineData'] & {
    defineType: number;
    avatarType?: string;
    avatarPath?: string;
    animName?: string;
    isSpecAtk?: boolean;
  };
}

/** Moves an area effect, and applies it to roles. */
export interface AreaEffectHandler {
  tick(dt: number): void;
  /** True if it was applied in this tick. */
  hasTakeEffect(): boolean;
  isExpired(): boolean;
  dispose(): void;
}

export interface AreaEffectCallback {
  onSnareAdded?(areaEffect: BattleSceneSnare): void;
  afterEffect?(areaEffect: BattleSceneSnare): void;
  onDispose?(areaEffect: BattleSceneSnare): void;
}

export type AreaTargetSelector = (info: SceneSnareInfo) => BattleSceneRole[];

/** State of an area effect ("snare"), which repeatedly affects the roles in an area of the field. */
export class SceneSnareInfo extends SkillObjectInfo<AreaEffectRecord> {
  moveTarget: XY | null = null;
  triggerType = 0;
  /** First delay, interval and lifetime in ms. */
  triggerParam: number[] = [];
  handler: AreaEffectHandler | null = null;
  callback: AreaEffectCallback | null = null;
  private _selector: AreaTargetSelector | null = null;
  private _selectorReceiver: unknown = null;

  constructor() {
    super(SceneObjectType.snare);
  }

  override parse(record: AreaEffectRecord): void {
    super.parse(record);
    const base = record.baseInfo;
    this.moveTarget = base.moveTarget ?? null;
    this.triggerType = base.triggerType;
    this.triggerParam = base.triggerParam ?? [];
  }

  updateSelectTargetFunc(selector: AreaTargetSelector | null, thisArg: unknown): void {
    this._selector = selector;
    this._selectorReceiver = thisArg;
  }
  getSelectTarget(): BattleSceneRole[] {
    return this._selector?.call(this._selectorReceiver, this) ?? [];
  }
}

exposeToScripts(SceneSnareInfo, ['ownerId', 'skillInfo']);
