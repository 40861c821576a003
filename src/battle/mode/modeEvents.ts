// Events of the modes with houses, waves and cards.

export const HOUSE_ADDED = 'RME_houseAdded';
/** { refreshCfg, warnType } */
export const BOSS_ABOUT_TO_COME = 'PME_pveBossAboutToRefresh';
/** { skillId, param } */
export const USE_LEADER_SKILL = 'SE_useLeaderSkill';
export const HEROES_MOVED = 'BattleHeroEvent_refresh_hero';

export const RogueEvents = {
  /** A picked card does something: CardEffectNotice. */
  effect: 'BattleRogueEvent_add_rogue_effect',
  /** An offer: RogueEvent. */
  offer: 'BattleRogueEvent_trigger_rouge',
  /** The same offer with other cards. */
  refreshed: 'battlerogueevent_trigger_rouge_refresh_card',
  /** How many offers the dice will show. */
  dice: 'BattleRogueEvent_play_rogue_num',
} as const;

/** How a battle ends: 1 the player has won, 2 lost, -1 broken off, which counts as lost. */
export interface EndNotice {
  endNow: boolean;
  result: number;
}
