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

const bornState: RoleStateEntry = {
  stateCls: AIStateBorn,
  actionCls: AIBornAction,
  monitors: [RoleDeadMonitor, ManualCtrlMonitor],
};
const hitState: RoleStateEntry = {
  stateCls: AIStateHit,
  actionCls: AIHitAction,
  monitors: [RoleDeadMonitor, UseSkillMonitor, ManualCtrlMonitor],
};
// Roles never leave these two states.
const winLoseState: RoleStateEntry = { stateCls: AIStateWinLose, actionCls: AIWinLoseAction };
const deadState: RoleStateEntry = { stateCls: AIStateDead, actionCls: AIDeadAction };

// The other states have different monitors in each machine.
const idle = { stateCls: AIStateIdle, actionCls: AIIdleAction };
const move = { stateCls: AIStateMove, actionCls: AIMoveAction };
/** The role plays the animation for hits while it walks. */
const moveWithHits = { stateCls: AIStateMove, actionCls: AISimpleEnemyMoveAction };
const useSkill = { stateCls: AIStateUseSkill, actionCls: AIUseSkillAction };
const manualControl = { stateCls: AIStateSkillManualCtrl, actionCls: AIManualCtrlAction };

/** Stays in place, and attacks enemies within range. Hits interrupt it while it is idle. */
export const StaticRoleAI: RoleStateEntry[] = [
  bornState,
  { ...idle, monitors: [RoleDeadMonitor, UseSkillMonitor, Idle2HitMonitor, ManualCtrlMonitor] },
  { ...useSkill, monitors: [RoleDeadMonitor, UseSkillMonitor, Skill2IdleMonitor, ManualCtrlMonitor] },
  hitState,
  // Dies while a script controls it. The roles below only die when the script releases them.
  { ...manualControl, monitors: [RoleDeadMonitor, ManualCtrl2IdleMonitor] },
  winLoseState,
  deadState,
];
/** Walks to its enemies. Hits interrupt it while it is idle. */
export const SimpleEnemyAI: RoleStateEntry[] = [
  bornState,
  {
    ...idle,
    monitors: [
      RoleDeadMonitor,
      UseSkillMonitor,
      Idle2MoveMonitor,
      Idle2HitMonitor,
      Idle2WinLoseMonitor,
      ManualCtrlMonitor,
    ],
  },
  { ...moveWithHits, monitors: [RoleDeadMonitor, BuffForceToIdle, UseSkillMonitor, ManualCtrlMonitor] },
  { ...useSkill, monitors: [RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor] },
  hitState,
  { ...manualControl, monitors: [ManualCtrl2IdleMonitor] },
  winLoseState,
  deadState,
];
/** Stays in place. Hits don't interrupt it. */
export const StaticEnemyAI: RoleStateEntry[] = [
  bornState,
  { ...idle, monitors: [RoleDeadMonitor, UseSkillMonitor, Idle2WinLoseMonitor, ManualCtrlMonitor] },
  { ...useSkill, monitors: [RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor] },
  { ...manualControl, monitors: [ManualCtrl2IdleMonitor] },
  winLoseState,
  deadState,
];
/** Walks to its enemies. Hits don't interrupt it. */
export const SimpleBossAI: RoleStateEntry[] = [
  bornState,
  {
    ...idle,
    monitors: [RoleDeadMonitor, UseSkillMonitor, Idle2MoveMonitor, Idle2WinLoseMonitor, ManualCtrlMonitor],
  },
  { ...move, monitors: [RoleDeadMonitor, BuffForceToIdle, UseSkillMonitor, ManualCtrlMonitor] },
  { ...useSkill, monitors: [RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor] },
  { ...manualControl, monitors: [ManualCtrl2IdleMonitor] },
  winLoseState,
  deadState,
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
  { ...idle, monitors: [UseSkillMonitor, Idle2MoveMonitor, ManualCtrlMonitor] },
  { ...move, monitors: [BuffForceToIdle, UseSkillMonitor, Move2IdleMonitor, ManualCtrlMonitor] },
  { ...useSkill, monitors: [Skill2IdleMonitor, ManualCtrlMonitor] },
  winLoseState,
  { ...manualControl, monitors: [ManualCtrl2IdleMonitor] },
];
