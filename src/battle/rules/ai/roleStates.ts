import type { BattleDispatcher } from '../../core/scene/battleDispatcher';
import type { BattleModel } from '../../core/scene/battleModel';
import {
  AIStateActionBase,
  AIStateBase,
  type AIStateMachine,
  type StateEntry,
} from '../../core/states/stateMachine';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';

export const RoleAIState = {
  born: 'STATE_BORN',
  idle: 'STATE_IDLE',
  move: 'STATE_MOVE',
  useSkill: 'STATE_USE_SKILL',
  hit: 'STATE_HIT',
  manualControl: 'STATE_MANUAL_CONTROL',
  winLose: 'STATE_WINLOSE',
  dead: 'STATE_DEAD',
} as const;

/** The AI that a state belongs to. */
export interface RoleAIContext {
  readonly sceneRole: BattleSceneRole | null;
  readonly model: BattleModel;
  readonly dispatcher: BattleDispatcher;
}

/** State of a role's AI, such as idle, moving or dead. */
export class AIRoleStateBase extends AIStateBase {
  private _context: RoleAIContext | null = null;

  /** Sets the AI, or null when the AI loses its role. */
  override setParam(context: RoleAIContext | null): void {
    this._context = context;
  }
  get sceneRole(): BattleSceneRole | null {
    return this._context?.sceneRole ?? null;
  }
  get model(): BattleModel {
    return this._context!.model;
  }
  get dispatcher(): BattleDispatcher {
    return this._context!.dispatcher;
  }
}

export class AIRoleStateActionBase extends AIStateActionBase<AIRoleStateBase> {
  /** The state that this action belongs to. */
  protected get roleState(): AIRoleStateBase {
    return this.state;
  }
}

export type RoleStateEntry = StateEntry<AIRoleStateBase>;

type RoleStateClass = new (machine: AIStateMachine) => AIRoleStateBase;

/** Creates a class, because the state machine creates the states itself. */
const createStateClass = (id: string): RoleStateClass =>
  class extends AIRoleStateBase {
    constructor(machine: AIStateMachine) {
      super(id, machine);
    }
  };

export const AIStateBorn = createStateClass(RoleAIState.born);
export const AIStateIdle = createStateClass(RoleAIState.idle);
export const AIStateMove = createStateClass(RoleAIState.move);
export const AIStateUseSkill = createStateClass(RoleAIState.useSkill);
export const AIStateHit = createStateClass(RoleAIState.hit);
export const AIStateSkillManualCtrl = createStateClass(RoleAIState.manualControl);
export const AIStateWinLose = createStateClass(RoleAIState.winLose);
export const AIStateDead = createStateClass(RoleAIState.dead);
