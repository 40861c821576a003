import type { BattleDispatcher } from '../../core/scene/battleDispatcher';
import type { BattleModel } from '../../core/scene/battleModel';
import { AIStateActionBase, AIStateBase, type AIStateMachine } from '../../core/states/stateMachine';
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

/** The mind that a state belongs to. */
export interface RoleMind {
  readonly sceneRole: BattleSceneRole | null;
  readonly model: BattleModel;
  readonly dispatcher: BattleDispatcher;
}

export class AIRoleStateBase extends AIStateBase {
  private _mind: RoleMind | null = null;

  /** Gets the mind that the state belongs to, and null when the mind loses its role. */
  override setParam(mind: RoleMind | null): void {
    this._mind = mind;
  }
  get sceneRole(): BattleSceneRole | null {
    return this._mind?.sceneRole ?? null;
  }
  get model(): BattleModel {
    return this._mind!.model;
  }
  get dispatcher(): BattleDispatcher {
    return this._mind!.dispatcher;
  }
}

export class AIRoleStateActionBase extends AIStateActionBase<AIRoleStateBase> {
  protected get roleState(): AIRoleStateBase {
    return this.state;
  }
}

type RoleStateClass = new (machine: AIStateMachine) => AIRoleStateBase;

const stateOf = (id: string): RoleStateClass =>
  class extends AIRoleStateBase {
    constructor(machine: AIStateMachine) {
      super(id, machine);
    }
  };

export const AIStateBorn = stateOf(RoleAIState.born);
export const AIStateIdle = stateOf(RoleAIState.idle);
export const AIStateMove = stateOf(RoleAIState.move);
export const AIStateUseSkill = stateOf(RoleAIState.useSkill);
export const AIStateHit = stateOf(RoleAIState.hit);
export const AIStateSkillManualCtrl = stateOf(RoleAIState.manualControl);
export const AIStateWinLose = stateOf(RoleAIState.winLose);
export const AIStateDead = stateOf(RoleAIState.dead);
