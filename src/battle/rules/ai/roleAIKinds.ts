// State machines for each type of AI: the states, their actions, and the monitors that change the state. The first
// state is the initial one.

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

type StateBuilder = (...monitors: RoleMonitor[]) => StateEntry;
const createState =
  (stateCls: StateEntry['stateCls'], actionCls: StateEntry['actionCls']): StateBuilder =>
  (...monitors) => ({ stateCls, actionCls, monitors });

const born = createState(AIStateBorn, AIBornAction)(RoleDeadMonitor, ManualCtrlMonitor);
const idle = createState(AIStateIdle, AIIdleAction);
const move = createState(AIStateMove, AIMoveAction);
const enemyMove = createState(AIStateMove, AISimpleEnemyMoveAction);
const useSkill = createState(AIStateUseSkill, AIUseSkillAction);
const hit = createState(AIStateHit, AIHitAction)(RoleDeadMonitor, UseSkillMonitor, ManualCtrlMonitor);
const manual = createState(AIStateSkillManualCtrl, AIManualCtrlAction);
const finalStates = [
  createState(AIStateWinLose, AIWinLoseAction)(),
  createState(AIStateDead, AIDeadAction)(),
];

/** Stays in place, and attacks enemies within range. Hits interrupt it while it is idle. */
export const StaticRoleAI: StateEntry[] = [
  born,
  idle(RoleDeadMonitor, UseSkillMonitor, Idle2HitMonitor, ManualCtrlMonitor),
  useSkill(RoleDeadMonitor, UseSkillMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  hit,
  manual(RoleDeadMonitor, ManualCtrl2IdleMonitor),
  ...finalStates,
];
/** Walks to its enemies. Hits interrupt it while it is idle. */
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
  ...finalStates,
];
/** Stays in place. Hits don't interrupt it. */
export const StaticEnemyAI: StateEntry[] = [
  born,
  idle(RoleDeadMonitor, UseSkillMonitor, Idle2WinLoseMonitor, ManualCtrlMonitor),
  useSkill(RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  manual(ManualCtrl2IdleMonitor),
  ...finalStates,
];
/** Walks to its enemies. Hits don't interrupt it. */
export const SimpleBossAI: StateEntry[] = [
  born,
  idle(RoleDeadMonitor, UseSkillMonitor, Idle2MoveMonitor, Idle2WinLoseMonitor, ManualCtrlMonitor),
  move(RoleDeadMonitor, BuffForceToIdle, UseSkillMonitor, ManualCtrlMonitor),
  useSkill(RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  manual(ManualCtrl2IdleMonitor),
  ...finalStates,
];

/** States by the role's `aiType`. */
export const ROLE_AI_KINDS = new Map<number, StateEntry[]>([
  [AIType.stands, StaticRoleAI],
  [AIType.walks, SimpleEnemyAI],
  [AIType.standsFirm, StaticEnemyAI],
  [AIType.boss, SimpleBossAI],
]);

// All below is unused so far, kept for testing skills. Roles with this AI have no states for their birth and death.
export const TestRoleAI: StateEntry[] = [
  idle(UseSkillMonitor, Idle2MoveMonitor, ManualCtrlMonitor),
  move(BuffForceToIdle, UseSkillMonitor, Move2IdleMonitor, ManualCtrlMonitor),
  useSkill(Skill2IdleMonitor, ManualCtrlMonitor),
  finalStates[0],
  manual(ManualCtrl2IdleMonitor),
];
