// Handles the end of battles. The reply is immediate, and the verified result is pushed later, if necessary
// after a restart of the server.

import type { BattleEnterParam } from '../../../src/battle/define/enterParam';
import { NO_WINNER } from '../../../src/data/levelData';
import { ModeType } from '../../../src/data/modeType';
import { Global } from '../../../src/data/storedValues';
import type { GZipInfoData } from '../../../src/protocol/records/gzipInfoData';
import { logError } from '../../log';
import type { RequestContext, ServerContext, TransactionContext } from '../../net/requestContext';
import { checkInteger, type RequestHandlers, ResultCode, throwRequestError } from '../../net/rules';
import type { BattleState } from '../../player/player';
import type { VerifiedResult } from './battleReplay';
import {
  createEarliestEndGetter,
  deleteReportedResult,
  findPendingResult,
  findStartParam,
  getUidsWithPendingResult,
  saveReportedResult,
} from './currentBattle';
import { endLevel } from './levelEnd';
import { endFloor } from './tower';
import { isVerifying, replayPartially, verifyBattle } from './verifyPool';

/** Verified result of a battle. */
type Verdict = Omit<NonNullable<BattleState['verdict']>, 'doubled'>;
/** For rejected and abandoned battles. */
const VOID_VERDICT: Verdict = { rewards: '', winCamp: NO_WINNER };

function pushVerdict(
  { player, server }: RequestContext,
  battleId: number,
  { rewards, winCamp }: Verdict,
): void {
  server.push(player.uid, 'on_PushBattleEnd', { battleId, rewards, winCamp });
}

/** Grants the rewards of a battle only once, even if its end is reported repeatedly. */
export function endBattle(
  context: TransactionContext,
  startParam: BattleEnterParam,
  result: VerifiedResult,
): void {
  const { battle } = context.player.profile;
  if (battle?.id !== startParam.battleId || battle.verdict) return;
  const rewards =
    startParam.modeType === ModeType.tower
      ? endFloor(context, result)
      : endLevel(context, startParam, result);
  battle.verdict = { rewards, winCamp: result.winCampId };
  pushVerdict(context, battle.id, battle.verdict);
}

function verifyReportedResult(context: RequestContext): void {
  const { player, server } = context;
  const { uid } = player;
  const startParam = findStartParam(context);
  const report = findPendingResult(context);
  if (!startParam || !report || player.profile.battle!.verdict) return;
  verifyBattle({ uid, startParam, report }, createEarliestEndGetter(context, startParam))
    .then((result) =>
      server.runForPlayer(uid, 'end of the battle', (endContext) => {
        deleteReportedResult(endContext);
        if (result) endBattle(endContext, startParam, result);
        else pushVerdict(endContext, startParam.battleId, VOID_VERDICT);
      }),
    )
    .catch((error) => logError('end of a battle', error, `${startParam.battleId} of player ${uid}`));
}
/** Called at startup. Verifies the battles that the previous server process had not finished verifying. */
export function verifyPendingResults(server: ServerContext): void {
  for (const uid of getUidsWithPendingResult(server))
    server.runForPlayer(uid, 'pending battle', verifyReportedResult);
}

function parseBattleId(result: GZipInfoData): number {
  try {
    return checkInteger(JSON.parse(result.getJsonStr()!).battleId);
  } catch {
    return throwRequestError('invalid battle ID', ResultCode.BAD_REQUEST);
  }
}

export const resultHandlers = {
  PveBattleEnd(context, { fightEndParam }) {
    const { player } = context;
    const battleId = parseBattleId(fightEndParam);
    const { battle } = player.profile;
    const startParam = findStartParam(context);
    // The player may have started the next battle on another page.
    if (battle?.id !== battleId || !startParam) {
      const previousVerdict = battle?.before?.id === battleId ? battle.before.verdict : undefined;
      // The battle before the current one has no verdict if it was abandoned. Older ones are rejected.
      if (battle && !previousVerdict && battleId < battle.id - 1) throwRequestError('unknown battle');
      const verdict = previousVerdict ?? VOID_VERDICT;
      pushVerdict(context, battleId, verdict);
      return { rewards: verdict.rewards };
    }
    player.set(Global.runningBattle, null);
    if (battle.verdict) {
      pushVerdict(context, battleId, battle.verdict);
      return { rewards: battle.verdict.rewards };
    }
    if (!isVerifying(player.uid)) {
      saveReportedResult(context, fightEndParam);
      verifyReportedResult(context);
    }
    return { rewards: '' };
  },
  /** Receives interim reports of long battles, so that they are replayed while they are played. */
  PveBattlePartVerify(context, { battleId, endParam }) {
    const startParam = findStartParam(context);
    if (startParam?.battleId !== battleId || context.player.profile.battle!.verdict)
      throwRequestError('no such battle');
    replayPartially({ uid: context.player.uid, startParam, report: endParam.getBa() ?? new Uint8Array() });
  },
} satisfies RequestHandlers;
