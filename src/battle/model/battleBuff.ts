import { exposeToScripts } from '../core/expression/scriptAccess';
import type { BuffData } from '../define/actions';
import type { EffectValues } from '../define/effects';
import type { SceneRoleSkillInfo } from '../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';

export interface BuffCallback {
  onAddBuff?(buff: BattleBuff): void;
  onBuffBeforeTrigger?(buff: BattleBuff): void;
  onRemoveBuff?(buff: BattleBuff): void;
}

/** Definition of a buff: owner, target, effect, trigger and duration. */
export interface BuffInfo {
  /** A target has only one buff with the same ID. 0 or less always creates a new buff. */
  defineId: number;
  /** ID of its row in the buff table, if any. */
  configId?: number;
  effectType: number;
  /** Only the parameters of its effect are set. */
  effectParam: Partial<EffectValues>;
  /** True for harmful buffs. */
  isBad: boolean;
  /** ID of a buff that the target must have. This buff ends with it. Ignored if 0 or less. */
  masterBuffId: number;
  skillInfo?: SceneRoleSkillInfo | null;
  /** A `BuffTrigger`. */
  triggerType: number;
  triggerParam: { deltTime?: number };
  /** A `BuffEnd`. */
  endTriggerType: number;
  endTriggerParam: { fixedTime?: number };
  /** A `BuffStacking`. */
  composeType: number;
  /** Maximum number of stacks. */
  maxComposeNum: number;
  ownerRoleId: number;
  targetRoleId: number;
  ownerRole: BattleSceneRole;
  targetRole: BattleSceneRole;
  /** 0: a `DispelRequest` can remove the buff by its `effectType`. Other values: only by its ID. */
  dispelType: number;
  /** ID of a group of buffs, which scripts can count, or end early with all their remaining effects. */
  buffTagType?: number;
  /** 1 shows the animation in `viewParam` on the role. */
  viewType?: number;
  viewParam?: BuffData['viewParam'] | null;
  buffCallback?: BuffCallback | null;
  /** IDs of the buffs that end with this one. */
  subBufIds?: number[];
}

/** Runs the effect of a buff. */
interface BuffHandler {
  /** Called when the same buff is added again. */
  compose(next: BuffInfo): void;
  tick(dt: number): void;
  isExpired(): boolean;
  /** Returns how many times the buff would still take effect. */
  getLeftCanTriggerTimes(): number;
  forceTakeEffect(times: number): void;
  effectEnd(): void;
  dispose(): void;
}

/** A buff that is active on a role. */
export class BattleBuff {
  /** Number of stacks. */
  composeTimes = 0;
  handler: BuffHandler | null = null;
  /** Key of the flags and modifiers that the buff sets on its target. */
  readonly buffKey: string;
  /** Null after the buff has ended. Not private, because scripts read it. */
  _buffInfo: BuffInfo | null;

  constructor(info: BuffInfo) {
    this._buffInfo = info;
    this.buffKey = `buff_${info.ownerRoleId}_${info.targetRoleId}_${info.defineId}`;
  }
  getBuffInfo(): BuffInfo | null {
    return this._buffInfo;
  }
  hasDisposed(): boolean {
    return this._buffInfo === null;
  }
  dispose(): void {
    this._buffInfo = null;
  }

  // All below is unused so far, meant for scripts that need the buff's ID.
  getBuffDefineId(): number {
    return this._buffInfo?.defineId ?? 0;
  }
}
exposeToScripts(BattleBuff, [
  '_buffInfo',
  'getBuffInfo',
  'getBuffDefineId',
  'composeTimes',
  'buffKey',
  'hasDisposed',
]);
