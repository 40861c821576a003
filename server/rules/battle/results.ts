// The end of a battle: the answer comes at once, the verdict when the battle has been repeated.

import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { Global } from '../../../src/data/cells';
import { NO_WINNER } from '../../../src/data/levelData';
import { ModeType } from '../../../src/data/modeType';
import type { GZipInfoData } from '../../../src/protocol/records/gzipInfoData';
import { logError } from '../../log';
import { Code, checkCount, type Rules, refuse } from '../../net/rules';
import type { Deal, Turn } from '../../net/turn';
import type { BattleState } from '../../player/player';
import { followBattle, isJudged, judgeBattle } from './judge';
import { endLevel } from './levelEnd';
import { keepEnded, paramOf, soonestEnd } from './open';
import type { TrueEnd } from './repeatedBattle';
import { endFloor } from './tower';

type Verdict = Omit<NonNullable<BattleState['verdict']>, 'doubled'>;
const VOID: Verdict = { rewards: '', winCamp: NO_WINNER };

function tell({ player, world }: Turn, battleId: number, { rewards, winCamp }: Verdict): void {
  world.push(player.uid, 'on_PushBattleEnd', { battleId, rewards, winCamp });
}

/** Paid once, however often the end is sent. */
export function endBattle(turn: Deal, param: BattleEnterParam, end: TrueEnd): void {
  const { battle } = turn.player.profile;
  if (battle?.id !== param.battleId || battle.verdict) return;
  const rewards = param.modeType === ModeType.tower ? endFloor(turn, end) : endLevel(turn, param, end);
  battle.verdict = { rewards, winCamp: end.winCampId };
  tell(turn, battle.id, battle.verdict);
}

function battleOf(end: GZipInfoData): number {
  try {
    return checkCount(JSON.parse(end.getJsonStr()!).battleId);
  } catch {
    return refuse('the end of no battle', Code.BAD_REQUEST);
  }
}

export const resultRules = {
  PveBattleEnd(turn, { fightEndParam }) {
    const { player, world } = turn;
    const battleId = battleOf(fightEndParam);
    const { battle } = player.profile;
    const param = paramOf(turn);
    // Another page of the player may have begun the next one.
    if (battle?.id !== battleId || !param) {
      const known = battle?.before?.id === battleId ? battle.before.verdict : undefined;
      const verdict = known ?? VOID;
      tell(turn, battleId, verdict);
      return { rewards: verdict.rewards };
    }
    player.set(Global.battle, null);
    if (battle.verdict) {
      tell(turn, battleId, battle.verdict);
      return { rewards: battle.verdict.rewards };
    }
    keepEnded(turn, param, fightEndParam);
    const { uid } = player;
    if (!isJudged(uid))
      judgeBattle({ uid, param, record: fightEndParam.getBa() ?? new Uint8Array() }, soonestEnd(turn, param))
        .then((end) =>
          world.act(uid, 'end of the battle', (later) =>
            end ? endBattle(later, param, end) : tell(later, battleId, VOID),
          ),
        )
        .catch((error) => logError('end of a battle', error, `${battleId} of player ${uid}`));
    return { rewards: '' };
  },
  /** Long battles are repeated while they are played. */
  PveBattlePartVerify(turn, { battleId, endParam }) {
    const param = paramOf(turn);
    if (param?.battleId !== battleId || turn.player.profile.battle!.verdict) refuse('no such battle');
    followBattle({ uid: turn.player.uid, param, record: endParam.getBa() ?? new Uint8Array() });
  },
} satisfies Rules;
