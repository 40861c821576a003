// Actions that move roles or wait for animations.

import type { ScriptNode } from '../core/timeline/actionBase';
import { ActionDelayTime } from '../core/timeline/controlActions';
import type { MoveData } from '../define/actions';
import { BattleAction, scriptEnv } from './battleAction';
import { isRole } from './selectTargetAction';

/** Moves a role by one of the `RoleMove` types. */
export class SkillRoleMoveAction extends BattleAction<MoveData> {
  constructor(node: ScriptNode<MoveData>) {
    super(node);
    this.initCfgExps(['varName']);
    this.initCfgArray('moveParam', this.data.moveParam);
  }
  override runLogic(): void {
    const role = this.getExpValue('varName');
    const moveParam = this.getExpArray('moveParam');
    if (!isRole(role)) {
      this.logError('a move needs a role ');
      return;
    }
    this.fire('BRLE_roleMove', {
      fromRole: this.source,
      sourceRoleId: role.getInfo().id,
      moveType: Number(this.data.moveType),
      moveParam,
      debugInfo: this.__DEBUG_getSkillInfo(),
    });
  }
}

/** Waits for an animation, whose speed is 1 except in basic attacks. */
export class WaitAnimTimeAction extends ActionDelayTime {
  override getTotalTime(): number {
    return Math.ceil(super.getTotalTime() / scriptEnv.animSpeed(this.getBindPlayer()));
  }
}

// All below is unused so far, meant for scripts that break skills off, or knock roles into the air ("strike fly").
// These actions have no type name yet, so scripts can't use them.
interface BreakSkillData {
  /** Expression for the target: a role or a list of roles. */
  varName: string;
}
export class BreakSkillAction extends BattleAction<BreakSkillData> {
  constructor(node: ScriptNode<BreakSkillData>) {
    super(node);
    this.requireExpression('varName', this.data.varName);
  }
  override runLogic(): void {
    const targets = [this.getExpValue('varName')].flat();
    for (const role of targets) {
      if (isRole(role)) this.fire('SE_roleSkillBreak', { roleId: role.getInfo().id });
    }
  }
}

interface StrikeFlyData {
  /** Expression for the target role. */
  varName: string;
  /** Height, distance, duration in ms. */
  effectParam: string[];
  /** A flag, despite its name: 0 or more also breaks the role's skills off. */
  strikeFlyDelay?: string;
  strikeFlyType?: number;
}
export class SkillStrikeRoleFlyAction extends BattleAction<StrikeFlyData> {
  constructor(node: ScriptNode<StrikeFlyData>) {
    super(node);
    this.requireExpression('varName', this.data.varName);
    this.initCfgArray('effectParam', this.data.effectParam);
    this.initCfgExps(['strikeFlyDelay']);
  }
  override runLogic(): void {
    const targetRole = this.getExpValue('varName');
    if (!isRole(targetRole)) {
      this.logError('strike target need role!', targetRole);
      return;
    }
    const effectParam = this.getExpArray<number>('effectParam');
    const sourceRole = this.source;
    this.fire('BRLE_strikeFlyRole', {
      sourceRoleId: sourceRole.getInfo().id,
      sourceRole,
      targetRoleId: targetRole.getInfo().id,
      targetRole,
      strikeFlyType: Number(this.data.strikeFlyType ?? 0),
      effectParam,
      strikeFlyDelay: this.getExpValue('strikeFlyDelay') ?? -1,
    });
  }
}
