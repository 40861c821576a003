// What makes a role leave a state: a condition asked at every tick, or an event about the role. The order in which a
// state lists them decides who wins.

import type { BattleEvents } from '../../core/scene/battleDispatcher';
import { AIStateChangeMonitorBase, type MonitorClass } from '../../core/states/stateMachine';
import { causesFlinch } from '../../define/damage/damageRecords';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { BattleAttackUtils } from '../target/reach';
import { type RoleEvent, RoleEvents } from './roleEvents';
import { type AIRoleStateBase, RoleAIState } from './roleStates';

interface MonitorRule<K extends RoleEvent = any> {
  /** Without events the condition is asked at every tick. */
  events?: readonly K[];
  matches(role: BattleSceneRole, state: AIRoleStateBase, data: BattleEvents[K]): boolean;
  to: string;
}

class TickMonitor extends AIStateChangeMonitorBase<AIRoleStateBase> {
  private _watch!: MonitorRule;

  override setBuildParam(watch: MonitorRule): void {
    this._watch = watch;
  }
  override tick(): void {
    const role = this.state.sceneRole;
    if (role && this._watch.matches(role, this.state, null)) this.changeToState(this._watch.to);
  }
}

class EventMonitor extends AIStateChangeMonitorBase<AIRoleStateBase> {
  private _watch!: MonitorRule;
  private _roleId = 0;

  override setBuildParam(watch: MonitorRule): void {
    this._watch = watch;
  }
  override afterStateActionStart(): void {
    this._roleId = this.state.sceneRole!.getInfo().id;
    const events = RoleEvents.of(this.state.dispatcher);
    for (const event of this._watch.events!) events.on(event, this._roleId, this.onEvent, this);
  }
  /** Before, because the end of the action may take the role off the field. */
  override beforeStateActionStop(): void {
    if (this._roleId === 0) return;
    const events = RoleEvents.of(this.state.dispatcher);
    for (const event of this._watch.events!) events.off(event, this._roleId, this.onEvent, this);
    this._roleId = 0;
  }
  private onEvent(data: unknown): void {
    const role = this.state.sceneRole;
    if (role && this._watch.matches(role, this.state, data)) this.changeToState(this._watch.to);
  }
}

export type RoleMonitor = [MonitorClass, MonitorRule];
const createMonitor = <K extends RoleEvent>(watch: MonitorRule<K>): RoleMonitor => [
  watch.events ? EventMonitor : TickMonitor,
  watch,
];

export const RoleDeadMonitor = createMonitor({
  matches: (role) => !role.getInfo().isAlive(),
  to: RoleAIState.dead,
});
export const UseSkillMonitor = createMonitor({
  events: ['SE_roleUseSkill'],
  matches: (_role, _state, { skillInfo }) => !skillInfo.isPassive,
  to: RoleAIState.useSkill,
});
export const ManualCtrlMonitor = createMonitor({
  events: ['RE_changeManualCtrl'],
  matches: (role, _state, { targetRole, isCtrl }) => isCtrl && targetRole === role,
  to: RoleAIState.manualControl,
});
export const ManualCtrl2IdleMonitor = createMonitor({
  events: ['RE_changeManualCtrl'],
  matches: (role, _state, { targetRole, isCtrl }) => !isCtrl && targetRole === role,
  to: RoleAIState.idle,
});
export const BuffForceToIdle = createMonitor({
  events: ['RE_roleBuffStateChange'],
  matches: (_role, _state, { buffState }) => !buffState.canMove(),
  to: RoleAIState.idle,
});
export const Idle2HitMonitor = createMonitor({
  events: ['RE_roleDamage'],
  matches: (_role, _state, { reason }) => causesFlinch(reason),
  to: RoleAIState.hit,
});
export const Idle2MoveMonitor = createMonitor({
  matches(role) {
    const state = role.getInfo().getBuffState();
    return state.canMove() && !state.isTeleport();
  },
  to: RoleAIState.move,
});
export const Idle2WinLoseMonitor = createMonitor({
  matches: (_role, { model }) => model.getModel('recordModel').hasBattleEnd,
  to: RoleAIState.winLose,
});
/** Skills may overlap: the one that was started last decides when the role is idle again. */
export const Skill2IdleMonitor = createMonitor({
  events: ['SE_roleSkillFinish', 'SE_roleSkillBroken'],
  matches: (role, { model }, { skillInfo }) =>
    !skillInfo.isPassive && !model.getModel('skillModel').getRoleUsingSkillInfo(role.getInfo().id),
  to: RoleAIState.idle,
});

// Unused so far: for the mind that tries out skills (`TestRoleAI`).
/** Near enough to strike. */
export const Move2IdleMonitor = createMonitor({
  matches(role, { model }) {
    const info = role.getInfo();
    const target = model.getModel('roleModel').getAliveRoleById(info.lockTargetId)?.getInfo();
    if (!target) return false;
    const next = model.getModel('skillModel').getRoleNextSkillInfo(info.id);
    if (next) return BattleAttackUtils.checkSkillCanAttack(role, next.skillId, model);
    return BattleAttackUtils.checkCanAttack(info.getPosition(), target.getPosition(), info.attackRange);
  },
  to: RoleAIState.idle,
});
