import type { BattleDispatcher } from '../../core/scene/battleDispatcher';
import type { BattleModel } from '../../core/scene/battleModel';
import type { BattleSceneRole } from '../object/battleSceneRole';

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

/** Whose states they are. */
export interface RoleMind {
  readonly sceneRole: BattleSceneRole | null;
  readonly model: BattleModel;
  readonly dispatcher: BattleDispatcher;
}
