// What makes a role leave a state: a condition asked at every tick, or an event about the role. The order in which a
// state lists them decides who wins.

import type { AIStateMachine, StateMonitor } from '../../core/ai/stateMachine';
import type { RecordModelBase } from '../../core/record/recordModelBase';
import type { RoleModel } from '../../model/roleModel';
import type { SkillModel } from '../../model/skillModel';
import { BattleAttackUtils } from '../../rules/target/battleAttackUtils';
import { RE, SE } from '../battleEvents';
import { type DamageInfo, isBlow } from '../damage/damageRecords';
import type { SceneRoleBuffState } from '../info/sceneRoleBuffState';
import type { SceneRoleSkillInfo } from '../info/sceneRoleSkillInfo';
import type { BattleSceneRole } from '../object/battleSceneRole';
import { RoleEvents } from './roleEvents';
import { RoleAIState, type RoleMind } from './roleStates';

interface Watch<D> {
  /** Without events the condition is asked at every tick. */
  events?: readonly string[];
  when(role: BattleSceneRole, mind: RoleMind, data: D): boolean;
  to: string;
}
type RoleMonitor = StateMonitor<RoleMind>;

function monitor<D = null>({ events, when, to }: Watch<D>): RoleMonitor {
  const look = (machine: AIStateMachine<RoleMind>, data: D): void => {
    const { mind } = machine;
    if (mind?.sceneRole && when(mind.sceneRole, mind, data)) machine.changeToState(to);
  };
  if (!events) return { tick: (machine) => look(machine, null as D) };
  return {
    listen(machine) {
      const { sceneRole, dispatcher } = machine.mind!;
      const roleId = sceneRole!.getInfo().id;
      const bus = RoleEvents.of(dispatcher);
      const hear = (data: D): void => look(machine, data);
      for (const event of events) bus.on(event, roleId, hear, machine);
      return () => {
        for (const event of events) bus.off(event, roleId, hear, machine);
      };
    },
  };
}

interface SkillEvent {
  skillInfo: SceneRoleSkillInfo;
}
interface CtrlEvent {
  targetRole: BattleSceneRole;
  isCtrl: boolean;
}

export const RoleDeadMonitor = monitor({
  when: (role) => !role.getInfo().isAlive(),
  to: RoleAIState.dead,
});
export const UseSkillMonitor = monitor<SkillEvent>({
  events: [SE.roleUseSkill],
  when: (_role, _mind, { skillInfo }) => !skillInfo.isPassive,
  to: RoleAIState.useSkill,
});
export const ManualCtrlMonitor = monitor<CtrlEvent>({
  events: [RE.changeManualCtrl],
  when: (role, _mind, { targetRole, isCtrl }) => isCtrl && targetRole === role,
  to: RoleAIState.manualControl,
});
export const ManualCtrl2IdleMonitor = monitor<CtrlEvent>({
  events: [RE.changeManualCtrl],
  when: (role, _mind, { targetRole, isCtrl }) => !isCtrl && targetRole === role,
  to: RoleAIState.idle,
});
export const BuffForceToIdle = monitor<{ buffState: SceneRoleBuffState }>({
  events: [RE.roleBuffStateChange],
  when: (_role, _mind, { buffState }) => !buffState.canMove(),
  to: RoleAIState.idle,
});
export const Idle2HitMonitor = monitor<DamageInfo>({
  events: [RE.roleDamage],
  when: (_role, _mind, { reason }) => isBlow(reason),
  to: RoleAIState.hit,
});
export const Idle2MoveMonitor = monitor({
  when(role) {
    const state = role.getInfo().getBuffState();
    return state.canMove() && !state.isTeleport();
  },
  to: RoleAIState.move,
});
export const Idle2WinLoseMonitor = monitor({
  when: (_role, { model }) => model.getModel<RecordModelBase>('recordModel')!.hasBattleEnd,
  to: RoleAIState.winLose,
});
/** A second skill may have been started meanwhile: it ends with the last one. */
export const Skill2IdleMonitor = monitor<SkillEvent>({
  events: [SE.roleSkillFinish, SE.roleSkillBroken],
  when: (role, { model }, { skillInfo }) =>
    !skillInfo.isPassive &&
    !model.getModel<SkillModel>('skillModel')!.getRoleUsingSkillInfo(role.getInfo().id),
  to: RoleAIState.idle,
});
/** Near enough to strike. */
export const Move2IdleMonitor = monitor({
  when(role, { model }) {
    const info = role.getInfo();
    const target = model.getModel<RoleModel>('roleModel')!.getAliveRoleById(info.lockTargetId)?.getInfo();
    if (!target) return false;
    const next = model.getModel<SkillModel>('skillModel')!.getRoleNextSkillInfo(info.id);
    if (next) return BattleAttackUtils.checkSkillCanAttack(role, next.skillId, model);
    return BattleAttackUtils.checkCanAttack(info.getPosition(), target.getPosition(), info.attackRange);
  },
  to: RoleAIState.idle,
});
