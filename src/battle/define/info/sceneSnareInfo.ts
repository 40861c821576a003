import { exposeToScripts } from '../../core/expression/scriptAccess';
import type { XY } from '../geometry/mathUtil';
import type { BattleSceneRole } from '../object/battleSceneRole';
import type { BattleSceneSnare } from '../object/sceneObjects';
import { type SceneObjectRecord, SceneObjectType } from './sceneObjectInfo';
import { type SkillObjectBase, SkillObjectInfo } from './skillObjectInfo';

export interface SnareRecord extends SceneObjectRecord {
  baseInfo: SkillObjectBase & {
    /** 1 stays, 2 follows `moveTarget`. */
    moveType: number;
    triggerType: number;
    /** First delay, interval, total time in ms. */
    triggerParam?: any[];
    /** Where the snare moves to: a fixed place, or the place of a thing, which goes on moving with it. */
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

/** What moves the snare, and lets it act. */
export interface SnareHandler {
  tick(dt: number): void;
  /** Whether it has acted in this tick. */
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

export class SceneSnareInfo extends SkillObjectInfo<SnareRecord> {
  moveTarget: XY | null = null;
  triggerType = 0;
  triggerParam: any[] = [];
  handler: SnareHandler | null = null;
  callback: SnareCallback | null = null;
  private _selector: SnareSelector | null = null;
  private _selectorThis: unknown = null;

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
    this._selectorThis = receiver;
  }
  getSelectTarget(): BattleSceneRole[] {
    return this._selector?.call(this._selectorThis, this) ?? [];
  }
}

exposeToScripts(SceneSnareInfo, ['ownerId', 'skillInfo']);
