import { exposeToScripts } from '../../core/expression/scriptAccess';
import type { XY } from '../geometry/mathUtil';
import type { BattleSceneRole } from '../object/battleSceneRole';
import type { BattleSceneSnare } from '../object/sceneObjects';
import { type SceneObjectRecord, SceneObjectType } from './sceneObjectInfo';
import { type SkillItemBase, SkillItemInfo } from './skillItemInfo';

export interface SnareRecord extends SceneObjectRecord {
  baseInfo: SkillItemBase & {
    /** Value of `SnareMove`. */
    moveType: number;
    /** Value of `SnareTrigger`. */
    triggerType: number;
    /** First delay, interval and lifetime in ms. */
    triggerParam?: number[];
    /** Destination: a fixed point, or the mutable position of an object, which the snare follows. */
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

/** Moves a snare, and applies it to roles. */
export interface SnareHandler {
  tick(dt: number): void;
  /** True if it was applied in this tick. */
  hasTakeEffect(): boolean;
  isExpired(): boolean;
  dispose(): void;
}

export interface SnareCallback {
  onSnareAdded?(snare: BattleSceneSnare): void;
  afterEffect?(snare: BattleSceneSnare): void;
  onDispose?(snare: BattleSceneSnare): void;
}

export type SnareTargetSelector = (info: SceneSnareInfo) => BattleSceneRole[];

/** State of a snare: an area of the field that repeatedly affects the roles in it. */
export class SceneSnareInfo extends SkillItemInfo<SnareRecord> {
  moveTarget: XY | null = null;
  triggerType = 0;
  /** First delay, interval and lifetime in ms. */
  triggerParam: number[] = [];
  handler: SnareHandler | null = null;
  callback: SnareCallback | null = null;
  private _targetSelector: SnareTargetSelector | null = null;

  constructor() {
    super(SceneObjectType.snare);
  }

  override parse(record: SnareRecord): void {
    super.parse(record);
    const base = record.baseInfo;
    this.moveTarget = base.moveTarget ?? null;
    this.triggerType = base.triggerType;
    this.triggerParam = base.triggerParam ?? [];
  }

  updateSelectTargetFunc(selector: SnareTargetSelector | null, thisArg: unknown): void {
    this._targetSelector = selector?.bind(thisArg) ?? null;
  }
  getSelectTarget(): BattleSceneRole[] {
    return this._targetSelector?.(this) ?? [];
  }
}

exposeToScripts(SceneSnareInfo, ['ownerId', 'skillInfo']);
