// The end of a battle: the answer comes at once, the verdict when the battle has been repeated, also by the next server.

import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { Global } from '../../../src/data/cells';
import { NO_WINNER } from '../../../src/data/levelData';
import { ModeType } from '../../../src/data/modeType';
import type { GZipInfoData } from '../../../src/protocol/records/gzipInfoData';
import { logError } from '../../log';
import type { RequestContext, TransactionContext, World } from '../../net/requestContext';
import { Code, checkCount, type Rules, refuse } from '../../net/rules';
import type { BattleState } from '../../player/player';
import type { VerifiedEnd } from './battleReplay';
import { endLevel } from './levelEnd';
import { deleteEnd, earliestEnd, findPendingEnd, paramOf, playersWithEnd, saveEnd } from './open';
import { endFloor } from './tower';
import { isVerifying, replayPartially, verifyBattle } from './verifyPool';

type Verdict = Omit<NonNullable<BattleState['verdict']>, 'doubled'>;
const VOID_VERDICT: Verdict = { rewards: '', winCamp: NO_WINNER };

function pushVerdict(
  { player, world }: RequestContext,
  battleId: number,
  { rewards, winCamp }: Verdict,
): void {
  world.push(player.uid, 'on_PushBattleEnd', { battleId, rewards, winCamp });
}

/** Paid once, however often the end is sent. */
export function endBattle(context: TransactionContext, param: BattleEnterParam, end: VerifiedEnd): void {
  const { battle } = context.player.profile;
  if (battle?.id !== param.battleId || battle.verdict) return;
  const rewards = param.modeType === ModeType.tower ? endFloor(context, end) : endLevel(context, param, end);
  battle.verdict = { rewards, winCamp: end.winCampId };
  pushVerdict(context, battle.id, battle.verdict);
}

function verifyEnd(context: RequestContext): void {
  const { player, world } = context;
  const { uid } = player;
  const param = paramOf(context);
  const record = findPendingEnd(context);
  if (!param || !record || player.profile.battle!.verdict) return;
  verifyBattle({ uid, param, record }, earliestEnd(context, param))
    .then((end) =>
      world.runForPlayer(uid, 'end of the battle', (later) => {
        deleteEnd(later);
        if (end) endBattle(later, param, end);
        else pushVerdict(later, param.battleId, VOID_VERDICT);
      }),
    )
    .catch((error) => logError('end of a battle', error, `${param.battleId} of player ${uid}`));
}
/** What was answered is a promise: the battles that the last server could not judge any more are judged at the start. */
export function verifyPendingEnds(world: World): void {
  for (const uid of playersWithEnd(world)) world.runForPlayer(uid, 'battle of the last server', verifyEnd);
}

function parseBattleId(end: GZipInfoData): number {
  try {
    return checkCount(JSON.parse(end.getJsonStr()!).battleId);
  } catch {
    return refuse('the end of no battle', Code.BAD_REQUEST);
  }
}

export const resultRules = {
  PveBattleEnd(context, { fightEndParam }) {
    const { player } = context;
    const battleId = parseBattleId(fightEndParam);
    const { battle } = player.profile;
    const param = paramOf(context);
    // Another page of the player may have begun the next one.
    if (battle?.id !== battleId || !param) {
      const known = battle?.before?.id === battleId ? battle.before.verdict : undefined;
      if (battle && !known && battleId < battle.id - 1) refuse('nobody remembers that battle');
      const verdict = known ?? VOID_VERDICT;
      pushVerdict(context, battleId, verdict);
      return { rewards: verdict.rewards };
    }
    player.set(Global.battle, null);
    if (battle.verdict) {
      pushVerdict(context, battleId, battle.verdict);
      return { rewards: battle.verdict.rewards };
    }
    if (!isVerifying(player.uid)) {
      saveEnd(context, fightEndParam);
      verifyEnd(context);
    }
    return { rewards: '' };
  },
  /** Long battles are repeated while they are played. */
  PveBattlePartVerify(context, { battleId, endParam }) {
    const param = paramOf(context);
    if (param?.battleId !== battleId || context.player.profile.battle!.verdict) refuse('no such battle');
    replayPartially({ uid: context.player.uid, param, record: endParam.getBa() ?? new Uint8Array() });
  },
} satisfies Rules;
