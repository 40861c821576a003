// The end of a battle: the answer comes at once, the verdict when the battle has been repeated, also by the next server.

import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { Global } from '../../../src/data/cells';
import { NO_WINNER } from '../../../src/data/levelData';
import { ModeType } from '../../../src/data/modeType';
import type { GZipInfoData } from '../../../src/protocol/records/gzipInfoData';
import { logError } from '../../log';
import { Code, checkCount, type Rules, refuse } from '../../net/rules';
import type { Deal, Turn, World } from '../../net/turn';
import type { BattleState } from '../../player/player';
import { followBattle, isJudged, judgeBattle } from './judge';
import { endLevel } from './levelEnd';
import { forgetEnd, keepEnd, keptEnd, paramOf, playersWithEnd, soonestEnd } from './open';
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

function judgeEnd(turn: Turn): void {
  const { player, world } = turn;
  const { uid } = player;
  const param = paramOf(turn);
  const record = keptEnd(turn);
  if (!param || !record || player.profile.battle!.verdict) return;
  judgeBattle({ uid, param, record }, soonestEnd(turn, param))
    .then((end) =>
      world.act(uid, 'end of the battle', (later) => {
        forgetEnd(later);
        if (end) endBattle(later, param, end);
        else tell(later, param.battleId, VOID);
      }),
    )
    .catch((error) => logError('end of a battle', error, `${param.battleId} of player ${uid}`));
}
/** What was answered is a promise: the battles that the last server could not judge any more are judged at the start. */
export function judgeLeftEnds(world: World): void {
  for (const uid of playersWithEnd(world)) world.act(uid, 'battle of the last server', judgeEnd);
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
    const { player } = turn;
    const battleId = battleOf(fightEndParam);
    const { battle } = player.profile;
    const param = paramOf(turn);
    // Another page of the player may have begun the next one.
    if (battle?.id !== battleId || !param) {
      if (battle && battleId < battle.id - 1) refuse('nobody remembers that battle');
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
    if (!isJudged(player.uid)) {
      keepEnd(turn, fightEndParam);
      judgeEnd(turn);
    }
    return { rewards: '' };
  },
  /** Long battles are repeated while they are played. */
  PveBattlePartVerify(turn, { battleId, endParam }) {
    const param = paramOf(turn);
    if (param?.battleId !== battleId || turn.player.profile.battle!.verdict) refuse('no such battle');
    followBattle({ uid: turn.player.uid, param, record: endParam.getBa() ?? new Uint8Array() });
  },
} satisfies Rules;
