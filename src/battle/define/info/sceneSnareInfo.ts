import { exposeToScripts } from '../../core/expression/scriptAccess';
import type { XY } from '../geometry/mathUtil';
import type { BattleSceneRole } from '../object/battleSceneRole';
import type { BattleSceneSnare } from '../object/sceneObjects';
import { type SceneObjectRecord, SceneObjectType } from './sceneObjectInfo';
import { type SkillObjectBase, SkillObjectInfo } from './skillObjectInfo';

export interface SnareRecord extends SceneObjectRecord {
  baseInfo: SkillObjectBase & {
    /** 1: stays, 2: follows `moveTarget`. */
    moveType: number;
    triggerType: number;
    /** First delay, interval and lifetime in ms. */
    triggerParam?: any[];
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

/** Moves a snare and applies its effect. */
export interface SnareHandler {
  tick(dt: number): void;
  /** True if the snare took effect in this tick. */
  hasTakeEffect(): boolean;
  isExpired(): boolean;
  dispose(): void;
}

export interface SnareCallback {
  onSnareAdded?(snare: BattleSceneSnare): void;
  afterEffect?(snare: BattleSceneSnare): void;
  onDispose?(snare: BattleSceneSnare): void;
}

export type SnareSelector = (info: SceneSnareInfo) => BattleSceneRole[];

/** State of a snare, an area on the battlefield that affects the roles in it. */
export class SceneSnareInfo extends SkillObjectInfo<SnareRecord> {
  moveTarget: XY | null = null;
  triggerType = 0;
  /** First delay, interval and lifetime in ms. */
  triggerParam: any[] = [];
  handler: SnareHandler | null = null;
  callback: SnareCallback | null = null;
  private _selector: SnareSelector | null = null;
  private _selectorReceiver: unknown = null;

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

  updateSelectTargetFunc(selector: SnareSelector | null, receiver: unknown): void {
    this._selector = selector;
    this._selectorReceiver = receiver;
  }
  getSelectTarget(): BattleSceneRole[] {
    return this._selector?.call(this._selectorReceiver, this) ?? [];
  }
}

exposeToScripts(SceneSnareInfo, ['ownerId', 'skillInfo']);
