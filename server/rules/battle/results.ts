// Handles the end of battles. The reply is immediate, and the verified result is pushed later, if necessary
// after a restart of the server.

import type { BattleConfig } from '../../../src/battle/define/battleConfig';
import { NO_WINNER } from '../../../src/data/levelData';
import { ModeType } from '../../../src/data/modeType';
import { PlayerValues } from '../../../src/data/storedValues';
import type { GZipInfoData } from '../../../src/protocol/records/gzipInfoData';
import { logError } from '../../log';
import type { RequestContext, ServerContext, TransactionContext } from '../../net/requestContext';
import { checkInteger, type RequestHandlers, ResultCode, throwRequestError } from '../../net/requestHandler';
import type { BattleState } from '../../player/player';
import { sqliteCodeOf } from '../../player/sqlite';
import type { VerifiedResult } from './battleReplay';
import {
  cancelOutdatedBattle,
  createEarliestEndGetter,
  deleteReportedResult,
  findPendingResult,
  findStartParam,
  getUidsWithPendingResult,
  saveReportedResult,
  tryResumeBattle,
} from './currentBattle';
import { endLevel } from './levelEnd';
import { endFloor } from './tower';
import { isVerifying, verifyBattle } from './verifyPool';

/** What the client receives of a verified result. */
type BattleOutcome = Omit<NonNullable<BattleState['outcome']>, 'doubled'>;
/** Outcome of rejected and abandoned battles: no winner and no rewards. */
const CANCELLED_OUTCOME: BattleOutcome = { rewards: '', winCamp: NO_WINNER };

function pushOutcome(
  { player, server }: RequestContext,
  battleId: number,
  { rewards, winCamp }: BattleOutcome,
): void {
  server.push(player.uid, 'on_PushBattleEnd', { battleId, rewards, winCamp });
}

/** Grants the rewards of a battle only once, even if its end is reported repeatedly. */
export function endBattle(
  context: TransactionContext,
  startParam: BattleConfig,
  result: VerifiedResult,
): void {
  const { battle } = context.player.state;
  if (battle?.id !== startParam.battleId || battle.outcome) return;
  const rewards =
    startParam.modeType === ModeType.tower
      ? endFloor(context, result)
      : endLevel(context, startParam, result);
  battle.outcome = { rewards, winCamp: result.winCampId };
  pushOutcome(context, battle.id, battle.outcome);
}

function verifyReportedResult(context: RequestContext): void {
  const { player, server } = context;
  const { uid } = player;
  const startParam = findStartParam(context);
  const report = findPendingResult(context);
  if (!startParam || !report || player.state.battle!.outcome) return;
  verifyBattle({ uid, startParam, report }, createEarliestEndGetter(context, startParam))
    .then((result) => finishVerification(server, uid, startParam, result))
    .catch((error) => logError('end of a battle', error, `${startParam.battleId} of player ${uid}`));
}

/** Ends the battle. `result` is null if the report was rejected. */
function finishVerification(
  server: ServerContext,
  uid: number,
  startParam: BattleConfig,
  result: VerifiedResult | null,
): void {
  const { battleId } = startParam;
  const { error } = server.runForPlayer(uid, 'end of the battle', (context) => {
    deleteReportedResult(context);
    if (result) endBattle(context, startParam, result);
    else rejectResult(context, battleId);
  });
  // Database errors pass, for example when the disk is full. The client sends the result again.
  if (!error || sqliteCodeOf(error)) return;
  server.runForPlayer(uid, 'failed end of the battle', (context) => cancelIfRepeated(context, battleId));
}

/** Informs the client. A battle of the current version stays open, so that a correct report can still follow. */
function rejectResult(context: TransactionContext, battleId: number): void {
  cancelOutdatedBattle(context);
  pushOutcome(context, battleId, CANCELLED_OUTCOME);
}

/**
 * Called after an error of the rules. The client sends the result again, but a battle that never ends would block the next
 * one. So each error counts as an interruption, and too many of them cancel the battle.
 */
function cancelIfRepeated(context: TransactionContext, battleId: number): void {
  const isStillOpen = tryResumeBattle(context);
  if (!isStillOpen) pushOutcome(context, battleId, CANCELLED_OUTCOME);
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
    throwRequestError('invalid battle ID', ResultCode.BAD_REQUEST);
  }
}

/** Returns the outcome of a battle before the current one. Rejects those that are no longer stored. */
function getEarlierOutcome(currentBattle: BattleState | undefined, battleId: number): BattleOutcome {
  const previousBattle = currentBattle?.previousBattle;
  if (previousBattle?.id === battleId && previousBattle.outcome) return previousBattle.outcome;
  if (currentBattle && battleId < currentBattle.id - 1) throwRequestError('unknown battle');
  // The battle before the current one was abandoned.
  return CANCELLED_OUTCOME;
}

/** Sends an outcome that was already known when the client reported the end of the battle. */
function resendOutcome(
  context: RequestContext,
  battleId: number,
  outcome: BattleOutcome,
): { rewards: string } {
  pushOutcome(context, battleId, outcome);
  return { rewards: outcome.rewards };
}

export const battleResultHandlers = {
  PveBattleEnd(context, { fightEndParam }) {
    const { player } = context;
    const battleId = parseBattleId(fightEndParam);
    const { battle } = player.state;
    // The player may have started the next battle on another page. A battle whose start parameters are corrupt can't be
    // verified, so it counts as abandoned.
    const isCurrent = battle?.id === battleId && findStartParam(context) !== null;
    if (!isCurrent) return resendOutcome(context, battleId, getEarlierOutcome(battle, battleId));

    player.set(PlayerValues.runningBattle, null);
    if (battle.outcome) return resendOutcome(context, battleId, battle.outcome);
    if (!isVerifying(player.uid)) {
      saveReportedResult(context, fightEndParam);
      verifyReportedResult(context);
    }
    // The verified outcome is pushed later.
    return { rewards: '' };
  },
  /** Clients report long battles once a minute. They are only verified at their end. */
  PveBattlePartVerify() {},
} satisfies RequestHandlers;
