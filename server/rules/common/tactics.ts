// The places of a team that tactics take.

import { Global, Teams } from '../../../src/data/cells';
import { HeroTacticsData } from '../../../src/data/featureData';
import { splitList } from '../../../src/data/tables';
import type { Player } from '../../player/player';
import { counterOf } from './counters';
import { teamOf } from './strength';

/** A place opens when one of its conditions "counter:count" is met. */
export function isSlotOpen(player: Player, place: number): boolean {
  const condition = splitList(HeroTacticsData.heroTacticConstantCfg?.condition)[place];
  return splitList(condition, '|').some((each) => {
    const [type, count] = each.split(':').map(Number);
    return type === -1 || counterOf(player, type) >= count;
  });
}

/** A new tactic joins the team when there is room, and before the player hears that he has it. */
export function addToTeam(player: Player, id: number): void {
  const team = teamOf(player);
  const skillList = team.skillList.filter((each) => each !== 0);
  if (isSlotOpen(player, skillList.length))
    player.set(Teams.at(player.get(Global.team)), { ...team, skillList: [...skillList, id] });
}
