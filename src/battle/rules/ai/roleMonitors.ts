// Transitions of the role's state machine, called monitors. A condition in every tick or an event about the role triggers
// them. If several match, the first one of the state wins.

import type { BattleEvents } from '../../core/scene/battleDispatcher';
import { AIStateChangeMonitorBase, type MonitorClass } from '../../core/states/stateMachine';
import { causesFlinch } from '../../define/damage/damageRecords';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattleAttackUtils } from '../target/reach';
import { type RoleEvent, RoleEvents } from './roleEvents';
import { type AIRoleStateBase, RoleAIState } from './roleStates';

interface MonitorRule<K extends RoleEvent = any> {
  /** Without events, the condition is checked in every tick. */
  events?: readonly K[];
  matches(role: BattleSceneRole, state: AIRoleStateBase, data: BattleEvents[K]): boolean;
  targetState: string;
}

/** Changes the state of a role when a condition is true, which is checked in every tick. */
class TickMonitor extends AIStateChangeMonitorBase<AIRoleStateBase> {
  private _rule!: MonitorRule;

  override setBuildParam(rule: MonitorRule): void {
    this._rule = rule;
  }
  override tick(): void {
    const role = this.state.sceneRole;
    if (role && this._rule.matches(role, this.state, /* data */ null))
      this.changeToState(this._rule.targetState);
  }
}

/** Changes the state of a role when an event about this role is fired. */
class EventMonitor extends AIStateChangeMonitorBase<AIRoleStateBase> {
  private _rule!: MonitorRule;
  private _roleId = 0;

  override setBuildParam(rule: MonitorRule): void {
    this._rule = rule;
  }
  override afterStateActionStart(): void {
    this._roleId = this.state.sceneRole!.getInfo().id;
    const events = RoleEvents.of(this.state.dispatcher);
    for (const event of this._rule.events!) events.on(event, this._roleId, this.onEvent, this);
  }
  /** Unsubscribes before the action stops, because that may remove the role from the field. */
  override beforeStateActionStop(): void {
    if (this._roleId === 0) return;
    const events = RoleEvents.of(this.state.dispatcher);
    for (const event of this._rule.events!) events.off(event, this._roleId, this.onEvent, this);
    this._roleId = 0;
  }
  private onEvent(data: unknown): void {
    const role = this.state.sceneRole;
    if (role && this._rule.matches(role, this.state, data)) this.changeToState(this._rule.targetState);
  }
}

export type RoleMonitor = [MonitorClass, MonitorRule];
const createMonitor = <K extends RoleEvent>(rule: MonitorRule<K>): RoleMonitor => [
  rule.events ? EventMonitor : TickMonitor,
  rule,
];

export const RoleDeadMonitor = createMonitor({
  matches: (role) => !role.getInfo().isAlive(),
  targetState: RoleAIState.dead,
});
export const UseSkillMonitor = createMonitor({
  events: ['SE_roleUseSkill'],
  matches: (_role, _state, { skillInfo }) => !skillInfo.isPassive,
  targetState: RoleAIState.useSkill,
});
export const ManualCtrlMonitor = createMonitor({
  events: ['RE_changeManualCtrl'],
  matches: (role, _state, { targetRole, isCtrl }) => isCtrl && targetRole === role,
  targetState: RoleAIState.manualControl,
});
export const ManualCtrl2IdleMonitor = createMonitor({
  events: ['RE_changeManualCtrl'],
  matches: (role, _state, { targetRole, isCtrl }) => !isCtrl && targetRole === role,
  targetState: RoleAIState.idle,
});
export const BuffForceToIdle = createMonitor({
  events: ['RE_roleBuffStateChange'],
  matches: (_role, _state, { buffState }) => !buffState.canMove(),
  targetState: RoleAIState.idle,
});
export const Idle2HitMonitor = createMonitor({
  events: ['RE_roleDamage'],
  matches: (_role, _state, { reason }) => causesFlinch(reason),
  targetState: RoleAIState.hit,
});
export const Idle2MoveMonitor = createMonitor({
  matches(role) {
    const state = role.getInfo().getBuffState();
    return state.canMove() && !state.isTeleport();
  },
  targetState: RoleAIState.move,
});
export const Idle2WinLoseMonitor = createMonitor({
  matches: (_role, { model }) => model.getModel('recordModel').hasBattleEnd,
  targetState: RoleAIState.battleEnded,
});
/** Skills can overlap. The role becomes idle when the skill that was started last has ended. */
export const Skill2IdleMonitor = createMonitor({
  events: ['SE_roleSkillFinish', 'SE_roleSkillInterrupted'],
  matches: (role, { model }, { skillInfo }) =>
    !skillInfo.isPassive && !model.getModel('skillModel').getRoleUsingSkillInfo(role.getInfo().id),
  targetState: RoleAIState.idle,
});

// All below is unused so far, meant for the AI that tests skills (`TestRoleAI`).
/** Stops when the target is within range. */
export const Move2IdleMonitor = createMonitor({
  matches(role, { model }) {
    const info = role.getInfo();
    const target = model.getModel('roleModel').getAliveRoleById(info.lockTargetId)?.getInfo();
    if (!target) return false;
    const nextSkill = model.getModel('skillModel').getRoleNextSkillInfo(info.id);
    if (nextSkill) return BattleAttackUtils.checkSkillCanAttack(role, nextSkill.skillId, model);
    return BattleAttackUtils.checkCanAttack(info.getPosition(), target.getPosition(), info.attackRange);
  },
  targetState: RoleAIState.idle,
});
