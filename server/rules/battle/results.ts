// The end of a battle: the answer comes at once, the verdict when the battle has been repeated.

import type { BattleEnterParam } from '../../../src/game/battle/define/enterParam';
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

type Verdict = Omit<NonNullable<BattleState['verdict']>, 'doubled'>;
/** "player:battle" */
const judged = new Set<string>();

function tell({ player, world }: Turn, battleId: number, { rewards, winCamp }: Verdict): void {
  world.push(player.uid, 'on_PushBattleEnd', { battleId, rewards, winCamp });
}

/** Paid once, however often the end is sent. */
function close(turn: Turn, param: BattleEnterParam, end: EndParam): void {
  const { battle } = turn.player.profile;
  const { battleId: id, modeType } = param;
  const isLast = battle?.id === id;
  if (isLast && battle.verdict) return;
  const rewards = modeType === ModeType.tower ? endFloor(turn, end) : endLevel(turn, param, end);
  const verdict = { rewards, winCamp: end.winCampId };
  // A player who did not wait may be in the next battle already.
  if (isLast) battle.verdict = verdict;
  tell(turn, id, verdict);
}

export const resultRules: Rules = {
  PveBattleEnd(turn, { fightEndParam }) {
    const { player, world } = turn;
    const { battle } = player.profile;
    const param = paramOf(turn);
    if (!battle || !param) refuse('there is no battle');
    if (battle.verdict) {
      tell(turn, battle.id, battle.verdict);
      return { rewards: battle.verdict.rewards };
    }
    const { uid } = player;
    const key = `${uid}:${battle.id}`;
    if (!judged.has(key)) {
      judged.add(key);
      judgeBattle(param, fightEndParam.getBa() ?? new Uint8Array())
        .then((end) => {
          if (end) world.act(uid, 'end of the battle', (later) => close(later, param, end));
        })
        .catch((error) => logError(`end of battle ${key}`, error))
        .finally(() => judged.delete(key));
    }
    return { rewards: '' };
  },
  /** What is sent on the way is not needed: the end tells everything. */
  PveBattlePartVerify() {},
};
