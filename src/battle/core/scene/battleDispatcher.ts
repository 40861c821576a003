import { AppEventDispatcher } from '../../../base/events';
import type { PlayerInput } from '../record/recordModelBase';

/** Events of the battle dispatcher with their data. The game adds its own by declaration merging. */
export interface BattleEvents {
  CE_tickEvent: null;
  /** Replaces `CE_tickEvent` for clocks that don't drive the rules. */
  CE_extTickEvent: null;
  CE_viewTickEvent: null;
  CE_extViewTickEvent: null;
  CE_tickTypeChange: null;
  /** `userUID` is only set by `UserCtlModelBase`. */
  BUCE_tryTriggerBtn: PlayerInput & { userUID?: number };
  BUCE_triggerBtnSucc: PlayerInput;
  BUCE_tryUseUltiSkill: { roleId: number };
}

export class BattleDispatcher extends AppEventDispatcher {
  declare readonly eventTypes: BattleEvents;
}
