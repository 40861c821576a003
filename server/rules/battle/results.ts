// The end of a battle: the answer comes at once, the verdict when the battle has been repeated.

import { ModeType } from '../../../src/game/battle/mode/pveCommands';
import { logError } from '../../log';
import { type Rules, refuse } from '../../net/rules';
import type { Turn } from '../../net/turn';
import type { BattleState } from '../../player/player';
import { judgeBattle } from './judge';
import { endLevel } from './levelEnd';
import { paramOf } from './open';
import type { EndParam } from './referee';
import { endFloor } from './tower';

type Verdict = NonNullable<BattleState['verdict']>;
const judged = new Set<number>();

function tell({ player, world }: Turn, battleId: number, verdict: Verdict): void {
  const { rewards, winCamp } = verdict;
  world.push(player.uid, 'on_PushBattleEnd', { battleId, rewards, winCamp });
}

/** Paid once, however often the end is sent. */
function close(turn: Turn, id: number, end: EndParam): void {
  const { battle } = turn.player.profile;
  const param = paramOf(turn);
  if (battle?.id !== id || battle.verdict || !param) return;
  const rewards = battle.mode === ModeType.tower ? endFloor(turn, end) : endLevel(turn, param, end);
  battle.verdict = { rewards, winCamp: end.winCampId };
  tell(turn, id, battle.verdict);
}

export const resultRules: Rules = {
  PveBattleEnd(turn, { fightEndParam }) {
    const { player, world } = turn;
    const { battle } = player.profile;
    const param = paramOf(turn);
    if (!battle || !param) refuse('there is no battle');
    const { uid } = player;
    if (battle.verdict) {
      tell(turn, battle.id, battle.verdict);
      return { rewards: battle.verdict.rewards };
    }
    if (!judged.has(uid)) {
      judged.add(uid);
      judgeBattle(param, fightEndParam.getBa() ?? new Uint8Array())
        .then((end) => {
          if (end) world.act(uid, 'end of the battle', (later) => close(later, battle.id, end));
        })
        .catch((error) => logError(`end of battle ${battle.id} of player ${uid}`, error))
        .finally(() => judged.delete(uid));
    }
    return { rewards: '' };
  },
  /** What is sent on the way is not needed: the end tells everything. */
  PveBattlePartVerify() {},
};
