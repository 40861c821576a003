// State machines for each type of AI: the states with their actions, and the monitors that change them. The first state
// is the initial one, and the first monitor that matches wins.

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
  type RoleStateEntry,
} from './roleStates';

type StateBuilder = (...monitors: RoleMonitor[]) => RoleStateEntry;
const createState =
  (stateCls: RoleStateEntry['stateCls'], actionCls: RoleStateEntry['actionCls']): StateBuilder =>
  (...monitors) => ({ stateCls, actionCls, monitors });

const bornState = createState(AIStateBorn, AIBornAction)(RoleDeadMonitor, ManualCtrlMonitor);
const createIdleState = createState(AIStateIdle, AIIdleAction);
const createMoveState = createState(AIStateMove, AIMoveAction);
/** The role plays the animation for hits while it walks. */
const createMoveStateWithHits = createState(AIStateMove, AISimpleEnemyMoveAction);
const createSkillState = createState(AIStateUseSkill, AIUseSkillAction);
const hitState = createState(AIStateHit, AIHitAction)(RoleDeadMonitor, UseSkillMonitor, ManualCtrlMonitor);
const createManualState = createState(AIStateSkillManualCtrl, AIManualCtrlAction);
const winLoseState = createState(AIStateWinLose, AIWinLoseAction)();
const deadState = createState(AIStateDead, AIDeadAction)();
/** Roles never leave these states. */
const finalStates = [winLoseState, deadState];

/** Stays in place, and attacks enemies within range. Hits interrupt it while it is idle. */
export const StaticRoleAI: RoleStateEntry[] = [
  bornState,
  createIdleState(RoleDeadMonitor, UseSkillMonitor, Idle2HitMonitor, ManualCtrlMonitor),
  createSkillState(RoleDeadMonitor, UseSkillMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  hitState,
  // Dies while a script controls it. The roles below only die when the script releases them.
  createManualState(RoleDeadMonitor, ManualCtrl2IdleMonitor),
  ...finalStates,
];
/** Walks to its enemies. Hits interrupt it while it is idle. */
export const SimpleEnemyAI: RoleStateEntry[] = [
  bornState,
  createIdleState(
    RoleDeadMonitor,
    UseSkillMonitor,
    Idle2MoveMonitor,
    Idle2HitMonitor,
    Idle2WinLoseMonitor,
    ManualCtrlMonitor,
  ),
  createMoveStateWithHits(RoleDeadMonitor, BuffForceToIdle, UseSkillMonitor, ManualCtrlMonitor),
  createSkillState(RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  hitState,
  createManualState(ManualCtrl2IdleMonitor),
  ...finalStates,
];
/** Stays in place. Hits don't interrupt it. */
export const StaticEnemyAI: RoleStateEntry[] = [
  bornState,
  createIdleState(RoleDeadMonitor, UseSkillMonitor, Idle2WinLoseMonitor, ManualCtrlMonitor),
  createSkillState(RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  createManualState(ManualCtrl2IdleMonitor),
  ...finalStates,
];
/** Walks to its enemies. Hits don't interrupt it. */
export const SimpleBossAI: RoleStateEntry[] = [
  bornState,
  createIdleState(RoleDeadMonitor, UseSkillMonitor, Idle2MoveMonitor, Idle2WinLoseMonitor, ManualCtrlMonitor),
  createMoveState(RoleDeadMonitor, BuffForceToIdle, UseSkillMonitor, ManualCtrlMonitor),
  createSkillState(RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  createManualState(ManualCtrl2IdleMonitor),
  ...finalStates,
];

/** States by the role's `aiType`. */
export const STATES_BY_AI_TYPE = new Map<number, RoleStateEntry[]>([
  [AIType.stationary, StaticRoleAI],
  [AIType.walking, SimpleEnemyAI],
  [AIType.stationaryUninterruptible, StaticEnemyAI],
  [AIType.boss, SimpleBossAI],
]);

// All below is unused so far, meant for testing skills. Roles with this AI start idle, and have no state for their death.
export const TestRoleAI: RoleStateEntry[] = [
  createIdleState(UseSkillMonitor, Idle2MoveMonitor, ManualCtrlMonitor),
  createMoveState(BuffForceToIdle, UseSkillMonitor, Move2IdleMonitor, ManualCtrlMonitor),
  createSkillState(Skill2IdleMonitor, ManualCtrlMonitor),
  winLoseState,
  createManualState(ManualCtrl2IdleMonitor),
];
