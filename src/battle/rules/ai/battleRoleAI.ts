import { AIStateMachine, type StateEntry } from '../../core/ai/stateMachine';
import type { BattleDispatcher } from '../../core/scene/battleDispatcher';
import type { BattleModel } from '../../core/scene/battleModel';
import type { RoleMind } from '../../define/ai/roleStates';
import type { BattleSceneRole } from '../../define/object/battleSceneRole';
import { ROLE_AI_KINDS } from './roleAIKinds';

/** The mind of one role at a time. */
export class BattleRoleAI implements RoleMind {
  sceneRole: BattleSceneRole | null = null;
  private readonly _machine: AIStateMachine<RoleMind>;

  constructor(
    readonly aiType: number,
    readonly model: BattleModel,
    readonly dispatcher: BattleDispatcher,
    states: StateEntry<RoleMind>[],
  ) {
    this._machine = new AIStateMachine(states);
  }
  get stateType(): string | undefined {
    return this._machine.stateType;
  }
  bind(sceneRole: BattleSceneRole): void {
    this.sceneRole = sceneRole;
    this._machine.reset(this);
  }
  start(): void {
    this._machine.start();
  }
  stop(): void {
    this._machine.stop();
  }
  unbind(): void {
    this._machine.reset(null);
    this.sceneRole = null;
  }
  tick(dt: number): void {
    this._machine.tick(dt);
  }
}

export const BattleRoleAIFactory = {
  buildRoleAI(aiType: number, model: BattleModel, dispatcher: BattleDispatcher): BattleRoleAI | null {
    const states = ROLE_AI_KINDS.get(aiType);
    return states ? new BattleRoleAI(aiType, model, dispatcher, states) : null;
  },
};
