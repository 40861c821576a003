import type { BattleDispatcher } from '../../core/scene/battleDispatcher';
import type { BattleModel } from '../../core/scene/battleModel';
import { AIStateMachine } from '../../core/states/stateMachine';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { STATES_BY_AI_TYPE } from './roleAITypes';
import type { RoleAIContext, RoleStateEntry } from './roleStates';

/** AI of a role. It is reused for another role after the first one has left the field. */
export class BattleRoleAI implements RoleAIContext {
  sceneRole: BattleSceneRole | null = null;
  private readonly _stateMachine = new AIStateMachine();

  constructor(
    readonly aiType: number,
    readonly model: BattleModel,
    readonly dispatcher: BattleDispatcher,
    states: RoleStateEntry[],
  ) {
    this._stateMachine.initState(states);
  }
  bind(sceneRole: BattleSceneRole): void {
    this.sceneRole = sceneRole;
    this._stateMachine.resetStateMachine(this);
  }
  start(): void {
    this._stateMachine.start();
  }
  stop(): void {
    this._stateMachine.stop();
  }
  unbind(): void {
    this.stop();
    this.sceneRole = null;
    this._stateMachine.resetStateMachine(null);
  }
  tick(dt: number): void {
    this._stateMachine.tick(dt);
  }
  dispose(): void {
    this._stateMachine.dispose();
  }

  // All below is unused so far, meant for callers that need the role's current state.
  get stateType(): string | undefined {
    return this._stateMachine.curActiveState?.stateType;
  }
}

export const BattleRoleAIFactory = {
  buildRoleAI(aiType: number, model: BattleModel, dispatcher: BattleDispatcher): BattleRoleAI | null {
    const states = STATES_BY_AI_TYPE.get(aiType);
    return states ? new BattleRoleAI(aiType, model, dispatcher, states) : null;
  },
};
