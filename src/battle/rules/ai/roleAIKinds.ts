// Which states a role's mind has, what it does in them, and what makes it leave them. The first state is the one it
// begins with.

import type { StateEntry } from '../../core/states/stateMachine';
import { AIType } from '../../define/info/roleRecord';
import {
  AIBornAction,
  AIDeadAction,
  AIHitAction,
  AIIdleAction,
  AIManualCtrlAction,
  AIMoveAction,
  AISimpleEnemyMoveAction,
  AIUseSkillAction,
  AIWinLoseAction,
} from './roleActions';
import {
  BuffForceToIdle,
  Idle2HitMonitor,
  Idle2MoveMonitor,
  Idle2WinLoseMonitor,
  ManualCtrl2IdleMonitor,
  ManualCtrlMonitor,
  Move2IdleMonitor,
  RoleDeadMonitor,
  type RoleMonitor,
  Skill2IdleMonitor,
  UseSkillMonitor,
} from './roleMonitors';
import {
  AIStateBorn,
  AIStateDead,
  AIStateHit,
  AIStateIdle,
  AIStateMove,
  AIStateSkillManualCtrl,
  AIStateUseSkill,
  AIStateWinLose,
} from './roleStates';

type StateOf = (...monitors: RoleMonitor[]) => StateEntry;
const state =
  (stateCls: StateEntry['stateCls'], actionCls: StateEntry['actionCls']): StateOf =>
  (...monitors) => ({ stateCls, actionCls, monitors });

const born = state(AIStateBorn, AIBornAction)(RoleDeadMonitor, ManualCtrlMonitor);
const idle = state(AIStateIdle, AIIdleAction);
const move = state(AIStateMove, AIMoveAction);
const enemyMove = state(AIStateMove, AISimpleEnemyMoveAction);
const useSkill = state(AIStateUseSkill, AIUseSkillAction);
const hit = state(AIStateHit, AIHitAction)(RoleDeadMonitor, UseSkillMonitor, ManualCtrlMonitor);
const manual = state(AIStateSkillManualCtrl, AIManualCtrlAction);
const end = [state(AIStateWinLose, AIWinLoseAction)(), state(AIStateDead, AIDeadAction)()];

/** Stands where it was put, and strikes what comes near. */
export const StaticRoleAI: StateEntry[] = [
  born,
  idle(RoleDeadMonitor, UseSkillMonitor, Idle2HitMonitor, ManualCtrlMonitor),
  useSkill(RoleDeadMonitor, UseSkillMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  hit,
  manual(RoleDeadMonitor, ManualCtrl2IdleMonitor),
  ...end,
];
/** Walks to its enemies; a blow stops it only when it stands. */
export const SimpleEnemyAI: StateEntry[] = [
  born,
  idle(
    RoleDeadMonitor,
    UseSkillMonitor,
    Idle2MoveMonitor,
    Idle2HitMonitor,
    Idle2WinLoseMonitor,
    ManualCtrlMonitor,
  ),
  enemyMove(RoleDeadMonitor, BuffForceToIdle, UseSkillMonitor, ManualCtrlMonitor),
  useSkill(RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  hit,
  manual(ManualCtrl2IdleMonitor),
  ...end,
];
/** Stands where it was put; no blow stops it. */
export const StaticEnemyAI: StateEntry[] = [
  born,
  idle(RoleDeadMonitor, UseSkillMonitor, Idle2WinLoseMonitor, ManualCtrlMonitor),
  useSkill(RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  manual(ManualCtrl2IdleMonitor),
  ...end,
];
/** Walks to its enemies; no blow stops it. */
export const SimpleBossAI: StateEntry[] = [
  born,
  idle(RoleDeadMonitor, UseSkillMonitor, Idle2MoveMonitor, Idle2WinLoseMonitor, ManualCtrlMonitor),
  move(RoleDeadMonitor, BuffForceToIdle, UseSkillMonitor, ManualCtrlMonitor),
  useSkill(RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  manual(ManualCtrl2IdleMonitor),
  ...end,
];

/** By the role's `aiType`. */
export const ROLE_AI_KINDS = new Map<number, StateEntry[]>([
  [AIType.stands, StaticRoleAI],
  [AIType.walks, SimpleEnemyAI],
  [AIType.standsFirm, StaticEnemyAI],
  [AIType.boss, SimpleBossAI],
]);

// Unused so far: for trying out skills. A role with this mind neither arrives nor dies.
export const TestRoleAI: StateEntry[] = [
  idle(UseSkillMonitor, Idle2MoveMonitor, ManualCtrlMonitor),
  move(BuffForceToIdle, UseSkillMonitor, Move2IdleMonitor, ManualCtrlMonitor),
  useSkill(Skill2IdleMonitor, ManualCtrlMonitor),
  end[0],
  manual(ManualCtrl2IdleMonitor),
];
