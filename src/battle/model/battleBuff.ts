import { exposeToScripts } from '../core/expression/scriptAccess';
import type { BuffData } from '../define/actions';
import type { SceneRoleSkillInfo } from '../define/info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../define/object/battleSceneRole';

export interface BuffCallback {
  onAddBuff?(buff: BattleBuff): void;
  onBuffBeforeTrigger?(buff: BattleBuff): void;
  onRemoveBuff?(buff: BattleBuff): void;
}

/** What a buff is: who put it on whom, what it does, when, and for how long. */
export interface BuffInfo {
  /** The same id on the same target is the same buff; at most 0: always a new one. */
  defineId: number;
  /** Row of the buff table that it was made from. */
  configId?: number;
  effectType: number;
  effectParam: Record<string, any>;
  isBad: boolean;
  /** Above 0: a buff that must be on the target. When it ends, this one ends too. */
  masterBuffId: number;
  skillInfo?: SceneRoleSkillInfo | null;
  /** A `BuffTrigger`. */
  triggerType: number;
  triggerParam: { deltTime?: number };
  /** A `BuffEnd`. */
  endTriggerType: number;
  endTriggerParam: { fixedTime?: number };
  /** A `BuffCompose`. */
  composeType: number;
  maxComposeNum: number;
  ownerRoleId: number;
  targetRoleId: number;
  ownerRole: BattleSceneRole;
  targetRole: BattleSceneRole;
  /** Only with 0 can the buff be dispelled by its effect. */
  dispelType: number;
  buffTagType?: number;
  viewType?: number;
  viewParam?: BuffData['viewParam'] | null;
  buffCallback?: BuffCallback | null;
  subBufIds?: number[];
}

/** What runs a buff. */
export interface BuffHandler {
  /** The same buff comes once more. */
  compose(next: BuffInfo): void;
  tick(dt: number): void;
  isExpired(): boolean;
  /** How often it would still act. */
  getLeftCanTriggerTimes(): number;
  forceTakeEffect(times: number): void;
  effectEnd(): void;
  dispose(): void;
}

/** A buff that is on a role. */
export class BattleBuff {
  composeTimes = 0;
  handler: BuffHandler | null = null;
  /** Key under which the buff holds flags and changes of its target. */
  readonly buffKey: string;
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

  // Unused so far: for scripts that ask for the buff's number.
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
