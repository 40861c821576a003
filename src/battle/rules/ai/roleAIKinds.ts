// Which states a role's mind has, what it does in them, and what makes it leave them. The first state is the one it
// begins with.

import type { StateEntry, StateMonitor } from '../../core/ai/stateMachine';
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
} from '../../define/ai/roleActions';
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
} from '../../define/ai/roleMonitors';
import { RoleAIState, type RoleMind } from '../../define/ai/roleStates';

type RoleState = StateEntry<RoleMind>;
const state =
  (type: string, actionCls: RoleState['actionCls']) =>
  (...monitors: StateMonitor<RoleMind>[]): RoleState => ({ type, actionCls, monitors });

const born = state(RoleAIState.born, AIBornAction)(RoleDeadMonitor, ManualCtrlMonitor);
const idle = state(RoleAIState.idle, AIIdleAction);
const move = state(RoleAIState.move, AIMoveAction);
const enemyMove = state(RoleAIState.move, AISimpleEnemyMoveAction);
const useSkill = state(RoleAIState.useSkill, AIUseSkillAction);
const hit = state(RoleAIState.hit, AIHitAction)(RoleDeadMonitor, UseSkillMonitor, ManualCtrlMonitor);
const manual = state(RoleAIState.manualControl, AIManualCtrlAction);
const end = [state(RoleAIState.winLose, AIWinLoseAction)(), state(RoleAIState.dead, AIDeadAction)()];

/** Stands where it was put, and strikes what comes near. */
export const StaticRoleAI: RoleState[] = [
  born,
  idle(RoleDeadMonitor, UseSkillMonitor, Idle2HitMonitor, ManualCtrlMonitor),
  useSkill(RoleDeadMonitor, UseSkillMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  hit,
  manual(RoleDeadMonitor, ManualCtrl2IdleMonitor),
  ...end,
];
/** Walks to its enemies; a blow stops it only when it stands. */
export const SimpleEnemyAI: RoleState[] = [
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
export const StaticEnemyAI: RoleState[] = [
  born,
  idle(RoleDeadMonitor, UseSkillMonitor, Idle2WinLoseMonitor, ManualCtrlMonitor),
  useSkill(RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  manual(ManualCtrl2IdleMonitor),
  ...end,
];
/** Nothing stops it. */
export const SimpleBossAI: RoleState[] = [
  born,
  idle(RoleDeadMonitor, UseSkillMonitor, Idle2MoveMonitor, Idle2WinLoseMonitor, ManualCtrlMonitor),
  move(RoleDeadMonitor, BuffForceToIdle, UseSkillMonitor, ManualCtrlMonitor),
  useSkill(RoleDeadMonitor, Skill2IdleMonitor, ManualCtrlMonitor),
  manual(ManualCtrl2IdleMonitor),
  ...end,
];
/** For trying out skills: it neither arrives nor dies. No role of the game has it. */
export const TestRoleAI: RoleState[] = [
  idle(UseSkillMonitor, Idle2MoveMonitor, ManualCtrlMonitor),
  move(BuffForceToIdle, UseSkillMonitor, Move2IdleMonitor, ManualCtrlMonitor),
  useSkill(Skill2IdleMonitor, ManualCtrlMonitor),
  end[0],
  manual(ManualCtrl2IdleMonitor),
];

/** By the role's `aiType`. */
export const ROLE_AI_KINDS = new Map<number, RoleState[]>([
  [1, StaticRoleAI],
  [2, SimpleEnemyAI],
  [3, StaticEnemyAI],
  [4, SimpleBossAI],
]);
