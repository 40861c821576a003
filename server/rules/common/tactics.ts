// Tactic slots of the team.

import { HeroTacticsData } from '../../../src/data/featureData';
import { PlayerValues, Teams } from '../../../src/data/storedValues';
import { splitList } from '../../../src/data/tables';
import type { Player } from '../../player/player';
import { counterOf } from './counters';
import { teamOf } from './strength';

/** Counter type in the condition of slots that are open from the start. */
const NO_COUNTER = -1;

/** Returns true if one of the slot's conditions of the form "counter:count" is met. */
export function isSlotOpen(player: Player, slot: number): boolean {
  const condition = splitList(HeroTacticsData.heroTacticConstantCfg?.condition)[slot];
  return splitList(condition, '|').some((alternative) => {
    const [type, count] = alternative.split(':').map(Number);
    return type === NO_COUNTER || counterOf(player, type) >= count;
  });
}

/**
 * Adds a new tactic to the team if a slot is free. Call it before saving the tactic, because the client needs
 * the team first.
 */
export function addToTeam(player: Player, id: number): void {
  const team = teamOf(player);
  const skillList = team.skillList.filter((skillId) => skillId !== 0);
  if (isSlotOpen(player, skillList.length))
    player.set(Teams.byId(player.get(PlayerValues.selectedTeam)), { ...team, skillList: [...skillList, id] });
}
