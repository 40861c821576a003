// Monitors change the state of a role: when a condition is true, which is checked in every tick, or when an event about
// the role is fired. If several match, the first one of the state wins. In their names, "2" means "to".

import type { BattleEvents } from '../../core/scene/battleDispatcher';
import { AIStateChangeMonitorBase } from '../../core/states/stateMachine';
import { interruptsTarget } from '../../define/damage/damageRecords';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattleAttackUtils } from '../target/range';
import { type RoleEvent, type RoleEventListener, RoleEvents } from './roleEvents';
import { type AIRoleStateBase, RoleAIState, type RoleStateEntry } from './roleStates';

interface TickRule {
  matches(role: BattleSceneRole, state: AIRoleStateBase): boolean;
  targetState: string;
}
interface EventRule<K extends RoleEvent = RoleEvent> {
  events: readonly K[];
  matches(role: BattleSceneRole, state: AIRoleStateBase, data: BattleEvents[K]): boolean;
  targetState: string;
}

/** Changes the state of a role when a condition is true, which is checked in every tick. */
class TickMonitor extends AIStateChangeMonitorBase<AIRoleStateBase> {
  private _rule!: TickRule;

  override setBuildParam(rule: TickRule): void {
    this._rule = rule;
  }
  override tick(): void {
    const role = this.state.sceneRole;
    if (role && this._rule.matches(role, this.state)) this.changeToState(this._rule.targetState);
  }
}

/** Changes the state of a role when an event about this role is fired. `RoleEvents` skips events about other roles. */
class EventMonitor extends AIStateChangeMonitorBase<AIRoleStateBase> implements RoleEventListener {
  private _rule!: EventRule;
  /** The role whose events it receives, or null. */
  private _roleId: number | null = null;

  override setBuildParam(rule: EventRule): void {
    this._rule = rule;
  }
  override afterStateActionStart(): void {
    this._roleId = this.state.sceneRole!.getInfo().id;
    const events = RoleEvents.of(this.state.dispatcher);
    for (const event of this._rule.events) events.on(event, this._roleId, this);
  }
  /** Unsubscribes before the action stops, because that may remove the role from the field. */
  override beforeStateActionStop(): void {
    // A state that ends while it starts also stops monitors that haven't subscribed yet.
    if (this._roleId === null) return;
    const events = RoleEvents.of(this.state.dispatcher);
    for (const event of this._rule.events) events.off(event, this._roleId);
    this._roleId = null;
  }
  onRoleEvent(data: BattleEvents[RoleEvent]): void {
    const role = this.state.sceneRole;
    if (role && this._rule.matches(role, this.state, data)) this.changeToState(this._rule.targetState);
  }
}

export type RoleMonitor = NonNullable<RoleStateEntry['monitors']>[number];
const createTickMonitor = (rule: TickRule): RoleMonitor => [TickMonitor, rule];
const createEventMonitor = <K extends RoleEvent>(rule: EventRule<K>): RoleMonitor => [EventMonitor, rule];

export const RoleDeadMonitor = createTickMonitor({
  matches: (role) => !role.getInfo().isAlive(),
  targetState: RoleAIState.dead,
});
export const UseSkillMonitor = createEventMonitor({
  events: ['SE_roleUseSkill'],
  matches: (_role, _state, { skillInfo }) => !skillInfo.isPassive,
  targetState: RoleAIState.useSkill,
});
export const ManualCtrlMonitor = createEventMonitor({
  events: ['RE_changeManualCtrl'],
  matches: (_role, _state, { isCtrl }) => isCtrl,
  targetState: RoleAIState.manualControl,
});
export const ManualCtrl2IdleMonitor = createEventMonitor({
  events: ['RE_changeManualCtrl'],
  matches: (_role, _state, { isCtrl }) => !isCtrl,
  targetState: RoleAIState.idle,
});
export const BuffForceToIdle = createEventMonitor({
  events: ['RE_roleBuffStateChange'],
  matches: (_role, _state, { buffState }) => !buffState.canMove(),
  targetState: RoleAIState.idle,
});
export const Idle2HitMonitor = createEventMonitor({
  events: ['RE_roleDamage'],
  matches: (_role, _state, { reason }) => interruptsTarget(reason),
  targetState: RoleAIState.hit,
});
export const Idle2MoveMonitor = createTickMonitor({
  matches(role) {
    const state = role.getInfo().getBuffState();
    return state.canMove() && !state.isTeleport();
  },
  targetState: RoleAIState.move,
});
export const Idle2WinLoseMonitor = createTickMonitor({
  matches: (_role, { model }) => model.getModel('recordModel').hasBattleEnd,
  targetState: RoleAIState.winLose,
});
/** Skills can overlap. The role becomes idle when the skill that was started last has ended. */
export const Skill2IdleMonitor = createEventMonitor({
  events: ['SE_roleSkillFinish', 'SE_roleSkillBroken'],
  matches: (role, { model }, { skillInfo }) =>
    !skillInfo.isPassive && !model.getModel('skillModel').getRoleUsingSkillInfo(role.getInfo().id),
  targetState: RoleAIState.idle,
});

// All below is unused so far, meant for the AI that tests skills (`TestRoleAI`).
/** Stops when the target is within range. */
export const Move2IdleMonitor = createTickMonitor({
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
