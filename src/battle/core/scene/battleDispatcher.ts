import { AppEventDispatcher } from '../../../base/events';
import type { TriggerBtnInfo } from '../record/recordModelBase';

/** What is told on the dispatcher of a battle, with its data. The game adds its own events where it names them. */
export interface BattleEvents {
  CE_tickEvent: null;
  CE_extTickEvent: null;
  CE_viewTickEvent: null;
  CE_extViewTickEvent: null;
  CE_tickTypeChange: null;
  /** Presses of players tell their `userUID`, recorded ones have none. */
  BUCE_tryTriggerBtn: TriggerBtnInfo & { userUID?: number };
  BUCE_triggerBtnSucc: TriggerBtnInfo;
  BUCE_tryUseUltiSkill: { roleId: number };
}

export class BattleDispatcher extends AppEventDispatcher {
  declare readonly fires: BattleEvents;
}
